namespace Hopreel.Game.Guests;

/// <summary>Where guests can walk on the map. Read from content/settings/FreeGround.json; a content bundle may replace any of its fields.</summary>
public sealed class FreeGround
{
    /// <summary>The y coordinate of the ground's back edge.</summary>
    public float back;

    /// <summary>The y coordinate of the ground's front edge.</summary>
    public float front;

    /// <summary>The scale of a guest at the ground's back edge.</summary>
    public float sizeAtBack = 1;

    /// <summary>The scale of a guest at the ground's front edge.</summary>
    public float sizeInFront = 1;

    /// <summary>The places where guests stop.</summary>
    public Vector2[] stops = [];

    /// <summary>
    /// The obstacles on the ground. The key is the name of a picture without its folder.
    /// The value is the area that the picture covers, relative to the picture's position.
    /// </summary>
    public Dictionary<string, Obstacle> taken = [];

    public static FreeGround Current => ResourceManager.GetNewestSettings<FreeGround>();

    public float SizeAt(float y) => sizeAtBack + (sizeInFront - sizeAtBack) * (y - back) / (front - back);

    /// <summary>Returns the area that a picture at this position covers, or null if guests can walk through the picture.</summary>
    public Obstacle? GetObstacle(string picture, Vector2 place) => taken.GetValueOrDefault(Path.GetFileName(picture))?.MovedBy(place);

    /// <summary>
    /// Finds the shortest way around the obstacles. Returns the points where the way turns, and then its end. Returns null if
    /// there is no way. The shortest way turns only at corners of obstacles, so the search (A*) looks only at these corners.
    /// </summary>
    public Vector2[]? FindPath(Vector2 from, Vector2 to, IReadOnlyCollection<Obstacle> obstacles)
    {
        Vector2[] places = [from, to, .. obstacles.SelectMany(obstacle => obstacle.Corners).Where(corner => corner.Y <= back && corner.Y >= front)];
        var before = new int[places.Length];
        var lengths = new float[places.Length];
        Array.Fill(lengths, float.PositiveInfinity);
        lengths[0] = 0;
        // The queue is ordered by the length of the way to a corner plus the straight distance from that corner to the destination.
        var next = new PriorityQueue<int, float>([(0, 0)]);
        while (next.TryDequeue(out int at, out _))
        {
            if (at == 1)
                return Trace(places, before);
            for (int i = 1; i < places.Length; i++)
            {
                float length = lengths[at] + Vector2.Distance(places[at], places[i]);
                if (length >= lengths[i] || obstacles.Any(obstacle => obstacle.BlocksPath(places[at], places[i])))
                    continue;
                (lengths[i], before[i]) = (length, at);
                next.Enqueue(i, length + Vector2.Distance(places[i], to));
            }
        }
        return null;
    }

    static Vector2[] Trace(Vector2[] places, int[] before)
    {
        var path = new Stack<Vector2>();
        for (int at = 1; at != 0; at = before[at])
            path.Push(places[at]);
        return [.. path];
    }
}

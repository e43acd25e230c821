namespace Hopreel.Game.Guests;

/// <summary>Where one can walk at a fair: content/settings/FreeGround.json. That of a bundle describes it all anew.</summary>
public sealed class FreeGround
{
    /// <summary>How far it reaches, and how large somebody is there.</summary>
    public float back, front, sizeAtBack = 1, sizeInFront = 1;

    /// <summary>Where guests like to stop.</summary>
    public Vector2[] stops = [];

    /// <summary>What stands there, by its picture's name without the folder, and the ground that it takes, from its own place.</summary>
    public Dictionary<string, Plot> taken = [];

    public static FreeGround Current => ResourceManager.GetNewestSettings<FreeGround>();

    public float SizeAt(float y) => sizeAtBack + (sizeInFront - sizeAtBack) * (y - back) / (front - back);

    /// <summary>The ground that a picture takes which stands there; null when one may walk through it.</summary>
    public Plot? TakenBy(string picture, Vector2 place) => taken.GetValueOrDefault(Path.GetFileName(picture))?.MovedBy(place);

    /// <summary>
    /// The shortest way around what stands there: the places where it turns, and its end. Such a way goes from corner to corner. Null when
    /// there is none.
    /// </summary>
    public Vector2[]? FindWay(Vector2 from, Vector2 to, IReadOnlyCollection<Plot> plots)
    {
        Vector2[] places = [from, to, .. plots.SelectMany(plot => plot.Corners).Where(corner => corner.Y <= back && corner.Y >= front)];
        var before = new int[places.Length];
        var lengths = new float[places.Length];
        Array.Fill(lengths, float.PositiveInfinity);
        lengths[0] = 0;
        // The one first through which the whole way may be the shortest.
        var next = new PriorityQueue<int, float>([(0, 0)]);
        while (next.TryDequeue(out int at, out _))
        {
            if (at == 1) return Trace(places, before);
            for (int i = 1; i < places.Length; i++)
            {
                float length = lengths[at] + Vector2.Distance(places[at], places[i]);
                if (length >= lengths[i] || plots.Any(plot => plot.IsCrossed(places[at], places[i]))) continue;
                (lengths[i], before[i]) = (length, at);
                next.Enqueue(i, length + Vector2.Distance(places[i], to));
            }
        }
        return null;
    }

    static Vector2[] Trace(Vector2[] places, int[] before)
    {
        var way = new Stack<Vector2>();
        for (int at = 1; at != 0; at = before[at]) way.Push(places[at]);
        return [.. way];
    }
}

namespace Hopreel.Game.Guests;

/// <summary>A rectangular area of the ground where guests cannot walk, because something stands there. The y coordinates increase towards the back.</summary>
public sealed record Obstacle
{
    public float left,
        right,
        back,
        front;

    public Vector2[] Corners => [new(left, back), new(right, back), new(right, front), new(left, front)];

    public Obstacle MovedBy(Vector2 offset) =>
        new()
        {
            left = left + offset.X,
            right = right + offset.X,
            back = back + offset.Y,
            front = front + offset.Y,
        };

    /// <summary>Whether the straight way between two places crosses the rectangle. A way along its edge does not count.</summary>
    public bool BlocksPath(Vector2 from, Vector2 to)
    {
        const float touch = 1e-4f;
        // Finds the part of the way inside the rectangle, first between left and right, then between front and back. 0 is the start of the way, 1 its end.
        var (start, end) = (0f, 1f);
        return ClipToRange(from.X, to.X, left, right, ref start, ref end) && ClipToRange(from.Y, to.Y, front, back, ref start, ref end) && end - start > touch;
    }

    static bool ClipToRange(float from, float to, float low, float high, ref float start, ref float end)
    {
        if (from == to)
            return from > low && from < high;
        var (enters, leaves) = ((low - from) / (to - from), (high - from) / (to - from));
        start = MathF.Max(start, MathF.Min(enters, leaves));
        end = MathF.Min(end, MathF.Max(enters, leaves));
        return true;
    }
}

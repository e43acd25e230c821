namespace Hopreel.Engine.Motion;

/// <summary>Bézier curves with any number of control points.</summary>
public static class Bezier
{
    /// <param name="part">Position along the curve: 0 is its first point, 1 its last.</param>
    public static Vector2 PointAt(float part, params ReadOnlySpan<Vector2> points)
    {
        Span<Vector2> between = stackalloc Vector2[points.Length];
        points.CopyTo(between);
        for (int left = points.Length - 1; left > 0; left--)
        {
            for (int i = 0; i < left; i++)
                between[i] = Vector2.Lerp(between[i], between[i + 1], part);
        }
        return between[0];
    }
}

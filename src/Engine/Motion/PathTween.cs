namespace Hopreel.Engine.Motion;

/// <summary>Takes an object along a line through world places, at an even pace from where it is when it begins.</summary>
sealed class PathTween(SceneObject target, float seconds, Vector2[] places, bool smooth, bool turn) : Tween(target, seconds)
{
    const int StepsBetween = 12;

    readonly Vector2[] line = new Vector2[places.Length * (smooth ? StepsBetween : 1) + 1];
    readonly float[] walked = new float[places.Length * (smooth ? StepsBetween : 1) + 1];

    protected override void Begin()
    {
        Vector2[] through = [target.WorldPosition, .. places];
        int steps = smooth ? StepsBetween : 1;
        line[0] = through[0];
        for (int i = 1; i < line.Length; i++)
        {
            line[i] = Between(through, (i - 1) / steps, ((i - 1) % steps + 1) / (float)steps);
            walked[i] = walked[i - 1] + Vector2.Distance(line[i - 1], line[i]);
        }
    }

    protected override void Set(float part)
    {
        float way = part * walked[^1];
        int to = 1;
        while (to < line.Length - 1 && walked[to] < way) to++;
        var (from, step) = (line[to - 1], line[to] - line[to - 1]);
        float length = walked[to] - walked[to - 1];
        // An ease that swings over runs on in a straight line.
        target.WorldPosition = length <= 0 ? line[to] : from + step * ((way - walked[to - 1]) / length);
        if (turn && length > 0) target.Rotation = MathF.Atan2(step.Y, step.X) * 180 / MathF.PI;
    }

    // A curve through all places, each time with its neighbours' direction.
    static Vector2 Between(Vector2[] through, int from, float part)
    {
        if (part >= 1) return through[from + 1];
        Vector2 a = through[Math.Max(from - 1, 0)], b = through[from], c = through[from + 1], d = through[Math.Min(from + 2, through.Length - 1)];
        float square = part * part, cube = square * part;
        return .5f * (2 * b + (c - a) * part + (2 * a - 5 * b + 4 * c - d) * square + (3 * b - a - 3 * c + d) * cube);
    }
}

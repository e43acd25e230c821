namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>The keyframes of one animated value in a clip. If the value is a single number, such as an angle, only X is used.</summary>
sealed class ClipKeys(float[] times, Vector2[] values, Ease[] eases)
{
    public Vector2 At(float time)
    {
        int next = 0;
        while (next < times.Length && times[next] <= time)
            next++;
        if (next == 0)
            return values[0];
        if (next == times.Length)
            return values[^1];
        float start = times[next - 1];
        return Vector2.Lerp(values[next - 1], values[next], eases[next].At((time - start) / (times[next] - start)));
    }
}

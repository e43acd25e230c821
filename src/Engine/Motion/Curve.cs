/*
 * Interpolates between keys with cubic Hermite pieces: Between finds the pair of keys around the
 * time and blends their values with the slopes that Slope estimates. Before the first key and
 * after the last, the value stays constant.
 */
namespace Hopreel.Engine.Motion;

/// <summary>An easing curve that runs smoothly through given points.</summary>
/// <param name="keys">The points in order of time. Times run from 0 to 1.</param>
public sealed class Curve(params (float Time, float Value)[] keys) : Ease(time => Between(keys, time))
{
    static float Between((float Time, float Value)[] keys, float time)
    {
        if (time <= keys[0].Time)
            return keys[0].Value;
        for (int i = 1; i < keys.Length; i++)
        {
            var (from, to) = (keys[i - 1], keys[i]);
            if (time > to.Time)
                continue;
            float part = (time - from.Time) / (to.Time - from.Time),
                length = to.Time - from.Time;
            // Slope is per unit of time, but part runs from 0 to 1 within this pair, hence the
            // factor.
            float leave = Slope(keys, i - 1) * length,
                arrive = Slope(keys, i) * length;
            float square = part * part,
                cube = square * part;
            return (2 * cube - 3 * square + 1) * from.Value
                + (cube - 2 * square + part) * leave
                + (3 * square - 2 * cube) * to.Value
                + (cube - square) * arrive;
        }
        return keys[^1].Value;
    }

    /// <summary>
    /// Both pieces that meet at a key use this same slope, so the curve has no kink there. An end
    /// key stands in for its missing neighbour.
    /// </summary>
    static float Slope((float Time, float Value)[] keys, int at)
    {
        var (before, after) = (keys[Math.Max(at - 1, 0)], keys[Math.Min(at + 1, keys.Length - 1)]);
        return (after.Value - before.Value) / (after.Time - before.Time);
    }
}

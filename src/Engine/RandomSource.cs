namespace Hopreel.Engine;

/// <summary>The run's random numbers, mostly for looks and sounds. They depend only on the seed.</summary>
public sealed class RandomSource(int seed)
{
    readonly Random random = new(seed);

    /// <summary>From 0 to 1, both included.</summary>
    public float Value => (float)(random.Next(1 << 24) / (double)((1 << 24) - 1));

    /// <summary>
    /// Returns a whole number from <paramref name="from"/> up to, but not including, <paramref name="to"/>. An empty range gives <paramref name="from"/>.
    /// </summary>
    public int Range(int from, int to) => to <= from ? from : random.Next(from, to);

    /// <summary>A number between two ends, both included.</summary>
    public float Range(float from, float to) => from + (to - from) * Value;
}

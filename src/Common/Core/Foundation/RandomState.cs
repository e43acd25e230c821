namespace Hopreel.Common.Core.Foundation;

/// <summary>A random number generator (xorshift128). The four words are its whole state.</summary>
public record struct RandomState(uint S0, uint S1, uint S2, uint S3)
{
    const int FloatSteps = (1 << 23) - 1;

    public static RandomState FromSeed(int seed)
    {
        uint s0 = (uint)seed,
            s1 = Spread(s0),
            s2 = Spread(s1),
            s3 = Spread(s2);
        return new(s0, s1, s2, s3);

        static uint Spread(uint value) => value * 1812433253 + 1;
    }

    /// <summary>Returns a random number from 0 to 1, both included.</summary>
    public float Value() => (Next() & FloatSteps) / (float)FloatSteps;

    /// <summary>
    /// Returns a random integer from <paramref name="first"/> up to, but not including, <paramref name="last"/>. For an empty range, returns
    /// <paramref name="first"/>.
    /// </summary>
    public int Range(int first, int last)
    {
        uint drawn = Next();
        return last <= first ? first : (int)(first + drawn % ((long)last - first));
    }

    uint Next()
    {
        uint t = S0 ^ (S0 << 11);
        (S0, S1, S2) = (S1, S2, S3);
        return S3 = S3 ^ (S3 >> 19) ^ t ^ (t >> 8);
    }
}

namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>
/// How loud a sound seems: the strength of its loudest moment, as long as the ear takes to sum up, with the low tones, which
/// it hardly hears, held back.
/// </summary>
static class Loudness
{
    const int Hop = Clip.Rate / 10, Hops = 4;

    public static float Of(ReadOnlySpan<float> stereo)
    {
        Filter left = new(180, .5f), right = new(180, .5f);
        var powers = new double[stereo.Length / 2 / Hop + Hops];
        for (int i = 0; i + 1 < stereo.Length; i += 2)
        {
            float l = left.High(stereo[i]), r = right.High(stereo[i + 1]);
            powers[i / 2 / Hop] += l * l + r * r;
        }
        double loudest = Enumerable.Range(0, powers.Length - Hops + 1).Max(i => powers[i..(i + Hops)].Sum());
        return (float)Math.Sqrt(loudest / (Hop * Hops * 2));
    }
}

namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>
/// Measures how loud a sound seems to the ear: the level (RMS) of its loudest 0.4 seconds, which is the time over which the ear adds up
/// what it hears. Low tones count less, because the ear is less sensitive to them.
/// </summary>
static class Loudness
{
    const int Hop = Clip.SampleRate / 10,
        Hops = 4;

    public static float Of(ReadOnlySpan<float> stereo)
    {
        Filter left = new(180, .5f),
            right = new(180, .5f);
        var powers = new double[stereo.Length / 2 / Hop + Hops];
        for (int i = 0; i + 1 < stereo.Length; i += 2)
        {
            float l = left.HighPass(stereo[i]),
                r = right.HighPass(stereo[i + 1]);
            powers[i / 2 / Hop] += l * l + r * r;
        }
        double loudest = Enumerable.Range(0, powers.Length - Hops + 1).Max(i => powers[i..(i + Hops)].Sum());
        return (float)Math.Sqrt(loudest / (Hop * Hops * 2));
    }
}

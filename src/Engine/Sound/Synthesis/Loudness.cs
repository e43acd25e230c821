namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>How loud a sound seems: the strength of its loud moments, with the low tones, which the ear hardly hears, held back.</summary>
static class Loudness
{
    const int Window = Clip.Rate / 20, Hop = Window / 4;

    public static float Of(ReadOnlySpan<float> stereo)
    {
        Filter left = new(180, .5f), right = new(180, .5f);
        var sums = new double[stereo.Length / 2 / Hop + 1];
        for (int i = 0; i + 1 < stereo.Length; i += 2)
        {
            float l = left.High(stereo[i]), r = right.High(stereo[i + 1]);
            sums[i / 2 / Hop] += l * l + r * r;
        }
        var powers = new List<double>();
        for (int i = 0; i < sums.Length; i++) powers.Add((sums[i] + At(i + 1) + At(i + 2) + At(i + 3)) / Window / 2);
        powers.Sort();
        return (float)Math.Sqrt(powers[(int)((powers.Count - 1) * .95f)]);

        double At(int i) => i < sums.Length ? sums[i] : 0;
    }
}

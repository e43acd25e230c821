namespace Hopreel.Tests.Engine.Sound;

/// <summary>Measures every sound and every piece of music that the game ships.</summary>
public class ContentTests
{
    const int Window = Clip.Rate / 20 * 2;

    static readonly string content = Path.Combine(AppContext.BaseDirectory, "content");

    public static TheoryData<string> Sounds => Names("sounds");
    public static TheoryData<string> Music => Names("music");

    [Theory]
    [MemberData(nameof(Sounds))]
    public void A_sound_is_clean_and_neither_lost_nor_deafening(string name)
    {
        var samples = Render(name);
        Assert.InRange(Loudness(samples), -29, -11);
        if (name is not ("spin_loop" or "evening" or "surf" or "wind" or "jungle" or "city")) Assert.True(Step(samples[..2]) < .01f && Step(samples[^2..]) < .01f, "it clicks at its start or end");
        else AssertSeamless(samples);
    }

    [Theory]
    [MemberData(nameof(Music))]
    public void Music_is_clean_sits_beside_the_sounds_and_loops_without_a_seam(string name)
    {
        var samples = Render(name);
        Assert.InRange(Loudness(samples), -18, -12);
        AssertSeamless(samples);
    }

    [Fact]
    public void Routine_stays_below_wins_and_wins_climb()
    {
        string[][] steps =
        [
            ["ui_button", "ui_window_in", "ui_spin_button", "reel_stop", "reel_stop_end", "coinhit", "piecesadd"],
            ["win_small"], ["win_gold", "win_bag"], ["win_medium"], ["win_big"], ["Jackpot"],
        ];
        double[][] heard = [.. steps.Select(names => names.Select(name => Impression(Render(name))).ToArray())];
        for (int i = 1; i < steps.Length; i++)
            Assert.True(heard[i].Min() > heard[i - 1].Max() + .5, $"{string.Join(", ", steps[i])}: {heard[i].Min():0.0} dB, below them {heard[i - 1].Max():0.0}");
    }

    static TheoryData<string> Names(string folder) => [.. Directory.GetFiles(Path.Combine(content, folder), "*.json").Select(file => Path.GetFileNameWithoutExtension(file)!)];

    static float[] Render(string name)
    {
        var log = new List<string>();
        float[] samples = [.. new SoundBank(new(content), null, log.Add).Load(name).Samples.ToArray().Select(sample => sample / 32768f)];
        Assert.Empty(log);
        Assert.InRange(samples.Max(Math.Abs), .1f, .891f);
        Assert.InRange(samples.Average(), -.001f, .001f);
        return samples;
    }

    // In decibels: the strength of the loudest three twentieths of a second.
    static double Loudness(float[] samples) =>
        10 * Math.Log10(samples.Chunk(Window).Select(part => part.Sum(sample => (double)sample * sample) / Window).OrderDescending().Take(3).Average());

    // What the ear makes of it: it takes in nearly half a second at a time.
    static double Impression(float[] samples)
    {
        double[] parts = [.. samples.Chunk(Window).Select(part => part.Sum(sample => (double)sample * sample)), .. new double[8]];
        return 10 * Math.Log10(Enumerable.Range(0, parts.Length - 7).Max(i => parts[i..(i + 8)].Sum()) / Window / 8);
    }

    // A cut shows as a bend that is sharper than any other within a fiftieth of a second.
    static void AssertSeamless(float[] samples)
    {
        const int Near = Clip.Rate / 50;
        float[] left = [.. samples[^(Near * 2)..].Concat(samples[..(Near * 2)]).Where((_, i) => i % 2 == 0)];
        float[] bends = [.. Enumerable.Range(0, left.Length - 3).Select(i => Math.Abs(left[i] - 3 * left[i + 1] + 3 * left[i + 2] - left[i + 3]))];
        float seam = bends[(Near - 3)..Near].Max(), elsewhere = bends[..(Near - 3)].Concat(bends[Near..]).Max();
        Assert.InRange(seam, 0, elsewhere);
    }

    static float Step(float[] frame) => frame.Max(Math.Abs);
}

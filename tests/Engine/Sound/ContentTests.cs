namespace Hopreel.Tests.Engine.Sound;

/// <summary>Measures every sound and every piece of music that the game ships.</summary>
public class ContentTests
{
    const int Window = Clip.SampleRate / 20 * 2;

    static readonly string content = Path.Combine(AppContext.BaseDirectory, "content");

    public static TheoryData<string> Sounds => Names("sounds");
    public static TheoryData<string> Music => Names("music");

    [Theory]
    [MemberData(nameof(Sounds))]
    public void A_sound_has_no_clicks_and_is_neither_too_quiet_nor_too_loud(string name)
    {
        var samples = Render(name);
        Assert.InRange(Loudness(samples), -29, -11);
        if (name is not ("spin_loop" or "evening" or "surf" or "wind" or "jungle" or "city"))
            Assert.True(Peak(samples[..2]) < .01f && Peak(samples[^2..]) < .01f, "the sound clicks at its start or end");
        else
            AssertSeamless(samples);
    }

    [Theory]
    [MemberData(nameof(Music))]
    public void Music_is_about_as_loud_as_the_sounds_and_loops_seamlessly(string name)
    {
        var samples = Render(name);
        Assert.InRange(Loudness(samples), -18, -12);
        AssertSeamless(samples);
    }

    [Fact]
    public void Everyday_sounds_are_quieter_than_wins_and_greater_wins_are_louder()
    {
        string[][] steps =
        [
            ["ui_button", "ui_window_in", "ui_spin_button", "reel_stop", "reel_stop_end", "coinhit", "piecesadd"],
            ["win_small"],
            ["win_gold", "win_bag"],
            ["win_medium"],
            ["win_big"],
            ["Jackpot"],
        ];
        double[][] heard = [.. steps.Select(names => names.Select(name => PerceivedLoudness(Render(name))).ToArray())];
        for (int i = 1; i < steps.Length; i++)
            Assert.True(
                heard[i].Min() > heard[i - 1].Max() + .5,
                $"{string.Join(", ", steps[i])}: {heard[i].Min():0.0} dB, the quieter group {heard[i - 1].Max():0.0} dB"
            );
    }

    static TheoryData<string> Names(string folder) =>
        [.. Directory.GetFiles(Path.Combine(content, folder), "*.json").Select(file => Path.GetFileNameWithoutExtension(file)!)];

    static float[] Render(string name)
    {
        var log = new List<string>();
        float[] samples = [.. new SoundBank(new(content), null, log.Add).Load(name).Samples.ToArray().Select(sample => sample / 32768f)];
        Assert.Empty(log);
        Assert.InRange(samples.Max(Math.Abs), .1f, .891f);
        Assert.InRange(samples.Average(), -.001f, .001f);
        return samples;
    }

    // In decibels: the average power of the three loudest twentieths of a second.
    static double Loudness(float[] samples) =>
        10 * Math.Log10(samples.Chunk(Window).Select(part => part.Sum(sample => (double)sample * sample) / Window).OrderDescending().Take(3).Average());

    // How loud the sound seems, in decibels: the power of its loudest 0.4 seconds, because the ear averages over nearly half a second.
    static double PerceivedLoudness(float[] samples)
    {
        double[] parts = [.. samples.Chunk(Window).Select(part => part.Sum(sample => (double)sample * sample)), .. new double[8]];
        return 10 * Math.Log10(Enumerable.Range(0, parts.Length - 7).Max(i => parts[i..(i + 8)].Sum()) / Window / 8);
    }

    // Where a loop restarts, an audible cut shows as a bend in the curve that is sharper than any other within a fiftieth of a second.
    static void AssertSeamless(float[] samples)
    {
        const int Near = Clip.SampleRate / 50;
        float[] left = [.. samples[^(Near * 2)..].Concat(samples[..(Near * 2)]).Where((_, i) => i % 2 == 0)];
        float[] bends = [.. Enumerable.Range(0, left.Length - 3).Select(i => Math.Abs(left[i] - 3 * left[i + 1] + 3 * left[i + 2] - left[i + 3]))];
        float seam = bends[(Near - 3)..Near].Max(),
            elsewhere = bends[..(Near - 3)].Concat(bends[Near..]).Max();
        Assert.InRange(seam, 0, elsewhere);
    }

    static float Peak(float[] frame) => frame.Max(Math.Abs);
}

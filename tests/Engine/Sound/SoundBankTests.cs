/*
 * Checks how SoundBank renders JSON descriptions into samples, caches the result and reports what
 * it cannot use. Each test writes descriptions into `folder` and loads sounds by name, mostly
 * through Bank, which supplies a default instrument and collects messages in `log`. Each call of
 * Bank makes a new SoundBank over the same cache folder, so a second call shows what survives on
 * disk and not just in memory.
 */
using System.Text;

namespace Hopreel.Tests.Engine.Sound;

public sealed class SoundBankTests : FolderTest
{
    const string Tap = """{ "play": [{ "instrument": "tap", "notes": "C5 [E5 G5] ." }] }""";

    readonly List<string> log = [];

    [Theory]
    [InlineData("none", null, "none.json")]
    [InlineData("torn", "{ \"play\": [", "LineNumber")]
    [InlineData("typing", """{ "play": [{ "instrument": "tap", "volumme": 1 }] }""", "volumme")]
    [InlineData("note", """{ "play": [{ "instrument": "tap", "notes": "H5" }] }""", "H5")]
    [InlineData("player", """{ "play": [{ "instrument": "gong" }] }""", "gong.json")]
    public void A_missing_or_broken_sound_is_silent_and_is_logged_once_with_the_reason(string name, string? content, string reason)
    {
        if (content != null)
            Write($"sounds/{name}.json", content);
        var bank = Bank();
        // The sound is loaded twice, but the log may hold one line, so a failed load must not be
        // reported again.
        Assert.Equal(0, bank.Load(name).Samples.Length);
        Assert.Equal(0, bank.Load(name).Length);
        string line = Assert.Single(log);
        Assert.Contains($"\"{name}\"", line);
        Assert.Contains(reason, line);
    }

    [Fact]
    public void A_bar_with_too_few_steps_is_logged_with_its_part_player_and_number()
    {
        Write(
            "music/tune.json",
            """
            {
              "beatsPerMinute": 120, "beats": 3, "form": "A",
              "players": { "flute": { "instrument": "tap" } },
              "parts": { "A": { "flute": ["C5 - D5 - E5 - |", "C5 - D5 - |"] } }
            }
            """
        );
        Assert.Equal(0, Bank().Load("tune").Length);
        // The tune has 3 beats and a bar needs 6 steps, so a beat has two. The second bar, "C5 -
        // D5 -", has 4.
        Assert.Contains("part A, flute: bar 2 has 4 steps, not 6", Assert.Single(log));
    }

    [Fact]
    public void A_rendered_sound_is_cached_until_its_instrument_changes_or_the_cached_file_is_damaged()
    {
        Write("sounds/tap.json", Tap);
        short[] first = [.. Bank().Load("tap").Samples];
        string cached = Assert.Single(Directory.GetFiles(Path.Combine(folder, "cache")));

        // A changed byte in the cached file shows whether the next load reads that file.
        using (var file = File.OpenWrite(cached))
        {
            // The last byte of the file is the high byte of the last sample, so the shift by 8
            // bits below brings back exactly 77 if the cache was read.
            file.Position = file.Length - 1;
            file.WriteByte(77);
        }
        Assert.Equal(77, Bank().Load("tap").Samples[^1] >> 8);

        // Lasts 2 seconds instead of .1, so a new rendering differs in length. Bank keeps this
        // file, because the instruments folder exists by now.
        Write("sounds/instruments/tap.json", Instrument(seconds: 2));
        short[] changed = [.. Bank().Load("tap").Samples];
        Assert.NotEqual(first.Length, changed.Length);

        // The damaged file is a copy in another folder, because Windows does not let a file get shorter while a clip uses it.
        string copy = Directory.CreateDirectory(Path.Combine(folder, "copy")).FullName;
        byte[] whole = File.ReadAllBytes(cached);
        File.WriteAllBytes(Path.Combine(copy, Path.GetFileName(cached)), whole[..(whole.Length / 2)]);
        short[] renderedAgain = [.. new SoundBank(new(folder), copy, log.Add).Load("tap").Samples];
        Assert.Equal(changed, renderedAgain);
        // A damaged cache file counts as a reason to render again, not as an error to log.
        Assert.Empty(log);
    }

    [Fact]
    public void A_sound_that_is_already_loaded_uses_the_instrument_of_a_bundle_added_later()
    {
        Write("sounds/win.json", Tap);
        Write("sounds/instruments/tap.json", Instrument(seconds: .1f));
        var content = new ContentFiles(folder);
        // The same bank is used before and after the bundle is added, so the second Load has to
        // notice the change by itself. Without a cache folder, no file on disk can influence the
        // result.
        var bank = new SoundBank(content, cacheFolder: null, log.Add);
        float before = bank.Load("win").Length;
        content.Add(new Dictionary<string, byte[]> { ["sounds/instruments/tap.json"] = Encoding.UTF8.GetBytes(Instrument(seconds: 2)) });
        Assert.True(bank.Load("win").Length > before);
    }

    [Fact]
    public void A_sound_with_several_variants_plays_them_in_turn()
    {
        Write("sounds/tap.json", """{ "play": [{ "instrument": "tap", "notes": "C5 / E5 . G5" }] }""");
        var clip = Bank().Load("tap");
        // The slash separates two variants, and each has two channels, so there are 4 values for
        // each frame of Length, which covers a single variant.
        Assert.Equal(clip.Length * Clip.SampleRate * 4, clip.Samples.Length, 2f);
        float[] first = Listen(),
            second = Listen(),
            third = Listen();
        Assert.NotEqual(first, second);
        Assert.Equal(first, third);

        float[] Listen()
        {
            // Mixer and source are new each time, so the turn has to be remembered by the clip.
            // With two variants, the third playing equals the first.
            var mixer = new Mixer();
            new AudioSource(mixer).PlayOneShot(clip);
            var samples = new float[256 * 200];
            mixer.Mix(samples);
            return samples;
        }
    }

    SoundBank Bank()
    {
        // Writes the default only if the test has not written an instrument itself, so call Write
        // for an instrument before Bank.
        if (!Directory.Exists(Path.Combine(folder, "sounds/instruments")))
            Write("sounds/instruments/tap.json", Instrument(seconds: .1f));
        return new(new(folder), Path.Combine(folder, "cache"), log.Add);
    }

    static string Instrument(float seconds) => $$"""{ "layers": [{ "is": "struck", "tones": [[1, 1, {{seconds}}]] }] }""";

    void Write(string name, string content)
    {
        string file = Path.Combine(folder, name);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, content);
    }
}

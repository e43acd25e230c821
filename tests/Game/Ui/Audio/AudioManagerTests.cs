/*
 * Checks what the player would hear by mixing blocks from App.Mixer and measuring their loudest
 * sample, instead of asking AudioManager for its state. Every test gets a new host whose content
 * folder is a temporary directory with generated sound recipes. A test adds the recipes it needs,
 * gives commands through Audio or the static play methods, and then compares loudness. Two clocks
 * matter here: host.Step advances the game, such as a fade, while Loudness advances the mixer by
 * whole blocks.
 */
namespace Hopreel.Tests.Game.Ui.Audio;

public sealed class AudioManagerTests : IDisposable
{
    /// <summary>
    /// Sustains at nearly one level, so that measurements at different moments can be compared.
    /// Tests insert more properties at index 1, directly after the opening brace, so the text must
    /// go on starting with that brace.
    /// </summary>
    const string EvenTone = """
        { "play": [{ "layers": [{ "is": "tone", "hertz": 440, "decay": 0.01, "sustain": 0.9 }], "notes": "C5 - - - -", "step": 1, "volume": 0.3 }] }
        """;

    readonly DirectoryInfo content = Directory.CreateTempSubdirectory("hopreel-audio-");
    readonly Host host;

    public AudioManagerTests()
    {
        Directory.CreateDirectory(Path.Combine(content.FullName, "sounds"));
        foreach (var name in (string[])["map", "spin_loop"])
            Write(name, EvenTone);
        host = new Host(settings: usual => usual with { ContentFolder = content.FullName });
        foreach (var scene in (string[])[SceneNames.Splash, SceneNames.Map])
            App.Scenes.Register(scene, () => new SceneObject());
        // A recipe without samples would let the checks for silence succeed for the wrong reason.
        Assert.True(App.Sounds.Load("map").Samples.Length > 0 && App.Sounds.Load("spin_loop").Samples.Length > 0);
        AudioManager.CreateInstance(keepAcrossScenes: true);
    }

    static AudioManager Audio => AudioManager.Instance;

    public void Dispose()
    {
        // The host uses the content folder, so it ends before the folder is deleted.
        host.Dispose();
        content.Delete(recursive: true);
    }

    void Write(string name, string recipe) => File.WriteAllText(Path.Combine(content.FullName, "sounds", $"{name}.json"), recipe);

    /// <summary>
    /// Mixes blocks of a twelfth of a second, and returns the loudest sample of the last block. During the first block the volume may still change.
    /// </summary>
    static float Loudness(int blocks = 2)
    {
        var heard = new float[8192];
        for (int i = 0; i < blocks; i++)
            App.Mixer.Mix(heard);
        // The buffer is reused, so only the last block counts. Absolute values let a negative peak
        // count as much as a positive one.
        return heard.Max(MathF.Abs);
    }

    [Fact]
    public void Music_fades_in_on_the_map_and_returns_to_full_volume_after_fading_out()
    {
        App.Scenes.Load(SceneNames.Splash);
        App.Scenes.Load(SceneNames.Map);
        host.Step();
        Assert.InRange(Loudness(), 0, .01f);
        host.Step(1.1f);
        // Measured 1.1 s into the fade and compared with the level 1.2 s later. If the full level
        // is .2, the half must lie between .09 and .11.
        float half = Loudness();
        host.Step(1.2f);
        float full = Loudness();
        Assert.True(full > .05f);
        Assert.Equal(full / 2, half, full * .05f);
        host.Step(1);
        Assert.Equal(full, Loudness(), full * .03f);

        Audio.FadeOutMusic(1);
        host.Step(.2f);
        // A repeated call during the fade must neither cancel it nor bring the music back.
        Audio.FadeOutMusic(1);
        host.Step(1);
        Assert.Equal(0, Loudness(), .001f);
        Audio.FadeInMusic(1);
        host.Step(1);
        Assert.Equal(full, Loudness(), full * .03f);

        Audio.SetADVolume = 0;
        Assert.Equal(0, Loudness(), .001f);
        // A value above 1 must sound like the full volume measured before, not half as loud again.
        Audio.SetADVolume = 1.5f;
        Assert.Equal(full, Loudness(), full * .03f);

        // The music returns while it is still fading out. The beginning of the tone is a little louder than the rest.
        Audio.FadeOutMusic(1);
        host.Step(.2f);
        Audio.FadeInMusic(1);
        host.Step(1);
        Assert.Equal(full, Loudness(), full * .15f);
    }

    [Fact]
    public void Music_is_silent_while_it_is_switched_off_or_the_game_is_minimised()
    {
        Audio.PlayGameMusic(map: true);
        Audio.FadeInMusic(0);
        float music = Loudness(blocks: 8);
        Assert.True(music > .05f);
        AssertSilentBetween(() => Audio.SwitchMusic(false), () => Audio.SwitchMusic(true));
        AssertSilentBetween(() => host.Minimise(), () => host.Restore());

        // Both pairs are compared with the same level, measured before the first of them, so a
        // loss of volume in the first pair would also show in the second.
        void AssertSilentBetween(Action stop, Action resume)
        {
            stop();
            Assert.Equal(0, Loudness(blocks: 8), .001f);
            resume();
            Assert.Equal(music, Loudness(blocks: 8), music * .03f);
        }
    }

    [Fact]
    public void Only_one_fanfare_plays_at_a_time_and_lowers_the_music_meanwhile()
    {
        // The fanfare "hush" is almost inaudible, so what is measured while it plays is the
        // lowered music. With music at .2, the accepted range is .06 to .12.
        Write("hush", EvenTone.Insert(1, """ "manner": "solo", "volume": 0.001, """));
        Write("fanfare", EvenTone.Insert(1, """ "manner": "solo", """));
        Assert.True(App.Sounds.Load("hush").Samples.Length > 0 && App.Sounds.Load("fanfare").Samples.Length > 0);
        Audio.PlayGameMusic(map: true);
        // Zero seconds bring the full volume without a step of the host. Arguments are evaluated
        // from left to right, so the first block is measured before the six later ones.
        Audio.FadeInMusic(0);
        // A loop has no natural beginning, so it fades in.
        Assert.InRange(Loudness(blocks: 1), 0, Loudness(blocks: 6) / 2);
        float music = Loudness();
        AudioManager.PlayUISound("hush");
        Assert.InRange(Loudness(blocks: 5), music * .3f, music * .6f);

        // Without music, the fanfare is measured alone. A second fanfare on top of the first would
        // exceed the tolerance of 5 %.
        Audio.SwitchMusic(false);
        AudioManager.PlayUISound("fanfare");
        float one = Loudness(blocks: 8);
        AudioManager.PlayUISound("fanfare");
        Assert.Equal(one, Loudness(blocks: 5), one * .05f);

        // An act can play its own fanfare while the game is muted.
        Audio.SetADVolume = 0;
        Assert.Equal(0, Loudness(blocks: 5), .001f);
        Audio.PlayAdSound("fanfare");
        Assert.Equal(one, Loudness(blocks: 5), one * .05f);
    }

    [Fact]
    public void During_an_act_its_music_and_tap_sounds_play_while_the_game_is_muted()
    {
        Write("galop", EvenTone);
        Write("tap", EvenTone);
        Assert.True(App.Sounds.Load("galop").Samples.Length > 0 && App.Sounds.Load("tap").Samples.Length > 0);
        // Volume 0 also starts the music of the act. The test itself has started none, so whatever
        // is heard now belongs to the act.
        Audio.SetADVolume = 0;
        Assert.True(Loudness(blocks: 12) > .05f);
        Audio.SetADVolume = 1;
        Assert.Equal(0, Loudness(blocks: 12), .001f);

        // Silences the music of the act too, which leaves only the taps to be measured.
        // PlayUISound obeys the muting, PlayTapSound does not.
        Audio.SwitchMusic(false);
        Audio.SetADVolume = 0;
        AudioManager.PlayUISound("tap");
        Assert.Equal(0, Loudness(blocks: 6), .001f);
        AudioManager.PlayTapSound("tap");
        Assert.True(Loudness(blocks: 6) > .05f);
    }

    [Fact]
    public void Switching_sounds_off_also_silences_the_spinning_reels()
    {
        Audio.PlaySpinLoopSound();
        Assert.True(Loudness(blocks: 6) > .05f);
        // The loop is already playing, so the switch has to stop a running sound and not merely
        // refuse new ones.
        Audio.SwitchSound(false);
        host.Step(.2f);
        Assert.Equal(0, Loudness(), .001f);
        Audio.SwitchSound(true);
        Audio.PlaySpinLoopSound();
        Assert.True(Loudness(blocks: 6) > .05f);
    }
}

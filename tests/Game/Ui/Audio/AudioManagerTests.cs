namespace Hopreel.Tests.Game.Ui.Audio;

public sealed class AudioManagerTests : IDisposable
{
    const string EvenTone = """
        { "play": [{ "layers": [{ "is": "tone", "hertz": 440, "decay": 0.01, "sustain": 0.9 }], "notes": "C5 - - - -", "step": 1, "volume": 0.3 }] }
        """;

    readonly DirectoryInfo content = Directory.CreateTempSubdirectory("hopreel-audio-");
    readonly Host host;

    public AudioManagerTests()
    {
        Directory.CreateDirectory(Path.Combine(content.FullName, "sounds"));
        foreach (var name in (string[])["map", "spin_loop"]) Write(name, EvenTone);
        host = new Host(settings: usual => usual with { ContentFolder = content.FullName });
        foreach (var scene in (string[])[SceneNames.Splash, SceneNames.Map]) App.Scenes.Register(scene, () => new SceneObject());
        Assert.True(App.Sounds.Load("map").Samples.Length > 0 && App.Sounds.Load("spin_loop").Samples.Length > 0);
        AudioManager.CreateInstance(keepAcrossScenes: true);
    }

    static AudioManager Audio => AudioManager.Instance!;

    public void Dispose()
    {
        host.Dispose();
        content.Delete(recursive: true);
    }

    void Write(string name, string recipe) => File.WriteAllText(Path.Combine(content.FullName, "sounds", $"{name}.json"), recipe);

    /// <summary>The loudest sample of the last of so many moments, each a twelfth of a second. The first glides from what was before.</summary>
    static float Loudness(int moments = 2)
    {
        var heard = new float[8192];
        for (int i = 0; i < moments; i++) App.Mixer.Mix(heard);
        return heard.Max(MathF.Abs);
    }

    [Fact]
    public void Music_grows_from_silence_and_comes_back_after_any_fades()
    {
        App.Scenes.Load(SceneNames.Splash);
        App.Scenes.Load(SceneNames.Map);
        host.Step();
        Assert.InRange(Loudness(), 0, .01f);
        host.Step(1.1f);
        float half = Loudness();
        host.Step(1.2f);
        float full = Loudness();
        Assert.True(full > .05f);
        Assert.Equal(full / 2, half, full * .05f);
        host.Step(1);
        Assert.Equal(full, Loudness(), full * .03f);

        Audio.FadeOutMusic(1);
        host.Step(.2f);
        Audio.FadeOutMusic(1);
        host.Step(1);
        Assert.Equal(0, Loudness(), .001f);
        Audio.FadeInMusic(1);
        host.Step(1);
        Assert.Equal(full, Loudness(), full * .03f);

        Audio.SetADVolume = 0;
        Assert.Equal(0, Loudness(), .001f);
        Audio.SetADVolume = 1.5f;
        Assert.Equal(full, Loudness(), full * .03f);
    }

    [Fact]
    public void One_fanfare_sounds_at_a_time_with_the_music_behind_it()
    {
        Write("hush", EvenTone.Insert(1, """ "manner": "solo", "volume": 0.001, """));
        Write("fanfare", EvenTone.Insert(1, """ "manner": "solo", """));
        Assert.True(App.Sounds.Load("hush").Samples.Length > 0 && App.Sounds.Load("fanfare").Samples.Length > 0);
        Audio.PlayGameMusic(map: true);
        Audio.FadeInMusic(0);
        // A loop has no beginning of its own, so it comes in softly.
        Assert.InRange(Loudness(moments: 1), 0, Loudness(moments: 6) / 2);
        float music = Loudness();
        AudioManager.PlayUISound("hush");
        Assert.InRange(Loudness(moments: 5), music * .3f, music * .6f);

        Audio.SwitchMusic(false);
        AudioManager.PlayUISound("fanfare");
        float one = Loudness(moments: 8);
        AudioManager.PlayUISound("fanfare");
        Assert.Equal(one, Loudness(moments: 5), one * .05f);

        // An act has one of its own, while all else is silent.
        Audio.SetADVolume = 0;
        Assert.Equal(0, Loudness(moments: 5), .001f);
        Audio.PlayAdSound("fanfare");
        Assert.Equal(one, Loudness(moments: 5), one * .05f);
    }

    [Fact]
    public void An_act_has_music_and_answers_taps_though_the_game_is_silent()
    {
        Write("galop", EvenTone);
        Write("tap", EvenTone);
        Assert.True(App.Sounds.Load("galop").Samples.Length > 0 && App.Sounds.Load("tap").Samples.Length > 0);
        Audio.SetADVolume = 0;
        Assert.True(Loudness(moments: 12) > .05f);
        Audio.SetADVolume = 1;
        Assert.Equal(0, Loudness(moments: 12), .001f);

        Audio.SwitchMusic(false);
        Audio.SetADVolume = 0;
        AudioManager.PlayUISound("tap");
        Assert.Equal(0, Loudness(moments: 6), .001f);
        AudioManager.PlayTapSound("tap");
        Assert.True(Loudness(moments: 6) > .05f);
    }

    [Fact]
    public void The_switch_for_sounds_reaches_the_running_reels()
    {
        Audio.PlaySpinLoopSound();
        Assert.True(Loudness(moments: 6) > .05f);
        Audio.SwitchSound(false);
        host.Step(.2f);
        Assert.Equal(0, Loudness(), .001f);
        Audio.SwitchSound(true);
        Audio.PlaySpinLoopSound();
        Assert.True(Loudness(moments: 6) > .05f);
    }
}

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
        foreach (var name in (string[])["map", "spin_loop"]) File.WriteAllText(Path.Combine(content.FullName, "sounds", $"{name}.json"), EvenTone);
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

    /// <summary>The loudest sample of the next moment.</summary>
    static float Loudness()
    {
        var heard = new float[8192];
        // The first stretch glides from what was before.
        App.Mixer.Mix(heard);
        App.Mixer.Mix(heard);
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
    public void The_switch_for_sounds_reaches_the_running_reels()
    {
        Audio.PlaySpinLoopSound();
        Assert.True(Loudness() > .05f);
        Audio.SwitchSound(false);
        host.Step(.2f);
        Assert.Equal(0, Loudness(), .001f);
        Audio.SwitchSound(true);
        Audio.PlaySpinLoopSound();
        Assert.True(Loudness() > .05f);
    }
}

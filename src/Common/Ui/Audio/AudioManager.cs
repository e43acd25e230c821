using Hopreel.Phone;

namespace Hopreel.Common.Ui.Audio;

/// <summary>
/// All that the game plays: music, sounds of the interface and of the scene, and the loop of the running reels; with the
/// player's switches for music, sound and vibration.
/// </summary>
public sealed class AudioManager : SceneSingleton<AudioManager>
{
    const string MuteMusicKey = "Userconf.MuteMusic", MuteSoundKey = "Userconf.MuteSound", VibrateKey = "Userconf.EnableVibrate";

    /// <summary>Music stays behind the sounds, what runs half of the time behind the music, and what is heard around the fair far behind.</summary>
    const float MusicVolume = .5f, SpinLoopVolume = .3f, AroundVolume = .14f;

    /// <summary>Seconds in which one piece of music gives way to the other, and a fanfare to the next.</summary>
    const float MusicChange = .4f, FanfareEnd = .15f;

    /// <summary>By how much sounds differ that are to vary: in height and in loudness.</summary>
    const float OtherHeight = .015f, OtherLoudness = .12f;

    /// <summary>How loud those are that follow the first of a stream: together they must not drown a fanfare.</summary>
    const float Following = .5f;

    /// <summary>Seconds for a whole volume after the start; half the volume is there in half the time.</summary>
    const float FirstFadeIn = 4.5f;

    static readonly Dictionary<AudioClipType, string> names = new()
    {
        [AudioClipType.DefaultButton] = "ui_button",
        [AudioClipType.DefaultClick] = "ui_click",
        [AudioClipType.DefaultCloseButton] = "ui_window_close",
        [AudioClipType.DefaultWindowOpen] = "ui_window_in",
        [AudioClipType.DefaultWindowClose] = "ui_window_out",
        [AudioClipType.CoinsAdd] = "coinhit",
    };

    readonly AudioSource ui = new(App.Mixer) { Fade = FanfareEnd };
    readonly AudioSource scene = new(App.Mixer), ad = new(App.Mixer) { Fade = FanfareEnd };
    readonly AudioSource mapMusic, slotMusic, actMusic, spinLoop, around;
    readonly Fade musicFade, spinLoopFade;
    readonly Climb climb = new();
    AudioSource music;
    float adVolume = 1;

    public AudioManager()
    {
        // Two sources, so that each piece goes on where it was left.
        music = mapMusic = Background("map");
        slotMusic = Background("slot");
        actMusic = new(App.Mixer) { Clip = App.Sounds.Load("galop"), Loop = true, Volume = MusicVolume, Fade = MusicChange, Soloist = ad };
        spinLoop = Background("spin_loop", SpinLoopVolume);
        around = Background("evening", AroundVolume);
        musicFade = new Fade(this, mapMusic, slotMusic);
        spinLoopFade = new Fade(this, spinLoop);
    }

    public bool IsMusicOn() => Preferences.GetInt(MuteMusicKey) == 0;

    public bool IsSoundOn() => Preferences.GetInt(MuteSoundKey) == 0;

    public bool IsVibrateOn() => Preferences.GetInt(VibrateKey) == 1;

    /// <summary>Quiets music and sounds while an ad plays its own, as an act does at 0; 0 to 1.</summary>
    public float SetADVolume
    {
        get => adVolume;
        set
        {
            adVolume = Math.Clamp(value, 0, 1);
            musicFade.Set(adVolume * MusicVolume);
            ui.Volume = scene.Volume = adVolume;
            around.Volume = adVolume * AroundVolume;
            if (adVolume > 0) actMusic.Stop();
            else actMusic.Play();
        }
    }

    public void SwitchMusic(bool on)
    {
        Preferences.SetInt(MuteMusicKey, on ? 0 : 1);
        ApplySwitches();
        if (on) musicFade.Set(adVolume * MusicVolume);
    }

    public void SwitchSound(bool on)
    {
        Preferences.SetInt(MuteSoundKey, on ? 0 : 1);
        ApplySwitches();
    }

    public void SwitchVibrate(bool on)
    {
        Preferences.SetInt(VibrateKey, on ? 1 : 0);
        Vibrate();
    }

    /// <summary>If the player likes that.</summary>
    public static void Vibrate()
    {
        if (Instance?.IsVibrateOn() == true) Device.Current.Vibrate();
    }

    public static void PlayDefaultUISound(AudioClipType type)
    {
        if (type is AudioClipType.None or AudioClipType.Custom) return;
        PlayUISound(names.GetValueOrDefault(type) ?? type.ToString());
    }

    /// <summary>A sound by the name of its file, in the manner that the file asks for.</summary>
    public static void PlayUISound(string name, float volumeScale = 1) => Instance?.Play(Instance.ui, name, volumeScale);

    /// <summary>Answers a tap on a button, also on one that stands in an act.</summary>
    public static void PlayTapSound(string name) => Instance?.Play(Instance.InFront(Instance.ui), name, 1);

    /// <summary>Cuts short what has lost its reason.</summary>
    public void StopUISound(string name) => ui.StopOneShots(App.Sounds.Load(name));

    /// <summary>A sound of something in the world; silent away from the map.</summary>
    public static void PlaySceneSound(string name, float volumeScale = 1) => Instance?.Play(Instance.InFront(Instance.scene), name, volumeScale);

    /// <summary>A sound of an ad, while all else may be quiet.</summary>
    public void PlayAdSound(string name) => Play(ad, name, 1);

    /// <summary>What an animation says: "sound" and a name plays that sound.</summary>
    public void AnimationSound(string text)
    {
        if (text.Split(' ') is ["sound", var name]) PlayUISound(name);
    }

    public void PlayGameMusic(bool map)
    {
        music.Pause();
        music = map ? mapMusic : slotMusic;
        music.Play();
        PlayAmbient();
    }

    public void FadeInMusic(float speed, float delay = 0) => musicFade.To(adVolume * MusicVolume, speed, delay);

    public void FadeOutMusic(float speed, float delay = 0) => musicFade.To(0, speed, delay);

    /// <summary>What is heard around the map from its next beginning on; "" for silence.</summary>
    public void Surround(string sound)
    {
        var clip = sound == "" ? null : App.Sounds.Load(sound);
        if (clip == around.Clip) return;
        around.Stop();
        around.Clip = clip;
    }

    public void PlaySpinLoopSound() => spinLoop.Play();

    public void StopSpinLoopSound() => spinLoop.Pause();

    public bool IsSpinLoopSoundOn() => spinLoop.IsPlaying;

    public void FadeInSpinLoopSound(float speed, float delay = 0) => spinLoopFade.To(SpinLoopVolume, speed, delay);

    public void FadeOutSpinLoopSound(float speed, float delay = 0) => spinLoopFade.To(0, speed, delay);

    protected override void Init()
    {
        Object.KeepAcrossScenes = true;
        App.Scenes.Changed += FollowScene;
        ApplySwitches();
    }

    protected override void OnDestroy()
    {
        App.Scenes.Changed -= FollowScene;
        foreach (var source in (AudioSource[])[mapMusic, slotMusic, actMusic, spinLoop, around]) source.Stop();
        base.OnDestroy();
    }

    void FollowScene(string previous, string current)
    {
        ApplySwitches();
        if (current == SceneNames.Puzzle) music.Stop();
        if (current != SceneNames.Map) return;
        if (!music.IsPlaying) PlayGameMusic(map: true);
        if (previous == SceneNames.Splash) FadeInMusic(FirstFadeIn);
    }

    void ApplySwitches()
    {
        bool sound = IsSoundOn();
        ui.Enabled = ad.Enabled = spinLoop.Enabled = sound;
        scene.Enabled = around.Enabled = sound && App.Scenes.Active == SceneNames.Map;
        PlayAmbient();
        bool wasOn = music.Enabled;
        mapMusic.Enabled = slotMusic.Enabled = actMusic.Enabled = IsMusicOn();
        if (!wasOn) music.Play();
    }

    void PlayAmbient()
    {
        if (music != mapMusic) around.Pause();
        else if (!around.IsPlaying) around.Play();
    }

    // While an act is on, the player sees and touches nothing else.
    AudioSource InFront(AudioSource usual) => adVolume > 0 ? usual : ad;

    AudioSource Background(string name, float volume = 0) =>
        new(App.Mixer) { Clip = App.Sounds.Load(name), Loop = true, Volume = volume, Fade = MusicChange, Soloist = ui };

    void Play(AudioSource source, string name, float volumeScale)
    {
        if (name == "" || !source.Enabled) return;
        var clip = App.Sounds.Load(name);
        switch (clip.Manner)
        {
            case Manner.Steady:
                source.PlayOneShot(clip, volumeScale);
                break;
            case Manner.Varied:
                source.PlayOneShot(clip, volumeScale * App.Random.Range(1 - OtherLoudness, 1), App.Random.Range(1 - OtherHeight, 1 + OtherHeight));
                break;
            case Manner.Climbing:
                var (rate, follows) = climb.Next(clip);
                source.PlayOneShot(clip, follows ? volumeScale * Following : volumeScale, rate);
                break;
            case Manner.Solo:
                // The music listens to the interface only. Behind an act both are silent.
                var soloist = source == ad ? ad : ui;
                soloist.Clip = clip;
                soloist.Play();
                break;
        }
    }
}

using Hopreel.Phone;

namespace Hopreel.Common.Ui.Audio;

/// <summary>
/// Plays all music and sounds: those of the interface, the map and ads, and the loop of the spinning reels. Also keeps the player's settings for
/// music, sound and vibration.
/// </summary>
public sealed class AudioManager : SceneSingleton<AudioManager>
{
    const string MuteMusicKey = "Userconf.MuteMusic",
        MuteSoundKey = "Userconf.MuteSound",
        VibrateKey = "Userconf.EnableVibrate";

    /// <summary>Keys of the preferences for music, sounds and vibration.</summary>
    public static readonly string[] SwitchKeys = [MuteMusicKey, MuteSoundKey, VibrateKey];

    /// <summary>Volume of the music, which is quieter than the sounds.</summary>
    const float MusicVolume = .5f;

    /// <summary>Volume of the loop of the spinning reels. Quieter than the music, because this loop plays half of the time.</summary>
    const float SpinLoopVolume = .3f;

    /// <summary>Volume of the map's ambient sound, which is the quietest of all.</summary>
    const float AmbienceVolume = .14f;

    /// <summary>Seconds in which music and other loops fade out when they stop, and fade in when they start or continue.</summary>
    const float MusicFadeSeconds = .4f;

    /// <summary>Seconds in which a fanfare fades out when another one replaces it.</summary>
    const float FanfareFadeSeconds = .15f;

    /// <summary>How much higher or lower than its file a sound with <see cref="Manner.Varied"/> may play, as a share of the pitch.</summary>
    const float PitchVariation = .015f;

    /// <summary>How much quieter than usual a sound with <see cref="Manner.Varied"/> may play, as a share of the volume.</summary>
    const float VolumeVariation = .12f;

    /// <summary>
    /// Factor for the volume of a sound with <see cref="Manner.Climbing"/> when it repeats quickly, because many such sounds in a row would drown out a
    /// fanfare.
    /// </summary>
    const float RepeatVolume = .5f;

    /// <summary>
    /// Speed at which the music fades in after the start, as the seconds for a change of volume from 0 to 1. The fade-in ends at <see cref="MusicVolume"/>, so
    /// it takes half as long.
    /// </summary>
    const float FirstFadeInSeconds = 4.5f;

    static readonly Dictionary<AudioClipType, string> names = new()
    {
        [AudioClipType.DefaultButton] = "ui_button",
        [AudioClipType.DefaultClick] = "ui_click",
        [AudioClipType.DefaultCloseButton] = "ui_window_close",
        [AudioClipType.DefaultWindowOpen] = "ui_window_in",
        [AudioClipType.DefaultWindowClose] = "ui_window_out",
        [AudioClipType.CoinsAdd] = "coinhit",
    };

    readonly AudioSource ui = new(App.Mixer) { FadeSeconds = FanfareFadeSeconds };
    readonly AudioSource scene = new(App.Mixer),
        ad = new(App.Mixer) { FadeSeconds = FanfareFadeSeconds };
    readonly AudioSource mapMusic,
        slotMusic,
        actMusic,
        spinLoop,
        ambience;
    readonly Fade musicFade,
        spinLoopFade;
    readonly Climb climb = new();
    AudioSource music;
    float adVolume = 1;

    public AudioManager()
    {
        // The music of the map and that of the machine have a source each, so that both resume where they were paused.
        music = mapMusic = CreateLoop("map");
        slotMusic = CreateLoop("slot");
        actMusic = new(App.Mixer)
        {
            Clip = App.Sounds.Load("galop"),
            Loop = true,
            Volume = MusicVolume,
            FadeSeconds = MusicFadeSeconds,
            DuckedBy = ad,
        };
        spinLoop = CreateLoop("spin_loop", SpinLoopVolume);
        ambience = CreateLoop("evening", AmbienceVolume);
        musicFade = new Fade(this, mapMusic, slotMusic);
        spinLoopFade = new Fade(this, spinLoop);
    }

    public bool IsMusicOn() => Preferences.GetInt(MuteMusicKey) == 0;

    public bool IsSoundOn() => Preferences.GetInt(MuteSoundKey) == 0;

    public bool IsVibrateOn() => Preferences.GetInt(VibrateKey) == 1;

    /// <summary>
    /// Volume of the game's own music and sounds, 0 to 1. It is 0 during an ad or an act (a short show in place of an ad). At 0, the music for acts plays.
    /// </summary>
    public float SetADVolume
    {
        get => adVolume;
        set
        {
            adVolume = Math.Clamp(value, 0, 1);
            musicFade.Set(adVolume * MusicVolume);
            ui.Volume = scene.Volume = adVolume;
            ambience.Volume = adVolume * AmbienceVolume;
            if (adVolume > 0)
                actMusic.Stop();
            else
                actMusic.Play();
        }
    }

    public void SwitchMusic(bool on)
    {
        Preferences.SetInt(MuteMusicKey, on ? 0 : 1);
        ApplySwitches();
        if (on)
            musicFade.Set(adVolume * MusicVolume);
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

    /// <summary>Vibrates the device, if the player has switched vibration on.</summary>
    public static void Vibrate()
    {
        if (Instance?.IsVibrateOn() == true)
            Device.Current.Vibrate();
    }

    public static void PlayDefaultUISound(AudioClipType type)
    {
        if (type is AudioClipType.None or AudioClipType.Custom)
            return;
        PlayUISound(names.GetValueOrDefault(type) ?? type.ToString());
    }

    /// <summary>Plays an interface sound by its file name. The file also says in which <see cref="Manner"/> to play the sound.</summary>
    public static void PlayUISound(string name, float volumeScale = 1) => Instance?.Play(Instance.ui, name, volumeScale);

    /// <summary>Plays the sound of a tapped button, also during an act.</summary>
    public static void PlayTapSound(string name) => Instance?.Play(Instance.GetAudibleSource(Instance.ui), name, 1);

    /// <summary>Stops an interface sound before its end. Does not stop fanfares (<see cref="Manner.Solo"/>).</summary>
    public void StopUISound(string name) => ui.StopOneShots(App.Sounds.Load(name));

    /// <summary>Plays a sound of something on the map or in an act. Silent in other scenes.</summary>
    public static void PlaySceneSound(string name, float volumeScale = 1) => Instance?.Play(Instance.GetAudibleSource(Instance.scene), name, volumeScale);

    /// <summary>Plays a sound of an ad or an act. This sound is heard even while <see cref="SetADVolume"/> silences everything else.</summary>
    public void PlayAdSound(string name) => Play(ad, name, 1);

    /// <summary>Handles an event of an animation clip: "sound NAME" plays the sound of that name.</summary>
    public void AnimationSound(string text)
    {
        if (text.Split(' ') is ["sound", var name])
            PlayUISound(name);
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

    /// <summary>Sets the ambient sound of the map; "" for silence. The sound starts once the map has loaded.</summary>
    public void SetAmbience(string sound)
    {
        var clip = sound == "" ? null : App.Sounds.Load(sound);
        if (clip == ambience.Clip)
            return;
        ambience.Stop();
        ambience.Clip = clip;
    }

    public void PlaySpinLoopSound() => spinLoop.Play();

    public void StopSpinLoopSound() => spinLoop.Pause();

    public bool IsSpinLoopSoundOn() => spinLoop.IsPlaying;

    public void FadeInSpinLoopSound(float speed, float delay = 0) => spinLoopFade.To(SpinLoopVolume, speed, delay);

    public void FadeOutSpinLoopSound(float speed, float delay = 0) => spinLoopFade.To(0, speed, delay);

    protected override void Init()
    {
        Object.KeepAcrossScenes = true;
        App.Scenes.Changed += OnSceneChanged;
        ApplySwitches();
    }

    protected override void OnDestroy()
    {
        App.Scenes.Changed -= OnSceneChanged;
        foreach (var source in (AudioSource[])[mapMusic, slotMusic, actMusic, spinLoop, ambience])
            source.Stop();
        base.OnDestroy();
    }

    void OnSceneChanged(string previous, string current)
    {
        ApplySwitches();
        if (current != SceneNames.Map)
            return;
        if (!music.IsPlaying)
            PlayGameMusic(map: true);
        if (previous == SceneNames.Splash)
            FadeInMusic(FirstFadeInSeconds);
    }

    void ApplySwitches()
    {
        bool sound = IsSoundOn();
        ui.Enabled = ad.Enabled = spinLoop.Enabled = sound;
        scene.Enabled = ambience.Enabled = sound && App.Scenes.Active == SceneNames.Map;
        PlayAmbient();
        bool wasOn = music.Enabled;
        mapMusic.Enabled = slotMusic.Enabled = actMusic.Enabled = IsMusicOn();
        if (!wasOn)
            music.Play();
    }

    void PlayAmbient()
    {
        if (music != mapMusic)
            ambience.Pause();
        else if (!ambience.IsPlaying)
            ambience.Play();
    }

    // Returns the source on which a sound can be heard. During an act, this is the ad source, because the other sources are silent. The sound then always
    // belongs to the act, because the player can see and tap nothing else.
    AudioSource GetAudibleSource(AudioSource usual) => adVolume > 0 ? usual : ad;

    AudioSource CreateLoop(string name, float volume = 0) =>
        new(App.Mixer)
        {
            Clip = App.Sounds.Load(name),
            Loop = true,
            Volume = volume,
            FadeSeconds = MusicFadeSeconds,
            DuckedBy = ui,
        };

    void Play(AudioSource source, string name, float volumeScale)
    {
        if (name == "" || !source.Enabled)
            return;
        var clip = App.Sounds.Load(name);
        switch (clip.Manner)
        {
            case Manner.Steady:
                source.PlayOneShot(clip, volumeScale);
                break;
            case Manner.Varied:
                source.PlayOneShot(clip, volumeScale * App.Random.Range(1 - VolumeVariation, 1), App.Random.Range(1 - PitchVariation, 1 + PitchVariation));
                break;
            case Manner.Climbing:
                var (rate, follows) = climb.Next(clip);
                source.PlayOneShot(clip, follows ? volumeScale * RepeatVolume : volumeScale, rate);
                break;
            case Manner.Solo:
                // A solo sound turns down the music. The music of the map and the machine reacts only to the ui source, and the music for acts only to the ad
                // source.
                var soloist = source == ad ? ad : ui;
                soloist.Clip = clip;
                soloist.Play();
                break;
        }
    }
}

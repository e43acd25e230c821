namespace Hopreel.Engine.Sound;

/// <summary>
/// Plays sounds: one main clip, which can be paused and looped, and at the same time several one-shots, which are clips that play once.
/// </summary>
public sealed class AudioSource(Mixer mixer)
{
    const int MaxOneShots = 24;

    /// <summary>Factor for the volume while <see cref="DuckedBy"/> plays.</summary>
    const float DuckedVolume = .45f;

    /// <summary>How fast the volume falls when <see cref="DuckedBy"/> starts: the seconds that a change from 1 to 0 would take.</summary>
    const float SecondsDown = .25f;

    /// <summary>How fast the volume rises when <see cref="DuckedBy"/> ends: the seconds that a change from 0 to 1 would take.</summary>
    const float SecondsUp = 1.5f;

    readonly List<Voice> shots = new(MaxOneShots + 1);
    Voice? main;
    float ducking = 1;
    bool enabled = true;

    /// <summary>The main clip. A change takes effect with the next call of <see cref="Play"/>.</summary>
    public Clip? Clip { get; set; }

    public bool Loop { get; set; }

    /// <summary>
    /// Seconds over which the clip fades out when it is stopped, paused or replaced, and fades in when it continues after a pause. A clip that loops also
    /// fades in when it starts.
    /// </summary>
    public float FadeSeconds { get; init; }

    /// <summary>0 is silent, 1 as loud as the clip; higher values are allowed. Changes are smoothed.</summary>
    public float Volume { get; set; } = 1;

    /// <summary>Another source. While its main clip is playing or paused, this source is turned down. Null: this source always keeps its volume.</summary>
    public AudioSource? DuckedBy { get; init; }

    /// <summary>Whether the source can play. Setting this to false ends everything that the source is playing.</summary>
    public bool Enabled
    {
        get => enabled;
        set
        {
            enabled = value;
            if (value)
                return;
            lock (mixer.Gate)
            {
                FadeOutClip();
                foreach (var shot in shots)
                    shot.IsEnding = true;
            }
        }
    }

    /// <summary>Whether the main clip is playing. One-shots do not count.</summary>
    public bool IsPlaying
    {
        get
        {
            lock (mixer.Gate)
                return main is { IsPaused: false };
        }
    }

    /// <summary>Plays the clip from the beginning, or continues it if it was paused.</summary>
    public void Play()
    {
        if (!enabled || Clip == null)
            return;
        lock (mixer.Gate)
        {
            if (main is { IsPaused: true } && main.Clip == Clip)
            {
                main.IsPaused = false;
                return;
            }
            FadeOutClip();
            main = new Voice(Clip, 1, fade: FadeSeconds) { Loop = Loop };
            mixer.Activate(this);
        }
    }

    public void Pause()
    {
        lock (mixer.Gate)
            if (main != null)
                main.IsPaused = true;
    }

    public void Stop()
    {
        lock (mixer.Gate)
            FadeOutClip();
    }

    /// <summary>Plays a clip once, in addition to everything else that this source plays.</summary>
    /// <param name="rate">Playing speed, which also changes the pitch: 2 is an octave higher.</param>
    public void PlayOneShot(Clip? clip, float volumeScale = 1, float rate = 1)
    {
        if (!enabled || clip == null)
            return;
        lock (mixer.Gate)
        {
            // Does not start a clip again that has only just begun, because ten coins that land together would then be ten times as loud.
            // The clip plays once, at the highest of the requested volumes.
            foreach (var shot in shots)
            {
                if (shot.Clip != clip || shot.IsEnding || !shot.HasJustBegun)
                    continue;
                shot.VolumeScale = Math.Max(shot.VolumeScale, volumeScale);
                return;
            }
            // If there are too many one-shots, ends the one with the least time left, because it is missed least.
            if (shots.Count >= MaxOneShots)
                shots.MinBy(shot => shot.IsEnding ? double.MaxValue : shot.SecondsLeft)!.IsEnding = true;
            shots.Add(new Voice(clip, volumeScale, rate));
            mixer.Activate(this);
        }
    }

    /// <summary>Ends all one-shots that play this clip.</summary>
    public void StopOneShots(Clip clip)
    {
        lock (mixer.Gate)
            foreach (var shot in shots)
                if (shot.Clip == clip)
                    shot.IsEnding = true;
    }

    /// <summary>Adds the next part of the sound to a stereo buffer. Returns false when nothing is left to play.</summary>
    internal bool Mix(Span<float> buffer)
    {
        float seconds = buffer.Length / 2f / Sound.Clip.SampleRate;
        ducking = DuckedBy?.main != null ? Math.Max(ducking - seconds / SecondsDown, DuckedVolume) : Math.Min(ducking + seconds / SecondsUp, 1);
        float volume = Volume * ducking;
        if (main != null && !main.Mix(buffer, volume))
            main = null;
        for (int i = shots.Count - 1; i >= 0; i--)
            if (!shots[i].Mix(buffer, volume))
                shots.RemoveAt(i);
        return main != null || shots.Count > 0;
    }

    /// <summary>Moves everything forward without sound. Returns false when nothing is left to play.</summary>
    internal bool Advance(int frames)
    {
        if (main != null && !main.Advance(frames))
            main = null;
        for (int i = shots.Count - 1; i >= 0; i--)
            if (!shots[i].Advance(frames))
                shots.RemoveAt(i);
        return main != null || shots.Count > 0;
    }

    // Moves the main clip to the one-shots, where it fades out, so that the next main clip can start at once.
    void FadeOutClip()
    {
        if (main == null)
            return;
        main.IsEnding = true;
        shots.Add(main);
        main = null;
    }
}

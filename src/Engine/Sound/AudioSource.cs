namespace Hopreel.Engine.Sound;

/// <summary>
/// Something that sounds: one clip that can be paused and looped, and beside it any number of overlapping one-shots.
/// </summary>
public sealed class AudioSource(Mixer mixer)
{
    const int MostShots = 24;

    /// <summary>How loud it still is behind a soloist, and the seconds from silence to full on its way there and back.</summary>
    const float Behind = .45f, SteppingBack = .25f, ComingForward = 1.5f;

    readonly List<Voice> shots = new(MostShots + 1);
    Voice? main;
    float nearness = 1;
    bool enabled = true;

    /// <summary>What <see cref="Play"/> plays. A change takes effect with the next call of it.</summary>
    public Clip? Clip { get; set; }

    public bool Loop { get; set; }

    /// <summary>Seconds in which the clip dies away when it is stopped, paused or replaced, and comes back where it was paused.</summary>
    public float Fade { get; init; }

    /// <summary>From 0; above 1 is louder than the clip. Changes glide.</summary>
    public float Volume { get; set; } = 1;

    /// <summary>While that one plays its clip, this one steps back.</summary>
    public AudioSource? Soloist { get; init; }

    /// <summary>Goes on, unheard.</summary>
    public bool Muted { get; set; }

    /// <summary>A source that is switched off ends all that it plays, and plays nothing new.</summary>
    public bool Enabled
    {
        get => enabled;
        set
        {
            enabled = value;
            if (value) return;
            lock (mixer.Gate)
            {
                LetGo();
                foreach (var shot in shots) shot.Ending = true;
            }
        }
    }

    /// <summary>Whether the clip is under way. One-shots do not count.</summary>
    public bool IsPlaying
    {
        get { lock (mixer.Gate) return main is { Paused: false }; }
    }

    /// <summary>Plays the clip: from where it was paused, otherwise from its beginning.</summary>
    public void Play()
    {
        if (!enabled || Clip == null) return;
        lock (mixer.Gate)
        {
            if (main is { Paused: true } && main.Clip == Clip)
            {
                main.Paused = false;
                return;
            }
            LetGo();
            main = new Voice(Clip, 1, fade: Fade) { Loop = Loop };
            mixer.Hear(this);
        }
    }

    public void Pause()
    {
        lock (mixer.Gate)
            if (main != null) main.Paused = true;
    }

    public void Stop()
    {
        lock (mixer.Gate) LetGo();
    }

    /// <summary>Plays a clip once, beside whatever else this source plays.</summary>
    /// <param name="rate">How fast, and thereby how high: 2 is an octave above the clip.</param>
    public void PlayOneShot(Clip? clip, float volumeScale = 1, float rate = 1)
    {
        if (!enabled || clip == null) return;
        lock (mixer.Gate)
        {
            // Ten coins that land together would not sound like ten, only ten times as loud.
            foreach (var shot in shots)
            {
                if (shot.Clip != clip || shot.Ending || !shot.HasJustBegun) continue;
                shot.Scale = Math.Max(shot.Scale, volumeScale);
                return;
            }
            // What is nearly over is missed least: a tick rather than a fanfare.
            if (shots.Count >= MostShots) shots.MinBy(shot => shot.Ending ? double.MaxValue : shot.Left)!.Ending = true;
            shots.Add(new Voice(clip, volumeScale, rate));
            mixer.Hear(this);
        }
    }

    /// <summary>Ends a clip wherever it plays as a one-shot.</summary>
    public void StopOneShots(Clip clip)
    {
        lock (mixer.Gate)
            foreach (var shot in shots)
                if (shot.Clip == clip) shot.Ending = true;
    }

    /// <summary>Adds the next stretch to a stereo buffer. False when nothing is left to play.</summary>
    internal bool Mix(Span<float> buffer)
    {
        float seconds = buffer.Length / 2f / Sound.Clip.Rate;
        nearness = Soloist?.main != null
            ? Math.Max(nearness - seconds / SteppingBack, Behind)
            : Math.Min(nearness + seconds / ComingForward, 1);
        float volume = Muted ? 0 : Volume * nearness;
        if (main != null && !main.Mix(buffer, volume)) main = null;
        for (int i = shots.Count - 1; i >= 0; i--)
            if (!shots[i].Mix(buffer, volume)) shots.RemoveAt(i);
        return main != null || shots.Count > 0;
    }

    /// <summary>Goes on unheard. False when nothing is left to play.</summary>
    internal bool Move(int frames)
    {
        if (main != null && !main.Move(frames)) main = null;
        for (int i = shots.Count - 1; i >= 0; i--)
            if (!shots[i].Move(frames)) shots.RemoveAt(i);
        return main != null || shots.Count > 0;
    }

    // What was playing fades among the one-shots, so that the next clip can start at once.
    void LetGo()
    {
        if (main == null) return;
        main.Ending = true;
        shots.Add(main);
        main = null;
    }
}

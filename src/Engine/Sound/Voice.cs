namespace Hopreel.Engine.Sound;

/// <summary>One clip being played, and how far it is.</summary>
/// <param name="rate">How fast it plays, and thereby how high: 2 is an octave above the clip.</param>
/// <param name="fade">Seconds in which it dies away when it is stopped or paused, and comes back.</param>
sealed class Voice(Clip clip, float scale, float rate = 1, float fade = 0)
{
    // Any change of loudness takes at least this long from silence to full, so that none clicks.
    const float GlideFrames = 400;

    const float FullScale = 1 / 32768f;

    readonly int take = clip.NextTake();
    double position;
    float gain = -1, presence = 1;

    public Clip Clip => clip;

    public float Scale { get; set; } = scale;

    /// <summary>What goes round and round has no beginning of its own, so it comes in as it comes back.</summary>
    public bool Loop
    {
        get;
        init
        {
            field = value;
            if (value) presence = 0;
        }
    }

    /// <summary>Stands still, and goes on from there.</summary>
    public bool Paused { get; set; }

    /// <summary>On its way out.</summary>
    public bool Ending { get; set; }

    public bool HasJustBegun => position < Clip.Rate / 50;

    /// <summary>Seconds until it ends by itself.</summary>
    public double Left => (clip.Frames - position) / rate / Clip.Rate;

    /// <summary>Adds the next frames to a stereo buffer. False when it is over.</summary>
    public bool Mix(Span<float> buffer, float volume)
    {
        bool leaving = Paused || Ending;
        if (leaving && gain <= 0) return !Ending;
        // A clip that is still being made starts late rather than without its beginning.
        if (!clip.TryGetTake(take, out var samples)) return true;

        int frames = buffer.Length / 2, length = samples.Length / 2;
        presence = Approach(presence, leaving ? 0 : 1, frames / (fade * Clip.Rate));
        float target = volume * Scale * presence;
        if (gain < 0) gain = target;
        float next = Approach(gain, target, frames / GlideFrames), slope = (next - gain) / frames;
        for (int i = 0; i < frames; i++)
        {
            if (position >= length)
            {
                if (!Loop || length == 0) return false;
                position -= length;
            }
            int at = (int)position, after = at + 1 < length ? at + 1 : Loop ? 0 : at;
            float between = (float)(position - at), now = (gain + slope * i) * FullScale;
            buffer[i * 2] += float.Lerp(samples[at * 2], samples[after * 2], between) * now;
            buffer[i * 2 + 1] += float.Lerp(samples[at * 2 + 1], samples[after * 2 + 1], between) * now;
            position += rate;
        }
        gain = next;
        return true;
    }

    /// <summary>Goes on without sounding. False when it is over.</summary>
    public bool Move(int frames)
    {
        if (Ending) return false;
        if (Paused) return true;
        presence = 1;
        position += frames * rate;
        if (position < clip.Frames) return true;
        if (!Loop || clip.Frames == 0) return false;
        position %= clip.Frames;
        return true;
    }

    static float Approach(float value, float target, float most) => value + Math.Clamp(target - value, -most, most);
}

namespace Hopreel.Engine.Sound;

/// <summary>One clip that is being played, and its position.</summary>
/// <param name="rate">Playing speed, which also changes the pitch: 2 is an octave higher.</param>
/// <param name="fade">
/// Seconds over which the clip fades out when it is stopped or paused, and fades in when it continues. A loop also fades in when it starts.
/// </param>
sealed class Voice(Clip clip, float scale, float rate = 1, float fade = 0)
{
    // The shortest time in frames for a change from silence to full volume. Faster changes would be heard as clicks.
    const float GlideFrames = 400;

    const float FullScale = 1 / 32768f;

    readonly int take = clip.NextTake();
    double position;

    // The volume at the end of the last block. -1 before the first block.
    float gain = -1;

    // Factor for the volume while the clip fades in or out: 0 is silent, 1 is fully faded in.
    float presence = 1;

    public Clip Clip => clip;

    public float VolumeScale { get; set; } = scale;

    /// <summary>Whether the clip repeats. A loop has no beginning of its own, so it fades in when it starts.</summary>
    public bool Loop
    {
        get;
        init
        {
            field = value;
            if (value)
                presence = 0;
        }
    }

    /// <summary>Whether the voice is paused. It continues from the same position.</summary>
    public bool IsPaused { get; set; }

    /// <summary>Whether the voice is fading out, to end for good.</summary>
    public bool IsEnding { get; set; }

    public bool HasJustBegun => position < Clip.SampleRate / 50;

    /// <summary>Seconds until the clip ends, if it does not repeat.</summary>
    public double SecondsLeft => (clip.Frames - position) / rate / Clip.SampleRate;

    /// <summary>Adds the next frames to a stereo buffer. Returns false when the voice has ended.</summary>
    public bool Mix(Span<float> buffer, float volume)
    {
        bool leaving = IsPaused || IsEnding;
        if (leaving && gain <= 0)
            return !IsEnding;
        // Waits while the clip's samples are being made, so that the clip starts late but from its beginning.
        if (!clip.TryGetTake(take, out var samples))
            return true;

        int frames = buffer.Length / 2,
            length = samples.Length / 2;
        presence = Approach(presence, leaving ? 0 : 1, frames / (fade * Clip.SampleRate));
        float target = volume * VolumeScale * presence;
        if (gain < 0)
            gain = target;
        float next = Approach(gain, target, frames / GlideFrames),
            slope = (next - gain) / frames;
        for (int i = 0; i < frames; i++)
        {
            if (position >= length)
            {
                if (!Loop || length == 0)
                    return false;
                position -= length;
            }
            int at = (int)position,
                after = at + 1 < length ? at + 1
                : Loop ? 0
                : at;
            float between = (float)(position - at),
                now = (gain + slope * i) * FullScale;
            buffer[i * 2] += float.Lerp(samples[at * 2], samples[after * 2], between) * now;
            buffer[i * 2 + 1] += float.Lerp(samples[at * 2 + 1], samples[after * 2 + 1], between) * now;
            position += rate;
        }
        gain = next;
        return true;
    }

    /// <summary>Moves the voice forward without sound. Returns false when it has ended.</summary>
    public bool Advance(int frames)
    {
        if (IsEnding)
            return false;
        if (IsPaused)
            return true;
        presence = 1;
        position += frames * rate;
        if (position < clip.Frames)
            return true;
        if (!Loop || clip.Frames == 0)
            return false;
        position %= clip.Frames;
        return true;
    }

    static float Approach(float value, float target, float maxChange) => value + Math.Clamp(target - value, -maxChange, maxChange);
}

namespace Hopreel.Engine.Sound;

/// <summary>One clip being played, and how far it is.</summary>
sealed class Voice(Clip clip, float scale)
{
    // Any change of loudness takes at least this long from silence to full, so that none clicks.
    const float GlideFrames = 400;

    const float FullScale = 1 / 32768f;

    int position;
    float gain = -1;

    public Clip Clip => clip;

    public float Scale { get; set; } = scale;

    public bool Loop { get; init; }

    /// <summary>Stands still, and goes on from there.</summary>
    public bool Paused { get; set; }

    /// <summary>On its way out.</summary>
    public bool Ending { get; set; }

    public bool HasJustBegun => position < Clip.Rate / 50;

    /// <summary>Adds the next frames to a stereo buffer. False when it is over.</summary>
    public bool Mix(Span<float> buffer, float volume)
    {
        float target = Paused || Ending ? 0 : volume * Scale;
        if (gain < 0) gain = target;
        if (gain == 0 && (Paused || Ending)) return !Ending;
        // A clip that is still being made starts late rather than without its beginning.
        if (clip.SamplesIfReady is not { } samples) return true;

        int frames = buffer.Length / 2;
        float most = frames / GlideFrames;
        float next = gain + Math.Clamp(target - gain, -most, most), slope = (next - gain) / frames;
        int at = position * 2;
        for (int i = 0; i < buffer.Length; i += 2)
        {
            if (at >= samples.Length)
            {
                if (!Loop || samples.Length == 0) return false;
                at = 0;
            }
            float now = (gain + slope * (i >> 1)) * FullScale;
            buffer[i] += samples[at] * now;
            buffer[i + 1] += samples[at + 1] * now;
            at += 2;
        }
        position = at / 2;
        gain = next;
        return true;
    }

    /// <summary>Goes on without sounding. False when it is over.</summary>
    public bool Move(int frames)
    {
        if (Ending) return false;
        if (Paused) return true;
        position += frames;
        if (position < clip.Frames) return true;
        if (!Loop || clip.Frames == 0) return false;
        position %= clip.Frames;
        return true;
    }
}

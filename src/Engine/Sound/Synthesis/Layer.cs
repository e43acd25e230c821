using System.Text.Json.Serialization;

namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>One of the sounds that make up an instrument: a raw sound, shaped by an envelope and by filters.</summary>
[JsonPolymorphic(TypeDiscriminatorPropertyName = "is")]
[JsonDerivedType(typeof(ToneLayer), "tone")]
[JsonDerivedType(typeof(StruckLayer), "struck")]
[JsonDerivedType(typeof(StringLayer), "string")]
[JsonDerivedType(typeof(NoiseLayer), "noise")]
abstract class Layer
{
    /// <summary>Number of frames between two updates of a filter's frequency, if the frequency changes during the note.</summary>
    protected const int FilterStep = 32;

    // The shortest fade in seconds at the beginning and end of a sound. Without it, the sound would click.
    const float MinFadeSeconds = .0008f;

    public Curve Volume { get; init; } = 1;

    /// <summary>Seconds by which the layer starts later than the note.</summary>
    public float Delay { get; init; }

    /// <summary>A fixed pitch in hertz, whatever the note. Null: the note's pitch.</summary>
    public float? Hertz { get; init; }

    /// <summary>Semitones by which the layer is higher than the note.</summary>
    public float Shift { get; init; }

    /// <summary>Seconds until the sound reaches its full volume.</summary>
    public float Attack { get; init; }

    /// <summary>Seconds over which the sound falls to <see cref="Sustain"/> after the attack. 0: full volume until the note ends.</summary>
    public float Decay { get; init; }

    /// <summary>The volume that the sound keeps after its decay, as a share of the full volume. 0: the sound fades out.</summary>
    public float Sustain { get; init; }

    /// <summary>Seconds over which the sound fades out when the note ends.</summary>
    public float Release { get; init; } = .08f;

    /// <summary>Whether the sound continues after the end of the note, until it has decayed.</summary>
    public bool Rings { get; init; }

    /// <summary>Frequency in hertz of a low-pass filter, which removes higher frequencies. Soft notes are filtered more.</summary>
    public Curve? Low { get; init; }

    /// <summary>Frequency in hertz of a high-pass filter, which removes lower frequencies.</summary>
    public Curve? High { get; init; }

    /// <summary>Returns how many seconds a note of this length can be heard, including the delay.</summary>
    public float AudibleSeconds(float length, float hertz)
    {
        float own = FadeOutSeconds(OwnHertz(hertz)),
            held = length + Release;
        return Delay + (Rings ? own : Math.Min(own, held));
    }

    /// <summary>Adds a note to a buffer, which must be long enough for it.</summary>
    public void AddTo(float[] buffer, float hertz, float length, float force)
    {
        int start = (int)(Delay * Clip.SampleRate),
            frames = Math.Min(buffer.Length - start, (int)((AudibleSeconds(length, hertz) - Delay) * Clip.SampleRate));
        if (frames <= 0)
            return;
        // Does not use the array pool, because the pool would keep up to 50 MB long after the last sound is rendered.
        var sound = new float[frames];
        Generate(sound, OwnHertz(hertz), force);
        // A soft note is not only quieter but also has fewer high frequencies.
        if (Low != null)
            ApplyFilter(sound, Low, .55f + .6f * force, (ref filter, sample) => filter.LowPass(sample));
        if (High != null)
            ApplyFilter(sound, High, 1, (ref filter, sample) => filter.HighPass(sample));
        Shape(sound, length);
        for (int i = 0; i < frames; i++)
            buffer[start + i] += sound[i];
    }

    /// <summary>Seconds until the sound has faded out by itself.</summary>
    protected virtual float FadeOutSeconds(float hertz) => Decay > 0 && Sustain == 0 ? Attack + Decay : float.PositiveInfinity;

    /// <summary>Fills an empty buffer with the raw sound.</summary>
    protected abstract void Generate(Span<float> sound, float hertz, float force);

    /// <summary>Returns the factor by which the volume changes in each frame, so that after this many seconds it is inaudible (a thousandth).</summary>
    static float FadePerFrame(float seconds) => MathF.Pow(.001f, 1 / (seconds * Clip.SampleRate));

    float OwnHertz(float hertz) => Hertz ?? hertz * MathF.Pow(2, Shift / 12);

    void Shape(Span<float> sound, float length)
    {
        float attack = Math.Max(Attack, MinFadeSeconds),
            level = 1,
            released = 1;
        float fade = Decay > 0 ? FadePerFrame(Decay) : 1,
            release = FadePerFrame(Math.Max(Release, MinFadeSeconds));
        int attackFrames = (int)(attack * Clip.SampleRate),
            held = Rings ? int.MaxValue : (int)(length * Clip.SampleRate);
        int edge = (int)(MinFadeSeconds * 3 * Clip.SampleRate);
        for (int i = 0; i < sound.Length; i++)
        {
            float now = i < attackFrames ? i / (float)attackFrames : Sustain + (1 - Sustain) * (level *= fade);
            if (i >= held)
                now *= released *= release;
            if (sound.Length - i < edge)
                now *= (sound.Length - i) / (float)edge;
            sound[i] *= now;
        }
        if (Volume.IsFixed)
        {
            float volume = Volume.At(0);
            for (int i = 0; i < sound.Length; i++)
                sound[i] *= volume;
        }
        else
            for (int i = 0; i < sound.Length; i++)
                sound[i] *= Volume.At(i / (float)Clip.SampleRate);
    }

    delegate float Pass(ref Filter filter, float sample);

    static void ApplyFilter(Span<float> sound, Curve hertz, float factor, Pass pass)
    {
        var filter = new Filter(hertz.At(0) * factor);
        for (int i = 0; i < sound.Length; i++)
        {
            if (i % FilterStep == 0 && !hertz.IsFixed)
                filter.SetFrequency(hertz.At(i / (float)Clip.SampleRate) * factor);
            sound[i] = pass(ref filter, sound[i]);
        }
    }
}

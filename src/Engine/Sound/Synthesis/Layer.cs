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
    const int FilterStep = 32;

    // The shortest fade in seconds at the beginning and end of a sound. Without it, the sound would click.
    const float ShortestEdge = .0008f;

    public Curve Volume { get; init; } = 1;

    /// <summary>Seconds by which the layer starts later than the note.</summary>
    public float Delay { get; init; }

    /// <summary>A fixed pitch in hertz, whatever the note. Null: the note's pitch.</summary>
    public float? Hertz { get; init; }

    /// <summary>Semitones by which the layer is higher than the note.</summary>
    public float Shift { get; init; }

    /// <summary>Seconds until the sound reaches its full volume.</summary>
    public float Attack { get; init; }

    /// <summary>Seconds over which the sound then fades out, or falls to <see cref="Sustain"/>. 0: it keeps its volume for as long as the note.</summary>
    public float Decay { get; init; }

    /// <summary>The volume that the sound keeps after its decay, as a share of the full volume.</summary>
    public float Sustain { get; init; }

    /// <summary>Seconds over which the sound fades out when the note ends.</summary>
    public float Release { get; init; } = .08f;

    /// <summary>Whether the sound continues after the end of the note, until it has decayed.</summary>
    public bool Rings { get; init; }

    /// <summary>Frequency in hertz of a low-pass filter, which removes what is above it. Soft notes are filtered more.</summary>
    public Curve? Low { get; init; }

    /// <summary>Frequency in hertz of a high-pass filter, which removes what is below it.</summary>
    public Curve? High { get; init; }

    /// <summary>Returns how many seconds a note of this length can be heard, including the delay.</summary>
    public float Sounding(float length, float hertz)
    {
        float own = OwnLength(Own(hertz)), held = length + Release;
        return Delay + (Rings ? own : Math.Min(own, held));
    }

    /// <summary>Adds a note to a buffer, which must be long enough for it.</summary>
    public void AddTo(float[] buffer, float hertz, float length, float force)
    {
        int start = (int)(Delay * Clip.Rate), frames = Math.Min(buffer.Length - start, (int)((Sounding(length, hertz) - Delay) * Clip.Rate));
        if (frames <= 0) return;
        // Not from the array pool, which would keep up to 50 MB long after the last sound is rendered.
        var sound = new float[frames];
        Make(sound, Own(hertz), force);
        // A soft note is not only quieter but also has fewer high frequencies.
        if (Low != null) Sweep(sound, Low, .55f + .6f * force, (ref filter, sample) => filter.Low(sample));
        if (High != null) Sweep(sound, High, 1, (ref filter, sample) => filter.High(sample));
        Shape(sound, length);
        for (int i = 0; i < frames; i++) buffer[start + i] += sound[i];
    }

    /// <summary>Seconds until the sound has faded out by itself.</summary>
    protected virtual float OwnLength(float hertz) => Decay > 0 && Sustain == 0 ? Attack + Decay : float.PositiveInfinity;

    /// <summary>Fills an empty buffer with the raw sound.</summary>
    protected abstract void Make(Span<float> sound, float hertz, float force);

    /// <summary>Returns the factor for each frame that lowers the volume to a thousandth, which is inaudible, in this many seconds.</summary>
    static float FadePerFrame(float seconds) => MathF.Pow(.001f, 1 / (seconds * Clip.Rate));

    float Own(float hertz) => Hertz ?? hertz * MathF.Pow(2, Shift / 12);

    void Shape(Span<float> sound, float length)
    {
        float attack = Math.Max(Attack, ShortestEdge), level = 1, released = 1;
        float fade = Decay > 0 ? FadePerFrame(Decay) : 1, release = FadePerFrame(Math.Max(Release, ShortestEdge));
        int attackFrames = (int)(attack * Clip.Rate), held = Rings ? int.MaxValue : (int)(length * Clip.Rate);
        int edge = (int)(ShortestEdge * 3 * Clip.Rate);
        for (int i = 0; i < sound.Length; i++)
        {
            float now = i < attackFrames ? i / (float)attackFrames : Sustain + (1 - Sustain) * (level *= fade);
            if (i >= held) now *= released *= release;
            if (sound.Length - i < edge) now *= (sound.Length - i) / (float)edge;
            sound[i] *= now;
        }
        if (Volume.IsFixed)
        {
            float volume = Volume.At(0);
            for (int i = 0; i < sound.Length; i++) sound[i] *= volume;
        }
        else
            for (int i = 0; i < sound.Length; i++) sound[i] *= Volume.At(i / (float)Clip.Rate);
    }

    delegate float Pass(ref Filter filter, float sample);

    static void Sweep(Span<float> sound, Curve hertz, float factor, Pass pass)
    {
        var filter = new Filter(hertz.At(0) * factor);
        for (int i = 0; i < sound.Length; i++)
        {
            if (i % FilterStep == 0 && !hertz.IsFixed) filter.Move(hertz.At(i / (float)Clip.Rate) * factor);
            sound[i] = pass(ref filter, sound[i]);
        }
    }
}

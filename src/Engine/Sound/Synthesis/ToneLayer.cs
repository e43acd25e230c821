namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>A sustained tone with overtones, like that of a pipe, a reed or a horn.</summary>
sealed class ToneLayer : Layer
{
    const int TableLength = 2048;

    // In hertz. Higher overtones are left out, because they would only hiss.
    const float MaxOvertoneHertz = 14000;

    // The strength of the other voices compared to the main one. Voices of equal strength, slightly out of tune, would periodically
    // cancel each other, and the note would throb.
    const float OtherVoiceStrength = .2f;

    /// <summary>The strength of the tone itself, and of each of its overtones in turn.</summary>
    public float[] Overtones { get; init; } = [1];

    /// <summary>Semitones by which the pitch differs from the note's.</summary>
    public Curve Slide { get; init; } = 0;

    /// <summary>Vibrato cycles per second.</summary>
    public float VibratoSpeed { get; init; } = 5.5f;

    /// <summary>Strength of the vibrato in semitones.</summary>
    public Curve Vibrato { get; init; } = 0;

    /// <summary>Number of voices that sound together, slightly out of tune with each other.</summary>
    public int Voices { get; init; } = 1;

    /// <summary>Semitones between the lowest and the highest of the voices.</summary>
    public float Spread { get; init; } = .12f;

    protected override void Generate(Span<float> sound, float hertz, float force)
    {
        var table = Table(hertz);
        float sum = 1 + (Voices - 1) * OtherVoiceStrength;
        for (int voice = 0; voice < Voices; voice++)
        {
            float off = Voices == 1 ? 0 : Spread * (voice / (Voices - 1f) - .5f);
            float phase = 0,
                step = 0,
                strength = (voice == Voices / 2 ? 1 : OtherVoiceStrength) / sum;
            for (int i = 0; i < sound.Length; i++)
            {
                if (i % 16 == 0)
                {
                    float time = i / (float)Clip.SampleRate;
                    float bend = off + Slide.At(time) + Vibrato.At(time) * MathF.Sin(MathF.Tau * VibratoSpeed * time + voice);
                    step = hertz * MathF.Pow(2, bend / 12) / Clip.SampleRate;
                }
                float at = phase * TableLength;
                int before = (int)at;
                sound[i] += (table[before] + (table[before + 1] - table[before]) * (at - before)) * strength;
                phase += step;
                phase -= (int)phase;
            }
        }
    }

    float[] Table(float hertz)
    {
        var table = new float[TableLength + 1];
        float sum = Overtones.Sum(Math.Abs);
        for (int n = 1; n <= Overtones.Length && (n == 1 || n * hertz < MaxOvertoneHertz); n++)
        {
            for (int i = 0; i <= TableLength; i++)
                table[i] += Overtones[n - 1] / sum * MathF.Sin(MathF.Tau * n * i / TableLength);
        }
        return table;
    }
}

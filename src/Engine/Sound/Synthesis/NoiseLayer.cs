namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>Breath, brushes, wind and the knock of a mallet.</summary>
sealed class NoiseLayer : Layer
{
    /// <summary>Keeps only what lies around a frequency in hertz.</summary>
    public Curve? Band { get; init; }

    /// <summary>How narrowly: 0.5 is a rush, 20 a whistle.</summary>
    public float Sharpness { get; init; } = 1;

    protected override void Make(Span<float> sound, float hertz, float force)
    {
        // Another force is another stroke, not the same one louder.
        uint state = BitConverter.SingleToUInt32Bits(force) * 2654435769 | 1;
        var filter = new Filter(Band?.At(0) ?? 1000, Sharpness);
        for (int i = 0; i < sound.Length; i++)
        {
            state ^= state << 13;
            state ^= state >> 17;
            state ^= state << 5;
            float sample = (int)state / (float)int.MaxValue;
            if (Band != null)
            {
                if (i % 32 == 0 && !Band.IsFixed) filter.Move(Band.At(i / (float)Clip.Rate), Sharpness);
                // A narrow band holds little of the noise, so it is raised to be as loud as a wide one.
                sample = filter.Band(sample) * MathF.Sqrt(1 + Sharpness);
            }
            sound[i] = sample;
        }
    }
}

namespace Hopreel.Engine.Sound.Synthesis;

/// <summary>Filtered noise, for breath, brushes, wind and the knock of a mallet.</summary>
sealed class NoiseLayer : Layer
{
    /// <summary>Frequency in hertz of a band-pass filter, which keeps only the frequencies around this one.</summary>
    public Curve? Band { get; init; }

    /// <summary>How narrow the band is: 0.5 sounds like a rush of air, 20 like a whistle.</summary>
    public float Sharpness { get; init; } = 1;

    protected override void Generate(Span<float> sound, float hertz, float force)
    {
        // The force is the seed of the noise, so that a harder stroke sounds different, not just louder.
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
                if (i % FilterStep == 0 && !Band.IsFixed)
                    filter.SetFrequency(Band.At(i / (float)Clip.SampleRate), Sharpness);
                // A narrow band contains little of the noise, so it is amplified to be as loud as a wide one.
                sample = filter.BandPass(sample) * MathF.Sqrt(1 + Sharpness);
            }
            sound[i] = sample;
        }
    }
}

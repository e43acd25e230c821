namespace Hopreel.Engine.Sound;

/// <summary>
/// Turns the volume down at loud moments, so smoothly that the sound is neither clipped nor distorted. The output is delayed by one
/// block, because the limiter must know the next block to turn the volume down in time.
/// </summary>
sealed class Limiter
{
    /// <summary>Length of a block in frames (2.7 ms).</summary>
    public const int BlockFrames = 128;

    /// <summary>The highest level of the output: 1.2 dB below full scale.</summary>
    public const float Ceiling = .87f;

    // How much the gain may rise in a block: from half to full volume in about a third of a second.
    const float Recovery = .5f * BlockFrames / (Clip.SampleRate * .35f);

    readonly float[] held = new float[BlockFrames * 2];
    float heldLimit = 1,
        gain = 1;

    /// <summary>Takes a block of stereo sound and replaces it by the previous block, limited.</summary>
    public void Process(Span<float> block)
    {
        float peak = 0;
        foreach (float sample in block)
            peak = Math.Max(peak, Math.Abs(sample));
        float limit = peak > Ceiling ? Ceiling / peak : 1;

        // The gain changes evenly within a block. At each edge it is low enough for the blocks on both sides.
        float next = Math.Min(Math.Min(heldLimit, limit), gain + Recovery);
        float slope = (next - gain) / block.Length;
        for (int i = 0; i < block.Length; i++)
        {
            float late = held[i] * (gain + slope * i);
            held[i] = block[i];
            block[i] = late;
        }
        gain = next;
        heldLimit = limit;
    }
}

namespace Hopreel.Engine.Sound;

/// <summary>
/// Turns loud moments down so smoothly that they neither clip nor distort. It looks one block ahead, so what comes out
/// is one block late.
/// </summary>
sealed class Limiter
{
    /// <summary>In frames: 2.7 ms.</summary>
    public const int Block = 128;

    /// <summary>The loudest that comes out: 1.2 dB below full.</summary>
    public const float Ceiling = .87f;

    // From half to full volume in about a third of a second.
    const float Recovery = .5f * Block / (Clip.Rate * .35f);

    readonly float[] held = new float[Block * 2];
    float heldLimit = 1, gain = 1;

    /// <summary>Takes one block of stereo sound and leaves the one before it in its place.</summary>
    public void Process(Span<float> block)
    {
        float peak = 0;
        foreach (float sample in block) peak = Math.Max(peak, Math.Abs(sample));
        float limit = peak > Ceiling ? Ceiling / peak : 1;

        // The gain runs straight from one block's edge to the next, and at both edges it suits the blocks on either side.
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

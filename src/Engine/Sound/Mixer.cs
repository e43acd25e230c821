namespace Hopreel.Engine.Sound;

/// <summary>
/// Mixes the sound of all sources. The game thread controls the sources; the sound device asks for the mix from its own thread.
/// Without a device, the sources move forward silently with the game's frames.
/// </summary>
public sealed class Mixer
{
    // Only the sources that are playing something.
    readonly List<AudioSource> sources = [];
    readonly Limiter limiter = new();
    float gain = 1;
    double owedFrames;

    internal Lock Gate { get; } = new();

    /// <summary>Whether a sound device asks for the mix, which also moves the sources forward.</summary>
    internal bool HasDevice { get; set; }

    /// <summary>Whether all sources are stopped and silent, for example while the program is minimised.</summary>
    public bool IsPaused { get; set; }

    /// <summary>Whether the sound has faded out after the sources were paused.</summary>
    internal bool IsSilent => IsPaused && gain == 0;

    /// <summary>Moves all sources forward by this time. Does nothing with a sound device or while paused. Must be called in every frame.</summary>
    public void Advance(float seconds)
    {
        if (HasDevice || IsPaused)
            return;
        owedFrames += seconds * (double)Clip.SampleRate;
        int frames = (int)owedFrames;
        owedFrames -= frames;
        lock (Gate)
            for (int i = sources.Count - 1; i >= 0; i--)
                if (!sources[i].Advance(frames))
                    sources.RemoveAt(i);
    }

    /// <summary>
    /// Writes the next part of the mix, with left and right alternating. The buffer's length must be a multiple of
    /// <see cref="Limiter.BlockFrames"/> frames. All samples are between -1 and 1.
    /// </summary>
    public void Mix(Span<float> buffer)
    {
        for (int at = 0; at < buffer.Length; at += Limiter.BlockFrames * 2)
            MixBlock(buffer.Slice(at, Limiter.BlockFrames * 2));
    }

    /// <summary>Adds a source that begins to play. The caller must hold <see cref="Gate"/>.</summary>
    internal void Activate(AudioSource source)
    {
        if (!sources.Contains(source))
            sources.Add(source);
    }

    void MixBlock(Span<float> block)
    {
        block.Clear();
        float next = IsPaused ? 0 : 1;
        if (gain > 0 || next > 0)
        {
            lock (Gate)
                for (int i = sources.Count - 1; i >= 0; i--)
                    if (!sources[i].Mix(block))
                        sources.RemoveAt(i);
            next = gain + Math.Clamp(next - gain, -.25f, .25f);
            float slope = (next - gain) / block.Length;
            for (int i = 0; i < block.Length; i++)
                block[i] *= gain + slope * i;
            gain = next;
        }
        limiter.Process(block);
    }
}

namespace Hopreel.Engine.Sound;

/// <summary>
/// Adds up all sources. The game thread sets them; a device asks for the sum from its own thread.
/// Without a device, time moves them on unheard.
/// </summary>
public sealed class Mixer
{
    // Those that have something to play.
    readonly List<AudioSource> sources = [];
    readonly Limiter limiter = new();
    float gain = 1;
    double owedFrames;

    internal Lock Gate { get; } = new();

    /// <summary>Whether a device asks for sound, and thereby moves the sources.</summary>
    internal bool HasDevice { get; set; }

    /// <summary>The volume of everything.</summary>
    public float Volume { get; set; } = 1;

    /// <summary>Everything stands still and is silent, as while the program is minimised.</summary>
    public bool Paused { get; set; }

    /// <summary>Call it each frame: without a device, it moves all sources on by that time. With one, it does nothing.</summary>
    public void Advance(float seconds)
    {
        if (HasDevice || Paused) return;
        owedFrames += seconds * (double)Clip.Rate;
        int frames = (int)owedFrames;
        owedFrames -= frames;
        lock (Gate)
            for (int i = sources.Count - 1; i >= 0; i--)
                if (!sources[i].Move(frames)) sources.RemoveAt(i);
    }

    /// <summary>
    /// Writes the next stretch of sound: left and right in turn, in whole blocks of <see cref="Limiter.Block"/> frames.
    /// It never leaves the range from -1 to 1.
    /// </summary>
    public void Mix(Span<float> buffer)
    {
        for (int at = 0; at < buffer.Length; at += Limiter.Block * 2) MixBlock(buffer.Slice(at, Limiter.Block * 2));
    }

    /// <summary>Call it inside the gate, when a source begins to play.</summary>
    internal void Hear(AudioSource source)
    {
        if (!sources.Contains(source)) sources.Add(source);
    }

    void MixBlock(Span<float> block)
    {
        block.Clear();
        float next = Paused ? 0 : Volume;
        if (gain > 0 || next > 0)
        {
            lock (Gate)
                for (int i = sources.Count - 1; i >= 0; i--)
                    if (!sources[i].Mix(block)) sources.RemoveAt(i);
            next = gain + Math.Clamp(next - gain, -.25f, .25f);
            float slope = (next - gain) / block.Length;
            for (int i = 0; i < block.Length; i++) block[i] *= gain + slope * i;
            gain = next;
        }
        limiter.Process(block);
    }
}

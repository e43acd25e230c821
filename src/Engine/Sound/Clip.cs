namespace Hopreel.Engine.Sound;

/// <summary>
/// A piece of sound by name. It can be handed about and played at once; its samples are made on a worker thread
/// when it is first heard, or earlier by <see cref="Preload"/>.
/// </summary>
public sealed class Clip : IThreadPoolWorkItem
{
    /// <summary>Frames a second. A frame is one sample for the left and one for the right.</summary>
    public const int Rate = 48000;

    readonly Lazy<int> frames;
    readonly Lazy<short[]> samples;
    volatile short[]? ready;
    int asked;

    /// <param name="frames">Tells how long the samples will be, without making them.</param>
    /// <param name="render">Makes the samples: left and right in turn.</param>
    internal Clip(string name, Func<int> frames, Func<short[]> render)
    {
        Name = name;
        this.frames = new(frames);
        samples = new(render);
    }

    public Clip(string name, short[] samples) : this(name, () => samples.Length / 2, () => samples) => ready = samples;

    public string Name { get; }

    /// <summary>In seconds.</summary>
    public float Length => Frames / (float)Rate;

    /// <summary>Left and right in turn. Waits until they are made.</summary>
    public ReadOnlySpan<short> Samples => ready ??= samples.Value;

    internal int Frames => frames.Value;

    /// <summary>The samples if they are there; otherwise asks for them and gives null.</summary>
    internal short[]? SamplesIfReady
    {
        get
        {
            if (ready == null) Preload();
            return ready;
        }
    }

    /// <summary>Makes the samples on a worker thread, unless that was done before.</summary>
    public void Preload()
    {
        if (Interlocked.Exchange(ref asked, 1) == 0) ThreadPool.UnsafeQueueUserWorkItem(this, preferLocal: false);
    }

    internal void Make() => ready ??= samples.Value;

    void IThreadPoolWorkItem.Execute() => Make();

    public override string ToString() => Name;
}

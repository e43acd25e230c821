namespace Hopreel.Engine.Sound;

/// <summary>
/// A sound with a name. Its samples are made on a worker thread when the clip is first played, or earlier by <see cref="Preload"/>,
/// so playing a clip never waits for them. A clip may have several takes (variants), which are played in turn.
/// </summary>
public sealed class Clip : IThreadPoolWorkItem
{
    /// <summary>Frames per second. A frame is one sample for the left and one for the right channel.</summary>
    public const int SampleRate = 48000;

    readonly Lazy<(int Frames, Manner Manner)> properties;
    readonly Lazy<ReadOnlyMemory<short>> samples;
    int isRequested,
        takesPlayed;

    /// <param name="properties">Returns the length of a take and how it is to be played, without making the samples.</param>
    /// <param name="render">Makes the samples of all takes, one take after another, with left and right alternating.</param>
    internal Clip(string name, Func<(int Frames, Manner Manner)> properties, Func<ReadOnlyMemory<short>> render)
    {
        Name = name;
        this.properties = new(properties);
        samples = new(render);
    }

    public Clip(string name, short[] samples)
        : this(name, () => (samples.Length / 2, Manner.Steady), () => samples) => MakeSamples();

    public string Name { get; }

    public Manner Manner => properties.Value.Manner;

    /// <summary>Length of a take in seconds.</summary>
    public float Length => Frames / (float)SampleRate;

    /// <summary>The samples of all takes, with left and right alternating. Blocks until they are made.</summary>
    public ReadOnlySpan<short> Samples => samples.Value.Span;

    internal int Frames => properties.Value.Frames;

    /// <summary>Returns the number of the take to play next.</summary>
    internal int NextTake() => takesPlayed++;

    /// <summary>Gets the samples of a take. If the samples do not exist yet, starts to make them and returns false.</summary>
    internal bool TryGetTake(int number, out ReadOnlySpan<short> take)
    {
        take = default;
        if (!samples.IsValueCreated)
        {
            Preload();
            return false;
        }
        if (Samples.IsEmpty)
            return true;
        int length = Frames * 2;
        take = Samples.Slice(number % (Samples.Length / length) * length, length);
        return true;
    }

    /// <summary>Starts to make the samples on a worker thread. Only the first call has an effect.</summary>
    public void Preload()
    {
        if (Interlocked.Exchange(ref isRequested, 1) == 0)
            ThreadPool.UnsafeQueueUserWorkItem(this, preferLocal: false);
    }

    internal void MakeSamples() => _ = samples.Value;

    void IThreadPoolWorkItem.Execute() => MakeSamples();

    public override string ToString() => Name;
}

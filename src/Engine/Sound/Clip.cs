namespace Hopreel.Engine.Sound;

/// <summary>
/// A piece of sound by name. It can be handed about and played at once; its samples are made on a worker thread
/// when it is first heard, or earlier by <see cref="Preload"/>. It may hold several takes, which are heard in turn.
/// </summary>
public sealed class Clip : IThreadPoolWorkItem
{
    /// <summary>Frames a second. A frame is one sample for the left and one for the right.</summary>
    public const int Rate = 48000;

    readonly Lazy<(int Frames, Manner Manner)> nature;
    readonly Lazy<ReadOnlyMemory<short>> samples;
    int asked, taken;

    /// <param name="nature">Tells how long a take will be and how to play it, without making the samples.</param>
    /// <param name="render">Makes the samples: left and right in turn, one take behind the other.</param>
    internal Clip(string name, Func<(int Frames, Manner Manner)> nature, Func<ReadOnlyMemory<short>> render)
    {
        Name = name;
        this.nature = new(nature);
        samples = new(render);
    }

    public Clip(string name, short[] samples) : this(name, () => (samples.Length / 2, Manner.Steady), () => samples) => Make();

    public string Name { get; }

    public Manner Manner => nature.Value.Manner;

    /// <summary>In seconds.</summary>
    public float Length => Frames / (float)Rate;

    /// <summary>Of all takes, left and right in turn. Waits until they are made.</summary>
    public ReadOnlySpan<short> Samples => samples.Value.Span;

    internal int Frames => nature.Value.Frames;

    /// <summary>The number of the take to play now.</summary>
    internal int NextTake() => taken++;

    /// <summary>The samples of a take. While they are not there, it asks for them and answers false.</summary>
    internal bool TryGetTake(int number, out ReadOnlySpan<short> take)
    {
        take = default;
        if (!samples.IsValueCreated)
        {
            Preload();
            return false;
        }
        if (Samples.IsEmpty) return true;
        int length = Frames * 2;
        take = Samples.Slice(number % (Samples.Length / length) * length, length);
        return true;
    }

    /// <summary>Makes the samples on a worker thread, unless that was done before.</summary>
    public void Preload()
    {
        if (Interlocked.Exchange(ref asked, 1) == 0) ThreadPool.UnsafeQueueUserWorkItem(this, preferLocal: false);
    }

    internal void Make() => _ = samples.Value;

    void IThreadPoolWorkItem.Execute() => Make();

    public override string ToString() => Name;
}

namespace Hopreel.Engine.Drawing;

/// <summary>The progress of pictures that are being drawn on worker threads.</summary>
public sealed class PicturesLoading : IPending
{
    readonly int count;
    int done;

    internal PicturesLoading(string[] names, Action<string> draw)
    {
        count = names.Length;
        // Leaves one processor core to the game thread.
        var workers = new ParallelOptions { MaxDegreeOfParallelism = Math.Max(1, Environment.ProcessorCount - 1) };
        if (count > 0)
            Task.Run(() =>
            {
                Parallel.ForEach(names, workers, name =>
                {
                    draw(name);
                    Interlocked.Increment(ref done);
                });
                Memory.ReturnUnused();
            });
    }

    /// <summary>From 0 to 1.</summary>
    public float Progress => count == 0 ? 1 : Volatile.Read(ref done) / (float)count;

    public bool IsDone => Volatile.Read(ref done) == count;
}

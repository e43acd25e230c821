namespace Hopreel.Tests.Engine;

/// <summary>Measures how much memory code allocates.</summary>
static class Garbage
{
    /// <summary>Bytes that a call allocates on this thread: the lowest of five runs, as a garbage collection caused by other tests can add some.</summary>
    public static long Of(Action call) =>
        Enumerable
            .Range(0, 5)
            .Min(_ =>
            {
                long before = GC.GetAllocatedBytesForCurrentThread();
                call();
                return GC.GetAllocatedBytesForCurrentThread() - before;
            });
}

namespace Hopreel.Tests.Engine;

/// <summary>Measures how much memory code allocates.</summary>
static class Allocations
{
    /// <summary>
    /// Returns the bytes that a call allocates on this thread: the lowest of five runs, because a garbage collection caused by other tests can add some.
    /// </summary>
    public static long CountBytes(Action call) =>
        Enumerable
            .Range(0, 5)
            .Min(_ =>
            {
                long before = GC.GetAllocatedBytesForCurrentThread();
                call();
                return GC.GetAllocatedBytesForCurrentThread() - before;
            });
}

namespace Hopreel.Tests.Engine;

/// <summary>What code takes of the memory.</summary>
static class Garbage
{
    /// <summary>The bytes that a call takes on this thread. A collection that other tests cause in the middle adds some, so the least of a few counts.</summary>
    public static long Of(Action call) => Enumerable.Range(0, 5).Min(_ =>
    {
        long before = GC.GetAllocatedBytesForCurrentThread();
        call();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    });
}

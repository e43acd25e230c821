using System.Runtime.InteropServices;

namespace Hopreel.Engine;

/// <summary>Gives memory back to the system. Neither the collector nor the C library does so by itself, as long as the game needs hardly any new memory.</summary>
static unsafe class Memory
{
    const long Much = 16 << 20;

    /// <summary>
    /// Call it when pictures have been drawn or sounds made for the first time, which leaves behind much more than their results
    /// take. Stops the game for some milliseconds, but only if it pays. Not for the game thread.
    /// </summary>
    public static void SweepUp()
    {
        // What was collected a moment ago is no object any more, but the collector still holds its room.
        if (GC.GetGCMemoryInfo().TotalCommittedBytes < Much) return;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        // The drawing library's part of what was collected is only freed by them.
        GC.WaitForPendingFinalizers();
        ReturnFreed();
    }

    /// <summary>The C library's small blocks. That takes a few milliseconds.</summary>
    public static void ReturnFreed()
    {
        var trim = (delegate* unmanaged[Cdecl]<nint, int>)InLibrary("malloc_trim");
        if (trim != null) trim(0);
    }

    /// <summary>
    /// The C library gives large blocks back to the system as soon as they are free, but what it takes for large grows with every one of
    /// them unless it is set.
    /// </summary>
    public static void SetLargeBlocks()
    {
        const int largeBlocks = -3, bytes = 128 << 10;
        var set = (delegate* unmanaged[Cdecl]<int, int, int>)InLibrary("mallopt");
        if (set != null) set(largeBlocks, bytes);
    }

    /// <summary>What lies in a file mapped into memory leaves it. Looked at again, it comes back from there.</summary>
    public static void LeaveToFile(nint start, long length)
    {
        const int notNeeded = 4;
        if (OperatingSystem.IsLinux()) _ = Advise(start, (nint)length, notNeeded);
    }

    [DllImport("libc", EntryPoint = "madvise")]
    static extern int Advise(nint start, nint length, int advice);

    static nint InLibrary(string function) =>
        OperatingSystem.IsLinux() && NativeLibrary.TryLoad("libc.so.6", out nint library) && NativeLibrary.TryGetExport(library, function, out nint found) ? found : 0;
}

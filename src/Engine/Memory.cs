using System.Runtime.InteropServices;

namespace Hopreel.Engine;

/// <summary>
/// Returns unused memory to the operating system. Neither the garbage collector nor the C library does so by itself while the game allocates hardly anything.
/// </summary>
static unsafe class Memory
{
    // Bytes of managed memory from which a full collection is worth the pause.
    const long MinBytesToCollect = 16 << 20;

    /// <summary>
    /// Call this after pictures have been drawn or sounds generated for the first time: the temporary data takes much more memory than
    /// the results. Pauses the game for some milliseconds, but only if much can be freed. Must not be called on the game thread.
    /// </summary>
    public static void ReturnUnused()
    {
        // Checks the committed memory, not the size of the objects: the garbage collector holds on to the memory of collected objects.
        if (GC.GetGCMemoryInfo().TotalCommittedBytes < MinBytesToCollect)
            return;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        // Skia's native memory is freed only by the finalizers of the collected objects.
        GC.WaitForPendingFinalizers();
        TrimNativeHeap();
    }

    /// <summary>Returns the C library's unused small blocks to the system. Takes a few milliseconds. Linux only.</summary>
    public static void TrimNativeHeap()
    {
        var trim = (delegate* unmanaged[Cdecl]<nint, int>)FindLibcFunction("malloc_trim");
        if (trim != null)
            trim(0);
    }

    /// <summary>
    /// Fixes the size from which the C library returns a freed block to the system at once. Otherwise that size (glibc's mmap threshold)
    /// grows with every larger block that is freed. Linux only.
    /// </summary>
    public static void FixMmapThreshold()
    {
        const int mmapThreshold = -3,
            bytes = 128 << 10;
        var set = (delegate* unmanaged[Cdecl]<int, int, int>)FindLibcFunction("mallopt");
        if (set != null)
            set(mmapThreshold, bytes);
    }

    /// <summary>Drops the pages of a memory-mapped file from memory. They are read from the file again when they are needed. Linux only.</summary>
    public static void ReleaseMappedPages(nint start, long length)
    {
        const int notNeeded = 4;
        if (OperatingSystem.IsLinux())
            _ = Advise(start, (nint)length, notNeeded);
    }

    [DllImport("libc", EntryPoint = "madvise")]
    static extern int Advise(nint start, nint length, int advice);

    static nint FindLibcFunction(string function) =>
        OperatingSystem.IsLinux() && NativeLibrary.TryLoad("libc.so.6", out nint library) && NativeLibrary.TryGetExport(library, function, out nint found)
            ? found
            : 0;
}

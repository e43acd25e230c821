using System.Runtime.InteropServices;

namespace Hopreel.Engine;

/// <summary>
/// Returns unused memory to the operating system. The garbage collector and the C library would keep that memory while the game allocates little.
/// </summary>
static unsafe class Memory
{
    // Bytes of managed memory from which a full collection is worth the pause.
    const long MinBytesToCollect = 16 << 20;

    /// <summary>
    /// Collects garbage and returns the freed memory to the system. Call this method after pictures have been drawn or sounds generated for the
    /// first time, because the temporary data takes much more memory than the results. Pauses the game for some milliseconds, but does nothing
    /// if .NET uses less than 16 MB. Must not be called on the game thread.
    /// </summary>
    public static void ReturnUnused()
    {
        // Checks the committed memory, not the size of the objects, because the garbage collector keeps the memory of collected objects.
        if (GC.GetGCMemoryInfo().TotalCommittedBytes < MinBytesToCollect)
            return;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        // Waits for the finalizers of the collected objects, because only these free Skia's native memory.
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
    /// Makes the C library return every freed block of at least 128 KB to the system at once. By default, glibc raises this limit (its mmap
    /// threshold) whenever a larger block is freed, and then keeps the memory of freed blocks below the new limit. Linux only.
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

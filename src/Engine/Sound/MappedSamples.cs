using System.Buffers;
using System.IO.MemoryMappedFiles;
using System.Runtime.InteropServices;
using Microsoft.Win32.SafeHandles;

namespace Hopreel.Engine.Sound;

/// <summary>Samples that stay in their file: the system reads what is played, and drops it when memory runs short.</summary>
sealed unsafe class MappedSamples : MemoryManager<short>
{
    /// <summary>How often the samples are asked for in some seconds of playing.</summary>
    const int OftenAsked = 4096;

    readonly MemoryMappedViewAccessor view;
    readonly int count;
    readonly short* start;
    int asked;

    /// <param name="skipped">Bytes before the first sample.</param>
    public MappedSamples(FileStream file, int skipped, int count)
    {
        using var mapped = MemoryMappedFile.CreateFromFile(file, null, 0, MemoryMappedFileAccess.Read, HandleInheritability.None, leaveOpen: true);
        view = mapped.CreateViewAccessor(0, 0, MemoryMappedFileAccess.Read);
        this.count = count;
        start = (short*)((byte*)view.SafeMemoryMappedViewHandle.DangerousGetHandle() + skipped);
    }

    public override Span<short> GetSpan()
    {
        if (++asked % OftenAsked == 0 && OperatingSystem.IsLinux()) ForgetPlayed();
        return new(start, count);
    }

    public override MemoryHandle Pin(int elementIndex = 0) => new(start + elementIndex);

    public override void Unpin() { }

    protected override void Dispose(bool disposing) => view.Dispose();

    // Otherwise music that was heard once counts as the program's memory for good.
    void ForgetPlayed()
    {
        const int notNeeded = 4;
        _ = Advise(view.SafeMemoryMappedViewHandle, view.SafeMemoryMappedViewHandle.ByteLength, notNeeded);
    }

    [DllImport("libc", EntryPoint = "madvise")]
    static extern int Advise(SafeMemoryMappedViewHandle start, ulong length, int advice);
}

using System.Buffers;
using System.IO.MemoryMappedFiles;

namespace Hopreel.Engine.Sound;

/// <summary>Samples in a memory-mapped file. The system loads the parts that are played, and drops them when memory runs short.</summary>
sealed unsafe class MappedSamples : MemoryManager<short>
{
    /// <summary>Number of calls of <see cref="GetSpan"/> after which memory is released: some seconds of playing.</summary>
    const int CallsPerRelease = 4096;

    readonly MemoryMappedViewAccessor view;
    readonly int count;
    readonly short* start;
    int calls;

    /// <param name="headerBytes">Number of bytes before the first sample.</param>
    public MappedSamples(FileStream file, int headerBytes, int count)
    {
        using var mapped = MemoryMappedFile.CreateFromFile(file, null, 0, MemoryMappedFileAccess.Read, HandleInheritability.None, leaveOpen: true);
        view = mapped.CreateViewAccessor(0, 0, MemoryMappedFileAccess.Read);
        this.count = count;
        start = (short*)((byte*)view.SafeMemoryMappedViewHandle.DangerousGetHandle() + headerBytes);
    }

    public override Span<short> GetSpan()
    {
        // Lets the system drop the loaded parts of the file. Otherwise Linux counts music that was played once as this program's memory for good.
        if (++calls % CallsPerRelease == 0)
            Engine.Memory.ReleaseMappedPages(view.SafeMemoryMappedViewHandle.DangerousGetHandle(), (long)view.SafeMemoryMappedViewHandle.ByteLength);
        return new(start, count);
    }

    public override MemoryHandle Pin(int elementIndex = 0) => new(start + elementIndex);

    public override void Unpin() { }

    protected override void Dispose(bool disposing) => view.Dispose();
}

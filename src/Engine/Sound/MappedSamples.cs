using System.Buffers;
using System.IO.MemoryMappedFiles;

namespace Hopreel.Engine.Sound;

/// <summary>Samples that stay in their file: the system reads what is played, and drops it when memory runs short.</summary>
sealed unsafe class MappedSamples : MemoryManager<short>
{
    readonly MemoryMappedViewAccessor view;
    readonly int count;
    readonly short* start;

    /// <param name="skipped">Bytes before the first sample.</param>
    public MappedSamples(FileStream file, int skipped, int count)
    {
        using var mapped = MemoryMappedFile.CreateFromFile(file, null, 0, MemoryMappedFileAccess.Read, HandleInheritability.None, leaveOpen: true);
        view = mapped.CreateViewAccessor(0, 0, MemoryMappedFileAccess.Read);
        this.count = count;
        start = (short*)((byte*)view.SafeMemoryMappedViewHandle.DangerousGetHandle() + skipped);
    }

    public override Span<short> GetSpan() => new(start, count);

    public override MemoryHandle Pin(int elementIndex = 0) => new(start + elementIndex);

    public override void Unpin() { }

    protected override void Dispose(bool disposing) => view.Dispose();
}

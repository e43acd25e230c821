namespace Hopreel.Engine.Storage;

/// <summary>
/// The few file operations that stored data goes through, one step each. A test derives from it
/// to fail or to stop at any of them, as a full disk or a crash would.
/// </summary>
public class Disk
{
    static readonly PerRun<Disk> current = new(() => new Disk());

    public static Disk Current
    {
        get => current.Value;
        set => current.Value = value;
    }

    /// <summary>The whole content, or null when there is no such file.</summary>
    public virtual byte[]? Read(string path) => File.Exists(path) ? File.ReadAllBytes(path) : null;

    /// <param name="flush">Waits until the content is on the disk itself: slow, and safe against a power cut.</param>
    public virtual void Write(string path, ReadOnlySpan<byte> content, bool flush)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        using var stream = new FileStream(path, FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0);
        stream.Write(content);
        if (flush) stream.Flush(flushToDisk: true);
    }

    /// <summary>Puts a file in the place of another, whose content becomes the copy. The place is never empty meanwhile.</summary>
    public virtual void Replace(string path, string place, string copy) => File.Replace(path, place, copy);

    public virtual void Move(string path, string place) => File.Move(path, place, overwrite: true);

    public virtual void Delete(string path) => File.Delete(path);
}

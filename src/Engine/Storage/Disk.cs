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

    /// <summary>The whole content, or null when there is no such file. One that is there and cannot be read fails.</summary>
    public virtual byte[]? Read(string path)
    {
        try { return File.ReadAllBytes(path); }
        catch (Exception e) when (e is FileNotFoundException or DirectoryNotFoundException) { return null; }
    }

    /// <param name="time">When it was written, as the file will tell: unless the disk has its own mind about that.</param>
    /// <param name="flush">Waits until the content is on the disk itself: slow, and safe against a power cut.</param>
    public virtual void Write(string path, ReadOnlySpan<byte> content, DateTime time, bool flush)
    {
        using var stream = Create(path);
        stream.Write(content);
        try { File.SetLastWriteTimeUtc(stream.SafeFileHandle, time); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
        if (flush) stream.Flush(flushToDisk: true);
    }

    /// <summary>A new file, or an old one emptied, to be written bit by bit: each write is safe from a kill as soon as it returns.</summary>
    public virtual FileStream Create(string path)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write, BufferSize = 0 };
        // What is stored is the player's own business.
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        return new(path, options);
    }

    /// <summary>Puts a file in the place of another. The place is never empty meanwhile.</summary>
    public virtual void Move(string path, string place) => File.Move(path, place, overwrite: true);

    public virtual void Delete(string path) => File.Delete(path);
}

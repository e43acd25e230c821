namespace Hopreel.Engine.Storage;

/// <summary>
/// The file operations that are used to store data. Tests derive from this class to simulate a full disk or a crash
/// during any of these operations.
/// </summary>
public class Disk
{
    static readonly PerRun<Disk> current = new(() => new Disk());

    public static Disk Current
    {
        get => current.Value;
        set => current.Value = value;
    }

    /// <summary>Returns the whole content of a file, or null if it does not exist. Throws if it exists but cannot be read.</summary>
    public virtual byte[]? Read(string path)
    {
        try
        {
            return File.ReadAllBytes(path);
        }
        catch (Exception e) when (e is FileNotFoundException or DirectoryNotFoundException)
        {
            return null;
        }
    }

    /// <param name="time">The file's new modification time. Ignored if the file system refuses to set it.</param>
    /// <param name="flush">Whether to wait until the content is on the disk itself. Slow, but safe against power loss.</param>
    public virtual void Write(string path, ReadOnlySpan<byte> content, DateTime time, bool flush)
    {
        using var stream = Create(path);
        stream.Write(content);
        try
        {
            File.SetLastWriteTimeUtc(stream.SafeFileHandle, time);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
        if (flush)
            stream.Flush(flushToDisk: true);
    }

    /// <summary>Creates or empties a file for writing in several steps. Each write survives a crash of the program as soon as it returns.</summary>
    public virtual FileStream Create(string path)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var options = new FileStreamOptions
        {
            Mode = FileMode.Create,
            Access = FileAccess.Write,
            BufferSize = 0,
        };
        // Only the player's own account may read the stored data.
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        return new(path, options);
    }

    /// <summary>Moves a file and replaces the one at the new path in a single step, so that the new path is never without a file.</summary>
    public virtual void Move(string path, string newPath) => TryPatiently(() => File.Move(path, newPath, overwrite: true));

    public virtual void Delete(string path) => TryPatiently(() => File.Delete(path));

    static void TryPatiently(Action change)
    {
        for (int tries = 1; ; tries++)
        {
            try
            {
                change();
                return;
            }
            // Windows moves, replaces and deletes no file that another program has open, such as a virus scanner. Tries again for about a tenth of a second.
            catch (Exception e) when (OperatingSystem.IsWindows() && tries < 10 && e is IOException or UnauthorizedAccessException)
            {
                Thread.Sleep(10);
            }
        }
    }
}

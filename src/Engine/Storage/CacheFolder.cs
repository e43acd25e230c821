using System.Runtime;

namespace Hopreel.Engine.Storage;

/// <summary>Writes and cleans up cached files, which can be made again at any time. Files that have not been used for 60 days are deleted.</summary>
public static class CacheFolder
{
    /// <summary>Disk space in bytes that the cache leaves free, because the player's saved game needs room too.</summary>
    const long MinFreeBytes = 100 << 20;

    static readonly TimeSpan MaxUnusedTime = TimeSpan.FromDays(60),
        MarkInterval = TimeSpan.FromDays(7);

    /// <summary>
    /// Compiles the methods that the last run of the program needed, on another thread and before they are called. Records the methods
    /// of this run for the next one. Call this method as early as possible. .NET ignores and replaces a damaged or outdated record.
    /// </summary>
    public static void CompileAhead(string folder)
    {
        ProfileOptimization.SetProfileRoot(folder);
        ProfileOptimization.StartProfile("code");
    }

    /// <summary>
    /// Writes a file completely or not at all, so several programs can share the folder. Does nothing if the disk is write-protected
    /// or nearly full. The file then has to be made again at the next start.
    /// </summary>
    public static void Write(string file, Action<Stream> write, long minFreeBytes = MinFreeBytes)
    {
        string folder = Path.GetDirectoryName(file)!,
            temporaryFile = $"{file}.{Guid.NewGuid():N}";
        try
        {
            Directory.CreateDirectory(folder);
            if (new DriveInfo(folder).AvailableFreeSpace < minFreeBytes)
                return;
            try
            {
                using (var stream = File.Create(temporaryFile))
                    write(stream);
                File.Move(temporaryFile, file, overwrite: true);
            }
            finally
            {
                File.Delete(temporaryFile);
            }
        }
        // On Windows, DriveInfo throws an ArgumentException for network folders.
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or ArgumentException) { }
    }

    /// <summary>Marks a file as recently used. This sets its modification time, because many systems do not record when a file is read.</summary>
    public static void MarkUsed(string file)
    {
        try
        {
            var now = DateTime.UtcNow;
            if (now - File.GetLastWriteTimeUtc(file) > MarkInterval)
                File.SetLastWriteTimeUtc(file, now);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
    }

    /// <summary>Deletes files that have not been used for a long time. Can be called from any thread, and by several programs at once.</summary>
    public static void DeleteUnused(string folder)
    {
        if (!Directory.Exists(folder))
            return;
        // Skips folders that this user may not read, such as those that root has created.
        var everywhere = new EnumerationOptions
        {
            RecurseSubdirectories = true,
            IgnoreInaccessible = true,
            AttributesToSkip = 0,
        };
        try
        {
            foreach (var file in Directory.EnumerateFiles(folder, "*", everywhere))
            {
                try
                {
                    if (DateTime.UtcNow - File.GetLastWriteTimeUtc(file) > MaxUnusedTime)
                        File.Delete(file);
                }
                catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
            }
        }
        // Stops if the disk fails or another program has deleted the folder. The next run deletes the remaining files.
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
    }
}

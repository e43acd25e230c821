using System.Runtime;

namespace Hopreel.Engine.Storage;

/// <summary>Files that can be made again. Those that no start has used for a long time are cleared away.</summary>
public static class CacheFolder
{
    /// <summary>Bytes of the disk that it leaves free: the player's save needs room, too.</summary>
    const long LeftFree = 100 << 20;

    static readonly TimeSpan Kept = TimeSpan.FromDays(60), MarkedEvery = TimeSpan.FromDays(7);

    /// <summary>
    /// Compiles what the last run needed, ahead and on another thread, and notes what this one does. Call it before all
    /// else. A profile that is damaged or of another build is passed over and written anew.
    /// </summary>
    public static void CompileAhead(string folder)
    {
        ProfileOptimization.SetProfileRoot(folder);
        ProfileOptimization.StartProfile("code");
    }

    /// <summary>
    /// Keeps a file, whole or not at all, so any number of programs may share the folder. A disk that is locked or nearly
    /// full only costs time at the next start.
    /// </summary>
    public static void Keep(string file, Action<Stream> write, long leftFree = LeftFree)
    {
        string folder = Path.GetDirectoryName(file)!, beside = $"{file}.{Guid.NewGuid():N}";
        try
        {
            Directory.CreateDirectory(folder);
            if (new DriveInfo(folder).AvailableFreeSpace < leftFree) return;
            try
            {
                using (var stream = File.Create(beside)) write(stream);
                File.Move(beside, file, overwrite: true);
            }
            finally { File.Delete(beside); }
        }
        // Another computer's folder is no drive to Windows.
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or ArgumentException) { }
    }

    /// <summary>Notes that a file is still wanted. Its time of writing tells, as times of reading are often not kept.</summary>
    public static void MarkUsed(string file)
    {
        try
        {
            var now = DateTime.UtcNow;
            if (now - File.GetLastWriteTimeUtc(file) > MarkedEvery) File.SetLastWriteTimeUtc(file, now);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
    }

    /// <summary>Deletes what has not been used for long. Any thread may call it, and several programs at once.</summary>
    public static void Sweep(string folder)
    {
        if (!Directory.Exists(folder)) return;
        foreach (var file in Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories))
        {
            try
            {
                if (DateTime.UtcNow - File.GetLastWriteTimeUtc(file) > Kept) File.Delete(file);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }
        }
    }
}

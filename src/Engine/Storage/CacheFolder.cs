using System.Runtime;

namespace Hopreel.Engine.Storage;

/// <summary>Files that can be made again. Those that no start has used for a long time are cleared away.</summary>
public static class CacheFolder
{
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

namespace Hopreel.Tests;

/// <summary>A test with a temporary folder of its own, for data that one run of the game leaves to the next.</summary>
public abstract class FolderTest : IDisposable
{
    protected readonly string folder = Directory.CreateTempSubdirectory("hopreel-").FullName;
    int crashes;

    /// <summary>
    /// Simulates a crash: copies the files of a data folder and those of its players as they are now, without any other subfolders, and returns the folder of
    /// the copy. The next run must use the copy, because threads of the crashed game may still write to the original.
    /// </summary>
    protected string CopyAfterKill(string data)
    {
        string copy = Path.Combine(folder, $"{++crashes}");
        CopyFiles(data, copy);
        foreach (string player in Directory.GetDirectories(data, "player-*"))
            CopyFiles(player, Path.Combine(copy, Path.GetFileName(player)));
        return copy;
    }

    static void CopyFiles(string data, string copy)
    {
        Directory.CreateDirectory(copy);
        // Leaves out the files that only hold locks and indexes, because they cannot be read while a server that still runs in the folder holds a lock.
        foreach (string file in Directory.GetFiles(data).Where(file => !file.EndsWith(".turn") && !file.EndsWith("-shm")))
        {
            try
            {
                File.Copy(file, Path.Combine(copy, Path.GetFileName(file)));
            }
            // The file was renamed after the files were listed, to replace an older version.
            catch (FileNotFoundException) { }
        }
    }

    public virtual void Dispose()
    {
        const int maxTries = 100;
        for (int tries = 1; Directory.Exists(folder); tries++)
        {
            try
            {
                Directory.Delete(folder, recursive: true);
            }
            // Threads of a crashed game may still write to the folder while it is deleted. On Windows, its open files cannot be deleted before the garbage
            // collector has closed them.
            catch (Exception e) when (tries < maxTries && e is IOException or UnauthorizedAccessException)
            {
                GC.Collect();
                GC.WaitForPendingFinalizers();
                Thread.Sleep(10);
            }
        }
    }
}

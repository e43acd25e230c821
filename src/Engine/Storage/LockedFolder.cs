namespace Hopreel.Engine.Storage;

/// <summary>
/// A data folder that is locked, so that only one program uses it: two would overwrite each other's data. A second start of the game
/// signals the running one, which comes to the front.
/// </summary>
public sealed class LockedFolder : IDisposable
{
    const int TimeoutMilliseconds = 5000;

    readonly string signalFile;
    readonly FileStream? lockFile;

    LockedFolder(string signalFile, FileStream? lockFile) => (this.signalFile, this.lockFile) = (signalFile, lockFile);

    /// <summary>The disk for the program that has locked the folder. It refuses to write if another folder has appeared at the same path.</summary>
    public Disk Disk => new OwnDisk(this);

    /// <summary>
    /// Locks a folder. Returns null if another program has locked it, which is then signalled. If no file can be created in the folder,
    /// there is nothing to protect: then this succeeds without a lock.
    /// </summary>
    public static LockedFolder? TryLock(string folder)
    {
        string path = Path.Combine(folder, "lock"),
            signalFile = path + ".call";
        bool hasSignalled = false;
        for (long start = Environment.TickCount64; Environment.TickCount64 - start < TimeoutMilliseconds; Thread.Sleep(20))
        {
            if (hasSignalled && !File.Exists(signalFile))
                return null;
            try
            {
                Directory.CreateDirectory(folder);
                return new(signalFile, OpenLockFile(path));
            }
            catch (IOException e) when (IsLocked(e))
            {
                // The other program may also be about to exit, so this keeps trying.
                hasSignalled = hasSignalled || TryChange(() => File.Create(signalFile).Dispose());
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                return new(signalFile, null);
            }
        }
        return null;
    }

    /// <summary>Whether another start of the game has signalled since the last call. The call also tells the other one that it was noticed.</summary>
    public bool WasStartedAgain() => File.Exists(signalFile) && TryChange(() => File.Delete(signalFile));

    public void Dispose() => lockFile?.Dispose();

    // Whether the path now leads to another folder, because a disk was mounted there after the start. That folder has a lock file
    // of its own from an earlier run, with another time.
    bool IsReplaced()
    {
        try
        {
            return lockFile != null
                && File.Exists(lockFile.Name)
                && File.GetLastWriteTimeUtc(lockFile.Name) != File.GetLastWriteTimeUtc(lockFile.SafeFileHandle);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    static FileStream OpenLockFile(string path)
    {
        // On network drives, only files that are open for writing can be locked.
        try
        {
            return new(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        // The game was once started by root here, so the lock file belongs to root and can only be read.
        catch (UnauthorizedAccessException)
        {
            return new(path, FileMode.OpenOrCreate, FileAccess.Read, FileShare.None);
        }
    }

    // The error codes for a locked file on Linux, macOS and Windows.
    static bool IsLocked(IOException e) => e.HResult is 11 or 35 or unchecked((int)0x80070020);

    static bool TryChange(Action change)
    {
        try
        {
            change();
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    // Not LockedFolder itself: an app disposes its PerRun values, including Disk.Current, when it ends. That would release the lock
    // while other values still have data to store.
    sealed class OwnDisk(LockedFolder folder) : Disk
    {
        public override FileStream Create(string path) =>
            folder.IsReplaced() ? throw new IOException("another disk is mounted over the data folder now; restart the game to use it") : base.Create(path);
    }
}

namespace Hopreel.Engine.Storage;

/// <summary>
/// A data folder that is locked, because two programs that use it would overwrite each other's data. If the game is started a second time,
/// it signals the running game, whose window then comes to the front.
/// </summary>
public sealed class LockedFolder : IDisposable
{
    const int TimeoutMilliseconds = 5000;

    readonly string signalFile;
    readonly FileStream? lockFile;

    LockedFolder(string signalFile, FileStream? lockFile) => (this.signalFile, this.lockFile) = (signalFile, lockFile);

    /// <summary>File operations for the program that has locked the folder. Writing fails if another disk was mounted over the folder after that.</summary>
    public Disk Disk => new OwnDisk(this);

    /// <summary>
    /// Locks a folder. If another program keeps the folder locked, signals that program and returns null. If no file can be created in the folder,
    /// succeeds without a lock, because there is nothing to protect.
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
                // Keeps trying to lock the folder, because the other program may be about to exit.
                hasSignalled = hasSignalled || TryChange(() => File.Create(signalFile).Dispose());
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                return new(signalFile, null);
            }
        }
        return null;
    }

    /// <summary>Whether the game was started a second time since the last call. Deletes the signal file, which tells the second game to exit.</summary>
    public bool WasStartedAgain() => File.Exists(signalFile) && TryChange(() => File.Delete(signalFile));

    public void Dispose() => lockFile?.Dispose();

    // Whether another disk was mounted over the folder after the start. The path then leads to another lock file, which is left from an
    // earlier run and has another modification time.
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
        // Opens the file for writing, because a file that is open only for reading cannot be locked on a network drive.
        try
        {
            return new(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        // If root has once started the game with this folder, the lock file belongs to root and can only be read.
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

    // A separate class, because an app disposes its PerRun values, including Disk.Current, when it ends. If LockedFolder itself were
    // the disk, this would release the lock while other values still have data to store.
    sealed class OwnDisk(LockedFolder folder) : Disk
    {
        public override FileStream Create(string path) =>
            folder.IsReplaced() ? throw new IOException("another disk is mounted over the data folder now; restart the game to use it") : base.Create(path);
    }
}

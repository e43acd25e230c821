namespace Hopreel.Server.Database;

/// <summary>A lock file, for work that only one server may do at a time if several use the same database.</summary>
static class LockFile
{
    /// <summary>Waits until no other server is starting with the same database. Throws after half a minute.</summary>
    /// <returns>
    /// The lock, which is held until it is disposed. Null if the lock file cannot be created, for example on a full disk. The server then starts without a
    /// lock.
    /// </returns>
    public static FileStream? Acquire(string path, Action<string> log)
    {
        FileStream? handle = null;
        if (TryFor(seconds: 1))
            return handle;
        log($"{path}: Another server is starting with the same database. This one waits for it.");
        return TryFor(seconds: 30)
            ? handle
            : throw new CannotStart("another server has been starting with the same database for half a minute. Stop that server, and start this one again.");

        bool TryFor(int seconds) => SpinWait.SpinUntil(() => (handle = TryAcquire(path, out bool isHeld)) != null || !isHeld, TimeSpan.FromSeconds(seconds));
    }

    /// <param name="isHeldByOther">Whether another server has the lock. A server that is killed loses its lock.</param>
    public static FileStream? TryAcquire(string path, out bool isHeldByOther)
    {
        string lockFile = path + ".turn";
        isHeldByOther = false;
        try
        {
            PrivateFile.Create(lockFile);
            return new(lockFile, FileMode.Open, FileAccess.Write, FileShare.None);
        }
        // The error codes of Linux, macOS and Windows for a locked file.
        catch (IOException e)
        {
            isHeldByOther = e.HResult is 11 or 35 or unchecked((int)0x80070020);
        }
        // The lock file belongs to another user, for example because root once started a server here. Deletes it, so that the next start can create a new one.
        catch (UnauthorizedAccessException)
        {
            File.Delete(lockFile);
        }
        return null;
    }
}

namespace Hopreel.Server.Records;

/// <summary>A lock file, for what only one of several servers with the same database may do at a time.</summary>
static class Turns
{
    /// <summary>Waits until no other server is starting with the same database.</summary>
    /// <returns>
    /// The lock, which is held until it is disposed. Null if the lock file cannot be created, as on a full disk: the server then starts without a lock.
    /// </returns>
    public static FileStream? Wait(string path, Action<string> log)
    {
        FileStream? turn = null;
        if (Waits(seconds: 1)) return turn;
        log($"{path}: Another server is starting with the same database. This one waits for it.");
        return Waits(seconds: 30) ? turn : throw new CannotStart("another server has been starting with the same database for half a minute. Stop that server, and start this one again.");

        bool Waits(int seconds) => SpinWait.SpinUntil(() => (turn = Take(path, out bool isHeld)) != null || !isHeld, TimeSpan.FromSeconds(seconds));
    }

    /// <param name="isHeld">Whether another server holds the lock. A server that is killed loses it.</param>
    public static FileStream? Take(string path, out bool isHeld)
    {
        string turns = path + ".turn";
        isHeld = false;
        try
        {
            OwnFile.Create(turns);
            return new(turns, FileMode.Open, FileAccess.Write, FileShare.None);
        }
        // The error codes of Linux, macOS and Windows for a locked file.
        catch (IOException e) { isHeld = e.HResult is 11 or 35 or unchecked((int)0x80070020); }
        // The lock file belongs to another user, for example because root once started a server here. Without it, the next start can create a new one.
        catch (UnauthorizedAccessException) { File.Delete(turns); }
        return null;
    }
}

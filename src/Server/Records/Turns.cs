namespace Hopreel.Server.Records;

/// <summary>Servers with the same records do one after the other what only one may do at a time.</summary>
static class Turns
{
    /// <summary>Waits until no other server begins with the same records.</summary>
    /// <returns>Its turn, until that is disposed; null where no file can be made to take turns by, as on a full disk.</returns>
    public static FileStream? Wait(string path, Action<string> log)
    {
        FileStream? turn = null;
        if (Waits(seconds: 1)) return turn;
        log($"{path}: Another server is just starting with it, and goes first.");
        return Waits(seconds: 30) ? turn : throw new CannotStart("another server has begun to start with it, and does not get further. End that one, and start this one again.");

        bool Waits(int seconds) => SpinWait.SpinUntil(() => (turn = Take(path, out bool isHeld)) != null || !isHeld, TimeSpan.FromSeconds(seconds));
    }

    /// <param name="isHeld">Another server has its turn with what lies there. Whoever is killed has it no more.</param>
    public static FileStream? Take(string path, out bool isHeld)
    {
        string turns = path + ".turn";
        isHeld = false;
        try
        {
            OwnFile.Create(turns);
            return new(turns, FileMode.Open, FileAccess.Write, FileShare.None);
        }
        // Linux, macOS and Windows have a number of their own for it.
        catch (IOException e) { isHeld = e.HResult is 11 or 35 or unchecked((int)0x80070020); }
        // Root has begun a server here once. With the next start there are turns again.
        catch (UnauthorizedAccessException) { File.Delete(turns); }
        return null;
    }
}

namespace Hopreel.Server.Records;

/// <summary>Files that nobody else on the computer can read: SQLite would make them for all. What it puts beside one gets its rights.</summary>
static class OwnFile
{
    /// <summary>Bytes. Others fill the disk meanwhile.</summary>
    const long LeastRoom = 4 << 20;

    const UnixFileMode Mine = UnixFileMode.UserRead | UnixFileMode.UserWrite;

    /// <summary>Makes an empty one, unless there is one already, and takes back the rights to it and to those beside it.</summary>
    public static void Create(string path)
    {
        var options = new FileStreamOptions { Mode = FileMode.OpenOrCreate, Access = FileAccess.Write, Share = FileShare.ReadWrite };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = Mine;
        new FileStream(path, options).Dispose();
        if (OperatingSystem.IsWindows()) return;
        File.SetUnixFileMode(path, Mine);
        foreach (string beside in Directory.GetFiles(Path.GetDirectoryName(path)!, Path.GetFileName(path) + "*"))
        {
            try { File.SetUnixFileMode(beside, Mine); }
            // Another server with the same records needs it no more.
            catch (FileNotFoundException) { }
            // It is somebody else's, such as a backup that root has made.
            catch (UnauthorizedAccessException) { }
        }
    }

    /// <summary>Of two servers that begin with the same records, the second waits until the first is done.</summary>
    /// <returns>Its turn, until that is disposed; null where no file can be made to take turns by, as on a full disk.</returns>
    public static FileStream? WaitForTurn(string path, Action<string> log)
    {
        FileStream? turn = null;
        if (Waits(seconds: 1)) return turn;
        log($"{path}: Another server is just starting with it, and goes first.");
        return Waits(seconds: 30) ? turn : throw new InvalidOperationException("another server has begun to start with it, and does not get further. End that one, and start this one again.");

        bool Waits(int seconds) => SpinWait.SpinUntil(() => (turn = TakeTurn(path, out bool isHeld)) != null || !isHeld, TimeSpan.FromSeconds(seconds));
    }

    /// <param name="isHeld">Another server has its turn with what lies there. Whoever is killed has it no more.</param>
    public static FileStream? TakeTurn(string path, out bool isHeld)
    {
        string turns = path + ".turn";
        isHeld = false;
        try
        {
            Create(turns);
            return new(turns, FileMode.Open, FileAccess.Write, FileShare.None);
        }
        // Linux, macOS and Windows have a number of their own for it.
        catch (IOException e) { isHeld = e.HResult is 11 or 35 or unchecked((int)0x80070020); }
        // Root has begun a server here once. With the next start there are turns again.
        catch (UnauthorizedAccessException) { File.Delete(turns); }
        return null;
    }

    /// <summary>
    /// SQLite shares memory with a file beside the records. On btrfs each change of that takes new room: where there is none, the system ends the whole
    /// program, and that may be the game.
    /// </summary>
    public static bool HasRoomToShare(string path)
    {
        if (!OperatingSystem.IsLinux()) return true;
        try
        {
            var disk = new DriveInfo(path);
            return disk.AvailableFreeSpace >= LeastRoom || disk.DriveFormat != "btrfs";
        }
        // Somebody has taken it away: SQLite says so.
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return true; }
    }

    /// <summary>For SQLite: the file without its log, and without a trace of having been read.</summary>
    public static string AsItIs(string path) => $"{new Uri(Path.GetFullPath(path)).AbsoluteUri}?immutable=1";
}

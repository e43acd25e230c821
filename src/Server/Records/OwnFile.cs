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
        string folder = Path.GetDirectoryName(path)!, name = Path.GetFileName(path);
        foreach (string beside in Directory.GetFiles(folder, name + ".*").Concat(Directory.GetFiles(folder, name + "-*")))
        {
            try
            {
                // What can be run is no record, though it may be called alike.
                if (!File.GetUnixFileMode(beside).HasFlag(UnixFileMode.UserExecute)) File.SetUnixFileMode(beside, Mine);
            }
            // Another server with the same records needs it no more.
            catch (FileNotFoundException) { }
            // It is somebody else's, such as a backup that root has made.
            catch (UnauthorizedAccessException) { }
        }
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
    public static string AsItIs(string path) => $"file:{Path.GetFullPath(path).Replace("%", "%25").Replace("?", "%3f").Replace("#", "%23")}?immutable=1";
}

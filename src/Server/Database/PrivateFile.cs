namespace Hopreel.Server.Database;

/// <summary>
/// Creates database files that only this user of the computer can read. SQLite itself would let everybody read them. The files that SQLite adds beside a
/// database get the same permissions. On Windows, the permissions of the folder apply instead.
/// </summary>
static class PrivateFile
{
    /// <summary>How much free space a disk with btrfs must have. More than SQLite needs, because other programs write to the disk, too.</summary>
    const long MinFreeBytes = 4 << 20;

    const UnixFileMode OwnerOnly = UnixFileMode.UserRead | UnixFileMode.UserWrite;

    /// <summary>
    /// Creates an empty file if there is none. Removes other users' access to the file, and to the files beside it that belong to the same database.
    /// </summary>
    public static void Create(string path)
    {
        var options = new FileStreamOptions
        {
            Mode = FileMode.OpenOrCreate,
            Access = FileAccess.Write,
            Share = FileShare.ReadWrite,
        };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = OwnerOnly;
        new FileStream(path, options).Dispose();
        if (OperatingSystem.IsWindows())
            return;
        string folder = Path.GetDirectoryName(path)!,
            name = Path.GetFileName(path);
        foreach (string part in Directory.GetFiles(folder, name + ".*").Concat(Directory.GetFiles(folder, name + "-*")).Prepend(path))
        {
            try
            {
                // Skips executables: they do not belong to the database, even if their names begin like its name.
                if (part == path || !File.GetUnixFileMode(part).HasFlag(UnixFileMode.UserExecute))
                    File.SetUnixFileMode(part, OwnerOnly);
            }
            // Another server with the same database has just deleted this file.
            catch (FileNotFoundException) { }
            // The file belongs to another user, for example because root has made or restored a backup here.
            catch (UnauthorizedAccessException) { }
        }
    }

    /// <summary>
    /// Whether the disk has enough free space to use the database. Always true unless the file system is btrfs. SQLite maps a file beside the database into
    /// memory, and on btrfs, each change to that file takes new disk space. If there is none, the system kills the whole process, which may be the game.
    /// </summary>
    public static bool HasFreeSpace(string path) => !IsOnBtrfs(path) || new DriveInfo(path).AvailableFreeSpace >= MinFreeBytes;

    public static bool IsOnBtrfs(string path)
    {
        try
        {
            return OperatingSystem.IsLinux() && new DriveInfo(path).DriveFormat == "btrfs";
        }
        // The disk has been removed. SQLite will report that.
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    /// <summary>A data source with which SQLite reads the file without its write-ahead log, and creates no files beside it.</summary>
    public static string ImmutableSource(string path) =>
        $"file:{Path.GetFullPath(path).Replace("%", "%25").Replace("?", "%3f").Replace("#", "%23")}?immutable=1";
}

namespace Hopreel.Engine.Storage;

/// <summary>
/// A file that survives crashes and damage. New content is first written to a temporary file, which then replaces the old one, so a crash
/// leaves either the old or the new content. A backup copy, flushed to the disk, is used if the file is damaged.
/// No method throws if the disk is full or refuses access: the error is returned or logged.
/// </summary>
public sealed class SafeFile(string path)
{
    const string TemporarySuffix = ".new";
    const int MaxDamagedFiles = 5;

    readonly Disk disk = Disk.Current;
    readonly string backupPath = path + ".last";
    readonly Lock backupLock = new();
    Version? notBackedUp;

    /// <summary>Whether the file exists but could not be read. It must then not be overwritten.</summary>
    public bool IsUnreadable { get; private set; }

    /// <summary>Replaces the content. Returns the error if that fails; the old content then remains.</summary>
    public Exception? Write(byte[] content)
    {
        // Makes the new file's time later than the old one's, even if the clock was set back, because reading starts with the newest file.
        var (now, before) = (DateTime.UtcNow, TimeOf(path));
        var version = new Version(content, now > before ? now : before.AddMilliseconds(1));
        var problem = Put(version, path, flush: false);
        if (problem == null)
            notBackedUp = version;
        return problem;
    }

    /// <summary>Writes the latest content to the backup copy and flushes it, safe against power loss. Slow; can be called from any thread.</summary>
    public Exception? WriteBackup()
    {
        lock (backupLock)
        {
            if (Interlocked.Exchange(ref notBackedUp, null) is not { } version)
                return null;
            var problem = Put(version, backupPath, flush: true);
            if (problem != null)
                Interlocked.CompareExchange(ref notBackedUp, version, null);
            return problem;
        }
    }

    /// <summary>Reads the newest intact content. Files that are damaged or could only be read in part are kept under another name.</summary>
    /// <param name="parse">
    /// Parses the content. Throws or returns null if it is damaged. Calls the given action for each single value that it has to leave out.
    /// </param>
    public StoredContent<T> Read<T>(Func<byte[], Action<string>, T?> parse)
        where T : class
    {
        var damaged = new List<string>();
        // Changes no file until the newest intact one is found. This may be a temporary file, if the program crashed just before renaming it.
        // It may also be the backup, because after a power loss some file systems, such as btrfs, return to their state of half a minute ago
        // but keep flushed files.
        Found<T>? found = null;
        string[] candidates = [path + TemporarySuffix, path, backupPath + TemporarySuffix, backupPath];
        foreach (string file in candidates.OrderByDescending(TimeOf))
            if ((found = TryRead(file, parse, damaged)) != null)
                break;
        IsUnreadable &= found == null;
        if (IsUnreadable)
            return new(null, Loss.Unreadable);

        // Changes are lost only if the damaged file is newer than the content found. With equal times, the content is a backup of the same version.
        bool isOlder = found != null && damaged.Contains(path) && TimeOf(path) > found.Version.Time;
        damaged.ForEach(file => Move(file, NameForDamaged()));
        if (found == null)
            return new(null, damaged.Count > 0 ? Loss.All : Loss.Nothing);
        var (value, place, version, isIncomplete) = found;
        if (isIncomplete)
            Put(version, NameForDamaged(), flush: false);
        // Renames a temporary file, because the next write would overwrite it, and it may be the only intact file.
        if (place.EndsWith(TemporarySuffix))
            Move(place, place[..^TemporarySuffix.Length]);
        // If the content is from the backup, restores the file itself.
        if (place.StartsWith(backupPath, StringComparison.Ordinal))
            Put(version, path, flush: false);
        notBackedUp = version;
        return new(value, isOlder || isIncomplete ? Loss.Some : Loss.Nothing);
    }

    /// <summary>Deletes the file, its backup copy and all damaged files that were kept.</summary>
    public void Delete()
    {
        lock (backupLock)
        {
            notBackedUp = null;
            IsUnreadable = false;
            string folder = Path.GetDirectoryName(path)!;
            if (!Directory.Exists(folder))
                return;
            try
            {
                foreach (string other in Directory.GetFiles(folder, Path.GetFileName(path) + ".*", new EnumerationOptions()))
                    disk.Delete(other);
                // Deletes the file itself last, so that the data is still there if the program crashes before that.
                disk.Delete(path);
            }
            catch (Exception e) when (IsAccessError(e))
            {
                App.Log.Error($"deleting {path}", e);
            }
        }
    }

    static bool IsAccessError(Exception e) => e is IOException or UnauthorizedAccessException;

    static DateTime TimeOf(string file)
    {
        try
        {
            return File.GetLastWriteTimeUtc(file);
        }
        catch (Exception e) when (IsAccessError(e))
        {
            return default;
        }
    }

    Exception? Put(Version version, string place, bool flush)
    {
        try
        {
            disk.Write(place + TemporarySuffix, version.Content, version.Time, flush);
            disk.Move(place + TemporarySuffix, place);
            return null;
        }
        catch (Exception e) when (IsAccessError(e))
        {
            return e;
        }
    }

    Found<T>? TryRead<T>(string file, Func<byte[], Action<string>, T?> parse, List<string> damaged)
        where T : class
    {
        try
        {
            // Treats the main file as missing, not as damaged, if it is empty or full of zeroes, because on many file systems a power loss leaves
            // the file that was written last in this state.
            if (ReadPatiently(file) is not { } content || (file == path && !content.AsSpan().ContainsAnyExcept((byte)0)))
                return null;
            bool isIncomplete = false;
            var value = parse(content, wrong =>
            {
                App.Log.Warn($"{file}: ignored a value that cannot be read: {wrong}");
                isIncomplete = true;
            });
            return new(value ?? throw new InvalidDataException("the content is damaged"), file, new(content, TimeOf(file)), isIncomplete);
        }
        catch (Exception e)
        {
            // After a crash, a temporary file is often incomplete. Nothing is lost then, because its content was not in use yet.
            bool isTemporary = file.EndsWith(TemporarySuffix);
            Action<string> report = isTemporary && !IsAccessError(e) ? App.Log.Info : App.Log.Warn;
            report($"{file} cannot be used: {e.Message}");
            if (!isTemporary && File.Exists(file))
                damaged.Add(file);
            // The last four exceptions mean that parts of the program are missing, for example after an incomplete copy. The file then counts as
            // unreadable and not as damaged, because it may be intact.
            IsUnreadable |= IsAccessError(e) || e is TypeLoadException or TypeInitializationException or BadImageFormatException or MissingMemberException;
            return null;
        }
    }

    // Tries again for up to half a second, because a virus scanner or a backup program may lock a file for a moment.
    byte[]? ReadPatiently(string file)
    {
        for (int tries = 1; ; tries++)
        {
            try
            {
                return disk.Read(file);
            }
            catch (IOException) when (tries < 10)
            {
                Thread.Sleep(50);
            }
        }
    }

    void Move(string file, string place)
    {
        try
        {
            disk.Move(file, place);
        }
        catch (Exception e) when (IsAccessError(e))
        {
            App.Log.Error($"moving {file}", e);
        }
    }

    string NameForDamaged()
    {
        int number = 1;
        while (number < MaxDamagedFiles && File.Exists($"{path}.damaged-{number}"))
            number++;
        return $"{path}.damaged-{number}";
    }

    /// <param name="Time">Modification time, the same for the file and its backup copy. It tells which of two files is newer.</param>
    sealed record Version(byte[] Content, DateTime Time);

    /// <param name="IsIncomplete">Whether single values could not be read and were left out.</param>
    sealed record Found<T>(T Value, string Place, Version Version, bool IsIncomplete);
}

/// <summary>How much of the stored data was lost.</summary>
public enum Loss
{
    Nothing,

    /// <summary>The latest changes, or single values that could not be read.</summary>
    Some,
    All,

    /// <summary>It is unknown whether data was lost, because the file exists but could not be read.</summary>
    Unreadable,
}

/// <summary>The result of reading a file: the newest intact value, or null if there is none.</summary>
public readonly record struct StoredContent<T>(T? Value, Loss Loss)
    where T : class;

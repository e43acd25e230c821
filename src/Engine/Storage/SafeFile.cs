namespace Hopreel.Engine.Storage;

/// <summary>
/// A file that is written whole: new content is written beside it and then takes its place, so a kill at any moment
/// leaves the old or the new. A copy that has reached the disk itself stands in when the file is damaged.
/// Nothing here throws: a full disk is an answer, not an end.
/// </summary>
public sealed class SafeFile(string path)
{
    const string Beside = ".new";
    const int DamagedKept = 5;

    readonly Disk disk = Disk.Current;
    readonly string copy = path + ".last";
    readonly Lock copying = new();
    Version? uncopied;

    /// <summary>There is something, but it could not be read: it must not be written over.</summary>
    public bool IsUnreadable { get; private set; }

    /// <summary>Replaces the content and tells what went wrong, if anything did; the old content then stays.</summary>
    public Exception? Write(byte[] content)
    {
        // It is newer than the one before, though the clock may have been set back.
        var (now, before) = (DateTime.UtcNow, TimeOf(path));
        var version = new Version(content, now > before ? now : before.AddMilliseconds(1));
        var problem = Put(version, path, flush: false);
        if (problem == null) uncopied = version;
        return problem;
    }

    /// <summary>Copies what was written last, safe against a power cut. It takes its time, and any thread may call it.</summary>
    public Exception? Copy()
    {
        lock (copying)
        {
            if (Interlocked.Exchange(ref uncopied, null) is not { } version) return null;
            var problem = Put(version, copy, flush: true);
            if (problem != null) Interlocked.CompareExchange(ref uncopied, version, null);
            return problem;
        }
    }

    /// <summary>Reads the newest content that is whole. What cannot be used is kept aside, so that no later write loses it.</summary>
    /// <param name="parse">Makes the value of the content; fails or gives null when it is not whole. It names whatever it leaves out.</param>
    public StoredContent<T> Read<T>(Func<byte[], Action<string>, T?> parse) where T : class
    {
        var damaged = new List<string>();
        // First it only looks. A write that was cut just before its last step has left the newest content beside. And a power cut may bring back a file of
        // half a minute ago, as btrfs does, while the copy is there.
        Found<T>? found = null;
        foreach (string file in ((string[])[path + Beside, path, copy + Beside, copy]).OrderByDescending(TimeOf))
            if ((found = Look(file, parse, damaged)) != null) break;
        IsUnreadable &= found == null;
        if (IsUnreadable) return new(null, Loss.Unreadable);

        // Unless there was no time for it, the copy is of the same time and lacks nothing.
        bool isOlder = found != null && damaged.Contains(path) && TimeOf(path) > found.Version.Time;
        damaged.ForEach(file => Move(file, NameAside()));
        if (found == null) return new(null, damaged.Count > 0 ? Loss.All : Loss.Nothing);
        var (value, place, version, lacksSome) = found;
        if (lacksSome) Put(version, NameAside(), flush: false);
        // The next write goes to the same place, and this may be the only whole one.
        if (place.EndsWith(Beside)) Move(place, place[..^Beside.Length]);
        // Soon there are two again.
        if (place.StartsWith(copy, StringComparison.Ordinal)) Put(version, path, flush: false);
        uncopied = version;
        return new(value, isOlder || lacksSome ? Loss.Some : Loss.Nothing);
    }

    /// <summary>Deletes the file with its copy and whatever was kept aside.</summary>
    public void Delete()
    {
        lock (copying)
        {
            uncopied = null;
            IsUnreadable = false;
            string folder = Path.GetDirectoryName(path)!;
            if (!Directory.Exists(folder)) return;
            try
            {
                foreach (string other in Directory.GetFiles(folder, Path.GetFileName(path) + ".*", new EnumerationOptions())) disk.Delete(other);
                // The last to go: cut short before, nothing is deleted.
                disk.Delete(path);
            }
            catch (Exception e) when (IsRefusal(e)) { App.Log.Error($"deleting {path}", e); }
        }
    }

    static bool IsRefusal(Exception e) => e is IOException or UnauthorizedAccessException;

    static DateTime TimeOf(string file)
    {
        try { return File.GetLastWriteTimeUtc(file); }
        catch (Exception e) when (IsRefusal(e)) { return default; }
    }

    Exception? Put(Version version, string place, bool flush)
    {
        try
        {
            disk.Write(place + Beside, version.Content, version.Time, flush);
            disk.Move(place + Beside, place);
            return null;
        }
        catch (Exception e) when (IsRefusal(e)) { return e; }
    }

    Found<T>? Look<T>(string file, Func<byte[], Action<string>, T?> parse, List<string> damaged) where T : class
    {
        try
        {
            // On many disks a power cut leaves the name of what was written last, and nothing of it. That is as good as no file.
            if (ReadPatiently(file) is not { } content || (file == path && !content.AsSpan().ContainsAnyExcept((byte)0))) return null;
            bool lacksSome = false;
            var value = parse(content, wrong =>
            {
                App.Log.Warn($"{file}: this is not understood and does not count: {wrong}");
                lacksSome = true;
            });
            return new(value ?? throw new InvalidDataException("it is damaged"), file, new(content, TimeOf(file)), lacksSome);
        }
        catch (Exception e)
        {
            App.Log.Warn($"{file} is of no use: {e.Message}");
            if (!file.EndsWith(Beside) && File.Exists(file)) damaged.Add(file);
            // So are the parts of a program that was not copied whole: what reads the file may be missing.
            IsUnreadable |= IsRefusal(e) || e is TypeLoadException or TypeInitializationException or BadImageFormatException or MissingMemberException;
            return null;
        }
    }

    // A virus scanner or a backup may hold a file for a moment.
    byte[]? ReadPatiently(string file)
    {
        for (int tries = 1; ; tries++)
        {
            try { return disk.Read(file); }
            catch (IOException) when (tries < 10) { Thread.Sleep(50); }
        }
    }

    void Move(string file, string place)
    {
        try { disk.Move(file, place); }
        catch (Exception e) when (IsRefusal(e)) { App.Log.Error($"moving {file}", e); }
    }

    string NameAside()
    {
        int number = 1;
        while (number < DamagedKept && File.Exists($"{path}.damaged-{number}")) number++;
        return $"{path}.damaged-{number}";
    }

    /// <param name="Time">That of the file and of its copy. It tells which of two files is newer.</param>
    sealed record Version(byte[] Content, DateTime Time);

    /// <param name="LacksSome">Some of it was not understood and is left out.</param>
    sealed record Found<T>(T Value, string Place, Version Version, bool LacksSome);
}

/// <summary>How much of what was stored is gone.</summary>
public enum Loss
{
    Nothing,

    /// <summary>The last moments, or a value that was not understood.</summary>
    Some,
    All,

    /// <summary>Nothing perhaps: it is there, but could not be read.</summary>
    Unreadable,
}

/// <summary>The newest value that a read found, if any.</summary>
public readonly record struct StoredContent<T>(T? Value, Loss Loss) where T : class;

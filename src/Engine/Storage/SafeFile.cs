namespace Hopreel.Engine.Storage;

/// <summary>
/// A file that is written whole and survives a crash at any moment: new content is written beside it and then takes
/// its place, and the content before that stays as a copy. Nothing here throws: a full disk is an answer, not an end.
/// </summary>
public sealed class SafeFile(string path)
{
    const int DamagedKept = 5;

    readonly Disk disk = Disk.Current;
    readonly string beside = path + ".new", copy = path + ".last", flushed = path + ".flushed";

    /// <summary>Replaces the content and tells what went wrong, if anything did; the old content then stays.</summary>
    /// <param name="flush">Survives a power cut too, but takes several milliseconds: for leaving, not for every change.</param>
    public Exception? Write(ReadOnlySpan<byte> content, bool flush = false)
    {
        try
        {
            disk.Write(beside, content, flush);
            if (File.Exists(path)) disk.Replace(beside, path, copy);
            else disk.Move(beside, path);
            // A power cut can take the file and its copy at once, when both were written shortly before it.
            if (flush) disk.Write(flushed, content, flush);
            return null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return e; }
    }

    /// <summary>Reads the newest content that is whole. Damaged files are kept aside, so that no later write can lose them.</summary>
    /// <param name="parse">Makes the value of the content; fails or gives null when the content is not whole.</param>
    public StoredContent<T> Read<T>(Func<byte[], T?> parse) where T : class
    {
        bool damaged = false;
        foreach (var file in (ReadOnlySpan<string>)[path, copy])
        {
            if (TryRead(file, parse, out var value)) return new(value, damaged);
            if (!File.Exists(file)) continue;
            damaged = true;
            KeepAside(file);
        }
        // A write cut short while it changed the copy leaves its own content.
        return new(damaged && (TryRead(beside, parse, out var rescued) || TryRead(flushed, parse, out rescued)) ? rescued : null, damaged);
    }

    /// <summary>Deletes the file with its copy and whatever damaged ones were kept.</summary>
    public void Delete()
    {
        foreach (var file in (string[])[path, copy, beside, flushed, .. Enumerable.Range(1, DamagedKept).Select(DamagedName)])
        {
            try { if (File.Exists(file)) disk.Delete(file); }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException) { App.Log.Error($"deleting {file}", e); }
        }
    }

    bool TryRead<T>(string file, Func<byte[], T?> parse, out T? value) where T : class
    {
        value = null;
        try
        {
            if (disk.Read(file) is not { } content) return false;
            value = parse(content);
            if (value == null) App.Log.Warn($"{file} is damaged");
        }
        catch (Exception e) { App.Log.Warn($"{file} is damaged: {e.Message}"); }
        return value != null;
    }

    void KeepAside(string file)
    {
        int number = 1;
        while (number < DamagedKept && File.Exists(DamagedName(number))) number++;
        try { disk.Move(file, DamagedName(number)); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { App.Log.Error($"keeping {file} aside", e); }
    }

    string DamagedName(int number) => $"{path}.damaged-{number}";
}

/// <summary>What a read found: the newest whole value, if any, and whether something newer was damaged.</summary>
public readonly record struct StoredContent<T>(T? Value, bool Damaged) where T : class;

namespace Hopreel.Engine.Storage;

/// <summary>
/// One program at a time works in a data folder: two would each overwrite what the other stores. Another start calls
/// the one that runs, which answers by coming to the front.
/// </summary>
public sealed class FolderLock : IDisposable
{
    const int Patience = 5000;

    readonly string call;
    readonly FileStream? held;

    FolderLock(string call, FileStream? held) => (this.call, this.held) = (call, held);

    /// <summary>Null when another program has the folder and was called. Where no file can be made, there is nothing to lock.</summary>
    public static FolderLock? Take(string folder)
    {
        string path = Path.Combine(folder, "lock"), call = path + ".call";
        bool hasCalled = false;
        for (long start = Environment.TickCount64; Environment.TickCount64 - start < Patience; Thread.Sleep(20))
        {
            if (hasCalled && !File.Exists(call)) return null;
            try
            {
                Directory.CreateDirectory(folder);
                return new(call, Hold(path));
            }
            catch (IOException) when (File.Exists(path))
            {
                // It may also be about to end, so this keeps trying.
                hasCalled = hasCalled || TryChange(() => File.Create(call).Dispose());
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return new(call, null); }
        }
        return null;
    }

    /// <summary>Whether another folder has come to its place: a disk that was mounted only after the start has one of an earlier run.</summary>
    public bool IsAnother
    {
        get
        {
            try { return held != null && File.Exists(held.Name) && File.GetLastWriteTimeUtc(held.Name) != File.GetLastWriteTimeUtc(held.SafeFileHandle); }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return false; }
        }
    }

    /// <summary>Whether another start has called since this was asked last. Asking is the answer.</summary>
    public bool WasCalled() => File.Exists(call) && TryChange(() => File.Delete(call));

    public void Dispose() => held?.Dispose();

    static FileStream Hold(string path)
    {
        // In a home on another computer only what is open for writing can be held.
        try { return new(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None); }
        // Root has begun the game here once.
        catch (UnauthorizedAccessException) { return new(path, FileMode.OpenOrCreate, FileAccess.Read, FileShare.None); }
    }

    static bool TryChange(Action change)
    {
        try
        {
            change();
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return false; }
    }
}

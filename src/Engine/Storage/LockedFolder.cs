namespace Hopreel.Engine.Storage;

/// <summary>
/// A data folder in which one program at a time works: two would each overwrite what the other stores. Another start calls the one that runs, which
/// answers by coming to the front.
/// </summary>
public sealed class LockedFolder : IDisposable
{
    const int Patience = 5000;

    readonly string call;
    readonly FileStream? held;

    LockedFolder(string call, FileStream? held) => (this.call, this.held) = (call, held);

    /// <summary>For the run that works there. It writes nothing over what another folder brings that comes to this one's place.</summary>
    public Disk Disk => new OwnDisk(this);

    /// <summary>Null when another program has the folder and was called. Where no file can be made, there is nothing to lock.</summary>
    public static LockedFolder? Take(string folder)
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
            catch (IOException e) when (IsHeld(e))
            {
                // It may also be about to end, so this keeps trying.
                hasCalled = hasCalled || TryChange(() => File.Create(call).Dispose());
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return new(call, null); }
        }
        return null;
    }

    /// <summary>Whether another start has called since this was asked last. Asking is the answer.</summary>
    public bool WasCalled() => File.Exists(call) && TryChange(() => File.Delete(call));

    public void Dispose() => held?.Dispose();

    // A disk that was mounted only after the start has the lock of an earlier run.
    bool IsAnother()
    {
        try { return held != null && File.Exists(held.Name) && File.GetLastWriteTimeUtc(held.Name) != File.GetLastWriteTimeUtc(held.SafeFileHandle); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return false; }
    }

    static FileStream Hold(string path)
    {
        // In a home on another computer only what is open for writing can be held.
        try { return new(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None); }
        // Root has begun the game here once.
        catch (UnauthorizedAccessException) { return new(path, FileMode.OpenOrCreate, FileAccess.Read, FileShare.None); }
    }

    // Linux, macOS and Windows have a number of their own for it.
    static bool IsHeld(IOException e) => e.HResult is 11 or 35 or unchecked((int)0x80070020);

    static bool TryChange(Action change)
    {
        try
        {
            change();
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { return false; }
    }

    // Not the folder itself: a run ends its own values while others of them still have something to store.
    sealed class OwnDisk(LockedFolder folder) : Disk
    {
        public override FileStream Create(string path) =>
            folder.IsAnother() ? throw new IOException("another disk is there now; start the game again to go on with what it has") : base.Create(path);
    }
}

namespace Hopreel.Engine.Storage;

/// <summary>
/// Keeps a file in the data folder in step with something that changes: written at most once a frame, copied by another
/// thread a little later, and all of it at once when the player leaves. What a full disk refuses is tried again.
/// </summary>
public sealed class KeptFile
{
    const float SecondsToCopy = 5, SecondsToRetry = 10;

    readonly string name;
    readonly Func<byte[]> content;
    readonly SafeFile file;
    bool writeWaits, copyWaits, isRefused;

    /// <param name="content">What is to be written as of now.</param>
    public KeptFile(string name, Func<byte[]> content)
    {
        (this.name, this.content) = (name, content);
        file = new SafeFile(Path.Combine(App.Current.Settings.DataFolder, name));
        App.FocusChanged += hasFocus => { if (!hasFocus) Finish(); };
        App.Quitting += () => Finish();
    }

    /// <summary>Raised when it can no longer be written; again only after it could.</summary>
    public event Action? Refused;

    /// <inheritdoc cref="SafeFile.Read"/>
    public StoredContent<T> Read<T>(Func<byte[], Action<string>, T?> parse) where T : class => file.Read(parse);

    /// <summary>Something changed: it is written before the next frame, or now when there may be none.</summary>
    public void Save()
    {
        // What could not be read may be worth more than what took its place.
        if (file.IsUnreadable) return;
        bool waited = writeWaits;
        writeWaits = true;
        if (App.Current.HasQuit || !App.Current.HasFocus) Finish();
        else if (!waited) App.Current.Post(Write);
    }

    public void Delete()
    {
        writeWaits = false;
        file.Delete();
    }

    /// <summary>Writes and copies at once what still waits. False when that could not be done.</summary>
    public bool Finish()
    {
        Write();
        var problem = file.Copy();
        Report(problem);
        return problem == null && !writeWaits && !file.IsUnreadable;
    }

    void Write()
    {
        if (!writeWaits) return;
        Exception? problem;
        try { problem = file.Write(content()); }
        catch (Exception e) { problem = e; }

        bool wasRefused = isRefused;
        isRefused = writeWaits = problem != null;
        if (problem == null)
        {
            CopyLater();
            return;
        }
        Report(problem);
        App.After(SecondsToRetry, Write);
        if (!wasRefused) Refused.Raise();
    }

    void CopyLater()
    {
        if (copyWaits) return;
        copyWaits = true;
        App.After(SecondsToCopy, () =>
        {
            copyWaits = false;
            App.InBackground(file.Copy, Report);
        });
    }

    void Report(Exception? problem)
    {
        if (problem != null) App.Log.Error($"saving {name}", problem);
    }
}

namespace Hopreel.Engine.Storage;

/// <summary>
/// Keeps a file in the player's folder up to date while its content changes. The file is written at most once a frame, and a backup copy
/// a little later by another thread. When the program is minimised or closed, both are written at once.
/// If writing fails, for example because the disk is full, it is tried again.
/// </summary>
public sealed class DataFile
{
    const float SecondsToBackup = 5,
        SecondsToRetry = 10;

    readonly string name;
    readonly Func<byte[]> content;
    readonly SafeFile file;
    bool isWritePending,
        isRetryPending,
        isBackupPending,
        hasFailed;

    /// <param name="content">Returns the current content.</param>
    public DataFile(string name, Func<byte[]> content)
    {
        (this.name, this.content) = (name, content);
        file = new SafeFile(Path.Combine(App.Current.Settings.PlayerFolder, name));
        App.VisibilityChanged += isVisible =>
        {
            if (!isVisible)
                Flush();
        };
        App.Quitting += () => Flush();
    }

    /// <summary>Raised when writing fails. If further attempts fail too, the event is not raised again until one has succeeded.</summary>
    public event Action? WriteFailed;

    /// <inheritdoc cref="SafeFile.IsUnreadable"/>
    public bool IsUnreadable => file.IsUnreadable;

    /// <inheritdoc cref="SafeFile.Read"/>
    public StoredContent<T> Read<T>(Func<byte[], Action<string>, T?> parse)
        where T : class => file.Read(parse);

    /// <summary>Must be called after a change. The file is written at the start of the next frame, or at once if there may be no next frame.</summary>
    public void Save()
    {
        // Never overwrites a file that could not be read, because its content may be worth more than the new one.
        if (file.IsUnreadable)
            return;
        bool waited = isWritePending;
        isWritePending = true;
        if (App.Current.HasQuit || !App.Current.IsVisible)
            Flush();
        else if (!waited)
            App.Current.Post(Write);
    }

    public void Delete()
    {
        isWritePending = false;
        file.Delete();
    }

    /// <summary>Writes all pending changes to the file and its backup copy at once. Returns false if that fails, or if the file could not be read.</summary>
    public bool Flush()
    {
        Write();
        var problem = file.WriteBackup();
        Report(problem);
        return problem == null && !isWritePending && !file.IsUnreadable;
    }

    void Write()
    {
        if (!isWritePending)
            return;
        Exception? problem;
        try
        {
            problem = file.Write(content());
        }
        catch (Exception e)
        {
            problem = e;
        }

        bool hadFailed = hasFailed;
        hasFailed = isWritePending = problem != null;
        if (problem == null)
        {
            WriteBackupLater();
            return;
        }
        Report(problem);
        WriteAgainLater();
        if (!hadFailed)
            WriteFailed.Raise();
    }

    void WriteAgainLater()
    {
        if (isRetryPending)
            return;
        isRetryPending = true;
        App.After(SecondsToRetry, () =>
        {
            isRetryPending = false;
            Write();
        });
    }

    void WriteBackupLater()
    {
        if (isBackupPending)
            return;
        isBackupPending = true;
        App.After(SecondsToBackup, () =>
        {
            isBackupPending = false;
            App.RunInBackground(file.WriteBackup, Report);
        });
    }

    void Report(Exception? problem)
    {
        if (problem != null)
            App.Log.Error($"saving {name}", problem);
    }
}

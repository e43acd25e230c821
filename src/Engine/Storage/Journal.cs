namespace Hopreel.Engine.Storage;

/// <summary>
/// A queue of text lines on the disk, read oldest first. A line survives a crash of the program as soon as it has been written.
/// The lines are stored in pages, each in its own file. A page is deleted as a whole when its lines are no longer needed, so no file is ever rewritten.
/// If writing fails, for example because the disk is full, new lines wait in memory until the next attempt.
/// </summary>
public sealed class Journal : IDisposable
{
    const int PageSize = 1 << 15,
        MaxPages = 500;
    const float SecondsToRetry = 10;

    readonly Disk disk = Disk.Current;
    readonly string folder;
    readonly Queue<int> pages;
    readonly Queue<byte[]> unwritten = [];
    FileStream? open;
    int lastPage,
        readPage;
    double retryAt;

    /// <param name="name">Name of the journal's folder in the player's folder.</param>
    public Journal(string name)
    {
        folder = Path.Combine(App.Current.Settings.PlayerFolder, name);
        var known = Directory.Exists(folder) ? Directory.GetFiles(folder).Select(file => int.TryParse(Path.GetFileName(file), out int page) ? page : 0) : [];
        pages = new(known.Where(page => page > 0).Order());
        lastPage = pages.LastOrDefault();
    }

    /// <summary>Whether the journal contains any lines.</summary>
    public bool HasLines => pages.Count > 0 || unwritten.Count > 0;

    /// <summary>Whether some lines are only in memory, for example because the disk is full.</summary>
    public bool HasUnwrittenLines => unwritten.Count > 0;

    /// <param name="line">The text without a line end.</param>
    public void Add(ReadOnlySpan<byte> line)
    {
        unwritten.Enqueue([.. line, (byte)'\n']);
        Write();
    }

    /// <summary>
    /// Returns the lines of the oldest page. Null if there is no page on the disk or it cannot be read now. The lines stay in the journal,
    /// even after a restart, until <see cref="RemoveReadLines"/> is called.
    /// </summary>
    public List<byte[]>? ReadOldestPage()
    {
        Write();
        if (!pages.TryPeek(out readPage))
            return null;
        if (pages.Count == 1)
            Close();
        return Read(readPage);
    }

    /// <summary>
    /// Returns the lines of the newest page. Empty if <see cref="ReadOldestPage"/> has returned them already, or if the page cannot be read now. The lines stay
    /// in the journal.
    /// </summary>
    public List<byte[]> ReadNewestPage()
    {
        Write();
        if (lastPage == readPage)
            return [];
        Close();
        return Read(lastPage) ?? [];
    }

    /// <summary>Removes the lines that <see cref="ReadOldestPage"/> returned last.</summary>
    public void RemoveReadLines()
    {
        if (pages.TryPeek(out int oldest) && oldest == readPage)
            RemoveOldest();
    }

    public void Delete()
    {
        Close();
        while (pages.Count > 0)
            RemoveOldest();
        unwritten.Clear();
    }

    public void Dispose()
    {
        retryAt = 0;
        Write();
        Close();
    }

    List<byte[]>? Read(int page)
    {
        var lines = new List<byte[]>();
        bool isRead = Try(() =>
        {
            var left = disk.Read(PathOf(page)).AsSpan();
            // A last line without a line end was cut off by a crash, and is ignored.
            for (int end; (end = left.IndexOf((byte)'\n')) >= 0; left = left[(end + 1)..])
                lines.Add(left[..end].ToArray());
        });
        return isRead ? lines : null;
    }

    void Write()
    {
        if (App.Clock.RealNow < retryAt)
            return;
        bool isWritten = Try(() =>
        {
            while (unwritten.TryPeek(out var next))
            {
                open ??= Begin();
                // If this fails halfway, the next attempt starts at the same position and overwrites the incomplete line.
                open.Write(next);
                unwritten.Dequeue();
                if (open.Position >= PageSize)
                    Close();
            }
        });
        if (!isWritten)
            retryAt = App.Clock.RealNow + SecondsToRetry;
    }

    bool Try(Action work)
    {
        try
        {
            work();
            return true;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            App.Log.Warn($"{folder}: {e.Message}");
            return false;
        }
    }

    FileStream Begin()
    {
        var created = disk.Create(PathOf(lastPage + 1));
        pages.Enqueue(++lastPage);
        // Deletes the oldest page if there are too many, although its lines have not been read.
        if (pages.Count > MaxPages)
            RemoveOldest();
        return created;
    }

    void RemoveOldest()
    {
        int page = pages.Dequeue();
        Try(() => disk.Delete(PathOf(page)));
    }

    void Close()
    {
        open?.Dispose();
        open = null;
    }

    string PathOf(int page) => Path.Combine(folder, $"{page}");
}

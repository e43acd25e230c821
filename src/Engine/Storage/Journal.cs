namespace Hopreel.Engine.Storage;

/// <summary>
/// Lines that wait for somebody to take them, oldest first. A line is safe from a kill as soon as it was added. They lie in
/// pages, a file each: a page is deleted when all of it was taken, so nothing is ever written anew. What a full disk refuses
/// waits in memory.
/// </summary>
public sealed class Journal : IDisposable
{
    const int PageSize = 1 << 15, MostPages = 500;
    const float SecondsToRetry = 10;

    readonly Disk disk = Disk.Current;
    readonly string folder;
    readonly Queue<int> pages;
    readonly Queue<byte[]> unwritten = [];
    FileStream? open;
    int lastPage, readPage;
    double retryAt;

    /// <param name="name">Of its folder among the run's data.</param>
    public Journal(string name)
    {
        folder = Path.Combine(App.Current.Settings.DataFolder, name);
        var known = Directory.Exists(folder) ? Directory.GetFiles(folder).Select(file => int.TryParse(Path.GetFileName(file), out int page) ? page : 0) : [];
        pages = new(known.Where(page => page > 0).Order());
        lastPage = pages.LastOrDefault();
    }

    /// <summary>Whether anything waits.</summary>
    public bool HasLines => pages.Count > 0 || unwritten.Count > 0;

    /// <param name="line">Without the character that ends lines.</param>
    public void Add(ReadOnlySpan<byte> line)
    {
        unwritten.Enqueue([.. line, (byte)'\n']);
        Write();
    }

    /// <summary>The oldest page's lines. They stay until <see cref="Remove"/>, also over the end of the run. Null when there are none, or none can be read now.</summary>
    public List<byte[]>? Read()
    {
        Write();
        if (!pages.TryPeek(out readPage)) return null;
        if (pages.Count == 1) Close();
        var lines = new List<byte[]>();
        bool isRead = Try(() =>
        {
            var left = disk.Read(PathOf(readPage)).AsSpan();
            // A line without an end was cut.
            for (int end; (end = left.IndexOf((byte)'\n')) >= 0; left = left[(end + 1)..]) lines.Add(left[..end].ToArray());
        });
        return isRead ? lines : null;
    }

    /// <summary>What was read last is no longer needed.</summary>
    public void Remove()
    {
        if (pages.TryPeek(out int oldest) && oldest == readPage) RemoveOldest();
    }

    public void Delete()
    {
        Close();
        while (pages.Count > 0) RemoveOldest();
        unwritten.Clear();
    }

    public void Dispose()
    {
        retryAt = 0;
        Write();
        Close();
    }

    void Write()
    {
        if (App.Clock.RealNow < retryAt) return;
        bool isWritten = Try(() =>
        {
            while (unwritten.TryPeek(out var next))
            {
                open ??= Begin();
                // After a failure it goes to the same place again, over what was written of it.
                open.Write(next);
                unwritten.Dequeue();
                if (open.Position >= PageSize) Close();
            }
        });
        if (!isWritten) retryAt = App.Clock.RealNow + SecondsToRetry;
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
        // Nobody has taken any for very long.
        if (pages.Count > MostPages) RemoveOldest();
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

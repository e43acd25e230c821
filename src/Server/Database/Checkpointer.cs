using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Database;

/// <summary>
/// Runs the checkpoints, which copy committed changes from the write-ahead log into the database file. They run in the background, because all requests would
/// have to wait for the disk if one of them ran a checkpoint.
/// </summary>
sealed class Checkpointer : IDisposable
{
    /// <summary>A write-ahead log that is longer than this is truncated as soon as the server is not busy.</summary>
    const long MaxWalBytes = 4 << 20;

    /// <summary>If the log has more pages than this, and their number has changed within a second, the server counts as busy.</summary>
    const long BusyPages = 1000;

    /// <summary>From this many pages on, the log starts again from its beginning even while the server is busy, see <see cref="ReuseWal"/>.</summary>
    const long MaxPages = 10_000;

    readonly SqliteConnection connection;
    readonly Func<Action, Task> runBetweenRequests;
    readonly FileInfo wal;
    readonly PeriodicTimer timer = new(TimeSpan.FromSeconds(1));
    readonly Task work;
    long lastPages,
        checkpointed;

    /// <summary>
    /// Whether the log must be truncated because it may contain deleted data. True at the start, because the last server may have been killed right after a
    /// deletion.
    /// </summary>
    volatile bool mustTruncate = true;

    /// <param name="runBetweenRequests">Runs an action while no request uses the database.</param>
    public Checkpointer(string connectionString, Func<Action, Task> runBetweenRequests)
    {
        this.runBetweenRequests = runBetweenRequests;
        connection = new(connectionString);
        wal = new(connection.DataSource + "-wal");
        connection.Open();
        // Runs a first checkpoint now, so that Checkpointed is known before the first request.
        MaintainWal();
        work = Task.Run(RunEverySecond);
    }

    /// <summary>The value of <see cref="WalCounters.Written"/> up to which all changes are in the database file itself.</summary>
    public long Checkpointed => Interlocked.Read(ref checkpointed);

    public void Dispose()
    {
        timer.Dispose();
        work.Wait();
        connection.Dispose();
    }

    /// <summary>Makes sure that the log is truncated soon, so that deleted data cannot be read in it any more.</summary>
    public void TruncateSoon() => mustTruncate = true;

    async Task RunEverySecond()
    {
        while (await timer.WaitForNextTickAsync())
        {
            MaintainWal();
            if (lastPages > MaxPages)
                await ReuseWal();
        }
    }

    /// <summary>
    /// Lets the next request write at the beginning of the log again. SQLite does that only after a checkpoint during which nobody has written. On a busy
    /// server, there is none, and the log would grow until a request has to flush hundreds of megabytes to the disk, while all others wait.
    /// </summary>
    Task ReuseWal()
    {
        // Has hardly anything left to copy, so it usually ends before the next request writes. Only then does SQLite also flush the database file. That takes
        // longest, and no request has to wait for it.
        MaintainWal(isServerBusy: true);
        return runBetweenRequests(() => MaintainWal(isServerBusy: true));
    }

    /// <param name="isServerBusy">Whether the log must not be truncated now, unless it may contain deleted data.</param>
    void MaintainWal(bool isServerBusy = false)
    {
        if (!PrivateFile.HasFreeSpace(connection.DataSource))
            return;
        try
        {
            long written = ReadWritten();
            var (isBusy, pages, done) = Checkpoint("PASSIVE");
            isServerBusy |= pages > BusyPages && pages != lastPages;
            lastPages = pages;
            // Stops if some changes are still only in the log, or if another server is running a checkpoint, because SQLite then does not report how much of
            // the log is copied.
            if (isBusy || done < pages)
                return;
            // Counts the changes as checkpointed only if nothing was written during the checkpoint, because SQLite flushes the database file to the disk only
            // then. Otherwise, the file could lose some of these changes in a power loss.
            if (ReadWritten() == written)
                Interlocked.Exchange(ref checkpointed, written);
            // Requests have to wait while the log is truncated, so this happens only if it is necessary.
            if (!mustTruncate && (isServerBusy || !IsWalLong()))
                return;
            mustTruncate = false;
            if (Checkpoint("TRUNCATE").IsBusy)
                mustTruncate = true;
        }
        catch (SqliteException)
        {
            // For example, the disk is full. The log keeps all changes until a later checkpoint succeeds.
        }
    }

    long ReadWritten()
    {
        using var command = new SqliteCommand(WalCounters.Query, connection);
        return command.ExecuteScalar() is long written ? written : 0;
    }

    bool IsWalLong()
    {
        wal.Refresh();
        return wal is { Exists: true, Length: > MaxWalBytes };
    }

    (bool IsBusy, long Pages, long Moved) Checkpoint(string kind)
    {
        using var command = new SqliteCommand($"PRAGMA wal_checkpoint({kind})", connection);
        using var row = command.ExecuteReader();
        row.Read();
        return (row.GetBoolean(0), row.GetInt64(1), row.GetInt64(2));
    }
}

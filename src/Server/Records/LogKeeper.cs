using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Records;

/// <summary>
/// Runs the checkpoints, which copy committed changes from the write-ahead log into the database file. They run in the background: if a request did one, all
/// others would wait for the disk.
/// </summary>
sealed class LogKeeper : IDisposable
{
    /// <summary>Bytes. A log that has grown longer than this is truncated when the server is less busy.</summary>
    const long LongLog = 4 << 20;

    /// <summary>If the log has more pages than this, and their number has changed within a second, the server counts as busy.</summary>
    const long Rush = 1000;

    readonly SqliteConnection connection;
    readonly FileInfo log;
    readonly PeriodicTimer timer = new(TimeSpan.FromSeconds(1));
    readonly Task work;
    long before, moved;

    /// <summary>
    /// Whether the log must be truncated because it may contain deleted data. True at the start, as the last server may have been killed right after a
    /// deletion.
    /// </summary>
    volatile bool mustForget = true;

    public LogKeeper(string records)
    {
        connection = new(records);
        log = new(connection.DataSource + "-wal");
        connection.Open();
        // So that Moved is known before the first request.
        Move();
        work = Task.Run(Keep);
    }

    /// <summary>The value of <see cref="Progress.Written"/> up to which all changes are in the database file itself.</summary>
    public long Moved => Interlocked.Read(ref moved);

    public void Dispose()
    {
        timer.Dispose();
        work.Wait();
        connection.Dispose();
    }

    /// <summary>Has the log truncated soon, so that deleted data cannot be read in it any more.</summary>
    public void Forget() => mustForget = true;

    async Task Keep()
    {
        while (await timer.WaitForNextTickAsync()) Move();
    }

    void Move()
    {
        if (!OwnFile.HasRoomToShare(connection.DataSource)) return;
        try
        {
            long written = Written();
            var (isBusy, pages, done) = Checkpoint("PASSIVE");
            bool isRush = pages > Rush && pages != before;
            before = pages;
            // Another server is running a checkpoint. Then SQLite reports neither the length of the log nor how much of it is done.
            if (isBusy || done < pages) return;
            // SQLite flushes the database file to the disk only if nothing was written during the checkpoint. Otherwise, a power loss could leave the file
            // with less than "moved" says.
            if (Written() == written) Interlocked.Exchange(ref moved, written);
            if (!mustForget && (isRush || !IsLong())) return;
            // Requests have to wait while the log is truncated.
            mustForget = false;
            if (Checkpoint("TRUNCATE").IsBusy) mustForget = true;
        }
        catch (SqliteException)
        {
            // For example, the disk is full. The log keeps all changes until a later checkpoint succeeds.
        }
    }

    long Written()
    {
        using var command = new SqliteCommand(Progress.Query, connection);
        return command.ExecuteScalar() is long written ? written : 0;
    }

    bool IsLong()
    {
        log.Refresh();
        return log is { Exists: true, Length: > LongLog };
    }

    (bool IsBusy, long Pages, long Moved) Checkpoint(string kind)
    {
        using var command = new SqliteCommand($"PRAGMA wal_checkpoint({kind})", connection);
        using var row = command.ExecuteReader();
        row.Read();
        return (row.GetBoolean(0), row.GetInt64(1), row.GetInt64(2));
    }
}

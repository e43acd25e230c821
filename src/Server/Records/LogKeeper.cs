using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Records;

/// <summary>Moves what is committed from the log into the records' file, beside the calls: they would all wait for the disk if one of them did it.</summary>
sealed class LogKeeper : IDisposable
{
    /// <summary>Bytes. What a rush has brought beyond them is given back to the disk.</summary>
    const long LongLog = 4 << 20;

    /// <summary>More pages than this in a second are a rush.</summary>
    const long Rush = 1000;

    readonly SqliteConnection connection;
    readonly FileInfo log;
    readonly PeriodicTimer timer = new(TimeSpan.FromSeconds(1));
    readonly Task work;
    long before, moved;

    /// <summary>The log may hold what is no longer in the records: also at the start, if a server was killed just after a deletion.</summary>
    volatile bool mustForget = true;

    public LogKeeper(string records)
    {
        connection = new(records);
        log = new(connection.DataSource + "-wal");
        connection.Open();
        // From the first call on it is known what the file has.
        Move();
        work = Task.Run(Keep);
    }

    /// <summary>How much of the records' <see cref="Progress"/> is in their file.</summary>
    public long Moved => Interlocked.Read(ref moved);

    public void Dispose()
    {
        timer.Dispose();
        work.Wait();
        connection.Dispose();
    }

    /// <summary>Soon nothing is in the log that is no longer in the records.</summary>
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
            // Another server moves it just now: then it says neither how long it is nor how much is done.
            if (isBusy || done < pages) return;
            // SQLite puts the file itself on the disk only if nothing was written meanwhile. Else a power cut could leave less in it than the log says.
            if (Written() == written) Interlocked.Exchange(ref moved, written);
            if (!mustForget && (isRush || !IsLong())) return;
            // All calls wait for this.
            mustForget = false;
            if (Checkpoint("TRUNCATE").IsBusy) mustForget = true;
        }
        catch (SqliteException)
        {
            // The disk is full. The log keeps everything until there is room.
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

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
    volatile bool mustForget;

    public LogKeeper(string records)
    {
        connection = new(records);
        log = new(connection.DataSource + "-wal");
        connection.Open();
        work = Task.Run(Move);
    }

    public void Dispose()
    {
        timer.Dispose();
        work.Wait();
        connection.Dispose();
    }

    /// <summary>Soon nothing is in the log that is no longer in the records.</summary>
    public void Forget() => mustForget = true;

    async Task Move()
    {
        for (long before = 0; await timer.WaitForNextTickAsync();)
        {
            try
            {
                var (_, pages, moved) = Checkpoint("PASSIVE");
                bool isRush = pages > Rush && pages != before;
                before = pages;
                if (moved < pages || (!mustForget && (isRush || !IsLong()))) continue;
                // All calls wait for this.
                mustForget = false;
                mustForget |= Checkpoint("TRUNCATE").IsBusy;
            }
            catch (SqliteException)
            {
                // The disk is full. The log keeps everything until there is room.
            }
        }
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

using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Records;

/// <summary>Moves what is committed from the log into the records' file, beside the calls: they would all wait for the disk if one of them did it.</summary>
sealed class LogKeeper : IDisposable
{
    readonly SqliteConnection connection;
    readonly PeriodicTimer timer = new(TimeSpan.FromSeconds(1));
    readonly Task work;

    public LogKeeper(string records)
    {
        connection = new(records);
        connection.Open();
        work = Task.Run(Move);
    }

    public void Dispose()
    {
        timer.Dispose();
        work.Wait();
        connection.Dispose();
    }

    async Task Move()
    {
        using var command = new SqliteCommand("PRAGMA wal_checkpoint(PASSIVE)", connection);
        while (await timer.WaitForNextTickAsync())
        {
            try { command.ExecuteNonQuery(); }
            catch (SqliteException)
            {
                // The disk is full. The log keeps everything until there is room.
            }
        }
    }
}

using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Database;

// Checks the database and its backup before the server uses them. Store.Opening.cs decides what follows from the results.
sealed partial class Store
{
    const int MaxWriteChecks = 10;

    /// <summary>
    /// Time between two looks at a file, to find out whether another program is writing it. A file that is being copied changes at least once within this
    /// time.
    /// </summary>
    static readonly TimeSpan writeCheckInterval = TimeSpan.FromSeconds(.5);

    /// <summary>Runs a check, and once more if it finds a problem. Returns the problem, or null if there is none or it was only temporary.</summary>
    static string? CheckTwice(string file, Func<string, string?> check, string[] views)
    {
        if (check(file) == null)
            return null;
        ThrowIfSqliteIsUnusable(views);
        ThrowIfUnreadable(file);
        return check(file);
    }

    /// <summary>
    /// Returns a problem if the write-ahead log does not belong to the database, see <see cref="WalCounters"/>. Returns null if it does, or if this cannot be
    /// found out. Reads the counters in the file before and after those in the log, because another server may be writing.
    /// </summary>
    static string? FindForeignWal(string file)
    {
        if (LengthOf(file) == 0 || LengthOf(file + "-wal") == 0)
            return null;
        const string Problem = "The write-ahead log beside the file belongs to another database.";
        if (HasNeverHadWal(file))
            return Problem;
        try
        {
            long writtenWithoutWal = CountersOf(file).Written;
            using var withWal = new Store(file);
            WalCounters counters;
            try
            {
                withWal.Open();
                counters = withWal.ReadCounters();
            }
            // The database can be read without the log, but not with it.
            catch (SqliteException e) when (IsCorruption(e))
            {
                return Problem;
            }
            return counters.Written < writtenWithoutWal || counters.Checkpointed > CountersOf(file).Written ? Problem : null;
        }
        // The database is corrupt, so the counters cannot tell whether the log belongs to it.
        catch (SqliteException)
        {
            return null;
        }
    }

    /// <summary>
    /// Whether the file's header says that the database uses no write-ahead log, for example because a tool wrote the file with VACUUM INTO. A log beside such
    /// a file belongs to another file. It does not fit, because the pages may be in another order.
    /// </summary>
    static bool HasNeverHadWal(string file)
    {
        using var content = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
        Span<byte> head = stackalloc byte[20];
        return content.ReadAtLeast(head, head.Length, throwOnEndOfStream: false) == head.Length && head[18] == 1;
    }

    static string? FindCorruption(string file)
    {
        // Checks first whether the file is empty or missing. Otherwise, SQLite would create an empty database, and that would replace the backup an hour
        // later.
        const string Gone = "The file is empty or missing.";
        bool hasBackup = LengthOf(BackupService.PathOf(file)) > 0;
        if (LengthOf(file) == 0)
            return hasBackup || LengthOf(file + "-wal") > 0 ? Gone : null;
        using var store = new Store(file);
        try
        {
            // Connect returns 0 if the file has no tables. The sqlite3 tool leaves such a file if somebody restores a backup and misspells its name.
            if (store.Connect() == 0)
                return hasBackup ? Gone : null;
            // Checks a snapshot, because another server with the same database may be writing.
            using (store.transaction = store.connection.BeginTransaction(deferred: true))
                IntegrityCheck.Run(store);
            return null;
        }
        catch (SqliteException e) when (IsCorruption(e))
        {
            return e.Message;
        }
    }

    static bool HasIntactBackup(string file)
    {
        string backup = BackupService.PathOf(file);
        if (LengthOf(backup) == 0)
            return false;
        BackupService.RollBackDeletion(backup);
        ThrowIfUnreadable(backup);
        try
        {
            CheckFile(backup);
        }
        catch (SqliteException e) when (IsCorruption(e))
        {
            return false;
        }
        return true;
    }

    /// <summary>
    /// Throws if the disk cannot return the whole file at the moment, or if somebody is still copying it to its place. SQLite would report both as
    /// corruption.
    /// </summary>
    static void ThrowIfUnreadable(string file)
    {
        foreach (string part in new[] { file, file + "-wal" }.Where(File.Exists))
        {
            using var content = new FileStream(part, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
            content.CopyTo(Stream.Null);
        }
        // Waits until the file stays the same for a moment. Another server with the same database writes only during its checkpoints, which are soon over. A
        // program that copies a file to this place writes all the time, though the length of the file may stay the same.
        for (int look = 0; look < MaxWriteChecks; look++)
        {
            var before = StateOf(file);
            Thread.Sleep(writeCheckInterval);
            if (StateOf(file) == before)
                return;
        }
        throw new CannotStart("another program is writing the database file, perhaps to restore a backup. Start the server again when it has finished.");

        static (long, DateTime) StateOf(string file) => (LengthOf(file), File.GetLastWriteTimeUtc(file));
    }

    /// <summary>
    /// Throws if this server cannot even create and check a new database. That happens if the server runs with an older SQLite library than the one it was
    /// built with. It would then find every database corrupt.
    /// </summary>
    static void ThrowIfSqliteIsUnusable(string[] views)
    {
        using var fresh = new Store(":memory:");
        try
        {
            fresh.Connect();
            fresh.RunInTransaction(store => Schema.Update(store, views), IntegrityCheck.Run);
        }
        catch (SqliteException e)
        {
            throw new CannotStart(
                $"the server's SQLite library is not the one that it was built with. Build or copy the server's program folder again. {e.Message}",
                e
            );
        }
    }

    /// <returns>0 if the file is missing.</returns>
    public static long LengthOf(string file) => new FileInfo(file) is { Exists: true } known ? known.Length : 0;
}

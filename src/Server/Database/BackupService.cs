using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Hopreel.Server.Database;

/// <summary>
/// Makes the automatic backup, the file ".copy" beside the database: once an hour if something has changed, and without stopping the requests. If the
/// database becomes corrupt, the server continues with this backup.
/// </summary>
sealed class BackupService : IDisposable
{
    /// <summary>Bytes. A larger database takes so long to back up that it is done only once a day.</summary>
    const long LargeDatabaseBytes = 1 << 30;

    /// <summary>Minutes to wait after a failed backup.</summary>
    const int MinutesAfterFailure = 60;

    static readonly TimeSpan hour = TimeSpan.FromHours(1),
        day = TimeSpan.FromDays(1);

    readonly Store store;
    readonly string file,
        backup,
        unfinished;
    readonly string[] views;
    readonly Action<string> log;
    readonly PeriodicTimer timer = new(TimeSpan.FromMinutes(1));
    readonly Task work;

    /// <summary>What was deleted for good since the last backup was started: a backup that is being made may still contain it.</summary>
    readonly List<Action<Store>> deletions = [];

    /// <summary>The value of <see cref="WalCounters.Written"/> at the last backup. Without a change since then, there is nothing to back up.</summary>
    long lastWritten;

    volatile bool isBackingUp;

    public BackupService(Store store, string file, string[] views, Action<string> log)
    {
        (this.store, this.file, backup, this.views, this.log) = (store, file, PathOf(file), views, log);
        unfinished = backup + ".new";
        work = Task.Run(RunEveryMinute);
    }

    public static string PathOf(string file) => file + ".copy";

    /// <summary>
    /// Rolls back a deletion from the backup that was interrupted by a kill. Its journal must not stay there: SQLite would apply it to the next backup, too.
    /// </summary>
    public static void RollBackDeletion(string backup)
    {
        string journal = backup + "-journal";
        if (!File.Exists(journal))
            return;
        try
        {
            using var connection = Open(backup);
            // SQLite rolls back the journal before it reads anything.
            using var look = new SqliteCommand("SELECT count(*) FROM sqlite_schema", connection);
            look.ExecuteScalar();
        }
        catch (SqliteException e) when (Store.IsCorruption(e))
        {
            // The backup is corrupt, too. That is found out when it is needed.
        }
        File.Delete(journal);
    }

    public void Dispose()
    {
        timer.Dispose();
        work.Wait();
    }

    /// <summary>
    /// Part of a request that deletes data for good: deletes the same data in the backup, and deletes all files that were set aside, such as corrupt
    /// databases. The backup itself must stay: without it, a corrupt database would cost all other players their games.
    /// </summary>
    public void Delete(Action<Store> delete)
    {
        deletions.Add(delete);
        // Another server with the same database may be making this backup, and does not know of the deletion.
        if (!isBackingUp)
            File.Delete(unfinished);
        if (File.Exists(backup))
            DeleteInCopy(delete);
        // Deleted last: if the disk is full, the request has failed by now, and the operator may still need these files.
        foreach (string old in Store.FilesSetAside(file))
            File.Delete(old);
    }

    void DeleteInCopy(Action<Store> delete)
    {
        var made = File.GetLastWriteTimeUtc(backup);
        try
        {
            Store.ChangeFile(backup, views, [delete]);
            // The next backup depends on the age of this one, so its time must not change.
            File.SetLastWriteTimeUtc(backup, made);
        }
        catch (SqliteException e) when (e.SqliteErrorCode is raw.SQLITE_FULL or raw.SQLITE_IOERR)
        {
            // The disk is full or fails, so the whole request fails. Deleting the backup instead would leave none, as there is no room for a new one.
            deletions.Remove(delete);
            throw;
        }
        catch (SqliteException)
        {
            File.Delete(backup);
        }
    }

    async Task RunEveryMinute()
    {
        int minutesToWait = 0;
        do
        {
            try
            {
                // Only one server at a time: another one with the same database would delete the unfinished backup, as if a killed server had left it.
                using var backupLock = LockFile.TryAcquire(backup, out bool _);
                if (backupLock == null)
                    continue;
                // An unfinished backup of a server that was killed, or of one that failed.
                File.Delete(unfinished);
                if (minutesToWait-- > 0)
                    continue;
                long written = await store.InTransaction(() => store.ReadCounters().Written);
                if (written == lastWritten || !IsDue() || !HasFreeSpace())
                    continue;
                isBackingUp = true;
                await CreateBackup(written);
                lastWritten = written;
            }
            catch (Exception e) when (e is SqliteException or IOException or UnauthorizedAccessException)
            {
                log(
                    e is SqliteException { SqliteErrorCode: Store.Corrupt }
                        ? $"{file} is corrupt. Restart the server soon: it will then continue with the last automatic backup. {e.Message}"
                        : $"{file}: The automatic backup failed. The server will try again in an hour. {e.Message}"
                );
                minutesToWait = MinutesAfterFailure;
            }
            finally
            {
                isBackingUp = false;
            }
        } while (await timer.WaitForNextTickAsync());
    }

    // A database that has grown to more than twice the size of its backup needs a new one at once: on a new server, the first backup has hardly any players.
    bool IsDue()
    {
        long length = new FileInfo(file).Length;
        var (age, interval) = (DateTime.UtcNow - File.GetLastWriteTimeUtc(backup), length > LargeDatabaseBytes ? day : hour);
        return age > interval || age < -interval || length > 2 * new FileInfo(backup).Length;
    }

    /// <param name="minWritten">The value of <see cref="WalCounters.Written"/> that the backup must have at least.</param>
    async Task CreateBackup(long minWritten)
    {
        await store.InTransaction(deletions.Clear);
        PrivateFile.Create(unfinished);
        using (
            SqliteConnection source = Open(file),
                target = Open(unfinished)
        )
            source.BackupDatabase(target);
        // Throws if the new backup is corrupt, so that it never replaces an intact one.
        Store.CheckFile(unfinished);
        if (Store.CountersOf(unfinished).Written < minWritten)
            throw new IOException("The database file was replaced while the server was running. Restart the server to use the new file.");
        // It must have reached the disk itself before it replaces the last one.
        using (var written = File.OpenHandle(unfinished, FileMode.Open, FileAccess.ReadWrite))
            RandomAccess.FlushToDisk(written);
        await store.InTransaction(() =>
        {
            if (deletions.Count > 0)
                Store.ChangeFile(unfinished, views, deletions);
            RollBackDeletion(backup);
            File.Move(unfinished, backup, overwrite: true);
        });
    }

    static SqliteConnection Open(string path)
    {
        var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString());
        connection.Open();
        // If somebody has replaced the database file, the write-ahead log of the old one must not be written into it when this connection closes.
        raw.sqlite3_db_config(connection.Handle!, raw.SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, out _);
        return connection;
    }

    /// <summary>Whether the disk has room for the backup and as much again.</summary>
    bool HasFreeSpace() => new DriveInfo(file).AvailableFreeSpace > 2 * new FileInfo(file).Length;
}

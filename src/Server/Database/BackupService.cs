using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Hopreel.Server.Database;

/// <summary>
/// Makes the automatic backup: a copy of the database in a file beside it, whose name ends with ".copy". This happens once an hour, or once a day if the
/// database is large, but only if something has changed. It does not stop the requests. If the database becomes corrupt, the server continues with the backup.
/// </summary>
sealed class BackupService : IDisposable
{
    /// <summary>A database larger than this is backed up only once a day, because each backup takes long.</summary>
    public const long LargeDatabaseBytes = 1 << 30;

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

    /// <summary>
    /// Actions that delete what requests have deleted for good since the last backup was started. They also run on that backup before it is used.
    /// </summary>
    readonly List<Action<Store>> deletions = [];

    /// <summary>The value of <see cref="WalCounters.Written"/> at the last backup. Without a change since then, there is nothing to back up.</summary>
    long lastWritten;

    volatile bool isBackingUp;

    public BackupService(Store store, string file, string[] views, Action<string> log)
    {
        (this.store, this.file, this.views, this.log) = (store, file, views, log);
        backup = PathOf(file);
        unfinished = backup + ".new";
        work = Task.Run(RunEveryMinute);
    }

    public static string PathOf(string file) => file + ".copy";

    /// <summary>
    /// If the server was killed while it deleted data in the backup, rolls back that deletion. Its journal must not stay beside the backup, because SQLite
    /// would apply it to the next backup, too.
    /// </summary>
    public static void RollBackDeletion(string backup)
    {
        string journal = backup + "-journal";
        if (!File.Exists(journal))
            return;
        try
        {
            using var connection = Open(backup);
            // The result of this query is not needed: SQLite rolls back the journal before it reads anything.
            using var look = new SqliteCommand("SELECT count(*) FROM sqlite_schema", connection);
            look.ExecuteScalar();
        }
        catch (SqliteException e) when (Store.IsCorruption(e))
        {
            // The backup is corrupt. Ignored here, because every backup is checked before the server uses it.
        }
        File.Delete(journal);
    }

    public void Dispose()
    {
        timer.Dispose();
        work.Wait();
    }

    /// <summary>
    /// Called by requests that delete data for good. Deletes the same data in the backup, and deletes all files that were set aside, such as corrupt
    /// databases. Deletes the whole backup only if it cannot be changed, because without a backup, a corrupt database would cost all other players their saved
    /// games.
    /// </summary>
    public void DeleteInBackup(Action<Store> delete)
    {
        deletions.Add(delete);
        // Deletes the unfinished backup of another server with the same database, because that server does not know of this deletion.
        if (!isBackingUp)
            File.Delete(unfinished);
        if (File.Exists(backup))
            DeleteInCopy(delete);
        // These files are deleted last. If the disk is full, the request has already failed above, and the operator may still need them.
        foreach (string old in Recovery.FilesSetAside(file))
            File.Delete(old);
    }

    void DeleteInCopy(Action<Store> delete)
    {
        var made = File.GetLastWriteTimeUtc(backup);
        try
        {
            Store.ChangeFile(backup, views, [delete]);
            // Restores the backup's time, because its age decides when the next backup is due.
            File.SetLastWriteTimeUtc(backup, made);
        }
        catch (SqliteException e) when (e.SqliteErrorCode is raw.SQLITE_FULL or raw.SQLITE_IOERR)
        {
            // The disk is full or broken, so the whole request fails. The backup is not deleted instead, because a full disk has no room for a new one.
            deletions.Remove(delete);
            throw;
        }
        // The backup is corrupt, another program is using it, or a newer server has made it. The next automatic backup replaces it.
        catch (Exception e) when (e is SqliteException or CannotStart)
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
                // Only one server may make backups at a time. Another server with the same database would delete the unfinished backup, because it would look
                // like one that a killed server has left.
                using var backupLock = LockFile.TryAcquire(backup, out bool _);
                if (backupLock == null)
                    continue;
                // Deletes the unfinished backup of a server that was killed, or of an attempt that failed.
                File.Delete(unfinished);
                if (minutesToWait-- > 0)
                    continue;
                long written = await store.InTransaction(() => store.ReadCounters().Written);
                if (written == lastWritten || !IsDue())
                    continue;
                if (!HasFreeSpace())
                    throw new IOException("The disk needs free space for twice the size of the database.");
                isBackingUp = true;
                await CreateBackup(written);
                lastWritten = written;
            }
            // CannotStart: somebody has replaced the database meanwhile, or a newer server has upgraded it.
            catch (Exception e) when (e is SqliteException or IOException or UnauthorizedAccessException or CannotStart)
            {
                log(
                    e is SqliteException { SqliteErrorCode: Store.Corrupt }
                        ? $"{file} is corrupt. Restart the server soon: it will then continue with the last automatic backup. {e.Message}"
                        : $"{file}: The automatic backup failed: {e.Message.TrimEnd('.')}. The server will try again in an hour."
                );
                minutesToWait = MinutesAfterFailure;
            }
            finally
            {
                isBackingUp = false;
            }
        } while (await timer.WaitForNextTickAsync());
    }

    // Whether it is time for a new backup. A database that has grown to more than twice the size of its backup gets a new one at once, because the first
    // backup of a new server contains hardly any players. A backup that cannot be opened is replaced at once, too.
    bool IsDue()
    {
        long length = new FileInfo(file).Length;
        var (age, interval) = (DateTime.UtcNow - File.GetLastWriteTimeUtc(backup), length > LargeDatabaseBytes ? day : hour);
        return age > interval || age < -interval || length > 2 * new FileInfo(backup).Length || !IsBackupReadable();
    }

    bool IsBackupReadable()
    {
        try
        {
            Store.CountersOf(backup);
            return true;
        }
        catch (Exception e) when (e is SqliteException or CannotStart)
        {
            return false;
        }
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
        // Waits until the new backup is really on the disk, because it now replaces the last one.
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
        // Closing this connection must not copy the write-ahead log into the database file, because somebody may have replaced that file in the meantime.
        raw.sqlite3_db_config(connection.Handle!, raw.SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, out _);
        return connection;
    }

    /// <summary>Whether the disk has room for twice the size of the database, so that a new backup does not fill the disk.</summary>
    bool HasFreeSpace()
    {
        try
        {
            return new DriveInfo(file).AvailableFreeSpace > 2 * new FileInfo(file).Length;
        }
        // On Windows, the free space of network folders is not known.
        catch (ArgumentException)
        {
            return true;
        }
    }
}

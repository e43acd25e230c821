using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Hopreel.Server.Records;

/// <summary>
/// Makes the automatic backup, the file ".copy" beside the database: once an hour if something has changed, and without stopping the requests. If the
/// database becomes corrupt, the server continues with this backup.
/// </summary>
sealed class CopyKeeper : IDisposable
{
    /// <summary>Bytes. A larger database takes so long to back up that it is done only once a day.</summary>
    const long Large = 1 << 30;

    /// <summary>Minutes to wait after a failed backup.</summary>
    const int AfterFailure = 60;

    static readonly TimeSpan hour = TimeSpan.FromHours(1), day = TimeSpan.FromDays(1);

    readonly Store store;
    readonly string file, copy, begun;
    readonly string[] views;
    readonly Action<string> log;
    readonly PeriodicTimer timer = new(TimeSpan.FromMinutes(1));
    readonly Task work;

    /// <summary>What was deleted for good since the last backup was started: a backup that is being made may still contain it.</summary>
    readonly List<Action<Store>> deletions = [];

    /// <summary>The value of <see cref="Progress.Written"/> at the last backup. Without a change since then, there is nothing to back up.</summary>
    long copied;

    volatile bool isMaking;

    public CopyKeeper(Store store, string file, string[] views, Action<string> log)
    {
        (this.store, this.file, copy, this.views, this.log) = (store, file, CopyOf(file), views, log);
        begun = copy + ".new";
        work = Task.Run(Keep);
    }

    public static string CopyOf(string file) => file + ".copy";

    /// <summary>
    /// Rolls back a deletion from the backup that was interrupted by a kill. Its journal must not stay there: SQLite would apply it to the next backup, too.
    /// </summary>
    public static void UndoHalfDeletion(string copy)
    {
        string left = copy + "-journal";
        if (!File.Exists(left)) return;
        try
        {
            using var records = Open(copy);
            // SQLite rolls back the journal before it reads anything.
            using var look = new SqliteCommand("SELECT count(*) FROM sqlite_schema", records);
            look.ExecuteScalar();
        }
        catch (SqliteException e) when (Store.IsDamage(e))
        {
            // The backup is corrupt, too. That is found out when it is needed.
        }
        File.Delete(left);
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
        if (!isMaking) File.Delete(begun);
        if (File.Exists(copy)) DeleteInCopy(delete);
        // Deleted last: if the disk is full, the request has failed by now, and the operator may still need these files.
        foreach (string old in Store.AsidesOf(file)) File.Delete(old);
    }

    void DeleteInCopy(Action<Store> delete)
    {
        var made = File.GetLastWriteTimeUtc(copy);
        try
        {
            Store.Change(copy, views, [delete]);
            // The next backup depends on the age of this one, so its time must not change.
            File.SetLastWriteTimeUtc(copy, made);
        }
        catch (SqliteException e) when (e.SqliteErrorCode is raw.SQLITE_FULL or raw.SQLITE_IOERR)
        {
            // The disk is full or fails, so the whole request fails. Deleting the backup instead would leave none, as there is no room for a new one.
            deletions.Remove(delete);
            throw;
        }
        catch (SqliteException) { File.Delete(copy); }
    }

    async Task Keep()
    {
        int rest = 0;
        do
        {
            try
            {
                // Only one server at a time: another one with the same database would delete the unfinished backup, as if a killed server had left it.
                using var turn = Turns.Take(copy, out bool _);
                if (turn == null) continue;
                // An unfinished backup of a server that was killed, or of one that failed.
                File.Delete(begun);
                if (rest-- > 0) continue;
                long written = await store.InOneGo(() => store.ReadProgress().Written);
                if (written == copied || !IsOld() || !HasRoom()) continue;
                isMaking = true;
                await Make(written);
                copied = written;
            }
            catch (Exception e) when (e is SqliteException or IOException or UnauthorizedAccessException)
            {
                log(e is SqliteException { SqliteErrorCode: Store.Corrupt }
                    ? $"{file} is corrupt. Restart the server soon: it will then continue with the last automatic backup. {e.Message}"
                    : $"{file}: The automatic backup failed. The server will try again in an hour. {e.Message}");
                rest = AfterFailure;
            }
            finally { isMaking = false; }
        }
        while (await timer.WaitForNextTickAsync());
    }

    // A database that has grown to more than twice the size of its backup needs a new one at once: on a new server, the first backup has hardly any players.
    bool IsOld()
    {
        long length = new FileInfo(file).Length;
        var (since, age) = (DateTime.UtcNow - File.GetLastWriteTimeUtc(copy), length > Large ? day : hour);
        return since > age || since < -age || length > 2 * new FileInfo(copy).Length;
    }

    /// <param name="least">The value of <see cref="Progress.Written"/> that the backup must have at least.</param>
    async Task Make(long least)
    {
        await store.InOneGo(deletions.Clear);
        OwnFile.Create(begun);
        using (SqliteConnection records = Open(file), target = Open(begun)) records.BackupDatabase(target);
        // Throws if the new backup is corrupt, so that it never replaces an intact one.
        Store.Check(begun);
        if (Store.ProgressOf(begun).Written < least) throw new IOException("The database file was replaced while the server was running. Restart the server to use the new file.");
        // It must have reached the disk itself before it replaces the last one.
        using (var written = File.OpenHandle(begun, FileMode.Open, FileAccess.ReadWrite)) RandomAccess.FlushToDisk(written);
        await store.InOneGo(() =>
        {
            if (deletions.Count > 0) Store.Change(begun, views, deletions);
            UndoHalfDeletion(copy);
            File.Move(begun, copy, overwrite: true);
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
    bool HasRoom() => new DriveInfo(file).AvailableFreeSpace > 2 * new FileInfo(file).Length;
}

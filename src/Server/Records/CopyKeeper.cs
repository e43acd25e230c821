using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Hopreel.Server.Records;

/// <summary>Makes a copy of the records each hour in which something has changed, beside the calls. Should they be damaged, it takes their place.</summary>
sealed class CopyKeeper : IDisposable
{
    /// <summary>Bytes. Of more than that a copy takes so long that one a day must do.</summary>
    const long Large = 1 << 30;

    /// <summary>Minutes until the next try.</summary>
    const int AfterFailure = 60;

    static readonly TimeSpan hour = TimeSpan.FromHours(1), day = TimeSpan.FromDays(1);

    readonly Store store;
    readonly string file, copy, begun;
    readonly string[] views;
    readonly Action<string> log;
    readonly PeriodicTimer timer = new(TimeSpan.FromMinutes(1));
    readonly Task work;

    /// <summary>What was deleted for good since the last copy was begun.</summary>
    readonly List<Action<Store>> deletions = [];

    /// <summary>How often something was written before the last copy.</summary>
    long copied;

    volatile bool isMaking;

    public CopyKeeper(Store store, string file, string[] views, Action<string> log)
    {
        (this.store, this.file, copy, this.views, this.log) = (store, file, CopyOf(file), views, log);
        begun = copy + ".new";
        work = Task.Run(Keep);
    }

    public static string CopyOf(string file) => file + ".copy";

    /// <summary>Undoes a deletion that a kill has cut short. What it has left beside the copy would be laid over the next one, too.</summary>
    public static void UndoHalfDeletion(string copy)
    {
        string left = copy + "-journal";
        if (!File.Exists(left)) return;
        try
        {
            using var records = Open(copy);
            // SQLite puts everything back before it reads.
            using var look = new SqliteCommand("SELECT count(*) FROM sqlite_schema", records);
            look.ExecuteScalar();
        }
        catch (SqliteException e) when (Store.IsDamage(e))
        {
            // The copy is, too.
        }
        File.Delete(left);
    }

    public void Dispose()
    {
        timer.Dispose();
        work.Wait();
    }

    /// <summary>
    /// Within a call: deletes the same in the copy, and whatever was put aside of damaged records. Without the copy, damage could cost all others their
    /// game: so nobody can have it deleted as a whole.
    /// </summary>
    public void Delete(Action<Store> delete)
    {
        deletions.Add(delete);
        foreach (string old in Store.AsidesOf(file)) File.Delete(old);
        // Another server with the same records is just making one, and does not know.
        if (!isMaking) File.Delete(begun);
        if (!File.Exists(copy)) return;
        var made = File.GetLastWriteTimeUtc(copy);
        try
        {
            Store.Change(copy, views, [delete]);
            // It is no newer for that.
            File.SetLastWriteTimeUtc(copy, made);
        }
        catch (SqliteException e) when (e.SqliteErrorCode is raw.SQLITE_FULL or raw.SQLITE_IOERR)
        {
            // On a full disk nobody is deleted, nor from the next copy: there would be no room for another one.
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
                // Another server with the same records would take a copy that is being made for what a kill has left.
                using var turn = Turns.Take(copy, out bool _);
                if (turn == null) continue;
                // What a kill or a failure has left of one.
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
                    ? $"{file} is damaged; start the server again soon, as it then goes on with the last copy: {e.Message}"
                    : $"no copy could be made of {file}: {e.Message}");
                rest = AfterFailure;
            }
            finally { isMaking = false; }
        }
        while (await timer.WaitForNextTickAsync());
    }

    // That of a new server would not know anybody who has come since.
    bool IsOld()
    {
        long length = new FileInfo(file).Length;
        var (since, age) = (DateTime.UtcNow - File.GetLastWriteTimeUtc(copy), length > Large ? day : hour);
        return since > age || since < -age || length > 2 * new FileInfo(copy).Length;
    }

    /// <param name="least">So far the server's own records have come.</param>
    async Task Make(long least)
    {
        await store.InOneGo(deletions.Clear);
        OwnFile.Create(begun);
        using (SqliteConnection records = Open(file), target = Open(begun)) records.BackupDatabase(target);
        // It never takes the place of one that is whole.
        Store.Check(begun);
        if (Store.ProgressOf(begun).Written < least) throw new IOException("another file has taken its place; start the server again to go on with that");
        // On the disk itself before it takes the place of the last.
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
        // If somebody has put other records in that place, the log beside them must not move there.
        raw.sqlite3_db_config(connection.Handle!, raw.SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, out _);
        return connection;
    }

    /// <summary>Afterwards there must be as much left again.</summary>
    bool HasRoom() => new DriveInfo(file).AvailableFreeSpace > 2 * new FileInfo(file).Length;
}

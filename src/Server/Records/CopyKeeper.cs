using Microsoft.Data.Sqlite;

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
    readonly Action<string> log;
    readonly PeriodicTimer timer = new(TimeSpan.FromMinutes(1));
    readonly Task work;

    /// <summary>Who has left for good since the server has started.</summary>
    readonly List<string> left = [];

    /// <summary>How often something was written before the last copy.</summary>
    long copied;

    public CopyKeeper(Store store, string file, Action<string> log)
    {
        (this.store, this.file, copy, this.log) = (store, file, CopyOf(file), log);
        begun = copy + ".new";
        work = Task.Run(Keep);
    }

    public static string CopyOf(string file) => file + ".copy";

    public void Dispose()
    {
        timer.Dispose();
        work.Wait();
    }

    /// <summary>
    /// Within a call: takes the player out of the copy, and deletes whatever was put aside of damaged records. Without the copy, damage could cost all
    /// others their game: so nobody can have it deleted.
    /// </summary>
    public void Forget(string player)
    {
        left.Add(player);
        foreach (string old in Store.DamagedOf(file))
        {
            File.Delete(old);
            File.Delete(old + "-wal");
        }
        File.Delete(Store.OthersLogOf(file));
        if (!File.Exists(copy)) return;
        var made = File.GetLastWriteTimeUtc(copy);
        try
        {
            Remove([player], copy);
            // It is no newer for that.
            File.SetLastWriteTimeUtc(copy, made);
        }
        catch (SqliteException) { File.Delete(copy); }
    }

    static void Remove(IEnumerable<string> players, string path)
    {
        using var records = Open(path);
        // No log is left beside it, in which he could still be read.
        Run("PRAGMA journal_mode = delete");
        Run("PRAGMA foreign_keys = on");
        Run("PRAGMA secure_delete = on");
        Run("BEGIN");
        foreach (string player in players)
        {
            Run("DELETE FROM player WHERE tag = $player", player);
            // Of players it is known when they have joined, and neighbours lead no clan of theirs.
            Run("""
                UPDATE clan SET founder = coalesce(
                    (SELECT player.tag FROM player WHERE player.clan = clan.tag AND joined > 0 ORDER BY joined, player.tag LIMIT 1), founder)
                WHERE founder = $player
                """, player);
        }
        Run("DELETE FROM clan WHERE NOT EXISTS (SELECT * FROM player WHERE clan = clan.tag)");
        Run("COMMIT");

        void Run(string query, string player = "")
        {
            using var command = new SqliteCommand(query, records) { Parameters = { new("$player", player) } };
            command.ExecuteNonQuery();
        }
    }

    async Task Keep()
    {
        int rest = 0;
        do
        {
            try
            {
                using var turn = TakeTurn();
                if (turn == null) continue;
                // What a kill or a failure has left of one.
                File.Delete(begun);
                if (rest-- > 0) continue;
                long written = await store.InOneGo(() => store.ReadProgress().Written);
                if (written == copied || !IsOld() || !HasRoom()) continue;
                await Make();
                copied = written;
            }
            catch (Exception e) when (e is SqliteException or IOException or UnauthorizedAccessException)
            {
                log(e is SqliteException { SqliteErrorCode: Store.Corrupt }
                    ? $"{file} is damaged; start the server again soon, as it then goes on with the last copy: {e.Message}"
                    : $"no copy could be made of {file}: {e.Message}");
                rest = AfterFailure;
            }
        }
        while (await timer.WaitForNextTickAsync());
    }

    // Another server with the same records would take a copy that is being made for what a kill has left.
    FileStream? TakeTurn()
    {
        string turns = copy + ".turn";
        try
        {
            OwnFile.Create(turns);
            return new(turns, FileMode.Open, FileAccess.Write, FileShare.None);
        }
        catch (IOException) { return null; }
    }

    // That of a new server would not know anybody who has come since.
    bool IsOld()
    {
        long length = new FileInfo(file).Length;
        var (since, age) = (DateTime.UtcNow - File.GetLastWriteTimeUtc(copy), length > Large ? day : hour);
        return since > age || since < -age || length > 2 * new FileInfo(copy).Length;
    }

    async Task Make()
    {
        int before = await store.InOneGo(() => left.Count);
        OwnFile.Create(begun);
        using (SqliteConnection records = Open(file), target = Open(begun)) records.BackupDatabase(target);
        // It never takes the place of one that is whole.
        Store.Check(begun);
        // On the disk itself before it takes the place of the last.
        using (var written = File.OpenHandle(begun, FileMode.Open, FileAccess.ReadWrite)) RandomAccess.FlushToDisk(written);
        await store.InOneGo(() =>
        {
            if (left.Count > before) Remove(left[before..], begun);
            File.Move(begun, copy, overwrite: true);
        });
    }

    static SqliteConnection Open(string path)
    {
        var connection = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = path, Pooling = false }.ToString());
        connection.Open();
        return connection;
    }

    /// <summary>Afterwards there must be as much left again.</summary>
    bool HasRoom() => new DriveInfo(file).AvailableFreeSpace > 2 * new FileInfo(file).Length;
}

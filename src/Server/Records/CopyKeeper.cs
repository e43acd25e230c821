using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Records;

/// <summary>Makes a copy of the records once a day, beside the calls. It fills in what damage makes unreadable.</summary>
sealed class CopyKeeper : IDisposable
{
    static readonly TimeSpan age = TimeSpan.FromDays(1);

    readonly Store store;
    readonly string file, copy, begun;
    readonly Action<string> log;
    readonly PeriodicTimer timer = new(TimeSpan.FromMinutes(1));
    readonly Task work;

    /// <summary>How often somebody has left for good.</summary>
    int left;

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

    /// <summary>Within a call: deletes the copy, and whatever was put aside of damaged records.</summary>
    public void Forget()
    {
        left++;
        foreach (string old in (string[])[copy, file + ".damaged", file + ".damaged-wal", Store.OthersLogOf(file)]) File.Delete(old);
    }

    async Task Keep()
    {
        do
        {
            try
            {
                // What a kill has left of one.
                File.Delete(begun);
                if (DateTime.UtcNow - File.GetLastWriteTimeUtc(copy) is var since && (since > age || since < -age) && HasRoom()) await Make();
            }
            catch (Exception e) when (e is SqliteException or IOException or InvalidDataException or UnauthorizedAccessException)
            {
                log($"no copy could be made of {file}: {e.Message}");
                timer.Period = TimeSpan.FromHours(1);
            }
        }
        while (await timer.WaitForNextTickAsync());
    }

    async Task Make()
    {
        int before = await store.InOneGo(() => left);
        OwnFile.Create(begun);
        using (SqliteConnection records = Open(file), target = Open(begun))
        {
            // Page by page: see Contents.
            records.BackupDatabase(target);
            using var check = new SqliteCommand("PRAGMA quick_check(1)", target);
            if (check.ExecuteScalar() is not "ok") throw new InvalidDataException("they are damaged");
        }
        // On the disk itself before it takes the place of the last.
        using (var written = File.OpenHandle(begun, FileMode.Open, FileAccess.ReadWrite)) RandomAccess.FlushToDisk(written);
        await store.InOneGo(() =>
        {
            if (left == before) File.Move(begun, copy, overwrite: true);
            else File.Delete(begun);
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

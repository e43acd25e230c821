using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Hopreel.Server.Records;

// How a server comes to its records, whatever has happened to them or around them. First it looks, and changes nothing. What it finds decides. Only PutAside
// moves anything.
//
//     The records               The server
//     are whole                 goes on with them
//     have a log of others      goes on without that
//     are damaged, or gone      goes on with their copy, or begins new ones if there is none
//     anything else             does not start, and says why: they are as they were once that is mended
//
// They are damaged if SQLite says so, the server can keep records at all, and nobody is just writing them. What was put aside stays, and a kill at any
// moment leaves something that this list has.
sealed partial class Store
{
    /// <summary>The copy may be damaged, too, but new records can't be.</summary>
    const int MostDamaged = 2;

    const int AsidesKept = 5;

    /// <summary>Whoever copies a file to its place writes something meanwhile.</summary>
    static readonly TimeSpan pause = TimeSpan.FromSeconds(.2);

    /// <summary>Opens the file or begins it.</summary>
    /// <param name="views">What is asked of the tables in many places.</param>
    /// <param name="begin">What is done first with all records.</param>
    /// <param name="log">Hears in one line each what somebody should know.</param>
    public static Store Open(string file, string[] views, Action<Store> begin, Action<string> log)
    {
        file = PlaceOf(file);
        using var turn = OwnFile.WaitForTurn(file, log);
        for (int damaged = 0; ; damaged++)
        {
            long length = LengthOf(file);
            var (store, damage) = Look(file, views, begin, log);
            if (damage == null) return store!;
            if (damaged > MostDamaged) throw new IOException($"its disk spoils whatever is written; keep the records on another. {damage.What}");
            ExpectToKeepRecords(views);
            Thread.Sleep(pause);
            if (LengthOf(file) != length) throw new IOException("somebody is just writing that file; start the server again when this is done.");
            PutAside(file, damage, log);
        }
    }

    /// <summary>What was put aside, by earlier servers, too.</summary>
    public static IEnumerable<string> AsidesOf(string file) =>
        ((string[])[".damaged*", ".older", ".other-wal"]).SelectMany(ending => Directory.GetFiles(Path.GetDirectoryName(file)!, Path.GetFileName(file) + ending));

    /// <summary>The records as they go on, or what is wrong with them. Fails where neither is certain.</summary>
    static (Store? Store, Damage? Damage) Look(string file, string[] views, Action<Store> begin, Action<string> log)
    {
        // SQLite would begin new ones, and the next copy would be one of these.
        if (LengthOf(file) == 0 && LengthOf(LogOf(file)) + LengthOf(CopyKeeper.CopyOf(file)) > 0) return (null, new("It was empty or gone."));
        OwnFile.Create(file);
        if (LengthOf(LogOf(file)) > 0 && HasLogOfOthers(file)) return (null, new("The log beside it belongs to other records.", IsInLog: true));
        try { return (Begin(file, views, begin, log), null); }
        catch (SqliteException e) when (IsDamage(e)) { return (null, new(e.Message)); }
    }

    /// <summary>What goes on takes the place of what is damaged. There is a file at any moment.</summary>
    static void PutAside(string file, Damage damage, Action<string> log)
    {
        string copy = CopyKeeper.CopyOf(file), aside = NameAside(file);
        File.Delete(LogOf(aside));
        if (File.Exists(LogOf(file))) File.Move(LogOf(file), LogOf(aside));
        // It says where things are in that log. Another server that still runs with it keeps its own.
        File.Delete(file + "-shm");
        if (damage.IsInLog)
        {
            log($"{file}: {damage.What} It is now called {LogOf(aside)}, and the server goes on without it.");
            return;
        }
        bool isEmpty = LengthOf(file) == 0, hasCopy = LengthOf(copy) > 0;
        string next = hasCopy
            ? $"goes on with the copy of {File.GetLastWriteTime(copy):yyyy-MM-dd HH:mm}; what players have had since, their games know."
            : "begins new records, as there is no copy. If you have a backup, end the server and put that in their place.";
        if (hasCopy) CopyKeeper.UndoHalfDeletion(copy);
        else OwnFile.Create(copy);
        OwnFile.Create(file);
        File.Replace(copy, file, isEmpty ? null : aside);
        log($"{file}: {damage.What} {(isEmpty ? "" : $"What is damaged is now called {aside}. ")}The server {next}");
    }

    /// <summary>What was put aside earlier stays: if the fault is not in the records, the first are the best.</summary>
    static string NameAside(string file)
    {
        string aside = file + ".damaged";
        for (int number = 2; number <= AsidesKept && (File.Exists(aside) || File.Exists(LogOf(aside))); number++) aside = $"{file}.damaged-{number}";
        return aside;
    }

    /// <summary>Opens the file for calls. What this changes is undone unless all is well.</summary>
    static Store Begin(string file, string[] views, Action<Store> begin, Action<string> log)
    {
        var store = new Store(file);
        try
        {
            store.Connect();
            int version;
            // Another server with the same records goes on writing meanwhile.
            using (store.transaction = store.connection.BeginTransaction(deferred: true))
            {
                version = Schema.ExpectKnown(store);
                Soundness.Check(store);
            }
            store.IsNew = version == 0;
            store.InOneGo(() => Schema.Update(store, views)).GetAwaiter().GetResult();
            try { store.InOneGo(() => begin(store)).GetAwaiter().GetResult(); }
            catch (SqliteException e) when (IsFull(e))
            {
                // It is done with the first call for which there is room.
            }
            store.KeepLogApart(false);
            if (version > 0 && version < Schema.Version) store.LeaveOlder(file, version, log);
            store.log = new(store.connection.ConnectionString);
            store.copies = new(store, file, views, log);
            return store;
        }
        catch
        {
            store.Dispose();
            throw;
        }
    }

    /// <summary>Whoever goes back to the older server finds its last copy. The first servers left in that, and in their file, what was deleted there.</summary>
    void LeaveOlder(string file, int version, Action<string> log)
    {
        string copy = CopyKeeper.CopyOf(file);
        if (version >= Schema.FirstToDeleteForGood)
        {
            if (!File.Exists(copy)) return;
            File.Move(copy, file + ".older", overwrite: true);
            log($"{file} was brought up to date. An older server can go on with {file}.older.");
            return;
        }
        File.Delete(copy);
        using var command = new SqliteCommand("VACUUM", connection);
        try { command.ExecuteNonQuery(); }
        catch (SqliteException e) when (IsFull(e))
        {
            // It can wait for the next version.
        }
    }

    /// <summary>Faults of the disk, of rights and of the server itself are none of the records.</summary>
    static bool IsDamage(SqliteException e) => e.SqliteErrorCode is Corrupt or raw.SQLITE_NOTADB || e.SqliteExtendedErrorCode == ShortRead;

    /// <summary>See <see cref="Progress"/>. The file is read before and after, since another server may be writing to it.</summary>
    static bool HasLogOfOthers(string file)
    {
        try
        {
            long before = Alone().Written;
            using var both = new Store(file);
            Progress all;
            try
            {
                both.Connect();
                all = Read(both);
            }
            // Without the log it can be read.
            catch (SqliteException e) when (IsDamage(e)) { return true; }
            return all.Written < before || all.Moved > Alone().Written;
        }
        // Damaged, or written by an older server: then nobody can tell.
        catch (SqliteException) { return false; }

        Progress Alone()
        {
            using var alone = new Store(OwnFile.AsItIs(file));
            alone.connection.Open();
            return Read(alone);
        }

        static Progress Read(Store records)
        {
            Schema.ExpectKnown(records);
            return records.ReadProgress();
        }
    }

    /// <summary>With an older SQLite than that of its build, a server would find each of its records damaged, also those that it has just begun.</summary>
    static void ExpectToKeepRecords(string[] views)
    {
        using var fresh = new Store(":memory:");
        try
        {
            fresh.Connect();
            fresh.InOneGo(() =>
            {
                Schema.Update(fresh, views);
                Soundness.Check(fresh);
            }).GetAwaiter().GetResult();
        }
        catch (SqliteException e) { throw new NotSupportedException($"its SQLite is not the one that it was built with: {e.Message}", e); }
    }

    /// <summary>SQLite follows a link. What goes with the records lies beside them, on their disk.</summary>
    static string PlaceOf(string file)
    {
        file = Path.GetFullPath(file);
        if (new FileInfo(file).LinkTarget != null) return File.ResolveLinkTarget(file, returnFinalTarget: true)!.FullName;
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        return file;
    }

    static string LogOf(string file) => file + "-wal";

    static long LengthOf(string file) => new FileInfo(file) is { Exists: true } known ? known.Length : 0;

    /// <param name="IsInLog">The rest is whole.</param>
    sealed record Damage(string What, bool IsInLog = false);
}

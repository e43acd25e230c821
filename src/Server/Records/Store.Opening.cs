using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Hopreel.Server.Records;

// How a server comes to its records, whatever has happened to them or around them. First it looks, and changes nothing. What it finds decides. Only PutAside
// moves anything.
//
//     The records               The server
//     are whole                 goes on with them
//     have a log of others      goes on without that
//     are damaged, or gone      goes on with their copy, or begins new ones if none is whole
//     anything else             does not start, and says what to do: then they are as they were
//
// They are damaged if SQLite says so twice, the disk gives all of them, and the server can keep records at all. What was put aside stays, and a kill at any
// moment leaves something that this list has.
sealed partial class Store
{
    const int AsidesKept = 5;

    /// <summary>Whoever copies a file to its place writes something meanwhile.</summary>
    static readonly TimeSpan pause = TimeSpan.FromSeconds(.5);

    /// <summary>Opens the file or begins it.</summary>
    /// <param name="views">What is asked of the tables in many places.</param>
    /// <param name="begin">What is done first with all records.</param>
    /// <param name="log">Hears in one line each what somebody should know.</param>
    public static Store Open(string file, string[] views, Action<Store> begin, Action<string> log)
    {
        file = PlaceOf(file);
        using var turn = OwnFile.WaitForTurn(file, log);
        try
        {
            // Without the log of others, the rest may be damaged, too.
            for (int acts = 0; acts < 3; acts++)
            {
                var (store, damage) = Look(file, views, begin, log);
                if (damage != null)
                {
                    ExpectToRead(file);
                    (store, damage) = Look(file, views, begin, log);
                }
                if (damage == null) return store!;
                ExpectToKeepRecords(views);
                PutAside(file, damage, HasWholeCopy(file), log);
            }
            throw new InvalidOperationException("its disk spoils whatever is written. Keep the records on another.");
        }
        catch (SqliteException e)
        {
            ExpectToKeepRecords(views);
            throw new InvalidOperationException($"{e.Message} {AdviceFor(e)}", e);
        }
    }

    /// <summary>What was put aside, by earlier servers, too.</summary>
    public static IEnumerable<string> AsidesOf(string file) =>
        ((string[])[".damaged*", ".older", ".other-wal"]).SelectMany(ending => Directory.GetFiles(Path.GetDirectoryName(file)!, Path.GetFileName(file) + ending));

    /// <summary>Faults of the disk, of rights and of the server itself are none of the records.</summary>
    public static bool IsDamage(SqliteException e) => e.SqliteErrorCode is Corrupt or raw.SQLITE_NOTADB || e.SqliteExtendedErrorCode == ShortRead;

    /// <summary>The records as they go on, or what is wrong with them.</summary>
    static (Store? Store, Damage? Damage) Look(string file, string[] views, Action<Store> begin, Action<string> log)
    {
        // SQLite would begin new ones, and the next copy would be one of these.
        if (LengthOf(file) == 0 && LengthOf(LogOf(file)) + LengthOf(CopyKeeper.CopyOf(file)) > 0) return (null, new("It was empty or gone."));
        OwnFile.Create(file);
        if (LengthOf(LogOf(file)) > 0 && HasLogOfOthers(file)) return (null, new("The log beside it belongs to other records.", IsInLog: true));
        try { return (Begin(file, views, begin, log), null); }
        catch (SqliteException e) when (IsDamage(e)) { return (null, new(e.Message)); }
    }

    /// <summary>What the disk does not give just now is not damaged, whatever SQLite calls it, nor is what somebody is still copying to its place.</summary>
    static void ExpectToRead(string file)
    {
        foreach (string part in new[] { file, LogOf(file) }.Where(File.Exists))
        {
            using var content = new FileStream(part, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
            content.CopyTo(Stream.Null);
        }
        long length = LengthOf(file);
        Thread.Sleep(pause);
        if (LengthOf(file) != length) throw new InvalidOperationException("somebody is just writing that file. Start the server again when this is done.");
    }

    static bool HasWholeCopy(string file)
    {
        string copy = CopyKeeper.CopyOf(file);
        if (LengthOf(copy) == 0) return false;
        CopyKeeper.UndoHalfDeletion(copy);
        ExpectToRead(copy);
        try { Check(copy); }
        catch (SqliteException e) when (IsDamage(e)) { return false; }
        return true;
    }

    static void PutAside(string file, Damage damage, bool hasWholeCopy, Action<string> log)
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
        if (LengthOf(file) > 0) File.Move(file, aside, overwrite: true);
        string next = "begins new records, as no copy is whole. If you have a backup, end the server and put that in their place.";
        if (hasWholeCopy)
        {
            next = $"goes on with the copy of {File.GetLastWriteTime(copy):yyyy-MM-dd HH:mm}; what players have had since, their games know.";
            File.Move(copy, file, overwrite: true);
        }
        log($"{file}: {damage.What} {(File.Exists(aside) ? $"What is damaged is now called {aside}. " : "")}The server {next}");
        if (LengthOf(copy) == 0) return;
        string other = NameAside(file);
        File.Move(copy, other, overwrite: true);
        log($"{copy}: It is damaged, too, and is now called {other}.");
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
            int version = store.Connect();
            // Another server with the same records goes on writing meanwhile.
            using (store.transaction = store.connection.BeginTransaction(deferred: true)) Soundness.Check(store);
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

    /// <summary>See <see cref="Progress"/>. The file is read before and after, since another server may be writing to it.</summary>
    static bool HasLogOfOthers(string file)
    {
        try
        {
            long before = ProgressOf(file).Written;
            using var both = new Store(file);
            Progress all;
            try
            {
                both.Connect();
                all = both.ReadProgress();
            }
            // Without the log it can be read.
            catch (SqliteException e) when (IsDamage(e)) { return true; }
            return all.Written < before || all.Moved > ProgressOf(file).Written;
        }
        // Damaged, or written by an older server: then nobody can tell.
        catch (SqliteException) { return false; }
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
        catch (SqliteException e)
        {
            throw new InvalidOperationException($"its SQLite is not the one that it was built with. Build or copy the server's own folder anew. {e.Message}", e);
        }
    }

    /// <summary>SQLite follows a link. What goes with the records lies beside them, on their disk.</summary>
    static string PlaceOf(string file)
    {
        file = Path.GetFullPath(file);
        if (new FileInfo(file).LinkTarget != null) return File.ResolveLinkTarget(file, returnFinalTarget: true)!.FullName;
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        return file;
    }

    /// <summary>What somebody can do about a fault that is none of the records.</summary>
    static string AdviceFor(SqliteException e) => e.SqliteErrorCode switch
    {
        raw.SQLITE_BUSY or raw.SQLITE_LOCKED => "Another server has them and does not answer: end it.",
        raw.SQLITE_PERM or raw.SQLITE_READONLY or raw.SQLITE_CANTOPEN => "May this user write the file, all beside it, and its folder?",
        raw.SQLITE_PROTOCOL => "Its disk knows no locks: keep them on another.",
        Unread or Full => "Is its disk well, and room on it?",
        _ => "They are whole, but this server cannot go on with them: take another build.",
    };

    static string LogOf(string file) => file + "-wal";

    static long LengthOf(string file) => new FileInfo(file) is { Exists: true } known ? known.Length : 0;

    /// <param name="IsInLog">The rest is whole.</param>
    sealed record Damage(string What, bool IsInLog = false);
}

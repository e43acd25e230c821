using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Hopreel.Server.Records;

// How a server comes to its records, whatever has happened to them or around them. First it looks, twice where something is wrong, and moves nothing. What it
// finds decides:
//
//     The records                    The server
//     are whole                      goes on with them
//     are an older server's          brings them up to date, and leaves that one its last copy: .older
//     have a log of others           puts that aside: .damaged-wal
//     are damaged, or gone           puts them aside: .damaged, and goes on with their copy, or begins new ones if that is not whole
//     were never there               begins them
//     anything else                  does not start, and says what to do
//
// Damaged is what SQLite calls so though the disk gives all of it, if the server can keep records at all. What was put aside stays, and a kill at any moment
// leaves something that this list has.
sealed partial class Store
{
    const int AsidesKept = 5, LooksAtWriting = 10;

    /// <summary>Whoever copies a file to its place writes something meanwhile.</summary>
    static readonly TimeSpan pause = TimeSpan.FromSeconds(.5);

    /// <summary>Opens the file or begins it.</summary>
    /// <param name="views">What is asked of the tables in many places.</param>
    /// <param name="begin">What is done first with all records.</param>
    /// <param name="log">Hears in one line each what somebody should know.</param>
    public static Store Open(string file, string[] views, Action<Store> begin, Action<string> log)
    {
        file = PlaceOf(file);
        using var turn = Turns.Wait(file, log);
        try
        {
            if (LookTwice(file, FindLogOfOthers, views) is { } foreign) PutLogAside(file, foreign, log);
            if (LookTwice(file, FindDamage, views) is { } damage) GoOnWithCopy(file, damage, log);
            return Begin(file, views, begin, log);
        }
        catch (SqliteException e)
        {
            ExpectToKeepRecords(views);
            throw new CannotStart($"{e.Message} {AdviceFor(e)}", e);
        }
    }

    /// <summary>What was put aside, by earlier servers, too.</summary>
    public static IEnumerable<string> AsidesOf(string file) =>
        ((string[])[".damaged*", ".older", ".newer", ".other-wal"]).SelectMany(ending => Directory.GetFiles(Path.GetDirectoryName(file)!, Path.GetFileName(file) + ending));

    /// <summary>Faults of the disk, of rights and of the server itself are none of the records.</summary>
    public static bool IsDamage(SqliteException e) => e.SqliteErrorCode is Corrupt or raw.SQLITE_NOTADB || e.SqliteExtendedErrorCode == ShortRead;

    /// <summary>What is wrong with the records. Null if nothing is, or was only for a moment.</summary>
    static string? LookTwice(string file, Func<string, string?> look, string[] views)
    {
        if (look(file) == null) return null;
        ExpectToKeepRecords(views);
        ExpectToRead(file);
        return look(file);
    }

    static string? FindDamage(string file)
    {
        // SQLite would begin new ones, and the next copy would be one of these.
        const string Gone = "It was empty or gone.";
        bool hasCopy = LengthOf(CopyKeeper.CopyOf(file)) > 0;
        if (LengthOf(file) == 0) return hasCopy || LengthOf(LogOf(file)) > 0 ? Gone : null;
        using var store = new Store(file);
        try
        {
            // Whoever puts back a backup and misspells its name is left with a file without tables.
            if (store.Connect() == 0) return hasCopy ? Gone : null;
            // Another server with the same records goes on writing meanwhile.
            using (store.transaction = store.connection.BeginTransaction(deferred: true)) Soundness.Check(store);
            return null;
        }
        catch (SqliteException e) when (IsDamage(e)) { return e.Message; }
    }

    /// <summary>What the disk does not give just now is not damaged, whatever SQLite calls it, nor is what somebody is still copying to its place.</summary>
    static void ExpectToRead(string file)
    {
        foreach (string part in new[] { file, LogOf(file) }.Where(File.Exists))
        {
            using var content = new FileStream(part, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
            content.CopyTo(Stream.Null);
        }
        // Another server that still plays with it puts its log in there now and then, which is soon over. Who copies something there goes on, and may leave its length.
        for (int look = 0; look < LooksAtWriting; look++)
        {
            var before = StateOf(file);
            Thread.Sleep(pause);
            if (StateOf(file) == before) return;
        }
        throw new CannotStart("somebody is just writing that file. Start the server again when this is done.");

        static (long, DateTime) StateOf(string file) => (LengthOf(file), File.GetLastWriteTimeUtc(file));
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

    static void PutLogAside(string file, string problem, Action<string> log)
    {
        string aside = LogOf(NameAside(file));
        MoveLog(file, aside);
        log($"{file}: {problem} It is now called {aside}, and the server goes on without it.");
    }

    static void GoOnWithCopy(string file, string damage, Action<string> log)
    {
        string copy = CopyKeeper.CopyOf(file), aside = NameAside(file);
        bool isWhole = HasWholeCopy(file);
        // It goes first: without its log it may be of two days, and whole.
        if (LengthOf(file) > 0) File.Move(file, aside, overwrite: true);
        MoveLog(file, LogOf(aside));
        string next = isWhole
            ? $"goes on with the copy of {File.GetLastWriteTime(copy):yyyy-MM-dd HH:mm}; what players have had since, their games know."
            : "begins new records, as no copy is whole. If you have a backup, end the server and put that in their place.";
        log($"{file}: {damage} {(File.Exists(aside) ? $"What is damaged is now called {aside}. " : "")}The server {next}");
        if (isWhole) File.Move(copy, file, overwrite: true);
        else if (LengthOf(copy) > 0)
        {
            aside = NameAside(file);
            File.Move(copy, aside, overwrite: true);
            log($"{copy}: It is damaged, too, and is now called {aside}.");
        }
    }

    static void MoveLog(string file, string place)
    {
        File.Delete(place);
        if (File.Exists(LogOf(file))) File.Move(LogOf(file), place);
        // It says where things are in that log. Another server that still runs with it keeps its own.
        File.Delete(file + "-shm");
    }

    /// <summary>What was put aside earlier stays: if the fault is not in the records, the first are the best.</summary>
    static string NameAside(string file)
    {
        string aside = file + ".damaged";
        for (int number = 2; number <= AsidesKept && (File.Exists(aside) || File.Exists(LogOf(aside))); number++) aside = $"{file}.damaged-{number}";
        return aside;
    }

    /// <summary>Opens whole records for calls, or new ones.</summary>
    static Store Begin(string file, string[] views, Action<Store> begin, Action<string> log)
    {
        OwnFile.Create(file);
        var store = new Store(file);
        try
        {
            int version = store.Connect();
            store.IsNew = version == 0;
            if (version is > 0 and < Schema.FirstToDeleteForGood) store.Shrink();
            try { store.InOneGo(Update, begin); }
            // Then it is begun with the first call for which there is room.
            catch (SqliteException e) when (IsFull(e)) { store.InOneGo(Update); }
            store.KeepLogApart(false);
            LeaveCopyOfAnother(file, log);
            store.LeaveCopyOfMore(file, log);
            store.log = new(store.connection.ConnectionString);
            store.copies = new(store, file, views, log);
            return store;
        }
        catch
        {
            store.Dispose();
            throw;
        }

        void Update(Store records) => Schema.Update(records, views);
    }

    void InOneGo(params Action<Store>[] steps) => InOneGo(() => { foreach (var step in steps) step(this); }).GetAwaiter().GetResult();

    /// <summary>The first servers left in their file what was deleted there.</summary>
    void Shrink()
    {
        using var command = new SqliteCommand("VACUUM", connection);
        try { command.ExecuteNonQuery(); }
        catch (SqliteException e) when (IsFull(e))
        {
            // Nobody is kept out for that.
        }
    }

    /// <summary>Whoever goes back to the server that made the copy finds it, unless it still has what was deleted.</summary>
    static void LeaveCopyOfAnother(string file, Action<string> log)
    {
        string copy = CopyKeeper.CopyOf(file);
        if (LengthOf(copy) == 0) return;
        int version;
        try { version = VersionOf(copy); }
        catch (SqliteException) { return; }
        if (version == Schema.Version) return;
        if (version < Schema.FirstToDeleteForGood)
        {
            File.Delete(copy);
            return;
        }
        string left = file + (version < Schema.Version ? ".older" : ".newer");
        File.Move(copy, left, overwrite: true);
        log($"{left} is the last copy for the {(version < Schema.Version ? "older" : "newer")} server. Whoever goes back to that puts it in the place of {file}.");
    }

    /// <summary>The next copy would take the place of what was there before somebody put back a backup, perhaps a wrong one.</summary>
    void LeaveCopyOfMore(string file, Action<string> log)
    {
        string copy = CopyKeeper.CopyOf(file), left = file + ".newer";
        if (LengthOf(copy) == 0) return;
        long written = InOneGo(() => ReadProgress().Written).GetAwaiter().GetResult();
        try { if (ProgressOf(copy).Written <= written) return; }
        catch (SqliteException) { return; }
        File.Move(copy, left, overwrite: true);
        log($"{file} has gone back, as with a backup. {left} is the last copy of what was there before: whoever wants that again puts it in the place of {file}.");
    }

    static int VersionOf(string file)
    {
        using var alone = new Store(OwnFile.AsItIs(file));
        alone.connection.Open();
        return (int)alone.Value<long>($"PRAGMA user_version");
    }

    /// <summary>See <see cref="Progress"/>. The file is read before and after, since another server may be writing to it.</summary>
    static string? FindLogOfOthers(string file)
    {
        if (LengthOf(file) == 0 || LengthOf(LogOf(file)) == 0) return null;
        const string Problem = "The log beside it belongs to other records.";
        if (HasNeverHadLog(file)) return Problem;
        try
        {
            long before = ProgressOf(file).Written;
            using var both = new Store(file);
            Progress all;
            try
            {
                both.Open();
                all = both.ReadProgress();
            }
            // Without the log it can be read.
            catch (SqliteException e) when (IsDamage(e)) { return Problem; }
            return all.Written < before || all.Moved > ProgressOf(file).Written ? Problem : null;
        }
        // Damaged, or written by an older server: then nobody can tell.
        catch (SqliteException) { return null; }
    }

    /// <summary>What somebody has written anew, as with VACUUM INTO, has its pages in another order: SQLite notes in its head that it has no log.</summary>
    static bool HasNeverHadLog(string file)
    {
        using var content = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
        Span<byte> head = stackalloc byte[20];
        return content.ReadAtLeast(head, head.Length, throwOnEndOfStream: false) == head.Length && head[18] == 1;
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
            throw new CannotStart($"its SQLite is not the one that it was built with. Build or copy the server's own folder anew. {e.Message}", e);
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
        raw.SQLITE_PERM or raw.SQLITE_READONLY or raw.SQLITE_CANTOPEN => "Is its disk well, and may this user write the file, all beside it, and its folder?",
        raw.SQLITE_PROTOCOL => "Its disk knows no locks: keep them on another.",
        Corrupt or raw.SQLITE_NOTADB => "Its disk spoils whatever is written: keep them on another.",
        Unread or Full => "Is its disk well, and room on it?",
        _ => "They are whole, but this server cannot go on with them: take another build.",
    };

    static string LogOf(string file) => file + "-wal";

    static long LengthOf(string file) => new FileInfo(file) is { Exists: true } known ? known.Length : 0;
}

using System.Reflection;
using System.Runtime.CompilerServices;
using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Hopreel.Server.Records;

/// <summary>
/// The server's records in one SQLite file. One connection does one call at a time, all of it or nothing, which is quicker here
/// than several that wait for each other. What stands in braces in a query becomes a parameter, never text.
/// </summary>
sealed class Store : IDisposable
{
    /// <summary>What SQLite calls damage.</summary>
    public const int Corrupt = raw.SQLITE_CORRUPT;

    /// <summary>The disk does not answer.</summary>
    public const int Unread = raw.SQLITE_IOERR;

    /// <summary>The disk is full, or what this user may have of it; or the file ends where something should be.</summary>
    const int Full = raw.SQLITE_FULL, FailedWrite = raw.SQLITE_IOERR_WRITE, ShortRead = raw.SQLITE_IOERR_SHORT_READ;

    const int DamagedKept = 5;

    /// <summary>Faults that are none of the file's own: somebody else has it, it can't be written or read, there is no room, or its disk knows no locks.</summary>
    static readonly int[] outside =
    [
        raw.SQLITE_PERM, raw.SQLITE_BUSY, raw.SQLITE_LOCKED, raw.SQLITE_NOMEM, raw.SQLITE_READONLY, raw.SQLITE_IOERR, Full, raw.SQLITE_CANTOPEN, raw.SQLITE_PROTOCOL,
    ];

    readonly SqliteConnection connection;
    readonly Dictionary<string, SqliteCommand> commands = [];

    /// <summary>Calls wait here without holding a thread, as they would in front of a lock.</summary>
    readonly ConcurrentExclusiveSchedulerPair line = new();

    LogKeeper? log;
    CopyKeeper? copies;
    SqliteTransaction? transaction;

    public Bell Bell { get; } = new();

    Store(string file) => connection = new(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());

    /// <summary>Opens the file or begins it. A damaged one is put aside, and its last copy goes on in its place.</summary>
    /// <param name="views">What is asked of the tables in many places.</param>
    /// <param name="begin">What is done first with all records.</param>
    public static Store Open(string file, string[] views, Action<Store> begin, Action<string> log)
    {
        file = Path.GetFullPath(file);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        // SQLite follows a link. What goes with the records lies beside them, on their disk.
        if (new FileInfo(file).LinkTarget != null) file = File.ResolveLinkTarget(file, returnFinalTarget: true)!.FullName;
        using var turn = WaitForTurn(file);
        // A power cut has emptied it, or somebody has taken it away. SQLite would begin new records, and the next copy would be one of these.
        bool isGone = new FileInfo(file) is not { Exists: true, Length: > 0 } && new FileInfo(CopyKeeper.CopyOf(file)) is { Exists: true, Length: > 0 };
        OwnFile.Create(file);
        if (isGone) Replace(file, "it was empty or gone", log);
        ExpectNoneOfNewer(file);
        if (File.Exists(file + "-wal") && HasLogOfOthers(file))
        {
            ExpectToKeepRecords(views);
            log($"the log beside {file} does not go with it, and is now called {OthersLogOf(file)}");
            File.Move(file + "-wal", OthersLogOf(file), overwrite: true);
        }
        // The copy may be damaged, too.
        for (int tries = 0; tries < 2; tries++)
        {
            try { return Begin(file, views, begin, log); }
            catch (Exception e) when (IsDamage(e))
            {
                ExpectToKeepRecords(views);
                Replace(file, e.Message, log);
            }
        }
        return Begin(file, views, begin, log);
    }

    /// <summary>Does all of it or nothing, after those who came before.</summary>
    public Task<T> InOneGo<T>(Func<T> work) => Task.Factory.StartNew(() =>
    {
        ExpectRoom();
        using (transaction = connection.BeginTransaction())
        {
            int before = raw.sqlite3_total_changes(connection.Handle!);
            var result = work();
            if (raw.sqlite3_total_changes(connection.Handle!) != before) Progress.Note(this, log?.Moved ?? 0);
            transaction.Commit();
            return result;
        }
    }, CancellationToken.None, TaskCreationOptions.DenyChildAttach, line.ExclusiveScheduler);

    /// <inheritdoc cref="InOneGo{T}"/>
    public Task InOneGo(Action work) => InOneGo(() =>
    {
        work();
        return true;
    });

    /// <returns>How many rows changed.</returns>
    public int Run(FormattableString query) => CommandFor(query).ExecuteNonQuery();

    public List<T> All<T>(FormattableString query, Func<SqliteDataReader, T> read)
    {
        using var reader = CommandFor(query).ExecuteReader();
        var found = new List<T>();
        while (reader.Read()) found.Add(read(reader));
        return found;
    }

    /// <summary>Rows as records whose parameters are named like the columns: whole numbers, and texts.</summary>
    public List<T> Records<T>(FormattableString query)
    {
        var constructor = typeof(T).GetConstructors().Single();
        var create = ConstructorInvoker.Create(constructor);
        (int Place, bool IsText)[]? columns = null;
        return All(query, row =>
        {
            columns ??= [.. constructor.GetParameters().Select(column => (row.GetOrdinal(column.Name!), column.ParameterType == typeof(string)))];
            return (T)create.Invoke([.. columns.Select(column => Read(row.Handle!, column.Place, column.IsText))]);
        });

        // A list has ten thousand of them. The reader looks at the kind of each first, which takes four times as long.
        static object Read(sqlite3_stmt row, int place, bool isText) =>
            isText ? raw.sqlite3_column_text(row, place).utf8_to_string() : raw.sqlite3_column_int64(row, place);
    }

    /// <summary>The first row's first column, or what stands for none.</summary>
    public T? Value<T>(FormattableString query) => CommandFor(query).ExecuteScalar() is { } value and not DBNull ? (T)value : default;

    public Progress ReadProgress() =>
        All(FormattableStringFactory.Create(Progress.Query), static row => new Progress(row.GetInt64(0), row.GetInt64(1))).FirstOrDefault();

    /// <summary>Within a call: what it deletes is in no copy either, and soon not in the log.</summary>
    /// <param name="delete">Is given these records, and each copy of them.</param>
    public void DeleteForGood(Action<Store> delete)
    {
        delete(this);
        copies!.Delete(delete);
        log!.Forget();
    }

    public void Dispose()
    {
        copies?.Dispose();
        line.Complete();
        line.Completion.Wait();
        log?.Dispose();
        foreach (var command in commands.Values) command.Dispose();
        connection.Dispose();
    }

    /// <summary>Where a log is put that does not belong to the records.</summary>
    public static string OthersLogOf(string file) => file + ".other-wal";

    /// <summary>Damaged records that were put aside, and their logs.</summary>
    public static string[] DamagedOf(string file) => Directory.GetFiles(Path.GetDirectoryName(file)!, Path.GetFileName(file) + ".damaged*");

    /// <summary>Finds in a file, without opening it for calls, all damage that would keep a server from starting with it. Returns how far it goes.</summary>
    public static Progress Check(string file)
    {
        using var alone = new Store(OwnFile.AsItIs(file));
        alone.connection.Open();
        Soundness.Check(alone);
        return alone.ReadProgress();
    }

    /// <summary>Changes records that no server has open, and leaves no log beside them, in which one could still read what is gone.</summary>
    public static void Change(string file, string[] views, IEnumerable<Action<Store>> changes)
    {
        using var alone = new Store(file);
        // Seconds that it waits for whoever looks at them. All calls wait as long.
        alone.connection.DefaultTimeout = 1;
        alone.Connect(journal: "delete");
        alone.InOneGo(() =>
        {
            Schema.Update(alone, views);
            foreach (var change in changes) change(alone);
        }).GetAwaiter().GetResult();
    }

    /// <summary>Nothing new can be kept, but there is much to read.</summary>
    public static bool IsFull(SqliteException e) => e.SqliteErrorCode == Full || e.SqliteExtendedErrorCode == FailedWrite;

    // Only SQLite can tell. Where it is missing itself, each start would put aside what the last one has left.
    static bool IsDamage(Exception e) =>
        e is SqliteException problem && (problem.SqliteExtendedErrorCode == ShortRead || !outside.Contains(problem.SqliteErrorCode));

    /// <summary>
    /// Of two that begin at once with damaged records, the second would put aside the copy with which the first goes on. Null if there are no turns, or it
    /// takes too long.
    /// </summary>
    static FileStream? WaitForTurn(string file)
    {
        FileStream? turn = null;
        SpinWait.SpinUntil(() => (turn = OwnFile.TakeTurn(file)) != null || !OwnFile.HasTurns(file), TimeSpan.FromSeconds(30));
        return turn;
    }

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
                all = both.ReadProgress();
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
            return alone.ReadProgress();
        }
    }

    /// <summary>A server would take for damaged what only later ones know.</summary>
    static void ExpectNoneOfNewer(string file)
    {
        using var alone = new Store(OwnFile.AsItIs(file));
        try
        {
            alone.connection.Open();
            Schema.ExpectKnown(alone);
        }
        catch (SqliteException)
        {
            // It is damaged, and the copy may take its place.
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

    /// <summary>
    /// The copy takes the place of damaged records, or new ones if there is none. What players have had since, their games know. There is a file at any
    /// moment: whoever is killed meanwhile begins again.
    /// </summary>
    static void Replace(string file, string problem, Action<string> log)
    {
        string copy = CopyKeeper.CopyOf(file), aside = NameAside(file);
        string next = File.Exists(copy) ? $"the copy of {File.GetLastWriteTime(copy):yyyy-MM-dd HH:mm}" : "new records, as there is no copy";
        if (!File.Exists(copy)) OwnFile.Create(copy);
        CopyKeeper.UndoHalfDeletion(copy);
        File.Delete(aside + "-wal");
        if (File.Exists(file + "-wal")) File.Move(file + "-wal", aside + "-wal");
        // Another server that still runs with the damaged ones keeps its own: it says where things are in their log.
        File.Delete(file + "-shm");
        File.Replace(copy, file, aside);
        log($"{file} was damaged, and is now called {aside}; the server goes on with {next}: {problem}");
    }

    /// <summary>What was put aside earlier stays: if the fault is not in the records, the first are the best.</summary>
    static string NameAside(string file)
    {
        string aside = file + ".damaged";
        for (int number = 2; number <= DamagedKept && (File.Exists(aside) || File.Exists(aside + "-wal")); number++) aside = $"{file}.damaged-{number}";
        return aside;
    }

    static Store Begin(string file, string[] views, Action<Store> begin, Action<string> log)
    {
        var store = new Store(file);
        bool isWhole = false;
        try
        {
            store.Connect();
            bool isOlder = store.Value<long>($"PRAGMA user_version") is > 0 and var version && version < Schema.Version;
            // Another server with the same records goes on writing meanwhile.
            using (store.transaction = store.connection.BeginTransaction(deferred: true)) Soundness.Check(store);
            isWhole = true;
            store.InOneGo(() => Schema.Update(store, views)).GetAwaiter().GetResult();
            try { store.InOneGo(() => begin(store)).GetAwaiter().GetResult(); }
            catch (SqliteException e) when (IsFull(e))
            {
                // It is done with the first call for which there is room.
            }
            store.KeepLogApart(false);
            if (isOlder) store.Tidy(file);
            store.log = new(store.connection.ConnectionString);
            store.copies = new(store, file, views, log);
            return store;
        }
        catch (Exception e)
        {
            store.Dispose();
            // Nobody loses whole records for a fault of the server's own.
            if (isWhole && IsDamage(e) && e is not SqliteException { SqliteErrorCode: Corrupt }) throw new InvalidDataException(e.Message, e);
            throw;
        }
    }

    void ExpectRoom()
    {
        // Records in memory have no file.
        if (connection.DataSource != "" && !OwnFile.HasRoomToShare(connection.DataSource)) throw new SqliteException("nothing more fits there.", Full);
    }

    void Connect(string journal = "wal")
    {
        connection.Open();
        ExpectRoom();
        // It may be what is damaged.
        KeepLogApart(true);
        connection.CreateFunction("ring", (string player) =>
        {
            Bell.Ring(player);
            return true;
        });
        // SQLite itself knows no capitals but those of English.
        connection.CreateFunction("holds", static (string text, string part) => text.Contains(part, StringComparison.OrdinalIgnoreCase), isDeterministic: true);
        // With the log in front, what is committed outlives the process without waiting for the disk. Where the keeper can't keep up, a long log waits for it seldom.
        // What is deleted can be read in the file no more. While the keeper shortens the log, calls wait a moment, and not as long as the library would let them.
        foreach (string setting in (string[])
            [$"journal_mode = {journal}", "wal_autocheckpoint = 100000", "synchronous = normal", "foreign_keys = on", "secure_delete = on", "busy_timeout = 1000"])
        {
            // One that is left to the collector keeps the file open, and its log apart, after the end.
            using var command = new SqliteCommand($"PRAGMA {setting}", connection);
            command.ExecuteNonQuery();
        }
    }

    /// <summary>An older server has left in its file, and in the copy, what was deleted there.</summary>
    void Tidy(string file)
    {
        File.Delete(CopyKeeper.CopyOf(file));
        using var command = new SqliteCommand("VACUUM", connection);
        try { command.ExecuteNonQuery(); }
        catch (SqliteException e) when (IsFull(e))
        {
            // It can wait for the next version.
        }
    }

    /// <summary>Until all is well nothing moves from the log into the file, also when it is closed.</summary>
    void KeepLogApart(bool isApart) => raw.sqlite3_db_config(connection.Handle!, raw.SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, isApart ? 1 : 0, out _);

    SqliteCommand CommandFor(FormattableString query)
    {
        if (!commands.TryGetValue(query.Format, out var command))
        {
            var names = Enumerable.Range(0, query.ArgumentCount).Select(i => $"${i}").ToArray();
            commands[query.Format] = command = new(string.Format(query.Format, names), connection);
            foreach (string name in names) command.Parameters.Add(new() { ParameterName = name });
        }
        for (int i = 0; i < query.ArgumentCount; i++) command.Parameters[i].Value = query.GetArgument(i) ?? DBNull.Value;
        command.Transaction = transaction;
        return command;
    }
}

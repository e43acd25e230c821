using System.Reflection;
using System.Runtime.CompilerServices;
using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Hopreel.Server.Records;

/// <summary>
/// The server's records in one SQLite file. One connection does one call at a time, all of it or nothing, which is quicker here
/// than several that wait for each other. What stands in braces in a query becomes a parameter, never text.
/// </summary>
sealed partial class Store : IDisposable
{
    /// <summary>What SQLite calls damage.</summary>
    public const int Corrupt = raw.SQLITE_CORRUPT;

    /// <summary>The disk does not answer.</summary>
    public const int Unread = raw.SQLITE_IOERR;

    /// <summary>The disk is full, or what this user may have of it; or the file ends where something should be.</summary>
    const int Full = raw.SQLITE_FULL, FailedWrite = raw.SQLITE_IOERR_WRITE, ShortRead = raw.SQLITE_IOERR_SHORT_READ;

    readonly SqliteConnection connection;
    readonly Dictionary<string, SqliteCommand> commands = [];

    /// <summary>Calls wait here without holding a thread, as they would in front of a lock.</summary>
    readonly ConcurrentExclusiveSchedulerPair line = new();

    LogKeeper? log;
    CopyKeeper? copies;
    SqliteTransaction? transaction;

    public Bell Bell { get; } = new();

    /// <summary>Nobody has ever played with them.</summary>
    public bool IsNew { get; private set; }

    Store(string file) => connection = new(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());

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

    /// <summary>Finds in a file, without opening it for calls, all damage that would keep a server from starting with it.</summary>
    public static void Check(string file)
    {
        using var alone = new Store(OwnFile.AsItIs(file));
        alone.connection.Open();
        Schema.VersionOf(alone);
        Soundness.Check(alone);
    }

    /// <summary>How far a file goes without its log.</summary>
    public static Progress ProgressOf(string file)
    {
        using var alone = new Store(OwnFile.AsItIs(file));
        alone.connection.Open();
        Schema.VersionOf(alone);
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

    void ExpectRoom()
    {
        // Records in memory have no file.
        if (connection.DataSource != "" && !OwnFile.HasRoomToShare(connection.DataSource)) throw new SqliteException("nothing more fits there.", Full);
    }

    void Open()
    {
        connection.Open();
        ExpectRoom();
        // It may be what is damaged.
        KeepLogApart(true);
    }

    /// <returns>The records' version.</returns>
    int Connect(string journal = "wal")
    {
        Open();
        int version = Schema.VersionOf(this);
        connection.CreateFunction("ring", (string player) =>
        {
            Bell.Ring(player);
            return true;
        });
        // SQLite itself knows no capitals but those of English.
        connection.CreateFunction("holds", static (string text, string part) => text.Contains(part, StringComparison.OrdinalIgnoreCase), isDeterministic: true);
        // With the log in front, what is committed outlives the process without waiting for the disk. Where the keeper can't keep up, a long log waits for it seldom.
        // What is deleted can be read in the file no more. While the keeper shortens the log, calls wait a moment, and not as long as the library would let them.
        // Where only the records' own folder may be written, there is no place for what SQLite puts elsewhere for a moment.
        foreach (string setting in (string[])
        [
            $"journal_mode = {journal}", "wal_autocheckpoint = 100000", "synchronous = normal", "foreign_keys = on", "secure_delete = on", "busy_timeout = 1000",
            "temp_store = memory",
        ])
        {
            // One that is left to the collector keeps the file open, and its log apart, after the end.
            using var command = new SqliteCommand($"PRAGMA {setting}", connection);
            command.ExecuteNonQuery();
        }
        return version;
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

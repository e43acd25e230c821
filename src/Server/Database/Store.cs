using System.Reflection;
using System.Runtime.CompilerServices;
using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Hopreel.Server.Database;

/// <summary>
/// The server's database, in one SQLite file. A single connection handles one request at a time, each in a transaction: that is faster here than several
/// connections that wait for each other. Values in braces in a query become parameters, never part of the SQL text.
/// </summary>
sealed partial class Store : IDisposable
{
    /// <summary>SQLite's error code for a corrupt database.</summary>
    public const int Corrupt = raw.SQLITE_CORRUPT;

    /// <summary>SQLite's error code for a disk that cannot be read or written.</summary>
    public const int DiskError = raw.SQLITE_IOERR;

    /// <summary>Error codes: the disk is full; a write failed, as when this user's quota is used up; the file ends too early.</summary>
    const int DiskFull = raw.SQLITE_FULL,
        WriteFailed = raw.SQLITE_IOERR_WRITE,
        ShortRead = raw.SQLITE_IOERR_SHORT_READ;

    readonly SqliteConnection connection;
    readonly Dictionary<string, SqliteCommand> commands = [];

    /// <summary>Requests wait here for their turn. Unlike waiting for a lock, this blocks no thread.</summary>
    readonly ConcurrentExclusiveSchedulerPair queue = new();

    Checkpointer? checkpointer;
    BackupService? backups;
    SqliteTransaction? transaction;

    public Notifier Notifier { get; } = new();

    /// <summary>Whether the database was created by this start.</summary>
    public bool IsNew { get; private set; }

    Store(string file) => connection = new(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());

    /// <summary>Runs the work in a transaction, after all that was queued before. If it throws, nothing of it is stored.</summary>
    public Task<T> InTransaction<T>(Func<T> work) =>
        Task.Factory.StartNew(
            () =>
            {
                ThrowIfDiskFull();
                using (transaction = connection.BeginTransaction())
                {
                    int before = raw.sqlite3_total_changes(connection.Handle!);
                    var result = work();
                    if (raw.sqlite3_total_changes(connection.Handle!) != before)
                        WalCounters.Increment(this, checkpointer?.Checkpointed ?? 0);
                    transaction.Commit();
                    return result;
                }
            },
            CancellationToken.None,
            TaskCreationOptions.DenyChildAttach,
            queue.ExclusiveScheduler
        );

    /// <inheritdoc cref="InTransaction{T}"/>
    public Task InTransaction(Action work) =>
        InTransaction(() =>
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
        while (reader.Read())
            found.Add(read(reader));
        return found;
    }

    /// <summary>Reads rows into records. Their parameters are named like the columns, and are of type long or string.</summary>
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

        // Bypasses SqliteDataReader, which checks the type of each value first and takes four times as long: a list can have ten thousand values.
        static object Read(sqlite3_stmt row, int place, bool isText) =>
            isText ? raw.sqlite3_column_text(row, place).utf8_to_string() : raw.sqlite3_column_int64(row, place);
    }

    /// <summary>The first column of the first row, or the type's default if there is none.</summary>
    public T? Value<T>(FormattableString query) => CommandFor(query).ExecuteScalar() is { } value and not DBNull ? (T)value : default;

    public WalCounters ReadCounters() =>
        All(FormattableStringFactory.Create(WalCounters.Query), static row => new WalCounters(row.GetInt64(0), row.GetInt64(1))).FirstOrDefault();

    /// <summary>Part of a request: deletes something in the database and in its backup. Soon it is gone from the write-ahead log, too.</summary>
    /// <param name="delete">Called with this database and with each backup of it.</param>
    public void DeletePermanently(Action<Store> delete)
    {
        delete(this);
        backups!.Delete(delete);
        checkpointer!.TruncateSoon();
    }

    public void Dispose()
    {
        backups?.Dispose();
        queue.Complete();
        queue.Completion.Wait();
        checkpointer?.Dispose();
        foreach (var command in commands.Values)
            command.Dispose();
        connection.Dispose();
    }

    /// <summary>Checks a database file without opening it for requests. Throws if it is corrupt, or if this server cannot use it.</summary>
    public static void CheckFile(string file)
    {
        using var database = new Store(PrivateFile.ImmutableSource(file));
        database.connection.Open();
        Schema.VersionOf(database);
        IntegrityCheck.Run(database);
    }

    /// <summary>The counters of a database file without its write-ahead log.</summary>
    public static WalCounters CountersOf(string file)
    {
        using var database = new Store(PrivateFile.ImmutableSource(file));
        database.connection.Open();
        Schema.VersionOf(database);
        return database.ReadCounters();
    }

    /// <summary>
    /// Changes a database file that no server has open, such as a backup. Leaves no log beside it, in which deleted data could still be read.
    /// </summary>
    public static void ChangeFile(string file, string[] views, IEnumerable<Action<Store>> changes)
    {
        using var database = new Store(file);
        // Seconds to wait if another program is reading the file. All requests have to wait as long.
        database.connection.DefaultTimeout = 1;
        database.Connect(journal: "delete");
        database
            .InTransaction(() =>
            {
                Schema.Update(database, views);
                foreach (var change in changes)
                    change(database);
            })
            .GetAwaiter()
            .GetResult();
    }

    /// <summary>Whether the error means a full disk: nothing can be stored then, but the server can still answer requests that only read.</summary>
    public static bool IsDiskFull(SqliteException e) => e.SqliteErrorCode == DiskFull || e.SqliteExtendedErrorCode == WriteFailed;

    void ThrowIfDiskFull()
    {
        // A database in memory has no file.
        if (connection.DataSource != "" && !PrivateFile.HasFreeSpace(connection.DataSource))
            throw new SqliteException("There is not enough free disk space.", DiskFull);
    }

    void Open()
    {
        connection.Open();
        ThrowIfDiskFull();
        // The log may be corrupt.
        SkipCheckpointOnClose(true);
    }

    /// <returns>The schema version of the database: 0 if it is new.</returns>
    int Connect(string journal = "wal")
    {
        Open();
        int version = Schema.VersionOf(this);
        connection.CreateFunction("notify", (string player) =>
        {
            Notifier.Notify(player);
            return true;
        });
        // SQLite's own functions ignore case only in English letters.
        connection.CreateFunction("holds", static (string text, string part) => text.Contains(part, StringComparison.OrdinalIgnoreCase), isDeterministic: true);
        // journal_mode: with a write-ahead log, committed changes survive the end of the process without waiting for the disk.
        // wal_autocheckpoint: Checkpointer runs the checkpoints. A request runs one only if the log has become very long.
        // secure_delete: deleted data is overwritten in the file.
        // busy_timeout: milliseconds for which requests wait while Checkpointer truncates the log. The library would let them wait much longer.
        // temp_store: SQLite writes no temporary files, as the server may be allowed to write only to the folder of the database.
        foreach (
            string setting in (string[])
                [
                    $"journal_mode = {journal}",
                    "wal_autocheckpoint = 100000",
                    "synchronous = normal",
                    "foreign_keys = on",
                    "secure_delete = on",
                    "busy_timeout = 1000",
                    "temp_store = memory",
                ]
        )
        {
            // A command that is not disposed would keep the file open, and its log beside it, after the server has stopped.
            using var command = new SqliteCommand($"PRAGMA {setting}", connection);
            command.ExecuteNonQuery();
        }
        return version;
    }

    /// <summary>While true, closing the connection copies nothing from the log into the file. Used until the database is known to be intact.</summary>
    void SkipCheckpointOnClose(bool isSkipped) => raw.sqlite3_db_config(connection.Handle!, raw.SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, isSkipped ? 1 : 0, out _);

    SqliteCommand CommandFor(FormattableString query)
    {
        if (!commands.TryGetValue(query.Format, out var command))
        {
            var names = Enumerable.Range(0, query.ArgumentCount).Select(i => $"${i}").ToArray();
            commands[query.Format] = command = new(string.Format(query.Format, names), connection);
            foreach (string name in names)
                command.Parameters.Add(new() { ParameterName = name });
        }
        for (int i = 0; i < query.ArgumentCount; i++)
            command.Parameters[i].Value = query.GetArgument(i) ?? DBNull.Value;
        command.Transaction = transaction;
        return command;
    }
}

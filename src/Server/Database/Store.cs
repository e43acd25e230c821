using System.Diagnostics;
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

    const int DiskFull = raw.SQLITE_FULL;

    /// <summary>SQLite's error code for a failed write, for example because this user's disk quota is used up.</summary>
    const int WriteFailed = raw.SQLITE_IOERR_WRITE;

    /// <summary>SQLite's error code for a database file that ends too early.</summary>
    const int ShortRead = raw.SQLITE_IOERR_SHORT_READ;

    readonly SqliteConnection connection;
    readonly Dictionary<string, SqliteCommand> commands = [];

    /// <summary>Requests wait here for their turn. Unlike waiting for a lock, this blocks no thread.</summary>
    readonly ConcurrentExclusiveSchedulerPair queue = new();

    /// <summary>Whether each transaction must check the free space first. Found out only once, because that takes longer than most transactions.</summary>
    readonly Lazy<bool> needsFreeSpace;

    Checkpointer? checkpointer;
    BackupService? backups;
    SqliteTransaction? transaction;

    public Notifier Notifier { get; } = new();

    /// <summary>How long this database has worked since the server started. All other work has to wait meanwhile.</summary>
    public TimeSpan BusyTime { get; private set; }

    /// <summary>Whether the database was created by this start.</summary>
    public bool IsNew { get; private set; }

    Store(string file)
    {
        connection = new(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());
        // Skips databases in memory, which have no file.
        needsFreeSpace = new(() => connection.DataSource != "" && PrivateFile.IsOnBtrfs(connection.DataSource));
    }

    /// <summary>Runs the work in a transaction, after all work that was queued before. If the work throws, none of its changes are stored.</summary>
    public Task<T> InTransaction<T>(Func<T> work) =>
        Enqueue(() =>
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
        });

    /// <summary>Runs the work without a transaction, after all work that was queued before.</summary>
    Task RunBetweenRequests(Action work) =>
        Enqueue(() =>
        {
            work();
            return true;
        });

    Task<T> Enqueue<T>(Func<T> work)
    {
        return Task.Factory.StartNew(Measure, CancellationToken.None, TaskCreationOptions.DenyChildAttach, queue.ExclusiveScheduler);

        T Measure()
        {
            long begin = Stopwatch.GetTimestamp();
            try
            {
                return work();
            }
            finally
            {
                BusyTime += Stopwatch.GetElapsedTime(begin);
            }
        }
    }

    /// <inheritdoc cref="InTransaction{T}"/>
    public Task InTransaction(Action work) =>
        InTransaction(() =>
        {
            work();
            return true;
        });

    /// <summary>Runs all steps in one transaction, and blocks the thread until it has ended. Requests use <see cref="InTransaction{T}"/> instead.</summary>
    public void RunInTransaction(params IEnumerable<Action<Store>> steps) =>
        InTransaction(() =>
            {
                foreach (var step in steps)
                    step(this);
            })
            .GetAwaiter()
            .GetResult();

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

    /// <summary>Reads rows into records. Each constructor parameter of the record must have the name of a column, and the type long or string.</summary>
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

        // Reads the value without SqliteDataReader, which first checks the type of each value and takes four times as long. A list can have ten thousand
        // values.
        static object Read(sqlite3_stmt row, int place, bool isText) =>
            isText ? raw.sqlite3_column_text(row, place).utf8_to_string() : raw.sqlite3_column_int64(row, place);
    }

    /// <summary>
    /// The first column of the first row, or the type's default if there is none. Converts a value of another type, such as a fraction that an operator has
    /// written into a column of whole numbers.
    /// </summary>
    public T? Value<T>(FormattableString query)
    {
        using var reader = CommandFor(query).ExecuteReader();
        return reader.Read() && !reader.IsDBNull(0) ? reader.GetFieldValue<T>(0) : default;
    }

    public WalCounters ReadCounters() =>
        All(FormattableStringFactory.Create(WalCounters.Query), static row => new WalCounters(row.GetInt64(0), row.GetInt64(1))).FirstOrDefault();

    /// <summary>Deletes data for good, as part of a request: in the database, in its backup, and soon in the write-ahead log, too.</summary>
    /// <param name="delete">Called with this database and with each backup of it.</param>
    public void DeletePermanently(Action<Store> delete)
    {
        delete(this);
        backups!.DeleteInBackup(delete);
        checkpointer!.TruncateSoon();
    }

    public void Dispose()
    {
        backups?.Dispose();
        checkpointer?.Dispose();
        if (checkpointer != null && IsFileReplaced(checkpointer.Checkpointed))
            LeaveWal(checkpointer.Checkpointed);
        queue.Complete();
        queue.Completion.Wait();
        foreach (var command in commands.Values)
            command.Dispose();
        connection.Dispose();
    }

    /// <summary>Checks a database file without opening it for requests. Throws if it is corrupt, or if this server cannot use it.</summary>
    public static void CheckFile(string file)
    {
        using var database = OpenFileAlone(file);
        Schema.VersionOf(database);
        IntegrityCheck.Run(database);
    }

    /// <summary>Reads the counters in the database file alone, see <see cref="OpenFileAlone"/>.</summary>
    public static WalCounters CountersOf(string file)
    {
        using var database = OpenFileAlone(file);
        Schema.VersionOf(database);
        return database.ReadCounters();
    }

    /// <summary>Opens a database file only to read it. Ignores a write-ahead log beside it, because the log may belong to another database.</summary>
    public static Store OpenFileAlone(string file)
    {
        var database = new Store(PrivateFile.ImmutableSource(file));
        database.connection.Open();
        return database;
    }

    /// <summary>
    /// Changes a database file that no server has open, such as a backup. Leaves no log beside the file, because deleted data could still be read there.
    /// </summary>
    public static void ChangeFile(string file, string[] views, IEnumerable<Action<Store>> changes)
    {
        using var database = new Store(file);
        // If another program is reading the file, waits for one second at most, because all requests have to wait meanwhile.
        database.connection.DefaultTimeout = 1;
        database.Connect(journal: "delete");
        database.RunInTransaction([store => Schema.Update(store, views), .. changes]);
    }

    /// <summary>
    /// Whether the error means that the disk is full. The server can then store nothing, but it can still answer requests that only read, except on btrfs (see
    /// <see cref="PrivateFile.HasFreeSpace"/>).
    /// </summary>
    public static bool IsDiskFull(SqliteException e) => e.SqliteErrorCode == DiskFull || e.SqliteExtendedErrorCode == WriteFailed;

    /// <summary>Whether the error means that the database is corrupt. Problems of the disk, of permissions or of the server itself do not count.</summary>
    public static bool IsCorruption(SqliteException e) => e.SqliteErrorCode is Corrupt or raw.SQLITE_NOTADB || e.SqliteExtendedErrorCode == ShortRead;

    /// <summary>Whether the file lacks changes that were already in it, because somebody has put a backup in its place.</summary>
    bool IsFileReplaced(long checkpointed)
    {
        try
        {
            return CountersOf(connection.DataSource).Written < checkpointed;
        }
        catch (Exception e) when (e is SqliteException or CannotStart)
        {
            return true;
        }
    }

    /// <summary>
    /// Leaves the write-ahead log beside the file, because somebody has put a backup there, and the log would make it corrupt. Stores the counter in the log,
    /// so that the next start notices that the log does not belong to the backup, and sets it aside.
    /// </summary>
    void LeaveWal(long checkpointed)
    {
        SkipCheckpointOnClose(true);
        try
        {
            RunInTransaction(store => WalCounters.Increment(store, checkpointed));
        }
        catch (SqliteException)
        {
            // For example, the disk is full. The log then stays as it is.
        }
    }

    void ThrowIfDiskFull()
    {
        if (needsFreeSpace.Value && !PrivateFile.HasFreeSpace(connection.DataSource))
            throw new SqliteException("There is not enough free disk space.", DiskFull);
    }

    void Open()
    {
        connection.Open();
        ThrowIfDiskFull();
        // Until the write-ahead log has been checked, closing the connection must not copy it into the database file.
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
        foreach (
            string setting in (string[])
                [
                    // With a write-ahead log, committed changes survive if the process is killed, and requests need not wait for the disk.
                    $"journal_mode = {journal}",
                    // In pages. Checkpointer runs the checkpoints, so a request runs one only if the log has become very long.
                    "wal_autocheckpoint = 100000",
                    "synchronous = normal",
                    "foreign_keys = on",
                    // Overwrites deleted data in the file.
                    "secure_delete = on",
                    // In milliseconds. While Checkpointer truncates the log, SQLite tries again at short intervals for this long. After that, the library
                    // tries only every 150 milliseconds.
                    "busy_timeout = 1000",
                    // In kilobytes. SQLite takes only as much memory as the database needs. The default of 2 MB would hold hardly any of a large one.
                    "cache_size = -64000",
                    // Writes no temporary files, because the server may be allowed to write only to the folder of the database.
                    "temp_store = memory",
                ]
        )
        {
            // The command must be disposed. Otherwise, it would keep the database file open after the server has stopped, and the log would stay beside the
            // file.
            using var command = new SqliteCommand($"PRAGMA {setting}", connection);
            command.ExecuteNonQuery();
        }
        return version;
    }

    /// <summary>
    /// Sets whether closing the connection leaves the write-ahead log as it is. Otherwise, SQLite copies the log into the database file, which must not happen
    /// until the database is known to be intact.
    /// </summary>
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

using System.Reflection;
using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Hopreel.Server.Records;

/// <summary>
/// The server's records in one SQLite file. One connection does one call at a time, all of it or nothing, which is quicker here
/// than several that wait for each other. What stands in braces in a query becomes a parameter, never text.
/// </summary>
sealed class Store : IDisposable
{
    const int Corrupt = 11, NoDatabase = 26;

    readonly SqliteConnection connection;
    readonly Dictionary<string, SqliteCommand> commands = [];

    /// <summary>Calls wait here without holding a thread, as they would in front of a lock.</summary>
    readonly ConcurrentExclusiveSchedulerPair line = new();

    LogKeeper? keeper;
    SqliteTransaction? transaction;

    public Bell Bell { get; } = new();

    Store(string file) => connection = new(new SqliteConnectionStringBuilder { DataSource = file, Pooling = false }.ToString());

    /// <summary>Opens the file or begins it. Of a damaged one a copy is put aside, and what can be read of it taken over.</summary>
    /// <param name="views">What is asked of the tables in many places.</param>
    public static Store Open(string file, string[] views, Action<string> log)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        try { return Begin(file, views); }
        catch (SqliteException e) when (e.SqliteErrorCode is Corrupt or NoDatabase)
        {
            log($"{file} is damaged, and a copy of it is called {file}.damaged: {e.Message}");
            Mend(file);
            return Begin(file, views);
        }
    }

    /// <summary>Does all of it or nothing, after those who came before.</summary>
    public Task<T> InOneGo<T>(Func<T> work) => Task.Factory.StartNew(() =>
    {
        using (transaction = connection.BeginTransaction())
        {
            var result = work();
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

    public void Dispose()
    {
        line.Complete();
        line.Completion.Wait();
        keeper?.Dispose();
        foreach (var command in commands.Values) command.Dispose();
        connection.Dispose();
    }

    // The file stays as it is until another stands ready: whoever is killed meanwhile, or has no room left, begins again.
    static void Mend(string file)
    {
        string damaged = file + ".damaged", mended = file + ".mended";
        foreach (string part in (string[])["", "-wal"])
        {
            File.Delete(damaged + part);
            File.Delete(mended + part);
            if (File.Exists(file + part)) File.Copy(file + part, damaged + part);
        }
        Begin(mended, views: [], damaged).Dispose();
        if (File.Exists(mended + "-wal")) throw new IOException("there is no room to mend it");
        File.Delete(file + "-wal");
        File.Move(mended, file, overwrite: true);
    }

    static Store Begin(string file, string[] views, string? damaged = null)
    {
        var store = new Store(file);
        try
        {
            store.Connect();
            store.InOneGo(() =>
            {
                if (damaged != null) Salvage.TakeOver(store, damaged);
                Schema.Update(store, views);
            }).GetAwaiter().GetResult();
            store.keeper = new(store.connection.ConnectionString);
            return store;
        }
        catch
        {
            store.Dispose();
            throw;
        }
    }

    void Connect()
    {
        connection.Open();
        connection.CreateFunction("ring", (string player) =>
        {
            Bell.Ring(player);
            return true;
        });
        // SQLite itself knows no capitals but those of English.
        connection.CreateFunction("holds", static (string text, string part) => text.Contains(part, StringComparison.OrdinalIgnoreCase), isDeterministic: true);
        // With the log in front, what is committed outlives the process without waiting for the disk. Where the keeper can't keep up, a long log waits for it seldom.
        foreach (string setting in (string[])["journal_mode = wal", "wal_autocheckpoint = 100000", "synchronous = normal", "foreign_keys = on"])
        {
            // One that is left to the collector keeps the file open, and its log apart, after the end.
            using var command = new SqliteCommand($"PRAGMA {setting}", connection);
            command.ExecuteNonQuery();
        }
        // Damage further in would show only when somebody's records are read, again and again.
        string condition = Value<string>($"PRAGMA quick_check(1)")!;
        if (condition != "ok") throw new SqliteException(condition.ReplaceLineEndings(" "), Corrupt);
    }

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

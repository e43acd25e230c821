using System.Runtime.CompilerServices;
using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Database;

/// <summary>Finds corruption that would otherwise show only later, each time when certain rows are read.</summary>
static class IntegrityCheck
{
    /// <summary>
    /// Kilobytes of SQLite's page cache, during the check and otherwise. The check looks up each row in all indexes: with the usual cache, it would read most
    /// of a large database many times.
    /// </summary>
    const int CacheKilobytes = 32_000,
        DefaultCacheKilobytes = 2000;

    public static void Run(Store store)
    {
        store.Run(Query($"PRAGMA cache_size = -{CacheKilobytes}"));
        // Also compares the tables with their indexes. If they differ, players could get something twice, or could never save again.
        ThrowUnlessOk(store.Value<string>($"PRAGMA integrity_check(1)")!);
        // Skips tables that somebody may have added with a database tool.
        foreach (string table in store.All($"SELECT name FROM sqlite_schema WHERE type = 'table'", static row => row.GetString(0)).Where(Schema.IsOwnTable))
        {
            if (store.Value<long>(Query($"SELECT EXISTS (SELECT * FROM {table} WHERE {InvalidRows(store, table)})")) != 0)
                ThrowUnlessOk($"invalid values in the table {table}");
        }
        // The server may run inside the game, which needs the memory.
        store.Run(Query($"PRAGMA cache_size = -{DefaultCacheKilobytes}"));

        static void ThrowUnlessOk(string result)
        {
            if (result == "ok")
                return;
            // A page that the disk did not return does not count as corrupt: it may be readable again soon.
            bool isUnread = result.Contains("get the page") || result.Contains("get page");
            throw new SqliteException($"{result.ReplaceLineEndings(" ")}.", isUnread ? Store.DiskError : Store.Corrupt);
        }
    }

    /// <summary>
    /// An SQL condition that finds rows with values that no server writes: a number in a text column, for example, or a save that is not valid JSON. Columns
    /// of other types are skipped, as somebody may have added them.
    /// </summary>
    static string InvalidRows(Store store, string table) =>
        string.Join(
            " OR ",
            store.All($"SELECT name, lower(type) FROM pragma_table_info({table}) WHERE type IN ('INTEGER', 'TEXT', 'REAL', 'BLOB')", static row =>
                row.GetString(0) == "state" ? "NOT json_valid(CAST(state AS TEXT))" : $"typeof(\"{row.GetString(0)}\") NOT IN ('null', '{row.GetString(1)}')"
            )
        );

    static FormattableString Query(string text) => FormattableStringFactory.Create(text);
}

using System.Runtime.CompilerServices;
using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Database;

/// <summary>Finds corruption that would otherwise be noticed only when a request reads the damaged rows.</summary>
static class IntegrityCheck
{
    /// <summary>
    /// Size of SQLite's page cache during the check. The check looks up each row in all indexes. With the default cache, it would read most of a large
    /// database many times.
    /// </summary>
    const int CacheKilobytes = 32_000;

    /// <summary>Size of SQLite's page cache while the server handles requests.</summary>
    const int DefaultCacheKilobytes = 2000;

    public static void Run(Store store)
    {
        store.Run(Query($"PRAGMA cache_size = -{CacheKilobytes}"));
        // This check also compares the tables with their indexes. If they differed, players could get something twice, or could never save again.
        ThrowUnlessOk(store.Value<string>($"PRAGMA integrity_check(1)")!);
        // Skips tables that somebody may have added with a database tool.
        foreach (string table in store.All($"SELECT name FROM sqlite_schema WHERE type = 'table'", static row => row.GetString(0)).Where(Schema.IsOwnTable))
        {
            if (store.Value<long>(Query($"SELECT EXISTS (SELECT * FROM {table} WHERE {InvalidRows(store, table)})")) != 0)
                ThrowUnlessOk($"invalid values in the table {table}");
        }
        // Frees the memory, because the server may run in the same process as the game.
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
    /// Returns an SQL condition for rows with values that no server writes, such as a number in a text column or a save that is not valid JSON. Leaves out
    /// columns of other types, because somebody may have added them with a database tool.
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

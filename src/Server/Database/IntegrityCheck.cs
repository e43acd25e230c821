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

    public static void Run(Store store)
    {
        store.Run(Query($"PRAGMA cache_size = -{CacheKilobytes}"));
        // This check also compares the tables with their indexes. If they differed, players could get something twice, or could never save again.
        ThrowUnlessOk(store.Value<string>($"PRAGMA integrity_check(1)")!);
        // Checks only what the server has created. Somebody may have added other tables and columns with a database tool.
        foreach (var table in Schema.ColumnsOf(Schema.VersionOf(store)).GroupBy(static column => column.Table))
        {
            foreach (var column in table.Where(column => Schema.IsMissing(store, column)))
                ThrowUnlessOk($"the column {column.Table}.{column.Name} is missing");
            if (HasRow(table.Key, string.Join(" OR ", table.Select(IsInvalid))))
                ThrowUnlessOk($"invalid values in {table.Key}.{table.First(column => HasRow(table.Key, IsInvalid(column))).Name}");
        }

        bool HasRow(string table, string condition) => store.Value<long>(Query($"SELECT EXISTS (SELECT * FROM {table} WHERE {condition})")) != 0;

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
    /// Returns an SQL condition for values that show that the column is corrupt, such as a number in a text column or a save that is not valid JSON. Accepts
    /// what an operator may write with a database tool: a fraction or a text in a column of numbers, and a text in a binary column. An empty value in a column
    /// of numbers is not accepted, because a single wrong bit can turn 0 or 1 into it.
    /// </summary>
    static string IsInvalid(Schema.Column column) =>
        column switch
        {
            { Name: "state" } => "NOT json_valid(CAST(state AS TEXT))",
            { Type: "integer" or "real" } => $"typeof({column.Name}) = 'blob' OR {column.Name} = ''",
            { Type: "blob" } => $"typeof({column.Name}) IN ('integer', 'real')",
            _ => $"typeof({column.Name}) NOT IN ('null', 'text')",
        };

    static FormattableString Query(string text) => FormattableStringFactory.Create(text);
}

using System.Runtime.CompilerServices;
using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Records;

/// <summary>Finds damage that would show only when somebody's records are read, again and again.</summary>
static class Soundness
{
    /// <summary>
    /// What says that players have had something. Each of these stands there twice, in the table and in an index: a single wrong bit shows, and
    /// nobody is given anything twice for it.
    /// </summary>
    static readonly string[] receipts = ["invitation", "mail", "field", "effort", "message", "help"];

    /// <summary>Without a part of such a table players would be given something twice.</summary>
    public static bool IsReceipt(string table) => table == "player" || receipts.Contains(table);

    public static void Check(Store store)
    {
        Expect(store.Value<string>($"PRAGMA quick_check(1)")!);
        foreach (string table in receipts) Expect(store.Value<string>(Query(CheckOf(table)))!);
        foreach (string table in TablesOf(store))
            if (store.Value<long>(Query($"SELECT EXISTS (SELECT * FROM {table} WHERE {Misfits(store, table)})")) != 0) Expect($"wrong values in {table}");

        static void Expect(string condition)
        {
            if (condition != "ok") throw new SqliteException(condition.ReplaceLineEndings(" "), Store.Corrupt);
        }
    }

    /// <summary>Whether the receipts in a table are the same as in its indexes.</summary>
    public static bool IsExact(SqliteConnection records, string table)
    {
        using var command = new SqliteCommand(CheckOf(table), records);
        try { return !receipts.Contains(table) || command.ExecuteScalar() is "ok"; }
        catch (SqliteException) { return false; }
    }

    /// <summary>Those that others refer to were made first.</summary>
    public static List<string> TablesOf(Store store) => store.All(
        $"SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite%' ORDER BY rowid", static row => row.GetString(0));

    /// <summary>By what a table is sorted.</summary>
    public static (string Name, string Type) KeyOf(Store store, string table) => store.All(
        $"SELECT info.name, info.type FROM pragma_table_list({table}) AS list JOIN pragma_table_info({table}) AS info WHERE wr AND pk = 1",
        static row => (row.GetString(0), row.GetString(1))).FirstOrDefault(("rowid", "INTEGER"));

    /// <summary>Which rows of a table hold something that nobody has written: a number where there must be a text, or half a save.</summary>
    public static string Misfits(Store store, string table) => string.Join(" OR ", store.All(
        $"SELECT name, lower(type) FROM pragma_table_info({table})",
        static row => row.GetString(0) == "state" ? "NOT json_valid(CAST(state AS TEXT))" : $"typeof({row.GetString(0)}) NOT IN ('null', '{row.GetString(1)}')"));

    /// <summary>Drops what belongs to somebody or something that is lost.</summary>
    public static void DropStrays(Store store)
    {
        foreach (string table in TablesOf(store))
        {
            var links = store.All($"SELECT id, \"table\", \"from\", on_delete FROM pragma_foreign_key_list({table}) ORDER BY id, seq",
                static row => (Id: row.GetInt64(0), Other: row.GetString(1), Column: row.GetString(2), Then: row.GetString(3)));
            foreach (var link in links.GroupBy(static link => link.Id))
            {
                var (_, other, column, then) = link.First();
                var keys = store.All($"SELECT name FROM pragma_table_info({other}) WHERE pk > 0 ORDER BY pk", static row => row.GetString(0));
                string isSame = string.Join(" AND ", link.Zip(keys, (own, key) => $"other.{key} = {table}.{own.Column}"));
                store.Run(Query($"""
                    {(then == "SET NULL" ? $"UPDATE {table} SET {column} = NULL" : $"DELETE FROM {table}")}
                    WHERE {column} IS NOT NULL AND NOT EXISTS (SELECT * FROM {other} AS other WHERE {isSame})
                    """));
            }
        }
    }

    static string CheckOf(string table) => $"PRAGMA integrity_check({table})";

    static FormattableString Query(string text) => FormattableStringFactory.Create(text);
}

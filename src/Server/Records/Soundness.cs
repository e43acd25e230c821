using System.Runtime.CompilerServices;
using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Records;

/// <summary>Finds damage that would show only when somebody's records are read, again and again.</summary>
static class Soundness
{
    /// <summary>Kilobytes. Whoever looks up each row in the indexes of large records with the usual room reads most of them many times.</summary>
    const int Room = 32_000, UsualRoom = 2000;

    public static void Check(Store store)
    {
        store.Run(Query($"PRAGMA cache_size = -{Room}"));
        // Much stands there twice, in a table and in an index. Where they differ, nobody is given anything twice, or kept from saving for ever.
        Expect(store.Value<string>($"PRAGMA integrity_check(1)")!);
        // Whoever looks at the records with a tool may have left tables and columns of his own there.
        foreach (string table in store.All($"SELECT name FROM sqlite_schema WHERE type = 'table'", static row => row.GetString(0)).Where(Schema.HasMade))
        {
            if (store.Value<long>(Query($"SELECT EXISTS (SELECT * FROM {table} WHERE {Misfits(store, table)})")) != 0) Expect($"wrong values in {table}");
        }
        // The game brings a server of its own, and others need the memory.
        store.Run(Query($"PRAGMA cache_size = -{UsualRoom}"));

        static void Expect(string condition)
        {
            if (condition == "ok") return;
            // A page that the disk did not give may be there again soon.
            bool isUnread = condition.Contains("get the page") || condition.Contains("get page");
            throw new SqliteException($"{condition.ReplaceLineEndings(" ")}.", isUnread ? Store.Unread : Store.Corrupt);
        }
    }

    /// <summary>Which rows of a table hold something that nobody has written: a number where there must be a text, or half a save.</summary>
    static string Misfits(Store store, string table) => string.Join(" OR ", store.All(
        $"SELECT name, lower(type) FROM pragma_table_info({table}) WHERE type IN ('INTEGER', 'TEXT', 'REAL', 'BLOB')",
        static row => row.GetString(0) == "state" ? "NOT json_valid(CAST(state AS TEXT))" : $"typeof(\"{row.GetString(0)}\") NOT IN ('null', '{row.GetString(1)}')"));

    static FormattableString Query(string text) => FormattableStringFactory.Create(text);
}

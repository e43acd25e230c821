using System.Runtime.CompilerServices;
using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Records;

/// <summary>Takes over what can still be read of damaged records, so that players stay who they are.</summary>
static class Salvage
{
    const int Constraint = 19;

    public static void TakeOver(Store store, string damagedFile)
    {
        using var damaged = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = damagedFile, Pooling = false }.ToString());
        damaged.Open();
        // Those that others refer to were made first. The games still have their saves, and know better what is in them.
        foreach (string table in store.All($"SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite%' AND name <> 'save' ORDER BY rowid",
            static row => row.GetString(0)))
        {
            // Up to the damage from one end, and from the other.
            foreach (string order in (string[])["ASC", "DESC"])
            {
                try
                {
                    using var command = new SqliteCommand($"SELECT * FROM {table} ORDER BY 1 {order}", damaged);
                    using var row = command.ExecuteReader();
                    while (row.Read()) Copy(store, table, row);
                    break;
                }
                catch (SqliteException) { }
            }
        }
    }

    static void Copy(Store store, string table, SqliteDataReader row)
    {
        var columns = Enumerable.Range(0, row.FieldCount);
        string names = string.Join(", ", columns.Select(row.GetName)), places = string.Join(", ", columns.Select(i => $"{{{i}}}"));
        try { store.Run(FormattableStringFactory.Create($"INSERT OR IGNORE INTO {table} ({names}) VALUES ({places})", [.. columns.Select(row.GetValue)])); }
        catch (SqliteException e) when (e.SqliteErrorCode == Constraint) { } // it belongs to something that is lost
    }
}

using System.Runtime.CompilerServices;
using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Records;

/// <summary>Takes over what can still be read of damaged records, so that players stay who they are and keep what they have.</summary>
static class Salvage
{
    const int Constraint = 19;

    public static void TakeOver(Store store, string damagedFile)
    {
        using var damaged = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = damagedFile, Pooling = false }.ToString());
        damaged.Open();
        // An older server's records are read into their own shape; what has changed since is done to them afterwards, as to whole ones.
        Schema.TakeSteps(store, VersionOf(damaged));
        // Those that others refer to were made first.
        foreach (string table in store.All($"SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite%' ORDER BY rowid",
            static row => row.GetString(0)))
        {
            // Up to the damage from one end, and from the other.
            if (!TryCopy($"SELECT * FROM {table}", table)) TryCopy($"SELECT * FROM {table} ORDER BY 1 DESC", table);
        }
        // Saves are long, so damage falls in the midst of them: those between two damaged ones are found by their players.
        foreach (string player in store.All($"SELECT tag FROM player WHERE tag NOT IN (SELECT player FROM save)", static row => row.GetString(0)))
            TryCopy("SELECT * FROM save WHERE player = $player", "save", new SqliteParameter("$player", player));
        store.Run($"DELETE FROM save WHERE NOT json_valid(CAST(state AS TEXT))");

        bool TryCopy(string query, string table, params SqliteParameter[] parameters)
        {
            try
            {
                using var command = new SqliteCommand(query, damaged);
                command.Parameters.AddRange(parameters);
                using var row = command.ExecuteReader();
                while (row.Read()) Copy(store, table, row);
                return true;
            }
            catch (SqliteException) { return false; }
        }
    }

    static int VersionOf(SqliteConnection damaged)
    {
        try
        {
            using var command = new SqliteCommand("PRAGMA user_version", damaged);
            return (long)command.ExecuteScalar()! is > 0 and var version && version <= Schema.Version ? (int)version : Schema.Version;
        }
        catch (SqliteException) { return Schema.Version; }
    }

    static void Copy(Store store, string table, SqliteDataReader row)
    {
        var columns = Enumerable.Range(0, row.FieldCount);
        string names = string.Join(", ", columns.Select(row.GetName)), places = string.Join(", ", columns.Select(i => $"{{{i}}}"));
        try { store.Run(FormattableStringFactory.Create($"INSERT OR IGNORE INTO {table} ({names}) VALUES ({places})", [.. columns.Select(row.GetValue)])); }
        catch (SqliteException e) when (e.SqliteErrorCode == Constraint) { } // it belongs to something that is lost
    }
}

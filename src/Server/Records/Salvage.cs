using System.Buffers.Binary;
using System.Runtime.CompilerServices;
using System.Text;
using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Records;

/// <summary>Takes over what can still be read of damaged records, so that players stay who they are and keep what they have.</summary>
static class Salvage
{
    /// <summary>So often the room between two damaged places is halved without finding anything there.</summary>
    const int MostInVain = 6;

    /// <param name="sources">Each fills in what cannot be read in those before it. An older one does not know what players have had since.</param>
    public static void TakeOver(Store store, IEnumerable<(string Path, bool IsOlder)> sources)
    {
        List<(SqliteConnection Records, bool IsOlder)> files = [.. sources.Select(static source => (Open(source.Path), source.IsOlder))];
        try
        {
            // An older server's records are read into their own shape; what has changed since is done to them afterwards, as to whole ones.
            int version = files.Max(static file => VersionOf(file.Records));
            Schema.TakeSteps(store, version > 0 ? version : Schema.Version);
            // Whatever belongs to something that is found later.
            store.Run($"PRAGMA defer_foreign_keys = on");
            List<string> hurt = [.. Soundness.TablesOf(store).Where(table => !TakeTable(store, table, files))];
            // Who is lost, but not his save or his computer, is known by them.
            store.Run($"INSERT OR IGNORE INTO player (tag) SELECT player FROM save UNION SELECT player FROM token");
            Soundness.DropStrays(store);
            Schema.TakeSteps(store, Schema.Version);
            foreach (string table in hurt.Where(Soundness.IsReceipt)) store.Run($"UPDATE player SET mended = mended || {table + " "}");
        }
        finally { files.ForEach(static file => file.Records.Dispose()); }
    }

    /// <returns>Whether all of it was there, up to the end.</returns>
    static bool TakeTable(Store store, string table, List<(SqliteConnection Records, bool IsOlder)> files)
    {
        foreach (var (records, isOlder) in files)
        {
            bool isWhole = new Reader(store, table, records, isOlder).ReadAll();
            isWhole &= store.Run(FormattableStringFactory.Create($"DELETE FROM {table} WHERE {Soundness.Misfits(store, table)}")) == 0;
            if (isWhole && Soundness.IsExact(records, table)) return !isOlder;
        }
        return false;
    }

    static SqliteConnection Open(string source)
    {
        var file = new SqliteConnection(new SqliteConnectionStringBuilder { DataSource = source, Pooling = false }.ToString());
        file.Open();
        // Otherwise nothing can be read of a file that was cut short, or in which one table's description is damaged.
        using var command = new SqliteCommand("PRAGMA writable_schema = on", file);
        command.ExecuteNonQuery();
        return file;
    }

    /// <summary>0 if it can't tell.</summary>
    static int VersionOf(SqliteConnection file)
    {
        try
        {
            using var command = new SqliteCommand("PRAGMA user_version", file);
            return (long)command.ExecuteScalar()! is > 0 and var version && version <= Schema.Version ? (int)version : 0;
        }
        catch (SqliteException) { return 0; }
    }

    /// <summary>Reads a table up to the damage from one end, and from the other, and then looks for whole pages between.</summary>
    sealed class Reader(Store store, string table, SqliteConnection file, bool isOlder)
    {
        readonly (string Name, string Type) key = Soundness.KeyOf(store, table);
        int found;

        public bool ReadAll() => Read(0, key.Type == "INTEGER" ? long.MaxValue : ulong.MaxValue, inVain: 0);

        /// <param name="from">Places are the keys as numbers, or the first letters of them.</param>
        bool Read(ulong from, ulong to, int inVain)
        {
            int before = found;
            if (Read(from, to, "ASC", out ulong low)) return true;
            Read(low, to, "DESC", out ulong high);
            inVain = found > before ? 0 : inVain + 1;
            if (inVain > MostInVain || high - low < 2) return false;
            ulong middle = low + (high - low) / 2;
            Read(low, middle, inVain);
            Read(middle, high, inVain);
            return false;
        }

        /// <param name="end">How far it came.</param>
        bool Read(ulong from, ulong to, string order, out ulong end)
        {
            end = order == "ASC" ? from : to;
            string place = key.Type == "TEXT" ? "CAST({0} AS TEXT)" : "{0}";
            using var command = new SqliteCommand($"""
                SELECT {key.Name}, * FROM {table}
                WHERE {key.Name} >= {string.Format(place, "$from")} AND {key.Name} < {string.Format(place, "$to")} ORDER BY {key.Name} {order}
                """, file) { Parameters = { new("$from", KeyAt(from)), new("$to", KeyAt(to)) } };
            try
            {
                using var row = command.ExecuteReader();
                while (row.Read())
                {
                    Copy(row);
                    end = order == "ASC" ? PlaceOf(row.GetValue(0)) : PlaceOf(row.GetValue(0)) + 1;
                }
                return true;
            }
            catch (SqliteException) { return false; }
        }

        void Copy(SqliteDataReader row)
        {
            var columns = Enumerable.Range(1, row.FieldCount - 1);
            string names = string.Join(", ", columns.Select(row.GetName)), places = string.Join(", ", columns.Select(i => $"{{{i - 1}}}"));
            found += store.Run(FormattableStringFactory.Create(
                $"INSERT OR IGNORE INTO {table} ({names}) VALUES ({places})", [.. columns.Select(i => ValueOf(row, i))]));
        }

        // A letter may have been opened since.
        object ValueOf(SqliteDataReader row, int column) => isOlder && table == "mail" && row.GetName(column) == "taken" ? 1 : row.GetValue(column);

        object KeyAt(ulong place)
        {
            if (key.Type == "INTEGER") return (long)place;
            byte[] letters = new byte[sizeof(ulong)];
            BinaryPrimitives.WriteUInt64BigEndian(letters, place);
            return letters.AsSpan().TrimEnd((byte)0).ToArray();
        }

        static ulong PlaceOf(object key)
        {
            if (key is long number) return (ulong)number;
            byte[] letters = new byte[sizeof(ulong)], all = key as byte[] ?? Encoding.UTF8.GetBytes($"{key}");
            all.AsSpan(0, Math.Min(all.Length, letters.Length)).CopyTo(letters);
            return BinaryPrimitives.ReadUInt64BigEndian(letters);
        }
    }
}

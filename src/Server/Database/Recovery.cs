using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Database;

// Renames files that the server cannot use, or would soon overwrite, because the operator may still need them. The new name is that of the database with one
// of these endings, and perhaps a number:
//
//     .damaged        a corrupt database or automatic backup
//     .damaged-wal    the write-ahead log of a corrupt database, or one that belongs to another database
//     .older          the last automatic backup of an older server
//     .newer          an automatic backup that is newer than the database, or that a newer server has made
static class Recovery
{
    const int MaxFilesSetAside = 5;

    /// <summary>All files that a server has renamed and kept instead of deleting them.</summary>
    public static IEnumerable<string> FilesSetAside(string file) =>
        ((string[])[".damaged*", ".older", ".newer*"]).SelectMany(ending => Directory.GetFiles(Path.GetDirectoryName(file)!, Path.GetFileName(file) + ending));

    public static void SetWalAside(string file, string problem, Action<string> log)
    {
        string aside = NameForDamaged(file) + "-wal";
        MoveWal(file, aside);
        log($"{file}: {problem} The server renamed that log to {aside} and continues without it.");
    }

    /// <summary>Sets a corrupt database aside, and puts the automatic backup in its place. If that is corrupt, too, sets both aside.</summary>
    public static void RestoreBackup(string file, string problem, bool hasIntactBackup, Action<string> log)
    {
        string backup = BackupService.PathOf(file),
            aside = NameForDamaged(file);
        // Moves the database before its log, because the server may be killed in between. Without its log, the database could look intact although some of its
        // tables are older than others.
        if (Store.LengthOf(file) > 0)
            File.Move(file, aside, overwrite: true);
        MoveWal(file, aside + "-wal");
        string next = hasIntactBackup
            ? $"The server continues with the automatic backup of {File.GetLastWriteTime(backup):yyyy-MM-dd HH:mm}. "
                + "The players' games still have their progress since then."
            : "There is no intact automatic backup, so the server creates a new database. "
                + $"If you have a backup of your own, stop the server and put it in the place of {file}.";
        log($"{file} cannot be used: {problem} {(File.Exists(aside) ? $"It was renamed to {aside}. " : "")}{next}");
        if (hasIntactBackup)
            File.Move(backup, file, overwrite: true);
        else if (Store.LengthOf(backup) > 0)
        {
            aside = NameForDamaged(file);
            File.Move(backup, aside, overwrite: true);
            log($"{backup}, the automatic backup, cannot be used either. It was renamed to {aside}.");
        }
    }

    /// <summary>
    /// Sets the automatic backup aside unless it is an earlier state of this database, because the next automatic backup would replace it. Either another
    /// version of the server has made it, or somebody has restored an older backup, perhaps the wrong one.
    /// </summary>
    public static void KeepBackup(string file, Store store, Action<string> log)
    {
        string backup = BackupService.PathOf(file);
        if (Store.LengthOf(backup) == 0)
            return;
        long version,
            written = 0;
        try
        {
            using var content = Store.OpenFileAlone(backup);
            version = content.Value<long>($"PRAGMA user_version");
            if (version == Schema.Version)
                written = content.ReadCounters().Written;
        }
        // The backup is corrupt. The next one replaces it.
        catch (SqliteException)
        {
            return;
        }
        if (version == Schema.Version && written <= store.InTransaction(() => store.ReadCounters().Written).GetAwaiter().GetResult())
            return;
        var (kept, origin) = version.CompareTo(Schema.Version) switch
        {
            < 0 => (file + ".older", "was made by an older server"),
            0 => (UnusedName(file + ".newer"), "is newer than the database, as after restoring an older file"),
            > 0 => (UnusedName(file + ".newer"), "was made by a newer server"),
        };
        File.Move(backup, kept, overwrite: true);
        log(
            $"{file}: The automatic backup {origin}. It is kept as {kept} until a player deletes their data. "
                + $"To return to that backup, stop the server and put it in the place of {file}."
        );
        try
        {
            // Continues the counter from that of the newer backup. If an operator returns to that backup, the changes from now on then count as newer, so the
            // automatic backup that contains them is kept, too.
            if (version == Schema.Version)
                store.RunInTransaction(database => database.Run($"UPDATE progress SET written = max(written, {written})"));
        }
        catch (SqliteException e) when (Store.IsDiskFull(e))
        {
            // The server starts all the same.
        }
    }

    static void MoveWal(string file, string target)
    {
        File.Delete(target);
        if (File.Exists(file + "-wal"))
            File.Move(file + "-wal", target);
        // Deletes the index of the log that was moved. Another server that is still running keeps the index that it has open.
        File.Delete(file + "-shm");
    }

    static string NameForDamaged(string file) => UnusedName(file + ".damaged");

    /// <summary>
    /// Returns the name, with a number if there is such a file already. Earlier files are not overwritten, because the first one is the best: a damaged one if
    /// the real problem is not in the database, a newer backup if somebody restores one older backup after the other. Once all <see cref="MaxFilesSetAside"/>
    /// names are used, only the last one is used again.
    /// </summary>
    static string UnusedName(string name)
    {
        string aside = name;
        for (int number = 2; number <= MaxFilesSetAside && (File.Exists(aside) || File.Exists(aside + "-wal")); number++)
            aside = $"{name}-{number}";
        return aside;
    }
}

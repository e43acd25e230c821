using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Hopreel.Server.Database;

// How a server opens its database, whatever has happened to it. First it only checks, and changes nothing. If a check fails, it runs once more. The result
// decides what the server does:
//
//     The database                               The server
//     is intact                                  uses it
//     was written by an older server             upgrades it, and keeps the last backup for the older server (.older)
//     is older than its automatic backup         uses it, and keeps the backup (.newer)
//     has another database's write-ahead log     sets the log aside (.damaged-wal), and uses the database without it
//     is corrupt or has disappeared              sets it aside (.damaged), and restores the automatic backup; without an intact one, creates a new database
//     was never there                            creates it
//     anything else                              does not start, and says what the operator can do
//
// Corrupt means that SQLite reports corruption although the disk returns the whole file, and although this server can create and check a new database. A
// database from before the first release counts as corrupt, too. Files that were set aside are kept until a request deletes data for good, see BackupService.
// A server that is killed while it does any of this leaves one of the cases above for the next start.
sealed partial class Store
{
    const int MaxFilesSetAside = 5,
        MaxWriteChecks = 10;

    /// <summary>
    /// Time between two looks at a file, to find out whether another program is writing it. A file that is being copied changes at least once within this
    /// time.
    /// </summary>
    static readonly TimeSpan writeCheckInterval = TimeSpan.FromSeconds(.5);

    /// <summary>Opens the database, or creates it.</summary>
    /// <param name="views">SQL that creates the temporary views and triggers.</param>
    /// <param name="onOpened">Runs once the database is open, before any request. Skipped if the disk is full.</param>
    /// <param name="log">Receives the messages for the operator, one line each.</param>
    public static Store Open(string file, string[] views, Action<Store> onOpened, Action<string> log)
    {
        file = ResolvePath(file);
        using var startLock = LockFile.Acquire(file, log);
        try
        {
            if (CheckTwice(file, FindForeignWal, views) is { } walProblem)
                SetWalAside(file, walProblem, log);
            if (CheckTwice(file, FindCorruption, views) is { } corruption)
                RestoreBackup(file, corruption, log);
            return OpenIntact(file, views, onOpened, log);
        }
        catch (SqliteException e)
        {
            ThrowIfSqliteIsUnusable(views);
            throw new CannotStart($"{e.Message} {AdviceFor(e)}", e);
        }
    }

    /// <summary>All files that a server has renamed and kept instead of deleting them, such as corrupt databases.</summary>
    public static IEnumerable<string> FilesSetAside(string file) =>
        ((string[])[".damaged*", ".older", ".newer*"]).SelectMany(ending => Directory.GetFiles(Path.GetDirectoryName(file)!, Path.GetFileName(file) + ending));

    /// <summary>Whether the error means that the database is corrupt. Problems of the disk, of permissions or of the server itself do not count.</summary>
    public static bool IsCorruption(SqliteException e) => e.SqliteErrorCode is Corrupt or raw.SQLITE_NOTADB || e.SqliteExtendedErrorCode == ShortRead;

    /// <summary>Runs a check, and once more if it finds a problem. Returns the problem, or null if there is none or it was only temporary.</summary>
    static string? CheckTwice(string file, Func<string, string?> check, string[] views)
    {
        if (check(file) == null)
            return null;
        ThrowIfSqliteIsUnusable(views);
        ThrowIfUnreadable(file);
        return check(file);
    }

    static string? FindCorruption(string file)
    {
        // Checks first whether the file is empty or missing. Otherwise, SQLite would create an empty database, and that would replace the backup an hour
        // later.
        const string Gone = "The file is empty or missing.";
        bool hasBackup = LengthOf(BackupService.PathOf(file)) > 0;
        if (LengthOf(file) == 0)
            return hasBackup || LengthOf(WalOf(file)) > 0 ? Gone : null;
        using var store = new Store(file);
        try
        {
            // Connect returns 0 if the file has no tables. The sqlite3 tool leaves such a file if somebody restores a backup and misspells its name.
            if (store.Connect() == 0)
                return hasBackup ? Gone : null;
            // Checks a snapshot, because another server with the same database may be writing.
            using (store.transaction = store.connection.BeginTransaction(deferred: true))
                IntegrityCheck.Run(store);
            return null;
        }
        catch (SqliteException e) when (IsCorruption(e))
        {
            return e.Message;
        }
    }

    /// <summary>
    /// Throws if the disk cannot return the whole file at the moment, or if somebody is still copying it to its place. SQLite would report both as
    /// corruption.
    /// </summary>
    static void ThrowIfUnreadable(string file)
    {
        foreach (string part in new[] { file, WalOf(file) }.Where(File.Exists))
        {
            using var content = new FileStream(part, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
            content.CopyTo(Stream.Null);
        }
        // Waits until the file stays the same for a moment. Another server with the same database writes only during its checkpoints, which are soon over. A
        // program that copies a file to this place writes all the time, though the length of the file may stay the same.
        for (int look = 0; look < MaxWriteChecks; look++)
        {
            var before = StateOf(file);
            Thread.Sleep(writeCheckInterval);
            if (StateOf(file) == before)
                return;
        }
        throw new CannotStart("another program is writing the database file, perhaps to restore a backup. Start the server again when it has finished.");

        static (long, DateTime) StateOf(string file) => (LengthOf(file), File.GetLastWriteTimeUtc(file));
    }

    static bool HasIntactBackup(string file)
    {
        string backup = BackupService.PathOf(file);
        if (LengthOf(backup) == 0)
            return false;
        BackupService.RollBackDeletion(backup);
        ThrowIfUnreadable(backup);
        try
        {
            CheckFile(backup);
        }
        catch (SqliteException e) when (IsCorruption(e))
        {
            return false;
        }
        return true;
    }

    static void SetWalAside(string file, string problem, Action<string> log)
    {
        string aside = WalOf(NameForDamaged(file));
        MoveWal(file, aside);
        log($"{file}: {problem} The server renamed that log to {aside} and continues without it.");
    }

    static void RestoreBackup(string file, string problem, Action<string> log)
    {
        string backup = BackupService.PathOf(file),
            aside = NameForDamaged(file);
        bool hasIntactBackup = HasIntactBackup(file);
        // Moves the database before its log, because the server may be killed in between. Without its log, the database could look intact although some of its
        // tables are older than others.
        if (LengthOf(file) > 0)
            File.Move(file, aside, overwrite: true);
        MoveWal(file, WalOf(aside));
        string next = hasIntactBackup
            ? $"The server continues with the automatic backup of {File.GetLastWriteTime(backup):yyyy-MM-dd HH:mm}. "
                + "The players' games still have their progress since then."
            : "There is no intact automatic backup, so the server creates a new database. "
                + $"If you have a backup of your own, stop the server and put it in the place of {file}.";
        log($"{file} cannot be used: {problem} {(File.Exists(aside) ? $"It was renamed to {aside}. " : "")}{next}");
        if (hasIntactBackup)
            File.Move(backup, file, overwrite: true);
        else if (LengthOf(backup) > 0)
        {
            aside = NameForDamaged(file);
            File.Move(backup, aside, overwrite: true);
            log($"{backup}, the automatic backup, cannot be used either. It was renamed to {aside}.");
        }
    }

    static void MoveWal(string file, string target)
    {
        File.Delete(target);
        if (File.Exists(WalOf(file)))
            File.Move(WalOf(file), target);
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
        for (int number = 2; number <= MaxFilesSetAside && (File.Exists(aside) || File.Exists(WalOf(aside))); number++)
            aside = $"{name}-{number}";
        return aside;
    }

    /// <summary>Opens an intact database for requests, or creates a new one.</summary>
    static Store OpenIntact(string file, string[] views, Action<Store> onOpened, Action<string> log)
    {
        PrivateFile.Create(file);
        var store = new Store(file);
        try
        {
            store.IsNew = store.Connect() == 0;
            try
            {
                store.InTransaction(Update, onOpened);
            }
            // The disk is full. Opens the database without onOpened, because the first request of each hour does the same work.
            catch (SqliteException e) when (IsDiskFull(e))
            {
                store.InTransaction(Update);
            }
            store.SkipCheckpointOnClose(false);
            KeepBackupOfOtherVersion(file, log);
            store.KeepNewerBackup(file, log);
            store.checkpointer = new(store.connection.ConnectionString);
            store.backups = new(store, file, views, log);
            return store;
        }
        catch
        {
            store.Dispose();
            throw;
        }

        void Update(Store database) => Schema.Update(database, views);
    }

    void InTransaction(params Action<Store>[] steps) =>
        InTransaction(() =>
            {
                foreach (var step in steps)
                    step(this);
            })
            .GetAwaiter()
            .GetResult();

    /// <summary>Keeps the last backup that another version of the server has made, for an operator who goes back to that version.</summary>
    static void KeepBackupOfOtherVersion(string file, Action<string> log)
    {
        string backup = BackupService.PathOf(file);
        if (LengthOf(backup) == 0)
            return;
        int version;
        try
        {
            version = VersionOf(backup);
        }
        catch (SqliteException)
        {
            return;
        }
        if (version == Schema.Version)
            return;
        string kept = version < Schema.Version ? file + ".older" : UnusedName(file + ".newer");
        File.Move(backup, kept, overwrite: true);
        log(
            $"{kept} is the last backup that the {(version < Schema.Version ? "older" : "newer")} server has made. "
                + $"To go back to that server, stop this one and put the backup in the place of {file}."
        );
    }

    /// <summary>
    /// Sets the automatic backup aside if it is newer than the database. Somebody has then restored an older backup, perhaps the wrong one, and the next
    /// automatic backup would replace the newer data.
    /// </summary>
    void KeepNewerBackup(string file, Action<string> log)
    {
        string backup = BackupService.PathOf(file),
            kept = UnusedName(file + ".newer");
        if (LengthOf(backup) == 0)
            return;
        long newest;
        try
        {
            newest = CountersOf(backup).Written;
        }
        catch (Exception e) when (e is SqliteException or CannotStart)
        {
            return;
        }
        if (newest <= InTransaction(() => ReadCounters().Written).GetAwaiter().GetResult())
            return;
        File.Move(backup, kept, overwrite: true);
        log(
            $"{file} is older than its automatic backup, as after restoring an older file. The newer backup is kept as {kept}. "
                + $"To return to it, stop the server and put the backup in the place of {file}."
        );
        try
        {
            // Continues the counter from that of the newer backup. If an operator returns to that backup, the changes from now on then count as newer, so the
            // automatic backup that contains them is kept, too.
            InTransaction(() => Run($"UPDATE progress SET written = max(written, {newest})")).GetAwaiter().GetResult();
        }
        catch (SqliteException e) when (IsDiskFull(e))
        {
            // The server starts all the same.
        }
    }

    static int VersionOf(string file)
    {
        using var database = new Store(PrivateFile.ImmutableSource(file));
        database.connection.Open();
        return (int)database.Value<long>($"PRAGMA user_version");
    }

    /// <summary>
    /// Returns a problem if the write-ahead log does not belong to the database, see <see cref="WalCounters"/>. Returns null if it does, or if this cannot be
    /// found out. Reads the counters in the file before and after those in the log, because another server may be writing.
    /// </summary>
    static string? FindForeignWal(string file)
    {
        if (LengthOf(file) == 0 || LengthOf(WalOf(file)) == 0)
            return null;
        const string Problem = "The write-ahead log beside the file belongs to another database.";
        if (HasNeverHadWal(file))
            return Problem;
        try
        {
            long writtenWithoutWal = CountersOf(file).Written;
            using var withWal = new Store(file);
            WalCounters counters;
            try
            {
                withWal.Open();
                counters = withWal.ReadCounters();
            }
            // The database can be read without the log, but not with it.
            catch (SqliteException e) when (IsCorruption(e))
            {
                return Problem;
            }
            return counters.Written < writtenWithoutWal || counters.Checkpointed > CountersOf(file).Written ? Problem : null;
        }
        // The database is corrupt, so the counters cannot tell whether the log belongs to it.
        catch (SqliteException)
        {
            return null;
        }
    }

    /// <summary>
    /// Whether the file's header says that the database uses no write-ahead log, for example because a tool wrote the file with VACUUM INTO. A log beside such
    /// a file belongs to another file. It does not fit, because the pages may be in another order.
    /// </summary>
    static bool HasNeverHadWal(string file)
    {
        using var content = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
        Span<byte> head = stackalloc byte[20];
        return content.ReadAtLeast(head, head.Length, throwOnEndOfStream: false) == head.Length && head[18] == 1;
    }

    /// <summary>
    /// Throws if this server cannot even create and check a new database. That happens if the server runs with an older SQLite library than the one it was
    /// built with. It would then find every database corrupt.
    /// </summary>
    static void ThrowIfSqliteIsUnusable(string[] views)
    {
        using var fresh = new Store(":memory:");
        try
        {
            fresh.Connect();
            fresh
                .InTransaction(() =>
                {
                    Schema.Update(fresh, views);
                    IntegrityCheck.Run(fresh);
                })
                .GetAwaiter()
                .GetResult();
        }
        catch (SqliteException e)
        {
            throw new CannotStart(
                $"the server's SQLite library is not the one that it was built with. Build or copy the server's program folder again. {e.Message}",
                e
            );
        }
    }

    /// <summary>
    /// Returns the full path of the database, and creates its folder. Follows a symbolic link, as SQLite does, so that the files that belong to the database
    /// are beside it, on the same disk.
    /// </summary>
    static string ResolvePath(string file)
    {
        file = Path.GetFullPath(file);
        if (new FileInfo(file).LinkTarget != null)
            return File.ResolveLinkTarget(file, returnFinalTarget: true)!.FullName;
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        return file;
    }

    /// <summary>What the operator can do about an error that is not corruption.</summary>
    static string AdviceFor(SqliteException e) =>
        e.SqliteErrorCode switch
        {
            raw.SQLITE_BUSY or raw.SQLITE_LOCKED => "Another program has locked the database, probably a game server that does not respond: stop it.",
            raw.SQLITE_PERM or raw.SQLITE_READONLY or raw.SQLITE_CANTOPEN =>
                "Check that the disk works, and that this user may write the database, the files beside it, and their folder.",
            raw.SQLITE_PROTOCOL => "The disk does not support file locks. Keep the database on another disk.",
            Corrupt or raw.SQLITE_NOTADB => "The disk does not return what was written to it. Keep the database on another disk.",
            DiskError or DiskFull => "Check that the disk works and has free space.",
            _ =>
                "The database is intact, but this build of the server cannot use it. Remove triggers and indexes that somebody has added, or try another build.",
        };

    static string WalOf(string file) => file + "-wal";

    static long LengthOf(string file) => new FileInfo(file) is { Exists: true } known ? known.Length : 0;
}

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
//
// After a backup was restored, the players' games send the newer saves that they have. DataLoss marks the gifts that these already contain as received.
sealed partial class Store
{
    /// <summary>Opens the database, or creates it.</summary>
    /// <param name="views">SQL that creates the temporary views and triggers.</param>
    /// <param name="onOpened">Runs once the database is open, before any request. Skipped if the disk is full.</param>
    /// <param name="log">Receives the messages for the operator, one line each.</param>
    public static Store Open(string file, string[] views, Action<Store> onOpened, Action<string> log)
    {
        file = ResolvePath(file);
        using var startLock = LockFile.Acquire(file, log);
        if (LengthOf(file) > BackupService.LargeDatabaseBytes)
            log($"{file}: The server checks the database before players can log in. This can take some minutes, because the file is large.");
        try
        {
            if (CheckTwice(file, FindForeignWal, views) is { } walProblem)
                Recovery.SetWalAside(file, walProblem, log);
            if (CheckTwice(file, FindCorruption, views) is { } corruption)
            {
                Recovery.RestoreBackup(file, corruption, HasIntactBackup(file), log);
                onOpened += WalCounters.ContinueAfterLoss;
            }
            return OpenIntact(file, views, onOpened, log);
        }
        catch (SqliteException e)
        {
            ThrowIfSqliteIsUnusable(views);
            throw new CannotStart($"{e.Message} {AdviceFor(e)}", e);
        }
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
                store.RunInTransaction(Update, onOpened);
            }
            // The disk is full. Opens the database without onOpened, because the first request of each hour does the same work.
            catch (SqliteException e) when (IsDiskFull(e))
            {
                store.RunInTransaction(Update);
            }
            store.SkipCheckpointOnClose(false);
            Recovery.KeepBackup(file, store, log);
            store.checkpointer = new(store.connection.ConnectionString, store.RunBetweenRequests);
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
            // SQLite reports the same if the disk has no file locks.
            raw.SQLITE_BUSY or raw.SQLITE_LOCKED => "Another program has locked the database, probably a game server that does not respond: stop it. "
                + "If there is none, the disk does not support file locks: keep the database on another disk.",
            raw.SQLITE_PERM or raw.SQLITE_READONLY or raw.SQLITE_CANTOPEN =>
                "Check that the disk works, and that this user may write the database, the files beside it, and their folder.",
            raw.SQLITE_PROTOCOL => "The disk does not support file locks. Keep the database on another disk.",
            Corrupt or raw.SQLITE_NOTADB => "The disk does not return what was written to it. Keep the database on another disk.",
            DiskError or DiskFull => "Check that the disk works, has free space and supports file locks.",
            _ =>
                "The database is intact, but this build of the server cannot use it. Remove triggers and indexes that somebody has added, or try another build.",
        };
}

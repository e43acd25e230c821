/*
 * Harms, swaps, copies or edits the server's SQLite files as disks, crashes, operators and other
 * programs do, and checks that saves survive, gifts do not repeat and deleted data disappears. A
 * typical test logs in and saves, lets Restart change the files between the end of one server and
 * the start of the next, and then asks for the save or queries a file with RunSql. The backup is
 * made in the background, so tests that need a fresh one delete it during a restart and wait for
 * its return. Post talks to the server at address, which tests with a server of their own must set
 * first.
 */
using System.Diagnostics;
using System.Runtime.Versioning;
using System.Text;
using Hopreel.Server;
using Microsoft.Data.Sqlite;

namespace Hopreel.Tests.Server;

public class DatabaseTests : ServerTest
{
    /// <summary>
    /// The automatic backup lies beside the database. Tests compare its write time to see whether
    /// it was replaced.
    /// </summary>
    string Backup => DatabaseFile + ".copy";

    [LinuxFact, SupportedOSPlatform("linux")]
    public async Task Other_users_of_the_computer_cannot_read_the_database_files()
    {
        await LogIn("phone");
        // The bits are read and write for the owner, and only read for the group and for others
        // (rw-r--r--). The next start has to take the last two groups away again.
        Restart(() => File.SetUnixFileMode(DatabaseFile, (UnixFileMode)0b110_100_100));
        await LogIn("phone");
        // Without this wait the check below could run before the backup exists, and would then say
        // nothing about it.
        await WaitUntil(() => File.Exists(Backup));
        Assert.All(Directory.GetFiles(folder), static file => Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(file)));
    }

    /// <summary>If the server is then killed, and somebody puts an older backup in the place of the database, the next start notices it.</summary>
    [Fact]
    public async Task A_server_that_never_rests_still_records_what_has_reached_its_database_file()
    {
        var players = await Task.WhenAll(Enumerable.Range(0, 8).Select(i => LogIn($"phone {i}")));
        // Half a megabyte for each save, from eight players at once, keeps the write-ahead log
        // busy, so the server finds no quiet moment to do its bookkeeping.
        string state = $$"""{"rest":"{{new string('x', 500_000)}}"}""";
        long begin = (long)RunSql("SELECT written FROM progress")!;
        // Shared with SaveWithoutPause: the wait below sets it, and that ends the loops of all
        // eight players.
        bool isRecorded = false;
        var saving = Task.WhenAll(players.Select(SaveWithoutPause));
        // Assigns and tests in one step. If "written" was 40 at the beginning, "moved" must pass
        // 140 while the saves go on, so it cannot be satisfied by what was written before them.
        await WaitUntil(() => isRecorded = (long)RunSql("SELECT moved FROM progress")! > begin + 100);
        // Brings up an exception from a saving player, which would otherwise go unnoticed.
        await saving;

        async Task SaveWithoutPause(Login player)
        {
            string date = "0";
            // Each save names the date that the last answer gave, so it continues the save that
            // the server has. The first one has no predecessor and names 0.
            while (!isRecorded)
                date = (string)(await Post("state.save", $$"""{"state":{{state}},"previous":{{date}}}""", player.Session))["data"]!["date"]!;
        }
    }

    // Links to a file in /proc, because the tests may run as root, who could change the permissions of any other file.
    [LinuxTheory]
    [InlineData(".backup")]
    [InlineData(".turn")]
    public void A_file_of_another_user_beside_the_database_does_not_prevent_the_server_from_starting(string what) =>
        Restart(() =>
        {
            // A symbolic link cannot be created where a file already exists. There is no
            // assertion, because a server that fails to start makes Restart throw.
            File.Delete(DatabaseFile + what);
            File.CreateSymbolicLink(DatabaseFile + what, "/proc/self/status");
        });

    [Fact]
    public async Task Deleting_a_player_does_not_wait_long_for_a_program_that_reads_the_backup()
    {
        var player = await LogIn("phone");
        await WaitUntil(() => File.Exists(Backup));
        using var copy = new SqliteConnection($"Data Source={Backup};Pooling=false");
        copy.Open();
        new SqliteCommand("SELECT count(*) FROM player", copy).ExecuteScalar();
        // The time limit is the check: WaitAsync throws after 20 seconds. The connection above
        // stays open until the end of the test, so the deletion has to cope with it.
        await Post("data.remove", login: player.Session).WaitAsync(TimeSpan.FromSeconds(20));
    }

    [Fact]
    public async Task Data_of_a_deleted_player_remains_in_no_file()
    {
        var player = await LogIn("phone");
        await Post("social.saveusernick", """{"nick":"Rumpelstiltskin"}""", player.Session);
        // The name stands behind 9000 other characters, so it lies beyond the first 4096-byte page
        // of the save. Clearing only the start of a deleted row would leave it in the file.
        await Post("state.save", $$"""{"state":{"diary":"{{new string('x', 9000)}} about Rumpelstiltskin"},"previous":0}""", player.Session);
        // The player's data is also in an unfinished backup, in a damaged database that was set aside, and in the automatic backup.
        Restart(() =>
        {
            File.Copy(DatabaseFile, DatabaseFile + ".copy.new");
            File.Copy(DatabaseFile, DatabaseFile + ".damaged");
            // The next start then makes a new backup, which contains the player. The one from the
            // first start may be older than the name.
            File.Delete(Backup);
        });
        await WaitUntil(() => File.Exists(Backup));
        // Proves that a search of the raw bytes finds the name at all. Without this, a count of 0
        // after the deletion would mean nothing.
        Assert.True(CountFilesWithPlayersName() >= 3);
        var backupTime = File.GetLastWriteTimeUtc(Backup);

        await Post("data.remove", login: player.Session);
        // Waits instead of checking at once, because files may still be cleaned after the answer
        // was sent.
        await WaitUntil(() => CountFilesWithPlayersName() == 0);
        // The backup stays, because the other players need it. It keeps its time, because that decides when the next backup is due.
        await WaitUntil(() => File.GetLastWriteTimeUtc(Backup) == backupTime);
    }

    // Leaves out the tables "help" and "promise", because their rows are deleted with the message that they belong to.
    [Fact]
    public void Every_column_that_names_a_player_is_cleared_when_the_player_is_deleted() =>
        Assert.Null(
            RunSql(
                """
                SELECT made.name FROM sqlite_schema AS made, pragma_table_info(made.name) AS own
                WHERE made.type = 'table' AND own.name = 'player' AND made.name NOT IN ('help', 'promise') AND NOT EXISTS (
                    SELECT * FROM pragma_foreign_key_list(made.name) AS reference
                    WHERE reference."from" = own.name AND reference.on_delete IN ('CASCADE', 'SET NULL')
                )
                """
            )
        );

    [LinuxFact]
    public async Task Files_that_were_set_aside_stay_if_a_player_cannot_be_deleted()
    {
        var player = await LogIn("phone");
        await WaitUntil(() => File.Exists(Backup));
        string aside = DatabaseFile + ".damaged";
        File.WriteAllText(aside, "");
        // The link needs the name of the backup, so the real backup has to go first.
        File.Delete(Backup);
        // Reading the start of this file fails, as on a broken disk.
        File.CreateSymbolicLink(Backup, "/proc/self/mem");
        // With a backup that cannot be read, the deletion reports an error and must not have
        // removed the file that was set aside.
        Assert.Equal("error", Status(await Post("data.remove", login: player.Session)));
        Assert.True(File.Exists(aside));
        // Removes only the link. The same request then succeeds with the same session, so the
        // failed attempt has left the player in a state from which the deletion can be repeated,
        // and this time the file set aside goes too.
        File.Delete(Backup);
        Assert.Equal("ok", Status(await Post("data.remove", login: player.Session)));
        Assert.False(File.Exists(aside));
    }

    [Fact]
    public async Task Data_of_a_deleted_player_disappears_even_if_the_server_is_killed_right_after_the_deletion()
    {
        var player = await LogIn("phone");
        await Post("social.saveusernick", """{"nick":"Rumpelstiltskin"}""", player.Session);
        await Post("data.remove", login: player.Session);
        // Follows the answer without a pause, so whatever the server still had to do after
        // answering is cut off.
        Kill();
        await WaitUntil(() => CountFilesWithPlayersName() == 0);
    }

    [Fact]
    public async Task A_clan_whose_founder_was_deleted_has_a_new_leader_in_the_backup_too()
    {
        Login founder = await LogIn("phone"),
            heir = await LogIn("tablet");
        string clan = (string)(await Post("social.clancreate", """{"claninfo":{"name":"Moles"}}""", founder.Session))["data"]!["clantag"]!;
        await Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", heir.Session);
        // Makes the server write a new backup after the heir has joined. An earlier one could lack
        // the clan, and the query on the backup below would then find no leader.
        Restart(() => File.Delete(Backup));
        await WaitUntil(() => File.Exists(Backup));
        // The check reads the files right after this answer, so the new leader has to be in both
        // by then.
        await Post("data.remove", login: founder.Session);
        // Reads the files, because a server that starts with them would itself replace a missing leader.
        foreach (string file in (string[])[DatabaseFile, Backup])
            Assert.Equal(heir.Tag, RunSql($"SELECT founder FROM clan WHERE tag = '{clan}'", file));
    }

    /// <param name="hasNextBackup">Whether the next backup is made, and then another player deleted, before the database is damaged.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task No_game_is_lost_if_the_server_is_killed_while_it_deletes_a_player_from_the_backup(bool hasNextBackup)
    {
        // This player is in the backup that is made next. The others are added after it and are
        // only in the database until another backup is made.
        List<Login> players = [await LogInAndSave("phone")];
        Restart(() => File.Delete(Backup));
        await WaitUntil(() => File.Exists(Backup));
        // Starts the server with a half-changed backup and its journal. SQLite needs that journal
        // to bring back the rows of the interrupted deletion, so the two must stay together until
        // it has been applied.
        Restart(LeaveInterruptedDeletion);
        if (hasNextBackup)
        {
            for (int i = 0; i < 5; i++)
                players.Add(await LogInAndSave($"{i}"));
            // Makes the backup look two hours old, so that a new one is due, and the next line
            // recognises the new one by its recent time.
            Restart(() => File.SetLastWriteTimeUtc(Backup, DateTime.UtcNow.AddHours(-2)));
            await WaitUntil(() => File.GetLastWriteTimeUtc(Backup) > DateTime.UtcNow.AddHours(-1));
            // Makes the server delete from the new backup too. A journal left over from the old
            // backup would no longer fit it. The deleted player leaves the list, because their
            // save must not be expected below.
            await Post("data.remove", login: players[1].Session);
            players.RemoveAt(1);
        }
        // With an unreadable database the server has to continue with the backup, so the loads
        // below show what the backup really contains.
        Restart(() => File.WriteAllText(DatabaseFile, "noise"));
        foreach (var player in players)
            Assert.NotNull((await Post("state.load", login: player.Session))["data"]?["state"]);
    }

    [Fact]
    public async Task A_damaged_backup_is_replaced_although_it_is_not_old()
    {
        await WaitUntil(() => File.Exists(Backup));
        DateTime damaged = default;
        Restart(() =>
        {
            // Zeros of the same length, written just now: neither the size nor the age gives the
            // server a reason to replace the file, only its content does.
            File.WriteAllBytes(Backup, new byte[new FileInfo(Backup).Length]);
            damaged = File.GetLastWriteTimeUtc(Backup);
        });
        // Reads the file only after it was replaced, because Windows does not replace a file that a program has open.
        await WaitUntil(() => File.GetLastWriteTimeUtc(Backup) != damaged);
        // An SQLite database begins with these letters, and the zeros do not.
        Assert.True(Read(Backup).AsSpan().StartsWith("SQLite"u8));
    }

    [Fact]
    public async Task A_database_that_is_damaged_while_the_server_runs_does_not_replace_the_intact_backup()
    {
        var player = await LogInAndSave("phone");
        Restart(() => File.Delete(Backup));
        await WaitUntil(() => File.Exists(Backup));
        // A database of its own, because the clock that damages it must be handed over when the
        // server starts. Both the database and its backup begin as copies of an intact backup that
        // contains the player.
        string file = Path.Combine(folder, "failing disk.db");
        foreach (string part in (string[])["", ".copy"])
            File.Copy(Backup, file + part);
        // Two hours old, so the server wants to replace this backup soon after its start, at the
        // very time when the database has just become damaged.
        File.SetLastWriteTimeUtc(file + ".copy", DateTime.UtcNow.AddHours(-2));
        // Ends this server as soon as it has logged the damage. The second server then finds a
        // damaged database and whatever the first one has left as the backup.
        using (RunningServer.Start(file, log: log.Add, clock: new FailingDisk(file)))
            await WaitUntil(() => log.Exists(static line => line.Contains("is corrupt")));
        using var next = RunningServer.Start(file, clock: clock);
        address = next.Address;
        // The save can only come from the backup. It would be missing if the first server had
        // copied the damaged database over it.
        Assert.NotNull((await Post("state.load", login: player.Session))["data"]?["state"]);
    }

    [Fact]
    public async Task The_log_of_a_damaged_database_is_not_applied_to_the_backup_that_replaces_it()
    {
        var player = await LogInAndSave("phone");
        Restart(() => File.Delete(Backup));
        await WaitUntil(() => File.Exists(Backup));
        for (int i = 0; i < 5; i++)
            await LogInAndSave($"{i}");
        // Empties the log. Later changes in it then fit only a database that contains the last five players, and the backup lacks them.
        await WaitUntil(() => RunSql("PRAGMA wal_checkpoint(TRUNCATE)") is 0L);
        // These are the changes that remain in the emptied log. They build on pages with the five
        // players before, which the backup does not have.
        await LogInAndSave("tablet");
        // The files as after a crash.
        string file = Path.Combine(folder, "crashed.db");
        // Copies the log while the server runs, because a regular end would empty it. The database
        // itself is not copied but replaced by noise below, so the new server has to turn to the
        // backup with a foreign log beside it.
        foreach (string part in (string[])["-wal", ".copy"])
            File.WriteAllBytes(file + part, Read(DatabaseFile + part));
        File.WriteAllText(file, "noise");
        using (var server = RunningServer.Start(file, clock: clock))
        {
            address = server.Address;
            Assert.NotNull((await Post("state.load", login: player.Session))["data"]?["state"]);
            // Writes to the restored database, so that pages wrongly taken over from the foreign
            // log would show up as contradictions in the integrity check after the server has
            // ended.
            await LogInAndSave("laptop");
        }
        Assert.Equal("ok", RunSql("PRAGMA integrity_check", file));
    }

    [Fact]
    public async Task The_first_backup_of_a_new_server_is_replaced_as_soon_as_the_database_has_grown()
    {
        await WaitUntil(() => File.Exists(Backup));
        var first = File.GetLastWriteTimeUtc(Backup);
        var player = await LogInAndSave("phone");
        // Saves until the added text reaches twice the length of the backup. With a backup of
        // 400,000 bytes the limit is 800,000, so the loop runs for i = 0 to 8 and adds nine saves
        // of 90,000 characters.
        for (long length = new FileInfo(Backup).Length, i = 0; i * 90_000 < 2 * length; i++)
            await LogInAndSave($"{i}");
        // The backup's time stays as it is, so growth is the only reason that this test gives for
        // replacing it.
        Restart();
        await WaitUntil(() => File.GetLastWriteTimeUtc(Backup) != first);
        // A new time alone could also come from a copy of the old content. The player's tag shows
        // that the backup was made from the grown database.
        Assert.True(Read(Backup).AsSpan().IndexOf(Encoding.UTF8.GetBytes(player.Tag)) >= 0);
    }

    /// <param name="state">What has happened to the file. It is empty after a power loss, for example.</param>
    [Theory]
    [InlineData("missing")]
    [InlineData("empty")]
    [InlineData("without tables")]
    public async Task A_missing_or_empty_database_is_restored_from_the_backup(string state)
    {
        var player = await LogInAndSave("phone");
        // The first backup may have been made before the player saved, so a new one is needed.
        Restart(() => File.Delete(Backup));
        await WaitUntil(() => File.Exists(Backup));
        Restart(() =>
        {
            // Done in all three cases. "missing" needs nothing more, and the other two put a new
            // file in the place of the old one.
            File.Delete(DatabaseFile);
            if (state == "empty")
                File.WriteAllText(DatabaseFile, "");
            // The sqlite3 tool leaves such a file if somebody restores a backup and misspells its name.
            if (state == "without tables")
                RunSql("CREATE TABLE note (text TEXT); DROP TABLE note");
        });
        Assert.NotNull((await Post("state.load", login: player.Session))["data"]?["state"]);
    }

    [LinuxFact]
    public async Task If_the_database_is_a_symbolic_link_the_backup_is_made_beside_its_target()
    {
        string disk = Directory.CreateDirectory(Path.Combine(folder, "disk")).FullName,
            file = Path.Combine(disk, "server.db");
        Restart(() =>
        {
            // Moved while no server runs, so the link replaces the database under its usual name
            // and the server is still started with the same path.
            File.Move(DatabaseFile, file);
            File.CreateSymbolicLink(DatabaseFile, file);
            File.Delete(Backup);
        });
        // The backup has to follow the target of the link. The name beside the link was freed
        // above, so the check below would notice a backup made there.
        await WaitUntil(() => File.Exists(file + ".copy"));
        Assert.False(File.Exists(Backup));
    }

    [Fact]
    public async Task The_newest_backup_is_kept_even_if_an_operator_restores_one_older_backup_after_the_other()
    {
        // A stack, because the operator goes back step by step: the copy with two players comes
        // out first, then the one with only the first player.
        var older = new Stack<byte[]>();
        for (int i = 0; i < 2; i++)
        {
            await LogInAndSave($"{i}");
            Restart(() => older.Push(Read(DatabaseFile)));
        }
        // This player is in neither of the two copies, so only the newest backup can bring them
        // back at the end.
        var player = await LogInAndSave("phone");
        Restart(() => File.Delete(Backup));
        await WaitUntil(() => File.Exists(Backup));
        while (older.TryPop(out byte[]? next))
        {
            // At each of these starts the server finds a database older than its backup. The first
            // time it sets the backup aside as ".newer". The second time it must not overwrite
            // that file with the backup of the database restored in between.
            Restart(() => File.WriteAllBytes(DatabaseFile, next));
            await WaitUntil(() => File.Exists(Backup));
        }
        Restart(() => File.Copy(DatabaseFile + ".newer", DatabaseFile, overwrite: true));
        Assert.NotNull((await Post("state.load", login: player.Session))["data"]?["state"]);
    }

    [Fact]
    public async Task A_player_who_joins_after_an_older_backup_was_restored_is_kept_if_the_operator_returns_to_the_newer_one()
    {
        byte[] older = [];
        // Taken before anybody has logged in, so the five players below make the backup clearly
        // newer than this copy.
        Restart(() => older = Read(DatabaseFile));
        for (int i = 0; i < 5; i++)
            await LogInAndSave($"{i}");
        Restart(() => File.Delete(Backup));
        await WaitUntil(() => File.Exists(Backup));
        Restart(() => File.WriteAllBytes(DatabaseFile, older));
        var player = await LogInAndSave("phone");
        // Puts the player who joined after the restoration into a backup of their own. At the
        // first move below, the five players' database returns, and this backup becomes the newer
        // file that the second move brings back.
        Restart(() => File.Delete(Backup));
        await WaitUntil(() => File.Exists(Backup));
        // Returns to the newer backup, and then to what the server has set aside for it.
        for (int i = 0; i < 2; i++)
            Restart(() => File.Move(DatabaseFile + ".newer", DatabaseFile, overwrite: true));
        Assert.NotNull((await Post("state.load", login: player.Session))["data"]?["state"]);
    }

    [Theory, InlineData(false), InlineData(true)]
    public async Task A_player_who_joins_after_the_database_was_lost_is_kept_if_the_operator_restores_a_backup_of_their_own(bool hasAutomaticBackup)
    {
        // This backup is made before the nine players join, so it is far behind the operator's own
        // copy.
        Restart(() => File.Delete(Backup));
        await WaitUntil(() => File.Exists(Backup));
        for (int i = 0; i < 9; i++)
            await LogInAndSave($"{i}");
        byte[] own = [];
        Restart(() =>
        {
            // Must come before the noise, because it is the only copy of the database with all
            // nine players.
            own = Read(DatabaseFile);
            File.WriteAllText(DatabaseFile, "noise");
            if (!hasAutomaticBackup)
                File.Delete(Backup);
        });
        // Joins what the server could continue with: the old automatic backup, or a new database
        // if that was deleted too.
        var player = await LogInAndSave("phone");
        Restart(() => File.Delete(Backup));
        await WaitUntil(() => File.Exists(Backup));
        // The operator's copy lacks the last player. The server has to set their database aside at
        // this start, because the next restart takes it from ".newer".
        Restart(() => File.WriteAllBytes(DatabaseFile, own));
        Restart(() => File.Move(DatabaseFile + ".newer", DatabaseFile, overwrite: true));
        Assert.NotNull((await Post("state.load", login: player.Session))["data"]?["state"]);
    }

    /// <param name="moves">Whether the operator moves the backup to its place. Otherwise, they overwrite the file.</param>
    [LinuxTheory, InlineData(false), InlineData(true)]
    public async Task A_backup_that_an_operator_restores_before_the_server_has_ended_stays_as_it_is(bool moves)
    {
        string backup = Path.Combine(folder, "own backup");
        // Restarts the server twice. The second start stores something about the neighbours, which would already show that the log does not fit the backup.
        Restart();
        // Copied after a regular end, when the database file needs no log beside it. It has no
        // saves yet, which the last check relies on.
        Restart(() => File.Copy(DatabaseFile, backup));
        var player = await LogInAndSave("phone");
        // Waits until the player is in the database file itself, and two seconds more until the server has noticed that.
        await WaitUntil(() => Read(DatabaseFile).AsSpan().IndexOf(Encoding.UTF8.GetBytes(player.Tag)) >= 0);
        await Task.Delay(TimeSpan.FromSeconds(2));
        // The running server keeps using the old file after a move, because only the name goes to
        // the new one. Overwriting instead changes the content of the very file that the server
        // has open.
        if (moves)
            File.Move(backup, DatabaseFile, overwrite: true);
        else
            File.WriteAllBytes(DatabaseFile, Read(backup));
        Restart();
        // The backup had no save, so a single row here would have come from the running server or
        // from its log.
        Assert.Equal(0L, RunSql("SELECT count(*) FROM save"));
    }

    [Fact]
    public void The_first_damaged_databases_are_kept_however_many_follow()
    {
        // Different noise in each round, so the checks can tell which file was kept. The first
        // gets the plain suffix, the second "-2", and the six later ones must not push them out.
        for (int i = 1; i <= 8; i++)
            Restart(() => File.WriteAllText(DatabaseFile, $"noise {i}"));
        Assert.Equal("noise 1", File.ReadAllText(DatabaseFile + ".damaged"));
        Assert.Equal("noise 2", File.ReadAllText(DatabaseFile + ".damaged-2"));
    }

    /// <param name="change">What an operator does with a database tool. SQLite stores text in a column of any type.</param>
    [Theory]
    [InlineData("ALTER TABLE player ADD COLUMN banned INTEGER; UPDATE player SET banned = 'since May'")]
    [InlineData("""ALTER TABLE save ADD COLUMN "who's ""this" BLOB; UPDATE save SET "who's ""this" = 'a loyal player'""")]
    [InlineData("CREATE TABLE note (player INTEGER); INSERT INTO note SELECT tag FROM player")]
    [InlineData("UPDATE player SET points = points * 1.1 + .5, seen = datetime('now')")]
    [InlineData("UPDATE player SET country = -1")]
    [InlineData("UPDATE player SET country = 9223372036854775807")]
    public async Task A_database_that_an_operator_has_changed_does_not_count_as_damaged(string change)
    {
        var player = await LogInAndSave("phone");
        await Befriend(player, "GRETA");
        // The change is made while no server runs, so the next start has to accept it when it
        // examines the database.
        Restart(() => RunSql(change));
        Assert.NotNull((await Post("state.load", login: player.Session))["data"]?["state"]);
        // The month's ranking, which depends on the points.
        await Post("social.personalrank", """{"listtype":16}""", player.Session);
        // The letters of a neighbour (simulated player), which depend on the neighbour's country.
        await Post("mails.fetchlist", login: player.Session);
        // The log stays empty through the start and the three requests. A server that took the
        // change for damage but recovered from it would still fail here.
        Assert.Empty(log);
    }

    [Fact]
    public async Task An_operator_can_delete_a_player_or_a_clan_only_together_with_what_belongs_to_them()
    {
        Login founder = await LogInAndSave("phone"),
            heir = await LogIn("tablet");
        string clan = (string)(await Post("social.clancreate", """{"claninfo":{"name":"Moles"}}""", founder.Session))["data"]!["clantag"]!;
        await Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", heir.Session);
        Delete($"player WHERE tag = '{founder.Tag}'");
        // A new tag for the same device shows that its old login went together with the player.
        Assert.NotEqual(founder.Tag, (await LogInAndSave("phone")).Tag);
        clock.Now += TimeSpan.FromHours(1);
        // The heir is asked an hour after the founder was deleted, and must then be named as the
        // leader.
        Assert.Equal(heir.Tag, (string)(await Post("state.check", login: heir.Session))["data"]!["foundertag"]!);
        Delete($"clan WHERE tag = '{clan}'");
        // The heir can found a clan again only if the membership in the deleted one has ended too.
        Assert.Equal("ok", Status(await Post("social.clancreate", """{"claninfo":{"name":"Hares"}}""", heir.Session)));

        // Tries the deletion twice. With foreign keys off SQLite would leave dependent rows
        // behind, so the database has to refuse and name the setting that helps. With foreign keys
        // on the same statement must succeed.
        void Delete(string what)
        {
            // The sqlite3 tool starts with this setting.
            var refusal = Assert.Throws<SqliteException>(() => RunSql($"PRAGMA foreign_keys = off; DELETE FROM {what}"));
            Assert.Contains("PRAGMA foreign_keys = on", refusal.Message);
            RunSql($"PRAGMA foreign_keys = on; DELETE FROM {what}");
        }
    }

    [Fact]
    public void The_neighbours_stay_if_an_operator_deletes_all_players_who_have_been_away_for_months()
    {
        // The limit is counted from the clock of the test, not from that of the computer.
        RunSql($"PRAGMA foreign_keys = on; DELETE FROM player WHERE seen < {clock.Now.AddMonths(-3).ToUnixTimeSeconds()}");
        // Counts the clans without any member. In the inner query, "clan" alone is the column of a
        // player, and "clan.tag" belongs to the outer table. If the deletion had swept away the
        // neighbours, their clans would be empty and the count above 0.
        Assert.Equal(0L, RunSql("SELECT count(*) FROM clan WHERE NOT EXISTS (SELECT * FROM player WHERE clan = clan.tag)"));
    }

    [Fact]
    public void An_older_server_does_not_treat_the_database_of_a_newer_one_as_damaged()
    {
        string file = Path.Combine(folder, "newer.db");
        Restart(() => File.Copy(DatabaseFile, file));
        // An unknown table and a version far above the current one stand for what a newer server
        // may have added.
        RunSql("CREATE TABLE news (is_read BOOLEAN); INSERT INTO news VALUES (1); PRAGMA user_version = 999", file);
        Assert.Contains("newer server", Assert.Throws<CannotStart>(() => RunningServer.Start(file)).Message);
        // Refusing to start is not enough: setting the database aside would make the newer server
        // begin without it.
        Assert.Empty(Directory.GetFiles(folder, "*.damaged*"));
    }

    [Fact]
    public async Task A_database_restored_from_an_SQL_dump_works_although_a_dump_contains_no_schema_version()
    {
        var player = await LogInAndSave("phone");
        object? version = RunSql("PRAGMA user_version");
        // Leaves the tables as they are and resets only the version, which is what the server sees
        // after a restoration from a dump.
        Restart(() => RunSql("PRAGMA user_version = 0"));
        Assert.NotNull((await Post("state.load", login: player.Session))["data"]?["state"]);
        // The server has to recognise the schema by something else than the version, and write the
        // right version again.
        Assert.Equal(version, RunSql("PRAGMA user_version"));
        Assert.Empty(log);
    }

    [Fact]
    public async Task A_database_of_an_older_server_is_updated()
    {
        // The first player checks that a save survives the update. The second is deleted below
        // with foreign keys off, so their login stays behind for the update to clean up.
        Login player = await LogInAndSave("phone"),
            deleted = await LogIn("tablet");
        await Post("social.clancreate", """{"claninfo":{"name":"Moles"}}""", player.Session);
        // Undoes what the steps after the first one have added to the schema. A new step needs a line here, too.
        Restart(() =>
            RunSql(
                $"""
                PRAGMA foreign_keys = off;
                DROP TRIGGER player_deleted;
                DROP TRIGGER clan_deleted;
                DELETE FROM player WHERE tag = '{deleted.Tag}';
                DELETE FROM clan WHERE name = 'Moles';
                ALTER TABLE player DROP COLUMN lives;
                ALTER TABLE clan DROP COLUMN best_score;
                ALTER TABLE clan DROP COLUMN lives_given;
                CREATE TABLE device (id TEXT);
                PRAGMA user_version = 18;
                """
            )
        );
        Assert.NotNull((await Post("state.load", login: player.Session))["data"]?["state"]);
        // The old table was created above only so that its removal can be seen.
        Assert.Equal(0L, RunSql("SELECT count(*) FROM sqlite_schema WHERE name = 'device'"));
        Assert.NotEqual(18L, RunSql("PRAGMA user_version"));
        // An operator had deleted this player and the clan with the sqlite3 tool, which left everything that belonged to them.
        Assert.NotEqual(deleted.Tag, (await LogIn("tablet")).Tag);
        // The old clan was deleted without its membership. If the update had kept that row, this
        // player could not found another clan.
        Assert.Equal("ok", Status(await Post("social.clancreate", """{"claninfo":{"name":"Hares"}}""", player.Session)));
    }

    [Fact]
    public async Task A_database_from_before_the_first_release_is_set_aside_and_games_bring_their_saves_to_a_new_one()
    {
        await LogInAndSave("phone");
        Restart(() =>
        {
            // Otherwise the server could continue with the backup, and would not need a new
            // database.
            File.Delete(Backup);
            // One version below the 18 that the test above expects to be updated. This one is set
            // aside instead.
            RunSql("PRAGMA user_version = 17");
        });
        Assert.Contains(DatabaseFile + ".damaged", Assert.Single(log));
        Assert.Equal(1L, RunSql("SELECT count(*) FROM save", DatabaseFile + ".damaged"));
        var player = await LogIn("phone");
        // The game names a save of which the new database knows nothing. It must be accepted all
        // the same, or the player's progress could not return.
        Assert.Equal("ok", Status(await Post("state.save", """{"state":{"coins":5},"previous":7}""", player.Session)));
    }

    [Fact]
    public async Task A_wrong_bit_in_the_name_of_a_column_does_not_prevent_the_server_from_starting()
    {
        var player = await LogInAndSave("phone");
        Restart(() => File.Delete(Backup));
        await WaitUntil(() => File.Exists(Backup));
        Restart(() =>
        {
            byte[] database = File.ReadAllBytes(DatabaseFile);
            // Flips the lowest bit of the first letter, so "star_wins" becomes "rtar_wins" in the
            // stored schema. If the column is ever renamed, IndexOf gives -1 and the test fails
            // with an exception instead of passing without any damage.
            database[database.AsSpan().IndexOf("star_wins INTEGER"u8)] ^= 1;
            File.WriteAllBytes(DatabaseFile, database);
        });
        Assert.NotNull((await Post("state.load", login: player.Session))["data"]?["state"]);
    }

    [Fact]
    public async Task A_database_file_that_is_still_being_copied_to_its_place_is_not_treated_as_damaged()
    {
        var player = await LogInAndSave("phone");
        string file = Path.Combine(folder, "backup.db");
        // Takes the database out of the way while no server runs. The server of the test then
        // continues without it, and the rest works with the copy.
        Restart(() => File.Move(DatabaseFile, file + ".here"));
        byte[] backup = File.ReadAllBytes(file + ".here");
        // The sharing mode lets the server open the file while this stream is still writing to it.
        await using (var target = new FileStream(file, FileMode.Create, FileAccess.Write, FileShare.ReadWrite))
        {
            await target.WriteAsync(backup.AsMemory(0, backup.Length / 2));
            await target.FlushAsync();
            // Runs on another thread, because the start has to be under way while the loop below
            // keeps writing.
            var start = Task.Run(() => RunningServer.Start(file).Dispose());
            // Adds one byte at a time until the start has ended. The index stops at the last byte,
            // which is then repeated, so the file never stops growing: with 8 bytes the loop
            // writes those at 4, 5, 6, 7, 7, 7 and so on.
            for (int at = backup.Length / 2; !start.IsCompleted; at = Math.Min(at + 1, backup.Length - 1))
            {
                await target.WriteAsync(backup.AsMemory(at, 1));
                await target.FlushAsync();
                await Task.Delay(20);
            }
            Assert.Contains("writing", (await Assert.ThrowsAsync<CannotStart>(() => start)).Message);
        }
        // Puts the whole backup in place, without the surplus bytes of the loop. The same path
        // must now open, so the refusal has left nothing behind that prevents it.
        File.WriteAllBytes(file, backup);
        using var server = RunningServer.Start(file);
        address = server.Address;
        Assert.NotNull((await Post("state.load", login: player.Session))["data"]?["state"]);
    }

    [Fact]
    public void The_server_does_not_change_the_database_of_another_program()
    {
        string file = Path.Combine(folder, "notes.db");
        RunSql("CREATE TABLE note (text TEXT)", file);
        // Compares all bytes, because even a change of the journal mode would alter the header of
        // the file while its tables stay the same.
        byte[] before = File.ReadAllBytes(file);
        Assert.Throws<CannotStart>(() => RunningServer.Start(file));
        Assert.Equal(before, File.ReadAllBytes(file));
    }

    /// <param name="isLink">Whether the server is given a symbolic link to the file.</param>
    [LinuxTheory, InlineData(false), InlineData(true)]
    public async Task The_server_does_not_replace_a_file_that_is_not_a_database(bool isLink)
    {
        string notes = Path.Combine(folder, "notes.txt"),
            link = Path.Combine(folder, "link.db");
        File.WriteAllText(notes, "Feed the bear");
        File.CreateSymbolicLink(link, notes);
        using var program = Process.Start("dotnet", [typeof(RunningServer).Assembly.Location, "--port", "0", "--data", isLink ? link : notes]);
        try
        {
            // The program has to give up by itself. WaitAsync throws if it still runs after a
            // minute, and the file is then not checked.
            await program.WaitForExitAsync().WaitAsync(TimeSpan.FromMinutes(1));
        }
        finally
        {
            program.Kill();
        }
        // With a link, this reads the target, which must also be unchanged.
        Assert.Equal("Feed the bear", File.ReadAllText(notes));
    }

    /// <param name="runsBesideIt">Whether the newer server has made the backup while this one was running, as during an upgrade.</param>
    [Theory, InlineData(false), InlineData(true)]
    public async Task A_player_can_be_deleted_even_if_a_newer_server_made_the_backup(bool runsBesideIt)
    {
        var player = await LogIn("phone");
        Restart(() => File.Delete(Backup));
        await WaitUntil(() => File.Exists(Backup));
        // Sets only the version, so the backup still contains the player, but the server cannot
        // take it for one of its own.
        RunSql("PRAGMA user_version = 999", Backup);
        // With a restart the server meets the newer backup at its start, without one only when it
        // deletes the player.
        if (!runsBesideIt)
            Restart();
        Assert.Equal("ok", Status(await Post("data.remove", login: player.Session)));
    }

    [Fact]
    public void A_server_whose_port_is_taken_leaves_the_database_alone()
    {
        string file = Path.Combine(folder, "damaged.db");
        File.WriteAllText(file, "noise");
        // The server of the test already listens on this port. A start that opened the database
        // first would have set the noise aside before it failed.
        Assert.Throws<IOException>(() => RunningServer.Start(file, new Uri(address).Port));
        Assert.Equal("noise", File.ReadAllText(file));
    }

    [Fact]
    public void A_server_with_a_damaged_database_starts_even_if_it_cannot_write_to_its_log()
    {
        string file = Path.Combine(folder, "damaged.db");
        File.WriteAllText(file, "noise");
        // The damage gives the server something to log, and the log then throws. The test passes
        // if that exception does not come out of the start.
        RunningServer.Start(file, log: static _ => throw new IOException("No space left on device")).Dispose();
    }

    [Fact]
    public async Task Two_servers_with_the_same_database_make_an_intact_backup()
    {
        // Fifteen rounds, because the two servers do not disturb each other at the same moment in
        // each of them. Each round has files of its own.
        for (int i = 0; i < 15; i++)
        {
            string file = Path.Combine(folder, $"{i}.db");
            Restart(() => File.Copy(DatabaseFile, file));
            foreach (var server in await Task.WhenAll(Enumerable.Range(0, 2).Select(_ => Task.Run(() => RunningServer.Start(file)))))
                server.Dispose();
            // Read after both servers have ended. The query fails if the backup is missing or
            // damaged, and a count of 0 would mean that an empty database was copied.
            Assert.NotEqual(0L, RunSql("SELECT count(*) FROM player", file + ".copy"));
        }
    }

    [Fact]
    public async Task Two_servers_that_start_at_once_with_a_damaged_database_both_continue_with_the_backup()
    {
        await LogInAndSave("phone");
        Restart(() => File.Delete(Backup));
        await WaitUntil(() => File.Exists(Backup));
        for (int i = 0; i < 15; i++)
        {
            string file = Path.Combine(folder, $"{i}.db");
            File.Copy(Backup, file + ".copy");
            // Takes turns: an empty file in even rounds, noise in odd ones.
            File.WriteAllText(file, i % 2 == 0 ? "" : "noise");
            foreach (var server in await Task.WhenAll(Enumerable.Range(0, 2).Select(_ => Task.Run(() => RunningServer.Start(file)))))
                server.Dispose();
            // The one save comes from the backup. Nothing would be found if the second server had
            // taken the file just restored by the first for a damaged one and begun anew.
            Assert.Equal(1L, RunSql("SELECT count(*) FROM save", file));
        }
    }

    // As on a full disk, no lock file can be created here: file names have at most 255 characters, so only SQLite's short suffixes fit.
    [LinuxFact]
    public void A_server_that_cannot_create_its_lock_file_starts_without_waiting()
    {
        // 251 characters leave room for four: "-wal" makes exactly 255, while ".turn" would make
        // 256 and cannot be created.
        string file = Path.Combine(folder, new string('r', 251));
        Restart(() => File.Copy(DatabaseFile, file));
        long begin = Stopwatch.GetTimestamp();
        RunningServer.Start(file).Dispose();
        // A server that kept trying to get the lock would exceed this limit.
        Assert.True(Stopwatch.GetElapsedTime(begin) < TimeSpan.FromSeconds(25));
    }

    [LinuxFact]
    public async Task A_second_server_continues_with_the_backup_while_the_first_still_uses_the_damaged_database()
    {
        var player = await LogInAndSave("phone");
        Restart(() => File.Delete(Backup));
        await WaitUntil(() => File.Exists(Backup));
        string file = Path.Combine(folder, "busy.db");
        foreach (string part in (string[])["", ".copy"])
            File.Copy(Backup, file + part);
        // The first server runs as a process of its own, as a second installation would, and is
        // still using the file when the other one starts.
        using var program = Process.Start(
            new ProcessStartInfo("dotnet", [typeof(RunningServer).Assembly.Location, "--port", "0", "--data", file]) { RedirectStandardOutput = true }
        )!;
        try
        {
            // The address is the last word of the first line. Reading it also waits until the
            // server has come far enough to print it.
            address = (await program.StandardOutput.ReadLineAsync())!.Split(' ')[^1];
            // Done under the running server, whose later saves go on using the damaged database.
            DamageSave(file);
            for (int i = 0; i < 5; i++)
                await LogInAndSave($"{i}");
            using var other = RunningServer.Start(file);
            address = other.Address;
            // Asks the second server. The save in the shared file is damaged, so it must have come
            // from the backup.
            Assert.NotNull((await Post("state.load", login: player.Session))["data"]?["state"]);
        }
        finally
        {
            program.Kill();
        }
    }

    [LinuxFact]
    public async Task After_a_signal_has_ended_the_server_the_database_file_alone_contains_everything()
    {
        string file = Path.Combine(folder, "ended.db"),
            copy = Path.Combine(folder, "copied.db");
        Login player;
        using (
            var program = Process.Start(
                new ProcessStartInfo("dotnet", [typeof(RunningServer).Assembly.Location, "--port", "0", "--data", file]) { RedirectStandardOutput = true }
            )!
        )
        {
            address = (await program.StandardOutput.ReadLineAsync())!.Split(' ')[^1];
            player = await LogInAndSave("phone");
            // Uses the shell's own "kill", because some computers lack the program.
            Process.Start("sh", ["-c", $"kill {program.Id}"]).Dispose();
            // Only after the process has ended is the file complete, so the copy must wait for
            // that.
            await program.WaitForExitAsync();
        }
        // Copies the database without its log. A save that was still only in the log would be
        // missing from the copy.
        File.Copy(file, copy);
        using var server = RunningServer.Start(copy);
        address = server.Address;
        Assert.NotNull((await Post("state.load", login: player.Session))["data"]?["state"]);
    }

    // The library is missing, for example, if somebody has copied only a part of the server's program folder.
    [Fact]
    public async Task A_server_without_its_SQLite_library_does_not_treat_the_database_as_damaged()
    {
        var player = await LogInAndSave("phone");
        string serverFolder = AppContext.BaseDirectory,
            program = Path.Combine(folder, "program");
        Directory.CreateDirectory(Path.Combine(program, "content", "settings"));
        // Copies the managed assemblies and one settings file, but not the native e_sqlite3
        // library, so the program starts and fails as soon as it needs SQLite.
        foreach (string part in (string[])["Hopreel.Server.*", "Microsoft.Data.Sqlite.dll", "SQLitePCLRaw.*", "content/settings/SigningSettings.json"])
        foreach (string file in Directory.GetFiles(serverFolder, part))
            File.Copy(file, Path.Combine(program, Path.GetRelativePath(serverFolder, file)));
        Restart(() =>
        {
            // Runs inside the restart, when no other server uses the database.
            using var server = Process.Start(
                new ProcessStartInfo("dotnet", [Path.Combine(program, "Hopreel.Server.dll"), "--port", "0", "--data", DatabaseFile])
                {
                    RedirectStandardError = true,
                }
            )!;
            try
            {
                Assert.True(server.WaitForExit(TimeSpan.FromMinutes(1)));
                // The message has to name the missing library, so that the person who copied the
                // folder can see what is wrong.
                Assert.Contains("e_sqlite3", server.StandardError.ReadToEnd());
            }
            finally
            {
                server.Kill();
            }
        });
        // The regular server starts with the same file. It would have no save if the incomplete
        // one had set the database aside.
        Assert.NotNull((await Post("state.load", login: player.Session))["data"]?["state"]);
    }

    [Fact]
    public async Task The_write_ahead_log_is_truncated_after_many_large_saves()
    {
        var player = await LogIn("phone");
        string previous = "0";
        for (int i = 0; i < 20; i++)
        {
            var answer = await Post("state.save", $$"""{"state":{"diary":"{{new string('x', 1_000_000)}}"},"previous":{{previous}}}""", player.Session);
            // The next save has to name this date as its predecessor.
            previous = (string)answer["data"]!["date"]!;
        }
        // Twenty saves of a million characters write about 20 MB. An ordinary checkpoint lets
        // SQLite reuse the log but does not shorten the file, so a length below 5 MB shows that it
        // was truncated.
        await WaitUntil(() => new FileInfo(DatabaseFile + "-wal").Length < 5_000_000);
        Assert.Equal("ok", Status(await Post("state.load", login: player.Session)));
    }

    [Fact]
    public async Task A_player_whose_stored_save_is_unreadable_can_save_again()
    {
        var player = await LogIn("phone");
        await Post("state.save", """{"state":{"diary":"all is well"},"previous":0}""", player.Session);
        // Replaces four letters with four zero characters. The length stays the same, but the text
        // is no longer valid JSON.
        RunSql("UPDATE save SET state = CAST(replace(CAST(state AS TEXT), 'well', char(0, 0, 0, 0)) AS BLOB)");
        Assert.Null((await Post("state.load", login: player.Session))["data"]!["state"]);
        // The date 7 belongs to no save that the server has given out. Since the stored one cannot
        // be read, the new one must replace it anyway.
        Assert.Equal("ok", Status(await Post("state.save", """{"state":{"diary":"a new page"},"previous":7}""", player.Session)));
        Assert.Equal("a new page", (string)(await Post("state.load", login: player.Session))["data"]!["state"]!["diary"]!);
    }

    [Fact]
    public async Task A_player_can_continue_wherever_a_wrong_bit_has_changed_their_tag_in_the_database()
    {
        var player = await LogInAndSave("phone");
        Restart(() => File.Delete(Backup));
        await WaitUntil(() => File.Exists(Backup));
        byte[] database = [],
            backup = [],
            tag = Encoding.UTF8.GetBytes(player.Tag);
        // Read after a regular end, so the two files are complete without a log and can be put
        // back in each round.
        Restart(() => (database, backup) = (Read(DatabaseFile), Read(Backup)));
        // Visits the places of the tag one after the other. IndexOf counts from place + 1, so
        // adding next + 1 gives the position in the file: with tags at 100 and 250, next is 100
        // and then 149. The loop ends when the search gives -1.
        for (int place = -1; database.AsSpan(place + 1).IndexOf(tag) is >= 0 and var next; )
        {
            place += next + 1;
            Restart(() =>
            {
                // Both files are written anew in each round, so there is just one wrong bit at a
                // time and the backup is intact.
                File.WriteAllBytes(Backup, backup);
                File.WriteAllBytes(DatabaseFile, [.. database[..place], (byte)(database[place] ^ 1), .. database[(place + 1)..]]);
            });
            // Whichever save the server now has, the game continues from its date, and the next
            // save must be accepted.
            string date = (string)(await Post("state.load", login: player.Session))["data"]!["date"]!;
            Assert.Equal("ok", Status(await Post("state.save", $$$"""{"state":{"slotsDataLT":{"levelPoints":50}},"previous":{{{date}}}}""", player.Session)));
        }
    }

    [Fact]
    public async Task A_gift_that_a_game_has_received_does_not_come_again_from_an_older_database()
    {
        Login friend = await LogIn("friend"),
            player = await LogIn("phone");
        await Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":1}""", friend.Session);
        byte[] earlier = [];
        // Keeps the database in which the letter has arrived but is still unopened.
        Restart(() => earlier = Read(DatabaseFile));
        clock.Now += TimeSpan.FromMinutes(1);
        var opened = await OpenLetters(player, lastGrant: 0);
        Assert.Single(opened);

        Restart(() => File.WriteAllBytes(DatabaseFile, earlier));
        clock.Now += TimeSpan.FromMinutes(1);
        // The restored database does not know that the letter was opened. Only the number of the
        // last grant, which the game sends along, can tell the server that this gift has already
        // arrived.
        Assert.Empty(await OpenLetters(player, lastGrant: opened[0]));
        // Later gifts arrive as usual.
        clock.Now += TimeSpan.FromDays(1);
        await Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":1}""", friend.Session);
        // The protection must not last: a letter from the next day brings its gift again, although
        // the game still names the same last grant.
        Assert.Single(await OpenLetters(player, lastGrant: opened[0]));
    }

    [Fact]
    public async Task A_write_ahead_log_that_does_not_fit_the_database_brings_no_gift_twice()
    {
        Login friend = await LogIn("friend"),
            other = await LogIn("other"),
            player = await LogIn("phone");
        byte[] early = [],
            late = [];
        await SendLife(friend);
        // Contains the letter of the first friend only. The log read below holds the second
        // letter, which was sent after this copy.
        Restart(() => early = Read(DatabaseFile));
        await SendLife(other);
        // Read while the server runs, because a regular end would empty the log.
        byte[] earlyLog = Read(DatabaseFile + "-wal");
        clock.Now += TimeSpan.FromMinutes(1);
        var opened = await OpenLetters(player, lastGrant: 0);
        Assert.Equal(2, opened.Count);
        // Contains both letters as opened. The reward claimed below is then only in the later log.
        Restart(() => late = Read(DatabaseFile));
        clock.Now += TimeSpan.FromMinutes(1);
        var invited = await Post("invite.claimreward", $$"""{"inviteUseId":"{{friend.Tag}}"}""", player.Session, opened[^1]);
        byte[] lateLog = Read(DatabaseFile + "-wal");

        // First the newer database with the older log, then the older database with the newer log.
        // In both cases the game names the last grant that it has received, and no new one may
        // follow.
        PutBack(late, earlyLog);
        Assert.Empty(await OpenLetters(player, opened[^1]));
        PutBack(early, lateLog);
        Assert.Empty(await OpenLetters(player, (long)invited["grants"]!.AsArray()[^1]!["number"]!));

        Task SendLife(Login from) => Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":1}""", from.Session);

        // Writes both files while no server runs, so the next start finds a log that was made for
        // another state of the database.
        void PutBack(byte[] database, byte[] log) =>
            Restart(() =>
            {
                File.WriteAllBytes(DatabaseFile, database);
                File.WriteAllBytes(DatabaseFile + "-wal", log);
            });
    }

    [Fact]
    public async Task Changes_that_a_power_loss_could_undo_do_not_count_as_moved_to_the_database_file()
    {
        // Large enough that moving it from the log into the database takes a while, in which this
        // test can write something.
        const int BlobSize = 50_000_000;
        string file = Path.Combine(folder, "rush.db");
        Restart(() => File.Copy(DatabaseFile, file));
        // Stays open to the end, so the server's connection is not the last one to close. SQLite
        // would move the log into the file when the last one closes.
        using var connection = new SqliteConnection($"Data Source={file};Pooling=false");
        connection.Open();
        // Keeps this connection from moving the log itself. The blob then waits there until the
        // server starts.
        Ask("PRAGMA wal_autocheckpoint = 0");
        Ask("CREATE TABLE rush (content BLOB)");
        long written;
        bool hasWrittenInTime;
        do
        {
            Ask($"INSERT INTO rush VALUES (zeroblob({BlobSize}))");
            long length = new FileInfo(file).Length;
            var start = Task.Run(() => RunningServer.Start(file));
            // Writes while the checkpoint moves the log into the file. If this thread was too slow for that, the loop tries again.
            Assert.True(SpinWait.SpinUntil(() => new FileInfo(file).Length > length, TimeSpan.FromMinutes(1)));
            // Returns the number from before this change: if it was 7, the column becomes 8 and 7
            // is returned. The change goes to the log while the older part of the log is being
            // moved.
            written = (long)Ask("UPDATE progress SET written = written + 1 RETURNING written - 1")!;
            // As long as the file has not grown by the whole blob, the checkpoint was still at
            // work. Otherwise the change came too late to test anything, and the loop repeats with
            // another blob.
            hasWrittenInTime = new FileInfo(file).Length < length + BlobSize;
            using var server = await start;
            address = server.Address;
            await LogIn("phone");
        } while (!hasWrittenInTime);
        // If the number was 7 when the checkpoint began, the server must not have noted 7 as
        // moved.
        Assert.NotEqual(written, Ask("SELECT moved FROM progress"));

        object? Ask(string query)
        {
            using var command = new SqliteCommand(query, connection);
            return command.ExecuteScalar();
        }
    }

    // Leaves out the files that only hold locks and indexes, because they cannot be read while a server holds a lock.
    int CountFilesWithPlayersName() =>
        Directory.GetFiles(folder).Count(file => !file.EndsWith(".turn") && !file.EndsWith("-shm") && Read(file).AsSpan().IndexOf("Rumpelstiltskin"u8) >= 0);

    // Overwrites the end of a player's save in a copy of the backup. No later request writes there, so the damage stays.
    static void DamageSave(string file)
    {
        // The sharing mode is needed because a running server has the file open. The five bytes go
        // to the start of the last 4096 bytes, so the length stays the same.
        using var content = new FileStream(file, FileMode.Open, FileAccess.Write, FileShare.ReadWrite);
        content.Seek(-4096, SeekOrigin.End);
        content.Write("noise"u8);
    }

    /// <summary>
    /// Gives a device a save of 90,000 characters, a size on which the test of the growing database
    /// relies. The save names no predecessor, so it suits a player who has none yet.
    /// </summary>
    async Task<Login> LogInAndSave(string device)
    {
        var player = await LogIn(device);
        await Post("state.save", $$"""{"state":{"diary":"{{new string('x', 90_000)}}"},"previous":0}""", player.Session);
        return player;
    }

    // Leaves the backup as after a kill during a deletion: some pages have changed already, and SQLite's journal is still beside it.
    void LeaveInterruptedDeletion()
    {
        string[] parts = ["", "-journal"];
        using (var connection = new SqliteConnection($"Data Source={Backup};Pooling=false"))
        {
            connection.Open();
            // The order matters. The first step makes SQLite keep its journal in a "-journal"
            // file, the tiny cache forces changed pages into the database before the end of the
            // transaction, and secure_delete overwrites the deleted content. BEGIN has no COMMIT,
            // so the deletion stays unfinished.
            string[] steps =
            [
                "PRAGMA journal_mode = delete",
                "PRAGMA cache_size = 1",
                "PRAGMA secure_delete = on",
                "BEGIN",
                "DELETE FROM save",
                "DELETE FROM player",
            ];
            foreach (string step in steps)
            {
                // Without "using", the garbage collector would dispose the command later. That would end the deletion, and remove the journal.
                using var command = new SqliteCommand(step, connection);
                command.ExecuteNonQuery();
            }
            // Must happen while the connection is open, because closing it rolls the deletion back
            // and removes the journal.
            foreach (string part in parts)
                File.Copy(Backup + part, $"{folder}/left{part}");
        }
        // The rollback has made the backup whole again by now. Moving the copies over it restores
        // the interrupted state.
        foreach (string part in parts)
            File.Move($"{folder}/left{part}", Backup + part, overwrite: true);
    }

    /// <summary>Opens all letters, and returns the numbers of the new grants. The player has never opened a letter from the fair.</summary>
    async Task<List<long>> OpenLetters(Login player, long lastGrant)
    {
        // Asks for the letters anew on each call, so after a restart the list comes from the
        // database that the server then has.
        var letters = (await Post("mails.fetchlist", login: player.Session))["data"]!.AsArray().Select(static letter => letter!["id"]);
        string wanted = $$"""{"mailindex":[{{string.Join(',', letters)}}],"incominglife":true}""";
        var answer = await Post("mails.acceptlifeorliferequest", wanted, player.Session, lastGrant, lastLetter: 0);
        // Keeps only the numbers above the last grant that the game knows, because the answer may
        // also list earlier ones.
        return [.. answer["grants"]!.AsArray().Select(static grant => (long)grant!["number"]!).Where(number => number > lastGrant)];
    }

    /// <summary>
    /// Reads a file that a server may be using, and gives an empty array if it does not exist at
    /// this moment. Callers that search for a name or a tag then find nothing, and those inside
    /// WaitUntil look again.
    /// </summary>
    static byte[] Read(string path)
    {
        try
        {
            // Sharing also for deletion lets the server replace or remove the file while it is
            // read here.
            using var file = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
            using var content = new MemoryStream();
            file.CopyTo(content);
            return content.ToArray();
        }
        // Another file is just taking its place.
        catch (FileNotFoundException)
        {
            return [];
        }
    }

    /// <summary>
    /// A clock that damages the database when the server first asks for the time. This is after the server has checked the database, and before the backup.
    /// </summary>
    sealed class FailingDisk(string file) : TimeProvider
    {
        /// <summary>
        /// Limits the damage to the first call. Later calls only give the time, which stands still.
        /// </summary>
        bool hasFailed;

        public override DateTimeOffset GetUtcNow()
        {
            if (!hasFailed)
                DamageSave(file);
            hasFailed = true;
            return new(2030, 5, 8, 12, 0, 0, TimeSpan.Zero);
        }
    }
}

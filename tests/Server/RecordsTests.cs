/*
 * Checks that players' data survives damage, kills and competing servers, and that deleted data
 * really disappears. Beside the database the server keeps a copy, which it makes in the
 * background, so tests wait for it with WaitUntil. Many tests follow one path: store something,
 * have a fresh copy made, spoil the files in the action given to Restart, and ask the next server
 * for the data. Others start further servers on files of their own with RunningServer.Start, and
 * set address to send requests there.
 */
using System.Diagnostics;
using System.Runtime.Versioning;
using System.Text;
using Hopreel.Server;
using Microsoft.Data.Sqlite;

namespace Hopreel.Tests.Server;

public class RecordsTests : ServerTest
{
    /// <summary>
    /// Tests that need current data in the copy delete it during a restart and wait until it exists
    /// again.
    /// </summary>
    string Copy => DatabaseFile + ".copy";

    [Fact, UnsupportedOSPlatform("windows")]
    public async Task Nobody_else_on_the_computer_can_read_them()
    {
        await LogIn("phone");
        // These bits are rw-r--r--, so others may read the file. The next server must take that
        // right away again.
        Restart(() => File.SetUnixFileMode(DatabaseFile, (UnixFileMode)0b110_100_100));
        await LogIn("phone");
        await WaitUntil(() => File.Exists(Copy));
        Assert.All(Directory.GetFiles(folder), static file => Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(file)));
    }

    // Root can change the rights to everything else, and tests may be run by him.
    [Theory, UnsupportedOSPlatform("windows")]
    [InlineData(".backup")]
    [InlineData(".turn")]
    public void What_somebody_else_has_put_beside_them_keeps_no_server_from_starting(string what) => Restart(() =>
    {
        // The link leads to a file that cannot be written like an ordinary one. There is no
        // assertion: the test passes if Restart comes back without an exception.
        File.Delete(DatabaseFile + what);
        File.CreateSymbolicLink(DatabaseFile + what, "/proc/self/status");
    });

    [Fact]
    public async Task While_somebody_looks_at_the_copy_nobody_waits_long_for_a_deletion()
    {
        var player = await LogIn("phone");
        await WaitUntil(() => File.Exists(Copy));
        // Without pooling, disposing the connection really closes the file, which otherwise could
        // stay open and disturb later steps.
        using var copy = new SqliteConnection($"Data Source={Copy};Pooling=false");
        copy.Open();
        new SqliteCommand("SELECT count(*) FROM player", copy).ExecuteScalar();
        // WaitAsync throws after 20 seconds, so a deletion that waits for the reader to go away
        // fails the test.
        await Post("data.remove", login: player.Session).WaitAsync(TimeSpan.FromSeconds(20));
    }

    [Fact]
    public async Task Whoever_has_his_data_deleted_is_found_in_no_file_any_more()
    {
        var player = await LogIn("phone");
        await Post("social.saveusernick", """{"nick":"Rumpelstiltskin"}""", player.Session);
        // The text is longer than two of SQLite's usual pages of 4096 bytes, so the name at its
        // end lies on a different page than its beginning.
        await Post("state.save", $$"""{"state":{"diary":"{{new string('x', 9000)}} about Rumpelstiltskin"},"previous":0}""", player.Session);
        // What an earlier day has left, an earlier damage, and a kill in the midst of copying.
        Restart(() =>
        {
            // The files get the names that an unfinished copy and damaged records have. The copy
            // itself is removed so that the new one contains the player.
            File.Copy(DatabaseFile, DatabaseFile + ".copy.new");
            File.Copy(DatabaseFile, DatabaseFile + ".damaged");
            File.Delete(Copy);
        });
        await WaitUntil(() => File.Exists(Copy));
        // Makes sure that the search works. If it found nothing now, finding nothing later would
        // prove nothing.
        Assert.True(FilesAboutHim() >= 3);
        // The server judges the age of the copy by this time. A deletion that left a newer one
        // would delay the next copy.
        var copied = File.GetLastWriteTimeUtc(Copy);

        await Post("data.remove", login: player.Session);
        await WaitUntil(() => FilesAboutHim() == 0);
        // Nobody takes the copy from the others, nor keeps it from being made anew in time.
        await WaitUntil(() => File.GetLastWriteTimeUtc(Copy) == copied);
    }

    [Fact]
    public async Task Nor_is_he_found_where_the_server_was_killed_just_then()
    {
        var player = await LogIn("phone");
        await Post("social.saveusernick", """{"nick":"Rumpelstiltskin"}""", player.Session);
        await Post("data.remove", login: player.Session);
        // The kill follows the answer directly and cuts off whatever the server would have tidied
        // up later.
        Kill();
        await WaitUntil(() => FilesAboutHim() == 0);
    }

    [Fact]
    public async Task A_clan_whose_founder_has_left_for_good_has_a_leader_also_in_the_copy()
    {
        Login founder = await LogIn("phone"), heir = await LogIn("tablet");
        string clan = (string)(await Post("social.clancreate", """{"claninfo":{"name":"Moles"}}""", founder.Session))["data"]!["clantag"]!;
        await Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", heir.Session);
        Restart(() =>
        {
            // The next copy is then made from the changed records, in which the order of joining
            // no longer tells who should lead.
            File.Delete(Copy);
            using var records = new SqliteConnection($"Data Source={DatabaseFile};Pooling=false");
            records.Open();
            // When players join has not always been noted.
            new SqliteCommand("UPDATE player SET joined = 0", records).ExecuteNonQuery();
        });
        await WaitUntil(() => File.Exists(Copy));
        // The founder leaves when the copy exists already, so the deletion has to choose the new
        // leader there too. The noise then forces the next server to use that copy.
        await Post("data.remove", login: founder.Session);
        Restart(() => File.WriteAllText(DatabaseFile, "noise"));
        Assert.Equal(heir.Tag, (string)(await Post("state.check", login: heir.Session))["data"]!["foundertag"]!);
    }

    /// <param name="isLater">The next copy was made meanwhile, and somebody else has left for good.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task A_kill_in_the_midst_of_a_deletion_from_the_copy_costs_nobody_his_game(bool isLater)
    {
        // The first player's save is in the copy before the broken deletion and must still be
        // there at the end.
        List<Login> players = [await Play("phone")];
        Restart(() => File.Delete(Copy));
        await WaitUntil(() => File.Exists(Copy));
        Restart(LeaveHalfDeletion);
        if (isLater)
        {
            for (int i = 0; i < 5; i++) players.Add(await Play($"{i}"));
            // A copy that seems two hours old is due to be replaced. The next line waits until the
            // new one has a recent time.
            Restart(() => File.SetLastWriteTimeUtc(Copy, DateTime.UtcNow.AddHours(-2)));
            await WaitUntil(() => File.GetLastWriteTimeUtc(Copy) > DateTime.UtcNow.AddHours(-1));
            // This deletion changes the new copy. A journal left from the old one must not be
            // applied to it, since SQLite would write the old pages back into the new file.
            await Post("data.remove", login: players[1].Session);
            players.RemoveAt(1);
        }
        Restart(() => File.WriteAllText(DatabaseFile, "noise"));
        foreach (var player in players) Assert.NotNull((await Post("state.load", login: player.Session))["data"]?["state"]);
    }

    /// <param name="isEmptied">By a power cut; else somebody has taken them away.</param>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task Records_that_are_gone_come_back_from_their_copy(bool isEmptied)
    {
        var player = await Play("phone");
        Restart(() => File.Delete(Copy));
        await WaitUntil(() => File.Exists(Copy));
        Restart(() =>
        {
            File.Delete(DatabaseFile);
            // An empty file is a valid new database for SQLite. It must still be treated like a
            // missing one, or the player would begin again from nothing.
            if (isEmptied) File.WriteAllText(DatabaseFile, "");
        });
        Assert.NotNull((await Post("state.load", login: player.Session))["data"]?["state"]);
    }

    [Fact, UnsupportedOSPlatform("windows")]
    public async Task Records_on_another_disk_have_their_copy_there()
    {
        string disk = Directory.CreateDirectory(Path.Combine(folder, "disk")).FullName, file = Path.Combine(disk, "records.db");
        Restart(() =>
        {
            File.Move(DatabaseFile, file);
            // The database is now a link, and the copy has to lie beside the file that it leads
            // to.
            File.CreateSymbolicLink(DatabaseFile, file);
            File.Delete(Copy);
        });
        await WaitUntil(() => File.Exists(file + ".copy"));
        Assert.False(File.Exists(Copy));
    }

    [Fact]
    public void What_was_put_aside_first_stays_whatever_else_is_damaged()
    {
        // The first two damaged files keep their own names, so "noise 1" stays in .damaged and
        // "noise 2" in .damaged-2, and six more rounds overwrite neither.
        for (int i = 1; i <= 8; i++) Restart(() => File.WriteAllText(DatabaseFile, $"noise {i}"));
        Assert.Equal("noise 1", File.ReadAllText(DatabaseFile + ".damaged"));
        Assert.Equal("noise 2", File.ReadAllText(DatabaseFile + ".damaged-2"));
    }

    [Fact]
    public void An_older_server_takes_nothing_for_damaged_that_a_newer_one_has_written()
    {
        string file = Path.Combine(folder, "newer.db");
        Restart(() => File.Copy(DatabaseFile, file));
        using (var records = new SqliteConnection($"Data Source={file};Pooling=false"))
        {
            records.Open();
            // A version far above this server's own, with a table that it does not know, as a
            // newer server could leave it.
            new SqliteCommand("CREATE TABLE news (is_read BOOLEAN); INSERT INTO news VALUES (1); PRAGMA user_version = 999", records).ExecuteNonQuery();
        }
        Assert.Contains("newer server", Assert.Throws<CannotStart>(() => RunningServer.Start(file)).Message);
        // Refusing to start is not enough: the newer records must not be put aside as damaged
        // either.
        Assert.Empty(Directory.GetFiles(folder, "*.damaged*"));
    }

    [Fact]
    public async Task A_backup_that_is_still_being_copied_to_its_place_is_not_damaged()
    {
        var player = await Play("phone");
        string file = Path.Combine(folder, "backup.db");
        Restart(() => File.Move(DatabaseFile, file + ".here"));
        byte[] backup = File.ReadAllBytes(file + ".here");
        // Sharing lets the server open the file while the test still writes to it.
        await using (var place = new FileStream(file, FileMode.Create, FileAccess.Write, FileShare.ReadWrite))
        {
            await place.WriteAsync(backup.AsMemory(0, backup.Length / 2));
            await place.FlushAsync();
            // Starts on another thread, because the test has to go on writing in the meantime.
            var start = Task.Run(() => RunningServer.Start(file).Dispose());
            // Adds a byte every 20 milliseconds until the start has ended. The index stops at the
            // last byte of the backup, which is then repeated, so the file keeps growing however
            // long the server watches it.
            for (int at = backup.Length / 2; !start.IsCompleted; at = Math.Min(at + 1, backup.Length - 1))
            {
                await place.WriteAsync(backup.AsMemory(at, 1));
                await place.FlushAsync();
                await Task.Delay(20);
            }
            Assert.Contains("writing", (await Assert.ThrowsAsync<CannotStart>(() => start)).Message);
        }
        // Once the backup is complete, the same path works, so the failed start has left nothing
        // behind that prevents it.
        File.WriteAllBytes(file, backup);
        using var server = RunningServer.Start(file);
        address = server.Address;
        Assert.NotNull((await Post("state.load", login: player.Session))["data"]?["state"]);
    }

    [Fact]
    public void Another_program_s_database_stays_as_it_is()
    {
        string file = Path.Combine(folder, "notes.db");
        using (var notes = new SqliteConnection($"Data Source={file};Pooling=false"))
        {
            notes.Open();
            new SqliteCommand("CREATE TABLE note (text TEXT)", notes).ExecuteNonQuery();
        }
        byte[] before = File.ReadAllBytes(file);
        // The file is sound but belongs to something else, so the start must fail without even
        // adding tables, as the comparison of all bytes shows.
        Assert.Throws<CannotStart>(() => RunningServer.Start(file));
        Assert.Equal(before, File.ReadAllBytes(file));
    }

    [Fact]
    public async Task Beside_the_copy_of_a_newer_server_data_can_be_deleted()
    {
        var player = await LogIn("phone");
        Restart(() => File.Delete(Copy));
        await WaitUntil(() => File.Exists(Copy));
        Restart(() =>
        {
            using var records = new SqliteConnection($"Data Source={Copy};Pooling=false");
            records.Open();
            // The copy now looks as if a newer server had written it. The deletion must still
            // succeed.
            new SqliteCommand("PRAGMA user_version = 999", records).ExecuteNonQuery();
        });
        Assert.Equal("ok", Status(await Post("data.remove", login: player.Session)));
    }

    [Fact]
    public void A_server_whose_port_is_taken_leaves_the_records_to_the_one_that_has_it()
    {
        string file = Path.Combine(folder, "damaged.db");
        File.WriteAllText(file, "noise");
        // The port belongs to the server of this test. The unchanged noise shows that a server
        // deals with damaged records only after it has its port.
        Assert.Throws<IOException>(() => RunningServer.Start(file, new Uri(address).Port));
        Assert.Equal("noise", File.ReadAllText(file));
    }

    [Fact]
    public void A_server_that_has_no_room_to_tell_of_damage_begins_all_the_same()
    {
        string file = Path.Combine(folder, "damaged.db");
        File.WriteAllText(file, "noise");
        // Damage is what the server would report here, and the report throws. The test passes if
        // the start and the end do not.
        RunningServer.Start(file, log: static _ => throw new IOException("No space left on device")).Dispose();
    }

    [Fact]
    public async Task Two_servers_with_the_same_records_leave_a_whole_copy()
    {
        // Whether the servers get in each other's way is a matter of timing, so there are several
        // rounds, each with new files.
        for (int i = 0; i < 15; i++)
        {
            string file = Path.Combine(folder, $"{i}.db");
            Restart(() => File.Copy(DatabaseFile, file));
            foreach (var server in await Task.WhenAll(Enumerable.Range(0, 2).Select(_ => Task.Run(() => RunningServer.Start(file))))) server.Dispose();
            // In read-only mode SQLite creates no missing file, so the query fails if there is no
            // copy.
            using var copy = new SqliteConnection($"Data Source={file}.copy;Mode=ReadOnly;Pooling=false");
            copy.Open();
            using var count = new SqliteCommand("SELECT count(*) FROM player", copy);
            // A copy that was cut short would lack the table or have no players.
            Assert.NotEqual(0L, count.ExecuteScalar());
        }
    }

    [Fact]
    public async Task Two_servers_that_begin_at_once_with_damaged_records_both_go_on_with_their_copy()
    {
        await Play("phone");
        Restart(() => File.Delete(Copy));
        await WaitUntil(() => File.Exists(Copy));
        for (int i = 0; i < 15; i++)
        {
            string file = Path.Combine(folder, $"{i}.db");
            File.Copy(Copy, file + ".copy");
            // Even rounds have an empty file and odd ones noise, so both kinds of damage meet two
            // servers at once.
            File.WriteAllText(file, i % 2 == 0 ? "" : "noise");
            foreach (var server in await Task.WhenAll(Enumerable.Range(0, 2).Select(_ => Task.Run(() => RunningServer.Start(file))))) server.Dispose();
            using var records = new SqliteConnection($"Data Source={file};Mode=ReadOnly;Pooling=false");
            records.Open();
            using var count = new SqliteCommand("SELECT count(*) FROM save", records);
            // Exactly the one save from Play: none would mean that a server had begun with new
            // records.
            Assert.Equal(1L, count.ExecuteScalar());
        }
    }

    // As on a full disk: the name has room for SQLite's own files beside it, and for no longer one.
    [Fact]
    public void Where_no_file_can_be_made_to_take_turns_by_a_server_waits_for_nobody()
    {
        // File names usually have at most 255 bytes. With 251, "-wal" just fits, while ".copy" and
        // ".turn" would make 256.
        string file = Path.Combine(folder, new string('r', 251));
        Restart(() => File.Copy(DatabaseFile, file));
        long begin = Stopwatch.GetTimestamp();
        RunningServer.Start(file).Dispose();
        Assert.True(Stopwatch.GetElapsedTime(begin) < TimeSpan.FromSeconds(25));
    }

    [Fact]
    public async Task Beside_one_that_still_plays_with_damaged_records_another_server_goes_on_with_their_copy()
    {
        var player = await Play("phone");
        Restart(() => File.Delete(Copy));
        await WaitUntil(() => File.Exists(Copy));
        string records = Path.Combine(folder, "busy.db");
        // Records and copy begin as the same sound file, and only the records are damaged later.
        foreach (string part in (string[])["", ".copy"]) File.Copy(Copy, records + part);
        // A process of its own goes on with what it already holds in memory while its file is
        // damaged. Port 0 lets the system choose a free one.
        using var program = Process.Start(new ProcessStartInfo("dotnet", [typeof(RunningServer).Assembly.Location, "--port", "0", "--data", records]) { RedirectStandardOutput = true })!;
        try
        {
            // The address is the last word of the first line that the program prints, which is why
            // its output is redirected.
            address = (await program.StandardOutput.ReadLineAsync())!.Split(' ')[^1];
            using (var file = File.OpenWrite(records))
            {
                // The end of his save, which nobody writes anew.
                file.Seek(-4096, SeekOrigin.End);
                file.Write("noise"u8);
            }
            // The first server keeps writing to the damaged records before the second one opens
            // them.
            for (int i = 0; i < 5; i++) await Play($"{i}");
            using var other = RunningServer.Start(records);
            address = other.Address;
            Assert.NotNull((await Post("state.load", login: player.Session))["data"]?["state"]);
        }
        finally { program.Kill(); }
    }

    // Such as one whose folder was not copied whole.
    [Fact]
    public async Task A_server_that_lacks_SQLite_itself_takes_no_records_for_damaged()
    {
        var player = await Play("phone");
        string whole = AppContext.BaseDirectory, program = Directory.CreateDirectory(Path.Combine(folder, "program")).FullName;
        // These patterns take the managed assemblies but not the native SQLite library, without
        // which no database can be opened.
        foreach (string part in (string[])["Hopreel.Server.*", "Microsoft.Data.Sqlite.dll", "SQLitePCLRaw.*"])
            foreach (string file in Directory.GetFiles(whole, part)) File.Copy(file, Path.Combine(program, Path.GetFileName(file)));
        // Inside Restart, the test's own server does not hold the records while the incomplete one
        // tries them.
        Restart(() =>
        {
            using var server = Process.Start("dotnet", [Path.Combine(program, "Hopreel.Server.dll"), "--port", "0", "--data", DatabaseFile]);
            // The program has to give up by itself within a minute. It is killed in any case, so
            // that it cannot outlive the test.
            try { Assert.True(server.WaitForExit(TimeSpan.FromMinutes(1))); }
            finally { server.Kill(); }
        });
        Assert.NotNull((await Post("state.load", login: player.Session))["data"]?["state"]);
    }

    [Fact]
    public async Task The_log_beside_them_shrinks_after_a_rush()
    {
        var player = await LogIn("phone");
        string previous = "0";
        for (int i = 0; i < 20; i++)
        {
            // Twenty saves of a million characters bring about 20 MB into the log, which must
            // afterwards fall below 5 MB. Each names the date of the one before, so that it counts
            // as its successor.
            var answer = await Post("state.save", $$"""{"state":{"diary":"{{new string('x', 1_000_000)}}"},"previous":{{previous}}}""", player.Session);
            previous = (string)answer["data"]!["date"]!;
        }
        await WaitUntil(() => new FileInfo(DatabaseFile + "-wal").Length < 5_000_000);
        Assert.Equal("ok", Status(await Post("state.load", login: player.Session)));
    }

    [Fact]
    public async Task A_save_that_damage_has_made_unreadable_keeps_nobody_away()
    {
        var player = await LogIn("phone");
        await Post("state.save", """{"state":{"diary":"all is well"},"previous":0}""", player.Session);
        using (var records = new SqliteConnection($"Data Source={DatabaseFile};Pooling=false"))
        {
            records.Open();
            // Four zero characters replace four letters, so the save keeps its length but is no
            // longer valid JSON. The casts are needed because replace works on text while the
            // column holds bytes.
            new SqliteCommand("UPDATE save SET state = CAST(replace(CAST(state AS TEXT), 'well', char(0, 0, 0, 0)) AS BLOB)", records).ExecuteNonQuery();
        }
        Assert.Null((await Post("state.load", login: player.Session))["data"]!["state"]);
        // The 7 comes from no answer. The new save is accepted all the same, because there is no
        // readable one that it could overwrite.
        Assert.Equal("ok", Status(await Post("state.save", """{"state":{"diary":"a new page"},"previous":7}""", player.Session)));
        Assert.Equal("a new page", (string)(await Post("state.load", login: player.Session))["data"]!["state"]!["diary"]!);
    }

    [Fact]
    public async Task Wherever_a_wrong_bit_has_changed_his_tag_a_player_goes_on()
    {
        var player = await Play("phone");
        Restart(() => File.Delete(Copy));
        await WaitUntil(() => File.Exists(Copy));
        byte[] records = [], copy = [], tag = Encoding.UTF8.GetBytes(player.Tag);
        Restart(() => (records, copy) = (Read(DatabaseFile), Read(Copy)));
        // Finds each place where the tag stands in the file. IndexOf counts from place + 1: after
        // a hit at 100, a result of 49 means 101 + 49 = 150. The loop ends when nothing more is
        // found.
        for (int place = -1; records.AsSpan(place + 1).IndexOf(tag) is >= 0 and var next;)
        {
            place += next + 1;
            Restart(() =>
            {
                // Both files are put back first, so that each round has exactly one wrong bit.
                File.WriteAllBytes(Copy, copy);
                // Flips the lowest bit of the tag's first byte, which turns "A" into "@", for
                // example.
                File.WriteAllBytes(DatabaseFile, [.. records[..place], (byte)(records[place] ^ 1), .. records[(place + 1)..]]);
            });
            string date = (string)(await Post("state.load", login: player.Session))["data"]!["date"]!;
            Assert.Equal("ok", Status(await Post("state.save", $$$"""{"state":{"slotsDataLT":{"levelPoints":50}},"previous":{{{date}}}}""", player.Session)));
        }
    }

    [Fact]
    public async Task What_a_game_has_got_in_a_time_that_the_records_have_lost_comes_only_once()
    {
        Login friend = await LogIn("friend"), player = await LogIn("phone");
        await Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":1}""", friend.Session);
        byte[] earlier = [];
        // The records as they were with the letter still unopened.
        Restart(() => earlier = Read(DatabaseFile));
        clock.Now += TimeSpan.FromMinutes(1);
        var opened = await OpenLetters(player, lastGrant: 0);
        Assert.Single(opened);

        Restart(() => File.WriteAllBytes(DatabaseFile, earlier));
        clock.Now += TimeSpan.FromMinutes(1);
        // In the restored records the letter can be opened again. The game reports the last number
        // that it has got, and must receive nothing beyond it.
        Assert.Empty(await OpenLetters(player, lastGrant: opened[0]));
        // What comes from now on is new.
        clock.Now += TimeSpan.FromDays(1);
        await Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":1}""", friend.Session);
        // A new gift needs a number above the one that the game reports, although the restored
        // records know nothing of that one.
        Assert.Single(await OpenLetters(player, lastGrant: opened[0]));
    }

    [Fact]
    public async Task The_log_of_other_records_gives_nothing_twice()
    {
        Login friend = await LogIn("friend"), other = await LogIn("other"), player = await LogIn("phone");
        byte[] early = [], late = [];
        await SendLife(friend);
        // Each snapshot pairs with a log from another time: early records have only the friend's
        // letter, and the log read next also has the other's.
        Restart(() => early = Read(DatabaseFile));
        await SendLife(other);
        byte[] earlyLog = Read(DatabaseFile + "-wal");
        clock.Now += TimeSpan.FromMinutes(1);
        var opened = await OpenLetters(player, lastGrant: 0);
        Assert.Equal(2, opened.Count);
        Restart(() => late = Read(DatabaseFile));
        clock.Now += TimeSpan.FromMinutes(1);
        // One more gift, so that the later log contains something that neither snapshot has.
        var invited = await Post("invite.claimreward", $$"""{"inviteUseId":"{{friend.Tag}}"}""", player.Session, opened[^1]);
        byte[] lateLog = Read(DatabaseFile + "-wal");

        // Newer records with an older log. If its pages were applied, the letters would seem
        // unopened again.
        PutBack(late, earlyLog);
        Assert.Empty(await OpenLetters(player, opened[^1]));
        // Older records with a newer log, which fits them no better. The game now reports the
        // number from the invitation, the highest that it has got.
        PutBack(early, lateLog);
        Assert.Empty(await OpenLetters(player, (long)invited["grants"]!.AsArray()[^1]!["number"]!));

        Task SendLife(Login from) => Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":1}""", from.Session);

        void PutBack(byte[] records, byte[] log) => Restart(() =>
        {
            File.WriteAllBytes(DatabaseFile, records);
            File.WriteAllBytes(DatabaseFile + "-wal", log);
        });
    }

    [Fact]
    public async Task What_a_power_cut_could_take_from_their_file_does_not_count_as_moved_there()
    {
        // So much that moving it from the log to the database takes long enough to write something
        // in between.
        const int Rush = 50_000_000;
        string file = Path.Combine(folder, "rush.db");
        Restart(() => File.Copy(DatabaseFile, file));
        using var records = new SqliteConnection($"Data Source={file};Pooling=false");
        records.Open();
        // Keeps this connection from moving the log by itself, so that the starting server has to.
        Ask("PRAGMA wal_autocheckpoint = 0");
        Ask("CREATE TABLE rush (content BLOB)");
        long written;
        bool isInTime;
        do
        {
            Ask($"INSERT INTO rush VALUES (zeroblob({Rush}))");
            long length = new FileInfo(file).Length;
            var begun = Task.Run(() => RunningServer.Start(file));
            // Somebody writes while the log moves, unless this thread has slept.
            Assert.True(SpinWait.SpinUntil(() => new FileInfo(file).Length > length, TimeSpan.FromMinutes(1)));
            // Returns the number from before this write, which must not turn up later as moved.
            written = (long)Ask("UPDATE progress SET written = written + 1 RETURNING written - 1")!;
            // If the file has already grown by the whole rush, the write may have come too late,
            // and the round is repeated.
            isInTime = new FileInfo(file).Length < length + Rush;
            using var server = await begun;
            address = server.Address;
            await LogIn("phone");
        }
        while (!isInTime);
        Assert.NotEqual(written, Ask("SELECT moved FROM progress"));

        object? Ask(string query)
        {
            using var command = new SqliteCommand(query, records);
            return command.ExecuteScalar();
        }
    }

    // Nobody else can open the empty file by which servers take turns with the copy.
    int FilesAboutHim() => Directory.GetFiles(folder).Count(file => !file.EndsWith(".turn") && Read(file).AsSpan().IndexOf("Rumpelstiltskin"u8) >= 0);

    /// <summary>
    /// The save fills about 22 pages of 4096 bytes, so damage to the file or a half-done deletion
    /// can hit a part of it.
    /// </summary>
    async Task<Login> Play(string device)
    {
        var player = await LogIn(device);
        await Post("state.save", $$"""{"state":{"diary":"{{new string('x', 90_000)}}"},"previous":0}""", player.Session);
        return player;
    }

    // SQLite's journal beside it, and pages that have changed already.
    void LeaveHalfDeletion()
    {
        string[] parts = ["", "-journal"];
        using (var records = new SqliteConnection($"Data Source={Copy};Pooling=false"))
        {
            records.Open();
            // With a cache of one page, SQLite has to write changed pages to the file before the
            // transaction ends, while the journal keeps the old ones. There is no COMMIT, so the
            // deletion stays half done.
            string[] steps = ["PRAGMA journal_mode = delete", "PRAGMA cache_size = 1", "PRAGMA secure_delete = on", "BEGIN", "DELETE FROM save", "DELETE FROM player"];
            foreach (string step in steps)
            {
                // One that is left to the collector ends the deletion later, and takes the journal away.
                using var command = new SqliteCommand(step, records);
                command.ExecuteNonQuery();
            }
            // Both files are copied while the transaction is open, because closing the connection
            // rolls it back and removes the journal.
            foreach (string part in parts) File.Copy(Copy + part, $"{folder}/left{part}");
        }
        foreach (string part in parts) File.Move($"{folder}/left{part}", Copy + part, overwrite: true);
    }

    /// <returns>The numbers of what has come for it.</returns>
    async Task<List<long>> OpenLetters(Login player, long lastGrant)
    {
        // Opens all letters of the player at once and reports lastGrant as the game would. The
        // answer may also list older grants, so only numbers above lastGrant count as new.
        var letters = (await Post("mails.fetchlist", login: player.Session))["data"]!.AsArray().Select(static letter => letter!["id"]);
        string wanted = $$"""{"mailindex":[{{string.Join(',', letters)}}],"incominglife":true}""";
        var answer = await Post("mails.acceptlifeorliferequest", wanted, player.Session, lastGrant);
        return [.. answer["grants"]!.AsArray().Select(static grant => (long)grant!["number"]!).Where(number => number > lastGrant)];
    }

    static byte[] Read(string path)
    {
        try
        {
            // The sharing flags let a running server write to, replace or delete the file during
            // the reading. A file that has vanished counts as empty, so FilesAboutHim does not
            // count it.
            using var file = new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete);
            using var content = new MemoryStream();
            file.CopyTo(content);
            return content.ToArray();
        }
        // Another has just taken its place.
        catch (FileNotFoundException) { return []; }
    }
}

/*
 * Tests how the server stores a player's game: which saves it accepts, what it returns, and what
 * is left after a restart, a damaged file or a killed process. Each save names the date of the
 * save it builds on as "previous", and the server's answer carries the new date, so the tests pass
 * dates from one call to the next. Requests go to the address held by the base class, which starts
 * a server with its own database for each test. Tests that touch the files do so between stopping
 * and starting the server, through the action given to Restart.
 */
using System.Diagnostics;
using System.Text;
using System.Text.Json.Nodes;
using Hopreel.Server;

namespace Hopreel.Tests.Server;

public class SaveTests : ServerTest
{
    /// <summary>Replaces the content of a page in a damaged database.</summary>
    static readonly string garbage = new('!', 4096);

    [Fact]
    public async Task A_save_is_accepted_only_if_it_is_based_on_the_stored_one()
    {
        string player = (await LogIn("phone")).Session;
        Assert.Null((await Post("state.load", login: player))["data"]!["state"]);

        long first = Date(await Save(player, coins: 1, previous: 0)),
            second = Date(await Save(player, coins: 2, previous: first));
        // The test clock stands still, so the server must raise the date even when no time has
        // passed between two saves.
        Assert.True(second > first);
        // Only an exact match counts: 0 claims that there is no save yet, first is outdated, and
        // second + 1 is newer than anything stored.
        foreach (long stale in (long[])[0, first, second + 1])
        {
            var refused = await Save(player, coins: 3, previous: stale);
            Assert.Equal(("error", 100), (Status(refused), (int)refused["code"]!));
        }

        var stored = (await Post("state.load", login: player))["data"]!;
        Assert.Equal((2, second), ((int)stored["state"]!["coins"]!, long.Parse((string)stored["date"]!)));
    }

    [Fact]
    public async Task A_save_comes_back_as_it_was_sent()
    {
        string player = (await LogIn("phone")).Session;
        // Parsing and rewriting this text could change it: it has escapes, half of a surrogate
        // pair, a number too large for 64 bits with a final zero, and the key "b" twice. The quote
        // would end an SQL string.
        const string State = """{"nick":"J\u00f6 \ud83d\ude00 \ud83d '); DROP TABLE save;--","big":12345678901234567890.10,"none":null,"b":1,"b":2}""";
        await Post("state.save", $$"""{"state":{{State}},"payments":[],"lang":"en","previous":0}""", player);
        // Post returns parsed JSON, so the raw text of the answer needs a client of its own.
        using var client = new HttpClient { DefaultRequestHeaders = { { "Authorization", player } } };
        var answer = await client.PostAsync(address + "v2/state.load", null);
        Assert.Contains(State, await answer.Content.ReadAsStringAsync());
    }

    // With "heard", the game tells how many notifications it knows of. The server answers at once if that is wrong, and otherwise after some seconds.
    [Fact]
    public async Task A_game_left_running_learns_that_the_player_has_saved_on_another_computer()
    {
        string player = (await LogIn("phone")).Session;
        var saved = await Post("state.save", """{"state":{},"previous":0}""", player);
        var news = await Post("state.wait", """{"heard":1}""", player);
        Assert.Equal($"{saved["data"]!["date"]}", $"{news["data"]!["saved"]}");
    }

    [Fact]
    public async Task Saves_and_sessions_survive_a_restart_of_the_server()
    {
        string player = (await LogIn("phone")).Session;
        long date = Date(await Save(player, coins: 7, previous: 0));
        Restart();
        Assert.Equal(7, (int)(await Post("state.load", login: player))["data"]!["state"]!["coins"]!);
        Assert.Equal("ok", Status(await Save(player, coins: 8, previous: date)));
        // A session that was never issued is still refused, so the restarted server really knows
        // the player's session.
        Assert.Equal("tokenexpire", Status(await Post("state.load", login: "Session 0123")));
    }

    [Fact]
    public async Task A_save_edited_with_the_JSON_functions_of_SQLite_can_be_loaded()
    {
        string player = (await LogIn("phone")).Session;
        await Save(player, coins: 1, previous: 0);
        // json_set returns text, so afterwards the column holds a text value, whatever type the
        // server stored.
        RunSql("UPDATE save SET state = json_set(CAST(state AS TEXT), '$.coins', 9)");
        Assert.Equal(9, (int)(await Post("state.load", login: player))["data"]!["state"]!["coins"]!);
    }

    [Theory]
    [InlineData("SQLite format")]
    [InlineData("played on")]
    public async Task If_the_database_is_damaged_players_continue_from_the_backup(string textOnPage)
    {
        const string Name = "a lonely phone";
        var player = await LogIn(Name);
        long copied = Date(await Play("before the copy", 0));
        // Without deleting the old copy, the wait below could end at once with a backup that lacks
        // the first save.
        Restart(() => File.Delete(DatabaseFile + ".copy"));
        await WaitUntil(() => File.Exists(DatabaseFile + ".copy"));
        long last = Date(await Play("played on", copied));
        Restart(() => DamagePage(textOnPage));

        Assert.Contains($"{DatabaseFile}.damaged", Assert.Single(log));
        Assert.Contains(garbage, File.ReadAllText(DatabaseFile + ".damaged"));
        Assert.Equal(player.Tag, (await LogIn(Name, $""","usertag":"{player.Tag}","token":"{player.Token}" """)).Tag);
        Assert.Equal(copied, Date(await Post("state.load", login: player.Session)));
        // The player's game has a newer save. The server refuses it until it is based on the restored one.
        Assert.Equal(100, (int)(await Play("played on", last))["code"]!);
        Assert.Equal("ok", Status(await Play("played on", copied)));

        // With 9000 characters, a state does not fit in one page of 4096 bytes.
        Task<JsonNode> Play(string progress, long previous) =>
            Post("state.save", $$"""{"state":{"progress":"{{progress}} {{new string('x', 9000)}}"},"previous":{{previous}}}""", player.Session);
    }

    [Fact]
    public async Task If_the_backup_is_damaged_too_both_are_set_aside_and_the_server_creates_a_new_database()
    {
        await WaitUntil(() => File.Exists(DatabaseFile + ".copy"));
        Restart(() =>
        {
            File.WriteAllText(DatabaseFile, "some noise");
            File.WriteAllText(DatabaseFile + ".copy", "other noise");
        });
        // The log has one line for the database and then one for the backup. The new file name
        // stands after "renamed to " and ends at ". There" or at the final full stop.
        Assert.Equal(["some noise", "other noise"], log.Select(line => File.ReadAllText(line.Split("renamed to ")[1].Split(". There")[0].TrimEnd('.'))));
        Assert.Equal("ok", Status(await Save((await LogIn("phone")).Session, coins: 1, previous: 0)));
    }

    /// <summary>Overwrites the page of the database that contains this text.</summary>
    void DamagePage(string textOnPage)
    {
        byte[] database = File.ReadAllBytes(DatabaseFile);
        int position = database.AsSpan().IndexOf(Encoding.UTF8.GetBytes(textOnPage));
        // Integer division rounds down to the start of a page: position 9000 gives 2 * 4096 =
        // 8192.
        Encoding.UTF8.GetBytes(garbage).CopyTo(database, position / garbage.Length * garbage.Length);
        File.WriteAllBytes(DatabaseFile, database);
    }

    [Fact]
    public async Task Saves_that_the_server_has_confirmed_survive_a_kill()
    {
        string file = Path.Combine(folder, "killed.db");
        // A separate process can be killed without any chance to clean up. Port 0 lets the system
        // choose a free port, and the program's first line of output ends with the address.
        using var program = Process.Start(
            new ProcessStartInfo("dotnet", [typeof(RunningServer).Assembly.Location, "--port", "0", "--data", file]) { RedirectStandardOutput = true }
        )!;
        address = (await program.StandardOutput.ReadLineAsync())!.Split(' ')[^1];
        string player;
        Task last;
        try
        {
            player = (await LogIn("phone")).Session;
            long date = 0;
            for (int i = 1; i < 20; i++)
                date = Date(await Save(player, i, date));
            // Not awaited, so that the kill can come while this save is under way.
            last = Save(player, 20, date);
        }
        finally
        {
            program.Kill();
        }
        await program.WaitForExitAsync();
        // The last request may fail or succeed, and both are fine here.
        await Record.ExceptionAsync(() => last);

        using var again = RunningServer.Start(file);
        address = again.Address;
        int stored = (int)(await Post("state.load", login: player))["data"]!["state"]!["coins"]!;
        // Saves 1 to 19 were confirmed, so 19 is the least allowed. Save 20 may have been stored
        // before the kill.
        Assert.InRange(stored, 19, 20);
    }

    Task<JsonNode> Save(string player, int coins, long previous) =>
        Post("state.save", $$"""{"state":{"coins":{{coins}}},"payments":[],"lang":"en","previous":{{previous}}}""", player);

    static long Date(JsonNode answer) => long.Parse((string)answer["data"]!["date"]!);
}

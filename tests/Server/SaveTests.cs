using System.Diagnostics;
using System.IO.Compression;
using System.Text;
using System.Text.Json.Nodes;
using Hopreel.Server;

namespace Hopreel.Tests.Server;

public class SaveTests : ServerTest
{
    [Fact]
    public async Task A_save_is_taken_only_when_it_follows_the_stored_one()
    {
        string player = (await LogIn("phone")).Session;
        Assert.Null((await Post("state.load", login: player))["data"]!["state"]);

        long first = Date(await Save(player, coins: 1, previous: 0)), second = Date(await Save(player, coins: 2, previous: first));
        Assert.True(second > first);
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
        const string State = """{"nick":"J\u00f6 \ud83d\ude00 \ud83d '); DROP TABLE save;--","big":12345678901234567890.10,"none":null,"b":1,"b":2}""";
        await Post("state.save", $$"""{"state":{{State}},"payments":[],"lang":"en","previous":0}""", player);
        using var client = new HttpClient { DefaultRequestHeaders = { { "Authorization", player } } };
        var answer = await client.PostAsync(address + "v2/state.load", null);
        Assert.Contains(State, await answer.Content.ReadAsStringAsync());
    }

    [Fact]
    public async Task Saves_and_sessions_outlive_the_server()
    {
        string player = (await LogIn("phone")).Session;
        long date = Date(await Save(player, coins: 7, previous: 0));
        Restart();
        Assert.Equal(7, (int)(await Post("state.load", login: player))["data"]!["state"]!["coins"]!);
        Assert.Equal("ok", Status(await Save(player, coins: 8, previous: date)));
        Assert.Equal("tokenexpire", Status(await Post("state.load", login: "Session 0123")));
    }

    [Theory]
    [InlineData("SQLite format", true, true)]
    [InlineData("a lonely phone", true, true)]
    [InlineData("all that was played", true, false)]
    public async Task When_a_page_of_the_records_is_damaged_players_keep_what_can_be_read(string onPage, bool isKnown, bool hasSave)
    {
        var player = await LogIn("a lonely phone");
        await Post("state.save", """{"state":{"progress":"all that was played"},"previous":0}""", player.Session);
        Restart(() => Damage(onPage));
        var again = await LogIn("a lonely phone", $""","usertag":"{player.Tag}","token":"{player.Token}" """);
        Assert.Equal(isKnown, again.Tag == player.Tag);
        var copy = (await Post("state.load", login: again.Session))["data"]!;
        Assert.Equal(hasSave, copy["state"] != null);
        Assert.Equal("ok", Status(await Save(again.Session, coins: 1, previous: hasSave ? long.Parse((string)copy["date"]!) : 7)));
        Assert.Single(log);
    }

    [Fact]
    public async Task Damage_in_some_saves_costs_nobody_else_his()
    {
        const int Players = 40;
        int[] damaged = [7, 21, 30];
        var sessions = new string[Players];
        for (int i = 0; i < Players; i++)
        {
            sessions[i] = (await LogIn($"{i}")).Session;
            await Post("state.save", $$"""{"state":{"progress":"{{Progress(i)}}"},"previous":0}""", sessions[i]);
        }
        Restart(() => Array.ForEach(damaged, i => Damage(Progress(i)[^4000..])));
        for (int i = 0; i < Players; i++)
        {
            var state = (await Post("state.load", login: sessions[i]))["data"]!["state"];
            Assert.Equal(damaged.Contains(i) ? null : Progress(i), (string?)state?["progress"]);
        }

        static string Progress(int player) => new((char)('0' + player), 20_000);
    }

    [Fact]
    public async Task Damaged_records_of_an_older_server_are_taken_over_too()
    {
        // Three players, with a damaged page in the save of the second.
        Restart(() =>
        {
            using var older = new GZipStream(File.OpenRead(Path.Combine(AppContext.BaseDirectory, "Server", "older-damaged.db.gz")), CompressionMode.Decompress);
            using var records = File.Create(DatabaseFile);
            older.CopyTo(records);
        });
        for (int i = 0; i < 3; i++)
        {
            var player = await LogIn($"phone {i}");
            var state = (await Post("state.load", login: player.Session))["data"]!["state"];
            Assert.Equal(($"PLAYER{i}", i == 1 ? null : i), (player.Tag, (int?)state?["coins"]));
        }
    }

    /// <summary>Overwrites a page of the records.</summary>
    void Damage(string whatIsOnIt)
    {
        const int Page = 4096;
        byte[] records = File.ReadAllBytes(DatabaseFile);
        int place = records.AsSpan().IndexOf(Encoding.UTF8.GetBytes(whatIsOnIt));
        records.AsSpan(place / Page * Page, Page).Fill((byte)'!');
        File.WriteAllBytes(DatabaseFile, records);
    }

    [Fact]
    public async Task What_was_answered_survives_a_kill()
    {
        string records = Path.Combine(folder, "killed.db");
        using var program = Process.Start(new ProcessStartInfo("dotnet", [typeof(RunningServer).Assembly.Location, "--port", "0", "--data", records]) { RedirectStandardOutput = true })!;
        address = (await program.StandardOutput.ReadLineAsync())!.Split(' ')[^1];
        string player;
        Task last;
        try
        {
            player = (await LogIn("phone")).Session;
            long date = 0;
            for (int i = 1; i < 20; i++) date = Date(await Save(player, i, date));
            last = Save(player, 20, date);
        }
        finally { program.Kill(); }
        await program.WaitForExitAsync();
        await Record.ExceptionAsync(() => last);

        using var again = RunningServer.Start(records);
        address = again.Address;
        int stored = (int)(await Post("state.load", login: player))["data"]!["state"]!["coins"]!;
        Assert.InRange(stored, 19, 20);
    }

    Task<JsonNode> Save(string player, int coins, long previous) =>
        Post("state.save", $$"""{"state":{"coins":{{coins}}},"payments":[],"lang":"en","previous":{{previous}}}""", player);

    static long Date(JsonNode answer) => long.Parse((string)answer["data"]!["date"]!);
}

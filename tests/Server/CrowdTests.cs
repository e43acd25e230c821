/*
 * Puts heavy or broken requests from one client beside ordinary ones, and checks that the server
 * keeps answering and limits what it logs and stores. The tests log in with LogIn and send with
 * Post, both from ServerTest, then judge the answers, the shared log list or rows read straight
 * from the database file. Where a limit depends on time, they move clock.Now forward instead of
 * waiting.
 */
using System.Net.Sockets;
using System.Text;
using System.Text.Json.Nodes;
using Microsoft.Data.Sqlite;

namespace Hopreel.Tests.Server;

/// <summary>What one player does costs no other.</summary>
public class CrowdTests : ServerTest
{
    const string LongList = """{"listtype":7}""";

    [Fact]
    public async Task Whoever_asks_a_hundred_things_at_once_gets_them_and_delays_nobody()
    {
        Login greedy = await LogIn("phone"), other = await LogIn("tablet");
        // Not awaited, because this request stays open until there is news. The hundred lists run
        // beside it in the same session.
        var news = Post("state.wait", """{"heard":0}""", greedy.Session);
        var lists = Enumerable.Range(0, 100).Select(_ => Post("social.personalrank", LongList, greedy.Session)).ToArray();
        await Task.WhenAny(lists);
        // He is still waiting for news, and waits for nothing else with that.
        Assert.False(news.IsCompleted);
        await Post("social.personalrank", LongList, other.Session);
        // At least 50 of the 100 lists must still be open when the other player's answer is there,
        // so that answer did not queue behind them. The upper bound of 99 holds because WhenAny
        // has already seen one finish.
        Assert.InRange(lists.Count(static list => !list.IsCompleted), 50, 99);
        Assert.All(await Task.WhenAll(lists), answer => Assert.True(answer["data"]!["arrfriendinfo"]!.AsArray().Count > 300));
    }

    [Theory]
    [InlineData("state.save", 1_000_000, true, "ok")]
    [InlineData("state.save", 1_000_000, false, "tokenexpire")]
    [InlineData("link.login.v3", 60_000, false, "ok")]
    [InlineData("link.login.v3", 70_000, false, "error")]
    public async Task Only_players_may_say_much(string path, int length, bool isPlayer, string status)
    {
        string session = isPlayer ? (await LogIn("phone")).Session : "Session wrong";
        // One body serves both paths. The rest of the JSON adds a few dozen characters to the
        // given length.
        Assert.Equal(status, Status(await Post(path, $$$"""{"deviceid":"tablet","previous":0,"state":{"rest":"{{{new string('x', length)}}}"}}""", session)));
    }

    [Fact]
    public async Task Half_a_save_keeps_its_player_from_nothing_else()
    {
        var player = await LogIn("phone");
        var server = new Uri(address);
        using var cut = new TcpClient(server.Host, server.Port);
        // Announces 1,000,000 bytes but sends 500,000, so the server waits for the rest as long as
        // this connection is open.
        await cut.GetStream().WriteAsync(Encoding.ASCII.GetBytes(
            $"POST /v2/state.save HTTP/1.1\r\nHost: {server.Host}\r\nAuthorization: {player.Session}\r\nContent-Length: 1000000\r\n\r\n{new string('x', 500_000)}"));
        var load = Post("state.load", login: player.Session);
        // WhenAny returns whichever task ends first, so the check fails if the 15 seconds pass
        // before the answer.
        Assert.Same(load, await Task.WhenAny(load, Task.Delay(TimeSpan.FromSeconds(15))));
        Assert.Equal("ok", Status(await Post("state.save", """{"state":{},"previous":0}""", player.Session)));
    }

    [Fact]
    public async Task Whoever_talks_nonsense_fills_no_log()
    {
        for (int i = 0; i < 150; i++) await Post("log", "x");
        // 150 bad requests leave 100 lines. An hour later there is room again, and the two
        // requests below add one line together.
        Assert.Equal(100, log.Count);
        clock.Now += TimeSpan.FromHours(1);
        await Post("log");
        await Post("log", "x");
        Assert.Equal(101, log.Count);
    }

    [Fact]
    public async Task A_players_events_fill_no_disk()
    {
        Login talker = await LogIn("phone"), other = await LogIn("tablet");
        await Tell(talker, 0, 900);
        await Tell(talker, 900, 900);
        await Tell(talker, 900, 900); // its answer was lost
        await Tell(talker, 1800, 900);
        await Tell(other, 0, 10);
        // The talker sends 2700 different events: 900, 900, a repetition that adds nothing, and
        // 900. Of these 2000 are kept, and the other player's 10 make 2010.
        Assert.Equal(2010, Count());
        clock.Now += TimeSpan.FromDays(1);
        await Tell(talker, 2700, 10);
        await Tell(talker, 2710, 1, new('x', 100_000));
        // A day later 10 more are kept. The event with 100,000 characters is answered with "ok"
        // but not stored.
        Assert.Equal(2020, Count());
        // After some months there is only what is new.
        clock.Now += TimeSpan.FromDays(100);
        for (int i = 0; i < 3; i++) await Tell(other, 10 + 500 * i, 500);
        Assert.Equal(1500, Count());

        async Task Tell(Login player, int first, int count, string rest = "")
        {
            var events = Enumerable.Range(first, count).Select(id => (JsonNode)new JsonObject { ["id"] = $"{id}", ["event"] = "x", ["rest"] = rest });
            Assert.Equal("ok", Status(await Post("analytics.upload", new JsonObject { ["events"] = new JsonArray([.. events]) }.ToJsonString(), player.Session)));
        }

        long Count()
        {
            using var records = new SqliteConnection($"Data Source={DatabaseFile};Mode=ReadOnly;Pooling=False");
            records.Open();
            using var count = new SqliteCommand("SELECT count(*) FROM event", records);
            return (long)count.ExecuteScalar()!;
        }
    }
}

/*
 * Checks, with requests to a running server, that a client who sends too many, too long or broken
 * requests costs the others little. Some tests look at how requests compete with each other,
 * others at what is kept in the log, the database or the ranking lists. The ranking tests call
 * AddPlayers first, because lists are kept for some seconds only when there are many players.
 * Tests move the server's time through clock instead of waiting, and use RunSql where no answer
 * shows what is stored.
 */
using System.Net.Sockets;
using System.Text;
using System.Text.Json.Nodes;

namespace Hopreel.Tests.Server;

/// <summary>One player cannot slow down the server for others, or fill its disk.</summary>
public class OverloadTests : ServerTest
{
    const string LongList = """{"listtype":7}""";

    [Fact]
    public async Task A_player_who_sends_a_hundred_requests_at_once_gets_all_responses_and_delays_nobody()
    {
        Login greedy = await LogIn("phone"),
            other = await LogIn("tablet");
        // Not awaited, because it has to stay open while the lists are answered.
        var news = Post("state.wait", """{"heard":0}""", greedy.Session);
        // ToArray sends all hundred requests now, and once. Without it, each later use of the
        // query would send another hundred.
        var lists = Enumerable.Range(0, 100).Select(_ => Post("social.personalrank", LongList, greedy.Session)).ToArray();
        await Task.WhenAny(lists);
        // A request that waits for news does not hold up the player's other requests.
        Assert.False(news.IsCompleted);
        // The other player's request is sent while most of the hundred are still open, and is
        // awaited alone.
        await Post("social.personalrank", LongList, other.Session);
        // At most 99 can be open, since WhenAny has seen one end. At least 50 must be, which shows
        // that the other player's answer did not have to wait for all the earlier requests.
        Assert.InRange(lists.Count(static list => !list.IsCompleted), 50, 99);
        Assert.All(await Task.WhenAll(lists), answer => Assert.True(answer["data"]!["arrfriendinfo"]!.AsArray().Count > 300));
    }

    /// <summary>
    /// The two login rows enclose the limit for a body without a session: 60,000 characters pass
    /// and 70,000 do not. A save with a wrong session gets the answer about the session, not the
    /// one about the length.
    /// </summary>
    [Theory]
    [InlineData("state.save", 1_000_000, true, "ok")]
    [InlineData("state.save", 1_000_000, false, "tokenexpire")]
    [InlineData("link.login.v3", 60_000, false, "ok")]
    [InlineData("link.login.v3", 70_000, false, "error")]
    public async Task Only_players_who_are_logged_in_can_send_long_requests(string path, int length, bool isPlayer, string status)
    {
        string session = isPlayer ? (await LogIn("phone")).Session : "Session wrong";
        // One body serves both paths. With three dollar signs, only triple braces are filled in,
        // so the single and double ones stay part of the JSON.
        Assert.Equal(status, Status(await Post(path, $$$"""{"deviceid":"tablet","previous":0,"state":{"rest":"{{{new string('x', length)}}}"}}""", session)));
    }

    // The server remembers each header that it has accepted.
    [Fact]
    public async Task A_player_cannot_fill_the_memory_with_long_headers_for_the_same_session()
    {
        using var client = new HttpClient();
        // Stretches the space in a valid header to 20,000 spaces. If the server accepted such
        // variants as the same session and remembered each, a single login would be enough to use
        // up its memory. The header is added without validation so that the client sends it as it
        // stands, and on a client of its own so that later requests do not carry it.
        client.DefaultRequestHeaders.TryAddWithoutValidation("Authorization", (await LogIn("phone")).Session.Replace(" ", new(' ', 20_000)));
        Assert.Contains("tokenexpire", await (await client.PostAsync(address + "v2/state.check", null)).Content.ReadAsStringAsync());
    }

    [Fact]
    public async Task An_incomplete_save_does_not_block_the_players_other_requests()
    {
        var player = await LogIn("phone");
        var server = new Uri(address);
        // A bare socket, because HttpClient would send the whole body by itself and could not stop
        // halfway.
        using var client = new TcpClient(server.Host, server.Port);
        var stream = client.GetStream();
        await Write(
            $"POST /v2/state.save HTTP/1.1\r\nHost: {server.Host}\r\nAuthorization: {player.Session}\r\nContent-Length: 1000000\r\nExpect: 100-continue\r\n\r\n"
        );
        // The server sends this when it begins to read the body.
        Assert.Contains("100 Continue", await Read());
        // Half of the announced 1,000,000 bytes, so the first save stays unfinished while the next
        // two requests of the same player are answered.
        await Write(new('x', 500_000));
        Assert.Equal("ok", Status(await Post("state.load", login: player.Session)));
        Assert.Equal("ok", Status(await Post("state.save", """{"state":{},"previous":0}""", player.Session)));
        // The server still waits for the rest. If it had given up, it would not have checked the signature.
        await Write(new('x', 500_000));
        // With 500,000 + 500,000 bytes the body is complete, and the answer is about its content:
        // it is refused for its signature, not for being late.
        Assert.Contains("signature", await Read());

        // ASCII makes one byte of each character, so the lengths of the strings add up to the
        // Content-Length.
        async Task Write(string text) => await stream.WriteAsync(Encoding.ASCII.GetBytes(text));

        async Task<string> Read()
        {
            // A single read is enough for the short texts that the test looks for. If the server
            // has closed the connection, the result is empty and the assertion fails.
            var answer = new byte[1000];
            return Encoding.ASCII.GetString(answer, 0, await stream.ReadAsync(answer));
        }
    }

    [Fact]
    public async Task At_most_a_hundred_malformed_requests_an_hour_are_logged()
    {
        for (int i = 0; i < 150; i++)
            await Post("log", "x");
        Assert.Equal(100, log.Count);
        // Exactly one hour is enough for the count to begin again.
        clock.Now += TimeSpan.FromHours(1);
        // Of these two requests only the malformed one is logged, so 100 becomes 101.
        await Post("log");
        await Post("log", "x");
        Assert.Equal(101, log.Count);
    }

    [Fact]
    public async Task Requests_whose_client_resets_the_connection_are_not_logged()
    {
        var server = new Uri(address);
        for (int i = 0; i < 200; i++)
        {
            using var interrupted = new TcpClient(server.Host, server.Port);
            // The body is announced with 9 bytes but has only one, as the doubled brace stands for
            // a single one. The server therefore still waits for 8 bytes when the connection is
            // reset.
            await interrupted.GetStream().WriteAsync(Encoding.ASCII.GetBytes($"POST /v2/log HTTP/1.1\r\nHost: {server.Host}\r\nContent-Length: 9\r\n\r\n{{"));
            // Gives the server a moment to begin reading, so that the reset meets a request in
            // progress.
            await Task.Delay(2);
            // With this timeout, the connection is reset instead of closed.
            interrupted.Client.Close(timeout: 0);
        }
        await Post("log");
        Assert.Empty(log);
    }

    [Fact]
    public async Task With_thousands_of_players_rankings_are_computed_only_now_and_then_but_always_show_the_callers_own_points()
    {
        const string Ranking = """{"listtype":0}""";
        Login player = await LogIn("phone"),
            other = await LogIn("tablet");
        AddPlayers();
        await Save(player, 8000);
        await Save(other, 7000);
        // This first question makes the server compute the list from which the next answers come.
        Assert.Equal([(player.Tag, 8000), (other.Tag, 7000)], await BestTwo(player));
        await Save(player, 8001);
        await Save(other, 9000);
        // Without any time passing, each caller sees their own new points among the old points of
        // the others: 8001 beside 7000 here, and 9000 beside 8000 in the next line.
        Assert.Equal([(player.Tag, 8001), (other.Tag, 7000)], await BestTwo(player));
        Assert.Equal([(other.Tag, 9000), (player.Tag, 8000)], await BestTwo(other));
        // After ten seconds the kept list is too old, and both new values appear in one answer.
        clock.Now += TimeSpan.FromSeconds(10);
        Assert.Equal([(other.Tag, 9000), (player.Tag, 8001)], await BestTwo(player));
        // A deleted player disappears at once.
        await Post("data.remove", login: other.Session);
        Assert.Equal((player.Tag, 8001), (await BestTwo(player))[0]);
        // A new month begins at once.
        clock.Now = new(2030, 5, 31, 23, 59, 59, TimeSpan.Zero);
        Assert.DoesNotContain(0, (await BestTwo(player)).Select(static row => row.Item2));
        // From 23:59:59 on 31 May to midnight UTC. The points of May no longer count, although
        // only one second has passed since the last list.
        clock.Now += TimeSpan.FromSeconds(1);
        Assert.Equal([0, 0], (await BestTwo(player)).Select(static row => row.Item2));

        async Task<(string, int)[]> BestTwo(Login who) =>
            [
                .. (await Post("social.personalrank", Ranking, who.Session))["data"]!["arrfriendinfo"]!
                    .AsArray()
                    .Take(2)
                    .Select(static row => ((string)row!["usertag"]!, (int)row["totalscore"]!)),
            ];
    }

    [Fact]
    public async Task With_thousands_of_players_a_player_who_passes_many_of_them_at_once_is_still_in_the_ranking_around_them()
    {
        var player = await LogIn("phone");
        AddPlayers();
        // The player has no points yet and so comes after the 5000 added ones. This question also
        // makes the server keep a list with the player at that place.
        Assert.InRange((await Around()).Place, 5000, 6000);
        await Save(player, 200);
        var (place, ahead) = await Around();
        Assert.InRange(place, 50, 500);
        // At least 50 rows ahead of the player show that the list was cut around the new place,
        // not around the old one.
        Assert.InRange(ahead, 50, 200);

        // The player's place, and how many players ahead of them the list contains.
        async Task<(int Place, int Ahead)> Around()
        {
            var found = (await Post("social.personalrank", """{"listtype":16}""", player.Session))["data"]!;
            int ahead = found["arrfriendinfo"]!.AsArray().ToList().FindIndex(row => (string)row!["usertag"]! == player.Tag);
            Assert.NotEqual(-1, ahead);
            // "first" is the place of the first row. If it is 120 and the player is at index 80,
            // their place is 200.
            return ((int)found["first"]! + ahead, ahead);
        }
    }

    [Fact]
    public async Task With_thousands_of_players_everybody_sees_at_once_that_a_clan_exists_or_is_gone_and_each_country_has_its_own_ranking()
    {
        Login player = await LogIn("phone", ""","country":80"""),
            other = await LogIn("tablet", ""","country":170""");
        AddPlayers();
        // Asked before the clan exists, so that an answer without it could have been kept. The
        // next answer must contain the clan all the same.
        Assert.False(await FindsClan());
        await Post("social.clancreate", """{"claninfo":{"name":"Moles"}}""", player.Session);
        Assert.True(await FindsClan());
        // After a minute no list from before is used any more, so the clan must also be in a newly
        // computed one.
        clock.Now += TimeSpan.FromMinutes(1);
        Assert.True(await FindsClan());
        // The founder was the only member, so the clan ends when they leave.
        await Post("social.clanjoinleft", """{"join":false}""", player.Session);
        Assert.False(await FindsClan());
        foreach (var (viewer, country) in ((Login, int)[])[(player, 80), (other, 170)])
        {
            var ranking = (await Post("social.personalrank", """{"listtype":1}""", viewer.Session))["data"]!["arrfriendinfo"]!.AsArray();
            Assert.All(ranking, row => Assert.Equal(country, (int)row!["country"]!));
        }

        async Task<bool> FindsClan() =>
            (await Post("social.requestclanranklist", """{"listType":14,"search":"Moles"}""", other.Session))["data"]!["arrclaninfo"]!.AsArray().Count > 0;
    }

    [Fact]
    public async Task With_thousands_of_players_friends_find_a_player_by_a_new_name_at_once()
    {
        Login player = await LogIn("phone"),
            friend = await LogIn("tablet");
        AddPlayers();
        // The second name shows that a rename is also found when a search has been answered
        // shortly before. Each round first searches in vain, so that an empty result could have
        // been kept.
        foreach (string name in (string[])["Moth", "Newt"])
        {
            Assert.Empty(await Search(name));
            await Post("social.saveusernick", $$"""{"nick":"{{name}}"}""", player.Session);
            Assert.Equal(player.Tag, (string)Assert.Single(await Search(name))!["usertag"]!);
        }

        async Task<JsonArray> Search(string name) =>
            (await Post("social.personalrank", $$"""{"listtype":15,"search":"{{name}}"}""", friend.Session))["data"]!["arrfriendinfo"]!.AsArray();
    }

    [Fact]
    public async Task Analytics_events_are_stored_only_for_as_many_players_as_the_operator_allows()
    {
        maxPlayersWithEvents = 2;
        Restart();
        // This player has left, and does not count.
        await Post("state.check", login: (await LogIn("computer")).Session);
        clock.Now += TimeSpan.FromDays(70);
        Login[] players = [await LogIn("phone"), await LogIn("tablet"), await LogIn("laptop")];
        await UploadAll();
        // Which players are recorded depends on their tags, not on who uploads first: the two
        // lowest in ordinal order, which is also how SQLite sorts text by default.
        Assert.Equal(string.Join(',', players.Select(static player => player.Tag).Order(StringComparer.Ordinal).Take(2)), Recorded());

        // Even if no new events are stored, the old ones are deleted.
        maxPlayersWithEvents = 0;
        Restart();
        clock.Now += TimeSpan.FromDays(70);
        await UploadAll();
        Assert.Null(Recorded());

        async Task UploadAll()
        {
            // All players show themselves before the first upload, so the server chooses among all
            // three.
            foreach (var player in players)
                await Post("state.check", login: player.Session);
            foreach (var player in players)
                Assert.Equal("ok", Status(await Post("analytics.upload", """{"eventname":"x","id":"1"}""", player.Session)));
        }

        // Without rows, group_concat gives a database null, which the cast turns into null.
        string? Recorded() => RunSql("SELECT group_concat(player) FROM (SELECT player FROM event ORDER BY player)") as string;
    }

    [Fact]
    public async Task Analytics_events_are_limited_per_player_and_day_and_deleted_after_some_months()
    {
        Login talker = await LogIn("phone"),
            other = await LogIn("tablet");
        await Report(talker, 0, 900);
        await Report(talker, 900, 900);
        await Report(talker, 900, 900); // sent again, as after a lost response
        await Report(talker, 1800, 900);
        await Report(other, 0, 10);
        // The talker's first 1800 events are stored, the repeated 900 add nothing, and of the last
        // 900 only 200 fit below 2000 for the day. With the other player's 10, that makes 2010.
        Assert.Equal(2010, CountStored());
        clock.Now += TimeSpan.FromDays(1);
        await Report(talker, 2700, 10);
        await Report(talker, 2710, 1, new('x', 100_000));
        // A new day allows 10 more. The event with 100,000 characters is answered with "ok" but
        // not stored, so 2010 becomes 2020.
        Assert.Equal(2020, CountStored());
        // Events that are some months old are deleted.
        clock.Now += TimeSpan.FromDays(100);
        for (int i = 0; i < 3; i++)
            await Report(other, 10 + 500 * i, 500);
        Assert.Equal(1500, CountStored());

        async Task Report(Login player, int first, int count, string text = "")
        {
            // Events with the same id from the same player count as one, so callers choose ranges
            // that overlap only where they mean a repetition. The answer is "ok" even for events
            // that are dropped.
            for (int id = first; id < first + count; id++)
                Assert.Equal("ok", Status(await Post("analytics.upload", $$"""{"eventname":"x","stringmap":"{{text}}","id":"{{id}}"}""", player.Session)));
        }

        long CountStored() => (long)RunSql("SELECT count(*) FROM event")!;
    }

    /// <summary>Adds so many players that lists are kept for some seconds. They have no points, and come before all others without points.</summary>
    void AddPlayers() =>
        Restart(() => RunSql("WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 5000) INSERT INTO player (tag) SELECT '-' || i FROM n"));

    async Task Save(Login player, int points)
    {
        // A save has to name the date of the one it replaces. Before the first save there is no
        // row, and 0 is sent.
        long date = RunSql($"SELECT date FROM save WHERE player = '{player.Tag}'") as long? ?? 0;
        string body = $$$"""{"state":{"slotsDataLT":{"levelPoints":{{{points}}}}},"previous":{{{date}}}}""";
        Assert.Equal("ok", Status(await Post("state.save", body, player.Session)));
    }
}

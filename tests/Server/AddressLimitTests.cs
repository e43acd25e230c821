/*
 * Checks the limits that the server sets for players who share a network address: on new players,
 * open connections, password guesses, stored events, and on what strangers notice of newcomers.
 * Most tests call StartBehind first, which starts a server that takes this computer for its
 * reverse proxy and sends all later requests there. CallFrom then sets the X-Forwarded-For header,
 * so that one client can appear to call from many addresses. Both choices last until they are
 * changed, so a test has to switch the address before it acts for somebody else. Time passes only
 * when a test moves the shared clock.
 */
using System.Diagnostics;
using System.Net;
using System.Text.Json.Nodes;
using Hopreel.Server;
using Hopreel.Server.Access;
using Microsoft.AspNetCore.Connections;

namespace Hopreel.Tests.Server;

/// <summary>Limits for players who share an address, so that nobody can do harm with players whom they create in bulk.</summary>
public class AddressLimitTests : ServerTest
{
    /// <summary>
    /// Number of the next device. It goes up with each attempt, accepted or not, so each login
    /// comes from a device that the server does not know. Setting it back to 0 makes the first
    /// devices call again.
    /// </summary>
    int deviceCount;

    /// <summary>The database of the server behind a reverse proxy.</summary>
    string ProxiedDatabase => Path.Combine(folder, "proxied.db");

    [Fact]
    public async Task Each_address_can_create_sixty_players_an_hour_while_existing_players_can_always_log_in()
    {
        // The rows build on each other, because they use the same server within the same hour. The
        // first two add up to 60 accepted players, so the same IPv4 address written as IPv6 gets
        // none. IPv6 addresses count together if their first three groups are equal: 50 are
        // accepted from one and only 10 from the other, while 2001:db8:2:: starts afresh. This
        // computer itself has no limit.
        using var server = StartBehind(IPAddress.Loopback);
        foreach (
            var (from, players, accepted) in ((string, int, int)[])
                [
                    ("203.0.113.7", 30, 30),
                    ("203.0.113.7", 40, 30),
                    ("::ffff:203.0.113.7", 1, 0),
                    ("203.0.113.8", 1, 1),
                    ("2001:db8:1:2::3", 50, 50),
                    ("2001:db8:1:ffff::", 20, 10),
                    ("2001:db8:2::", 1, 1),
                    ("127.0.0.1", 70, 70),
                ]
        )
            Assert.Equal((from, accepted), (from, await LogInNewPlayers(from, players)));
        // The first device has a player already, so it can log in although the limit is reached.
        deviceCount = 0;
        Assert.Equal(1, await LogInNewPlayers("203.0.113.7", 1));
    }

    [Theory]
    [InlineData("203.0.113.7", "192.0.2.1", 300)]
    [InlineData("2001:db8:1:2::3", "2001:db8:2::1", 300)]
    [InlineData("203.0.113.7", "203.0.113.7", 400)]
    [InlineData("::ffff:203.0.113.7", "203.0.113.7", 400)]
    [InlineData("2001:db8:1:2::3", "2001:db8:1:2::3", 400)]
    [InlineData("127.0.0.1", null, 400)]
    public async Task Only_the_proxy_and_this_computer_can_keep_more_than_300_connections_open(string from, string? proxy, int served)
    {
        // Tests the limit on its own, without a server or a real network connection.
        using var limits = new RateLimits(proxy == null ? null : IPAddress.Parse(proxy), keyFile: "");
        var closing = new TaskCompletionSource();
        int open = 0;
        // ToArray is needed because Select is lazy. Without it, no connection would be open yet
        // when the next line counts them.
        var connections = Enumerable.Range(0, 400).Select(_ => Connect()).ToArray();
        Assert.Equal(served, open);
        // Ends all connections that were let through. The one opened afterwards must be served
        // again, which shows that closed connections give their places back.
        closing.SetResult();
        await Task.WhenAll(connections);
        await Connect();
        Assert.Equal(served + 1, open);

        Task Connect()
        {
            var connection = new DefaultConnectionContext { RemoteEndPoint = new IPEndPoint(IPAddress.Parse(from), 0) };
            // The second argument is what happens with an accepted connection: it is counted and
            // then stays open until closing is completed. For a connection over the limit it is
            // not called, so open counts only those served.
            return limits.ServeConnection(connection, _ =>
            {
                open++;
                return closing.Task;
            });
        }
    }

    [Fact]
    public async Task From_one_address_only_two_hundred_social_network_passwords_can_be_tried_a_day()
    {
        using var server = StartBehind(IPAddress.Loopback);
        CallFrom("203.0.113.7");
        // Makes the identity known from another address, so that later logins with it are right
        // ones and not new names.
        await SignIn("owner", "carrots");
        CallFrom("203.0.113.8");
        for (int word = 0; word < 200; word++)
        {
            // Names that belong to somebody do not count. Otherwise, a large school could not sign in.
            Assert.Equal("facebook", await SignIn($"the owner's computer {word}", "carrots"));
            // A new device after every ten words keeps each thief below the thirty guesses that
            // one player has, so only the limit of the address can stop them. The reason "device"
            // means that the word was wrong and the login led to the device's own player.
            Assert.Equal("device", await SignIn($"thief {word / 10}", $"word {word}"));
        }
        // All 200 guesses are used up, so even the right word is refused here, and the answer has
        // no reason. From the next address it works at once.
        Assert.Null(await SignIn("another thief", "carrots"));
        CallFrom("203.0.113.9");
        Assert.Equal("facebook", await SignIn("the owner's tablet", "carrots"));

        async Task<string?> SignIn(string device, string word) =>
            (string?)(await Post("link.login.v3", $$"""{"devicesecret":"{{device}}","facebookid":"5","facebooktoken":"{{word}}"}"""))["data"]?["reason"];
    }

    [Fact]
    public async Task New_guests_who_must_wait_until_their_address_can_create_players_again_do_not_keep_others_from_signing_in()
    {
        using var server = StartBehind(IPAddress.Loopback);
        CallFrom("203.0.113.7");
        Assert.Equal("device", await SignIn("owner"));
        // Uses up the sixty new players of this address. Devices 0 to 59 have a player now, and
        // the requests below come from the same address.
        Assert.Equal(60, await LogInNewPlayers("203.0.113.8", 70));
        // Their games try again and again.
        for (int tries = 0; tries < 201; tries++)
            Assert.Null(await SignIn("guest"));
        // Right identities are refused, too, so that nobody can guess them without limit.
        Assert.Null(await SignIn("owner", "new tablet"));
        // Device 0 has a player, so it may try an identity. That it succeeds shows that the 201
        // refused logins have not used up the 200 guesses of the address.
        Assert.Equal("facebook", await SignIn("owner", "0"));

        // The length of the word serves as the network id. "owner" and "guest" both have five
        // letters, so the guests send the owner's id with a wrong token.
        async Task<string?> SignIn(string word, string? device = null) =>
            (string?)
                (await Post("link.login.v3", $$"""{"devicesecret":"{{device ?? word}}","facebookid":"{{word.Length}}","facebooktoken":"{{word}}"}"""))["data"]?[
                    "reason"
                ];
    }

    [Fact]
    public async Task A_player_who_takes_a_name_for_their_game_can_log_in_although_their_address_can_create_no_more_players()
    {
        const string ann = ""","facebookid":"77","facebooktoken":"of Ann" """,
            nameless = ""","nameless":true """;
        using var server = StartBehind(IPAddress.Loopback);
        CallFrom("203.0.113.7");
        await LogIn("phone", ann);
        var player = await LogIn("laptop", nameless);
        // The phone and the laptop have taken two of the sixty places, so 58 of these logins are
        // accepted and no place is left.
        await LogInNewPlayers("203.0.113.7", 70);
        // Moves the identity from the phone's player to the laptop's. The login that follows sends
        // it together with the laptop's secret and has to find that same player, since a new one
        // could not be created.
        await Post("link.service", """{"service":"facebook","token":"of Ann","nameless":true}""", "Bearer " + player.Token);
        Assert.Equal(player.Tag, (await LogIn("laptop", nameless + ann)).Tag);
    }

    [Fact]
    public async Task From_one_address_at_most_20000_analytics_events_are_stored_a_day()
    {
        using var server = StartBehind(IPAddress.Loopback);
        CallFrom("203.0.113.7");
        // Fifty players stay below the limit of sixty for each address.
        string[] players = [.. (await Task.WhenAll(Enumerable.Range(0, 50).Select(i => LogIn($"{i}")))).Select(player => player.Session)];
        await Task.WhenAll(players.Select(Report));
        // The players send 50 * 410 = 20,500 events, of which the last 500 to arrive are dropped.
        // They all use the ids 0 to 409, so the server has to tell equal ids of different players
        // apart.
        Assert.Equal(20_000L, RunSql("SELECT count(*) FROM event", ProxiedDatabase));

        async Task Report(string player)
        {
            for (int id = 0; id < 410; id++)
                await Post("analytics.upload", $$"""{"eventname":"x","id":"{{id}}"}""", player);
        }
    }

    [Theory, InlineData(null), InlineData("192.0.2.1")]
    public async Task Only_the_configured_proxy_can_name_the_clients_address(string? proxy)
    {
        // The test calls from this computer, which is not the configured proxy in either case. The
        // server therefore has to ignore the header and sees a local caller, for whom all 70
        // logins are accepted. If it believed the header, it would stop at 60.
        using var server = StartBehind(proxy == null ? null : IPAddress.Parse(proxy));
        Assert.Equal(70, await LogInNewPlayers("203.0.113.7", 70));
    }

    [Fact]
    public async Task Operators_are_told_once_if_their_proxy_does_not_name_the_clients()
    {
        using var server = StartBehind(IPAddress.Loopback);
        // This header tells the server that a proxy has passed the request on, even when the
        // client's address is missing.
        client.DefaultRequestHeaders.Add("X-Forwarded-Proto", "https");
        await LogInNewPlayers("203.0.113.7", 1);
        // A player on the proxy's own computer.
        await LogInNewPlayers("127.0.0.1", 1);
        Assert.DoesNotContain(log, static line => line.Contains("X-Forwarded-For"));
        // From here on, requests look as if they came through a proxy that does not name the
        // client. Two logins follow, but only one line may appear in the log.
        client.DefaultRequestHeaders.Remove("X-Forwarded-For");
        await LogIn("phone");
        await LogIn("laptop");
        Assert.Single(log, static line => line.Contains("X-Forwarded-For"));
    }

    [Fact]
    public async Task Players_on_other_computers_can_log_in_if_the_operator_has_named_the_database_without_its_folder()
    {
        // Runs the server as a program of its own, because the relative name of the database
        // depends on the working directory of the process. Port 0 lets the system choose a free
        // one.
        string[] options = [typeof(RunningServer).Assembly.Location, "--port", "0", "--proxy", "127.0.0.1", "--data", "players.db"];
        using var program = Process.Start(new ProcessStartInfo("dotnet", options) { RedirectStandardOutput = true, WorkingDirectory = folder })!;
        try
        {
            // The last word of the first line that the program prints is its address. Waiting for
            // this line also makes sure that the login does not come too early.
            address = (await program.StandardOutput.ReadLineAsync())!.Split(' ')[^1];
            Assert.Equal(1, await LogInNewPlayers("203.0.113.7", 1));
        }
        finally
        {
            // Disposing a Process does not end the program, so it would go on running after the
            // test.
            program.Kill();
        }
    }

    /// <param name="otherPlayers">With thousands of players, many of them share the same lists.</param>
    [Theory, InlineData(0), InlineData(5000)]
    public async Task New_players_from_one_address_see_each_other_but_others_see_only_ten_of_them_that_day(int otherPlayers)
    {
        using var server = StartBehind(IPAddress.Loopback);
        // The outer condition is needed as well as the inner one. The recursion begins with 1 in
        // any case and goes one too far: for 0 it yields just 1, which is dropped, and for 5000 it
        // yields 1 to 5001, of which 5000 are inserted.
        RunSql(
            $"""
            WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i <= {otherPlayers})
            INSERT INTO player (tag) SELECT 'ZZZZZ' || i FROM n WHERE i <= {otherPlayers}
            """,
            ProxiedDatabase
        );
        clock.Now = new(2030, 5, 4, 12, 0, 0, TimeSpan.Zero);
        CallFrom("203.0.113.7");
        var victim = await LogIn("phone");
        string clan = await CreateClan(victim);
        // The victim and their clan are two days old when the others arrive, so they do not count
        // as new themselves.
        clock.Now += TimeSpan.FromDays(2);

        CallFrom("203.0.113.8");
        List<Login> newPlayers = [];
        // Twelve are two more than others may notice, so each list shows whether the limit of ten
        // holds.
        for (int i = 0; i < 12; i++)
            newPlayers.Add(await LogIn($"{i}"));
        string theirClan = await CreateClan(newPlayers[^1]);
        foreach (var newPlayer in newPlayers)
        {
            await Post("state.save", """{"state":{"progressData":{"MaxMatch3Level":30}},"previous":0}""", newPlayer.Session);
            await Post("invite.claimreward", $$"""{"inviteUseId":"{{victim.Tag}}"}""", newPlayer.Session);
            await Post("mails.sendorrequestlife", $$"""{"to":["{{victim.Tag}}","{{newPlayers[0].Tag}}"],"msgtype":1}""", newPlayer.Session);
            await Post("social.remotetrigger", """{"triggertype":1}""", newPlayer.Session);
            foreach (string wanted in (string[])[clan, theirClan])
                await Post("social.clanjoinleft", $$"""{"clantag":"{{wanted}}","join":true}""", newPlayer.Session);
        }
        // The victim does this as well, after the newcomers.
        await Post("social.remotetrigger", """{"triggertype":1}""", victim.Session);

        // Ten of the twelve letters reach the victim. The first newcomer gets eleven, one from
        // each of the others, because the limit does not apply among players from the same
        // address.
        Assert.Equal((10, 11), (await Letters(victim), await Letters(newPlayers[0])));
        Assert.Equal(10, (await Ask(victim, "state.check"))["grants"]!.AsArray().Count);
        // The two clans together hold all twelve: ten were taken by the victim's clan, and two are
        // in the one that the last newcomer founded.
        Assert.Equal(
            (10, 2),
            (
                await CountNewPlayers(victim, "social.requestclanmemberlist", 9, clan),
                await CountNewPlayers(victim, "social.requestclanmemberlist", 9, theirClan)
            )
        );
        // The rankings: of the month, around the caller, of the tournament and of all time.
        foreach (var (kind, byOthers, byThemselves) in ((int, int, int)[])[(0, 10, 12), (16, 10, 12), (12, 0, 10), (7, 10, 12)])
            Assert.Equal(
                (kind, byOthers, byThemselves),
                (kind, await CountNewPlayers(victim, "social.personalrank", kind), await CountNewPlayers(newPlayers[0], "social.personalrank", kind))
            );
        // The victim must not find the newcomers' clan in either list, while a newcomer from the
        // same address does.
        foreach (int kind in (int[])[2, 13])
            Assert.Equal((kind, false, true), (kind, await SeesTheirClan(victim, kind), await SeesTheirClan(newPlayers[0], kind)));

        // What a player may see depends on the address they call from, so each question first
        // switches to that of the player who asks.
        async Task<JsonNode> Ask(Login player, string path, string body = "{}")
        {
            CallFrom(player == victim ? "203.0.113.7" : "203.0.113.8");
            return await Post(path, body, player.Session);
        }

        async Task<int> Letters(Login player) => (await Ask(player, "mails.fetchlist"))["data"]!.AsArray().Count;

        // Counts only rows of the twelve newcomers. The victim, the inserted players and anybody
        // else in the list make no difference.
        async Task<int> CountNewPlayers(Login player, string list, int kind, string clan = "") =>
            (await Ask(player, list, $$"""{"listtype":{{kind}},"clantorequesttag":"{{clan}}"}"""))["data"]!["arrfriendinfo"]!
                .AsArray()
                .Count(row => newPlayers.Exists(newPlayer => newPlayer.Tag == (string)row!["usertag"]!));

        async Task<bool> SeesTheirClan(Login player, int kind) =>
            (await Ask(player, "social.requestclanranklist", $$"""{"listType":{{kind}}}"""))["data"]!["arrclaninfo"]!
                .AsArray()
                .Any(row => (string)row!["clantag"]! == theirClan);
    }

    [Fact]
    public async Task Restrictions_of_a_few_days_still_end_if_the_servers_clock_was_years_ahead()
    {
        using var server = StartBehind(IPAddress.Loopback);
        // Whatever the server stores before the clock goes back has a time that then lies far in
        // the future.
        clock.Now += TimeSpan.FromDays(1000);
        CallFrom("203.0.113.7");
        // The second variable needs a first value only because the compiler cannot tell that the
        // loop below sets it.
        Login founder = await LogIn("phone"),
            newPlayer = founder;
        string clan = await CreateClan(founder);
        CallFrom("203.0.113.8");
        var sentAway = await LogIn("0");
        await Join(sentAway);
        await Post("social.clanmembermanage", $$"""{"clantag":"{{clan}}","usertag":"{{sentAway.Tag}}"}""", founder.Session);
        // With the one sent away, these eleven make twelve newcomers from one address. The last is
        // therefore beyond the ten whom others notice at once.
        for (int i = 1; i < 12; i++)
            newPlayer = await LogIn($"{i}");

        clock.Now -= TimeSpan.FromDays(1000);
        // Both are refused for different reasons: one was sent away by the founder, the other is
        // one newcomer too many. If the server merely waited until the stored times were some days
        // old, both would stay locked out for about a thousand days.
        Assert.Equal(("error", "error"), (await Join(sentAway), await Join(newPlayer)));
        clock.Now += TimeSpan.FromDays(4);
        Assert.Equal(("ok", "ok"), (await Join(sentAway), await Join(newPlayer)));

        async Task<string> Join(Login player) => Status(await Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", player.Session));
    }

    [Fact]
    public async Task A_clan_takes_only_ten_players_from_one_address_unless_its_founder_is_one_of_them()
    {
        // Not a using declaration, because this server has to be closed before the next one opens
        // the same database.
        var server = StartBehind(IPAddress.Loopback);
        CallFrom("203.0.113.7");
        string clan = await CreateClan(await LogIn("phone"));
        CallFrom("203.0.113.8");
        List<Login> newPlayers = [];
        for (int i = 0; i < 10; i++)
            newPlayers.Add(await LogIn($"{i}"));
        clock.Now += TimeSpan.FromDays(2);
        string own = await CreateClan(newPlayers[0]);
        // The others come after a restart.
        server.Dispose();
        // Starts with nothing in memory, so the limit has to hold from what the database says.
        // StartBehind also directs the following requests to the new server.
        using var restarted = StartBehind(IPAddress.Loopback);
        for (int i = 10; i < 14; i++)
            newPlayers.Add(await LogIn($"{i}"));
        // Thirteen players ask, all but the founder of the second clan. The first clan takes ten
        // of them, and the second takes three, as many as the first has left over. The order
        // matters, because the first clan has to be asked first.
        Assert.Equal((10, 3), (await CountAccepted(clan), await CountAccepted(own)));

        async Task<int> CountAccepted(string wanted)
        {
            int accepted = 0;
            foreach (var newPlayer in newPlayers[1..])
                if (Status(await Post("social.clanjoinleft", $$"""{"clantag":"{{wanted}}","join":true}""", newPlayer.Session)) == "ok")
                    accepted++;
            return accepted;
        }
    }

    [Fact]
    public async Task New_players_from_different_addresses_see_each_other_at_once()
    {
        using var server = StartBehind(IPAddress.Loopback);
        List<Login> friends = [];
        for (int i = 0; i < 12; i++)
        {
            // Two players share each address, which makes six addresses and keeps each far below
            // the limit of ten. All twelve are therefore visible without any time passing,
            // including the player who asks.
            CallFrom($"203.0.113.{i / 2}");
            friends.Add(await LogIn($"{i}"));
        }
        var players = (await Post("social.personalrank", """{"listtype":0}""", friends[0].Session))["data"]!["arrfriendinfo"]!.AsArray();
        Assert.Equal(12, players.Count(row => friends.Exists(friend => friend.Tag == (string)row!["usertag"]!)));
    }

    [Fact]
    public async Task Neighbours_join_only_one_of_the_clans_founded_from_one_address_today_and_the_others_tomorrow()
    {
        using var server = StartBehind(IPAddress.Loopback);
        CallFrom("203.0.113.7");
        List<(Login Founder, string Clan)> siblings = [];
        for (int i = 0; i < 3; i++)
        {
            var child = await LogIn($"{i}");
            siblings.Add((child, await CreateClan(child)));
        }
        await LetPass(hours: 5);
        // One neighbour has joined in each hour, all in the same clan. The counts are sorted
        // because it does not matter which of the three clans was chosen.
        Assert.Equal([0, 0, 5], (await CountNeighbours()).Order());
        await LetPass(hours: 24);
        // After another day each clan has guests. The exact numbers may vary, so only a range is
        // checked.
        Assert.All(await CountNeighbours(), static guests => Assert.InRange(guests, 4, 12));

        // Sends a request in every hour, because the neighbours do something only when requests arrive.
        async Task LetPass(int hours)
        {
            for (; hours > 0; hours--)
            {
                clock.Now += TimeSpan.FromHours(1);
                await Post("state.check", login: siblings[0].Founder.Session);
            }
        }

        async Task<List<int>> CountNeighbours()
        {
            List<int> guests = [];
            // The number of members includes the founder, who is not a guest, hence the
            // subtraction of one.
            foreach (var (founder, clan) in siblings)
                guests.Add((int)(await Post("social.requestclaninfo", $$"""{"clantorequesttag":"{{clan}}"}""", founder.Session))["data"]!["member"]! - 1);
            return guests;
        }
    }

    /// <summary>
    /// Starts a server that believes the client's address only from the given proxy, or from nobody
    /// if it is null. It shares the test's clock and log and becomes the target of later requests,
    /// so it has to start before the first login. The caller disposes it.
    /// </summary>
    RunningServer StartBehind(IPAddress? proxy)
    {
        var server = RunningServer.Start(ProxiedDatabase, log: log.Add, clock: clock, proxy: proxy);
        address = server.Address;
        return server;
    }

    void CallFrom(string address)
    {
        // Add would append a second address to the header instead of replacing the first. Removing
        // a header that is not there does nothing, so this also works for the first call.
        client.DefaultRequestHeaders.Remove("X-Forwarded-For");
        client.DefaultRequestHeaders.Add("X-Forwarded-For", address);
    }

    /// <summary>
    /// Founds the clan from whatever address was set last, which decides whose limits it falls
    /// under.
    /// </summary>
    async Task<string> CreateClan(Login founder) =>
        (string)(await Post("social.clancreate", """{"claninfo":{"name":"Moles"}}""", founder.Session))["data"]!["clantag"]!;

    /// <summary>Logs in on new devices from this address. Returns how many logins the server has accepted.</summary>
    async Task<int> LogInNewPlayers(string fromAddress, int players)
    {
        // The address stays set after this method returns, and some tests rely on that for their
        // next requests.
        CallFrom(fromAddress);
        int accepted = 0;
        for (int i = 0; i < players; i++)
            if (Status(await Post("link.login.v3", $$"""{"devicesecret":"{{deviceCount++}}"}""")) == "ok")
                accepted++;
        return accepted;
    }
}

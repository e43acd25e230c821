/*
 * Checks what the server allows to callers from one address: how many players they create, how
 * many words they try, how much they report, and how far their newcomers reach into the lists,
 * letters and clans of others. StartBehind must come first, because it starts a server and points
 * the shared address at it, where Post then sends its requests. CallFrom sets the address that a
 * proxy would report, and it stays in force until the next call. The server heeds it only if the
 * proxy is the loopback address, from which the tests connect. Time passes when a test moves the
 * shared clock.
 */
using System.Net;
using System.Text.Json.Nodes;
using Hopreel.Server;
using Microsoft.Data.Sqlite;

namespace Hopreel.Tests.Server;

public class GateTests : ServerTest
{
    /// <summary>
    /// Numbers the devices across all calls of Come, so that each login there is a new device.
    /// Setting it back to 0 makes the earlier devices return.
    /// </summary>
    int devices;

    [Fact]
    public async Task From_each_household_come_sixty_new_players_an_hour_and_known_ones_always()
    {
        using var server = StartBehind(IPAddress.Loopback);
        // The first address gets 30 and then 30 of 40, which makes sixty, and its IPv4-mapped IPv6
        // form shares that count and gets none. The two addresses in 2001:db8:1 share one as well,
        // 50 and 10, although their fourth groups differ, while 2001:db8:2 has its own. The
        // loopback address has no limit. The address is part of the comparison so that a failure
        // names it.
        foreach (var (from, players, welcome) in ((string, int, int)[])
        [
            ("203.0.113.7", 30, 30), ("203.0.113.7", 40, 30), ("::ffff:203.0.113.7", 1, 0), ("203.0.113.8", 1, 1),
            ("2001:db8:1:2::3", 50, 50), ("2001:db8:1:ffff::", 20, 10), ("2001:db8:2::", 1, 1), ("127.0.0.1", 70, 70),
        ])
            Assert.Equal((from, welcome), (from, await Come(from, players)));
        // Device 0 was let in by the first row, so it is known and gets in although its address
        // has used up its sixty.
        devices = 0;
        Assert.Equal(1, await Come("203.0.113.7", 1));
    }

    [Fact]
    public async Task From_one_address_nobody_tries_out_all_magic_words()
    {
        using var server = StartBehind(IPAddress.Loopback);
        CallFrom("203.0.113.7");
        // The first login with this account sets the word that the later ones must match.
        await SignIn("owner", "carrots");
        CallFrom("203.0.113.8");
        // Twenty device names with ten words each keep the tries per device low and stay below the
        // sixty new players, so only the address links them.
        for (int word = 0; word < 200; word++) Assert.Equal("device", await SignIn($"thief {word / 10}", $"word {word}"));
        // The right word on a fresh device gets the same answer as the wrong ones, so the caller
        // cannot tell that it was right.
        Assert.Equal("device", await SignIn("another thief", "carrots"));
        CallFrom("203.0.113.9");
        // The block belongs to the address: from elsewhere, the right word still works.
        Assert.Equal("facebook", await SignIn("the owner's tablet", "carrots"));

        async Task<string> SignIn(string device, string word) =>
            (string)(await Post("link.login.v3", $$"""{"deviceid":"{{device}}","facebookid":"5","facebooktoken":"{{word}}"}"""))["data"]!["reason"]!;
    }

    [Fact]
    public async Task Whoever_makes_up_players_fills_no_disk_with_what_they_report()
    {
        using var server = StartBehind(IPAddress.Loopback);
        CallFrom("203.0.113.7");
        string events = string.Join(',', Enumerable.Range(0, 1000).Select(static id => $$"""{"id":"{{id}}","event":"x"}"""));
        // The 22 players report 1000 events each, 22,000 in all, of which 20,000 may be stored.
        for (int i = 0; i < 22; i++) await Post("analytics.upload", $$"""{"events":[{{events}}]}""", (await LogIn($"{i}")).Session);
        // Reads the server's file directly while it runs. Without pooling, disposing the
        // connection really closes the file.
        using var records = new SqliteConnection($"Data Source={Path.Combine(folder, "strangers.db")};Mode=ReadOnly;Pooling=False");
        records.Open();
        using var count = new SqliteCommand("SELECT count(*) FROM event", records);
        // SQLite counts in 64 bits, and a boxed long equals no boxed int, hence the L.
        Assert.Equal(20_000L, count.ExecuteScalar());
    }

    /// <summary>
    /// Without a proxy, or with one at another address, the header is ignored. All 70 then count as
    /// loopback callers, who have no limit; if the header were believed, only sixty would get in.
    /// </summary>
    [Theory, InlineData(null), InlineData("192.0.2.1")]
    public async Task Only_the_proxy_is_believed(string? proxy)
    {
        using var server = StartBehind(proxy == null ? null : IPAddress.Parse(proxy));
        Assert.Equal(70, await Come("203.0.113.7", 70));
    }

    [Fact]
    public async Task Todays_newcomers_from_one_address_are_a_class_among_themselves_and_ten_friends_to_others()
    {
        using var server = StartBehind(IPAddress.Loopback);
        clock.Now = new(2030, 5, 4, 12, 0, 0, TimeSpan.Zero);
        CallFrom("203.0.113.7");
        var victim = await LogIn("phone");
        string clan = await Found(victim);
        // After two days the victim is no newcomer any more, while the pupils below are.
        clock.Now += TimeSpan.FromDays(2);

        CallFrom("203.0.113.8");
        List<Login> pupils = [];
        for (int i = 0; i < 12; i++) pupils.Add(await LogIn($"{i}"));
        string own = await Found(pupils[^1]);
        foreach (var pupil in pupils)
        {
            // Level 30 is past the level at which an invited player brings the inviter a gift.
            await Post("state.save", """{"state":{"progressData":{"MaxMatch3Level":30}},"previous":0}""", pupil.Session);
            await Post("invite.claimreward", $$"""{"inviteUseId":"{{victim.Tag}}"}""", pupil.Session);
            await Post("mails.sendorrequestlife", $$"""{"to":["{{victim.Tag}}","{{pupils[0].Tag}}"],"msgtype":1}""", pupil.Session);
            await Post("social.remotetrigger", """{"triggertype":1}""", pupil.Session);
            foreach (string wanted in (string[])[clan, own]) await Post("social.clanjoinleft", $$"""{"clantag":"{{wanted}}","join":true}""", pupil.Session);
        }
        await Post("social.remotetrigger", """{"triggertype":1}""", victim.Session);

        // The victim gets ten of the twelve letters. The first pupil gets eleven, all but the one
        // he addressed to himself.
        Assert.Equal((10, 11), (await Letters(victim), await Letters(pupils[0])));
        Assert.Equal(10, (await Ask(victim, "state.check"))["grants"]!.AsArray().Count);
        // Ten pupils get into the victim's clan and stay there, which leaves two for their own
        // clan, its founder included.
        Assert.Equal((10, 2), (await Pupils(victim, "social.requestclanmemberlist", 9, clan), await Pupils(victim, "social.requestclanmemberlist", 9, own)));
        // In the month, around one's own place, and in the tournament.
        foreach (var (kind, byOthers, seen) in ((int, int, int)[])[(0, 10, 12), (16, 10, 12), (12, 0, 10), (7, 10, 12)])
            Assert.Equal((kind, byOthers, seen), (kind, await Pupils(victim, "social.personalrank", kind), await Pupils(pupils[0], "social.personalrank", kind)));
        foreach (int kind in (int[])[2, 13])
            Assert.Equal((kind, false, true), (kind, await IsSeen(victim, kind), await IsSeen(pupils[0], kind)));

        // Sets the address before each request, because the header would otherwise still be that
        // of the player who asked last.
        async Task<JsonNode> Ask(Login player, string path, string body = "{}")
        {
            CallFrom(player == victim ? "203.0.113.7" : "203.0.113.8");
            return await Post(path, body, player.Session);
        }

        async Task<int> Letters(Login player) => (await Ask(player, "mails.fetchlist"))["data"]!.AsArray().Count;

        // Counts only rows of pupils, so whoever else is on a list does not matter. One body
        // serves both kinds of list.
        async Task<int> Pupils(Login player, string list, int kind, string clan = "") =>
            (await Ask(player, list, $$"""{"listtype":{{kind}},"clantorequesttag":"{{clan}}"}"""))["data"]!["arrfriendinfo"]!.AsArray()
                .Count(row => pupils.Exists(pupil => pupil.Tag == (string)row!["usertag"]!));

        async Task<bool> IsSeen(Login player, int kind) =>
            (await Ask(player, "social.requestclanranklist", $$"""{"listType":{{kind}}}"""))["data"]!["arrclaninfo"]!.AsArray().Any(row => (string)row!["clantag"]! == own);
    }

    [Fact]
    public async Task A_clock_that_was_years_ahead_keeps_nobody_from_others_for_years()
    {
        using var server = StartBehind(IPAddress.Loopback);
        clock.Now += TimeSpan.FromDays(1000);
        CallFrom("203.0.113.7");
        // The founder is only a first value for pupil, which the loop below replaces.
        Login founder = await LogIn("phone"), pupil = founder;
        string clan = await Found(founder);
        CallFrom("203.0.113.8");
        var sentAway = await LogIn("0");
        await Join(sentAway);
        await Post("social.clanmembermanage", $$"""{"clantag":"{{clan}}","usertag":"{{sentAway.Tag}}"}""", founder.Session);
        // With the player sent away, twelve newcomers come from this address, and pupil ends up as
        // the last, beyond the ten whom others accept.
        for (int i = 1; i < 12; i++) pupil = await LogIn($"{i}");

        clock.Now -= TimeSpan.FromDays(1000);
        // The stored times now lie 1000 days ahead. Both players are refused for the moment, but
        // if the server waited for those times, the joins four days later would fail too.
        Assert.Equal(("error", "error"), (await Join(sentAway), await Join(pupil)));
        clock.Now += TimeSpan.FromDays(4);
        Assert.Equal(("ok", "ok"), (await Join(sentAway), await Join(pupil)));

        async Task<string> Join(Login player) => Status(await Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", player.Session));
    }

    [Fact]
    public async Task However_long_he_waits_nobody_fills_a_clan_with_players_whom_he_makes_up()
    {
        using var server = StartBehind(IPAddress.Loopback);
        CallFrom("203.0.113.7");
        string clan = await Found(await LogIn("phone"));
        CallFrom("203.0.113.8");
        List<Login> pupils = [];
        for (int i = 0; i < 14; i++) pupils.Add(await LogIn($"{i}"));
        clock.Now += TimeSpan.FromDays(2);
        string own = await Found(pupils[0]);
        // Thirteen pupils try both clans. Ten get into the first, and since they do not move, the
        // other three are left for the second. The order matters: the tuple is evaluated from left
        // to right.
        Assert.Equal((10, 3), (await Join(clan), await Join(own)));

        async Task<int> Join(string wanted)
        {
            int welcome = 0;
            foreach (var pupil in pupils[1..])
                if (Status(await Post("social.clanjoinleft", $$"""{"clantag":"{{wanted}}","join":true}""", pupil.Session)) == "ok") welcome++;
            return welcome;
        }
    }

    [Fact]
    public async Task Friends_who_come_on_the_same_evening_see_each_other_at_once()
    {
        using var server = StartBehind(IPAddress.Loopback);
        List<Login> friends = [];
        for (int i = 0; i < 12; i++)
        {
            // Puts two friends on each of six addresses, so none comes near the limit of ten.
            CallFrom($"203.0.113.{i / 2}");
            friends.Add(await LogIn($"{i}"));
        }
        var players = (await Post("social.personalrank", """{"listtype":0}""", friends[0].Session))["data"]!["arrfriendinfo"]!.AsArray();
        Assert.Equal(12, players.Count(row => friends.Exists(friend => friend.Tag == (string)row!["usertag"]!)));
    }

    [Fact]
    public async Task Neighbours_find_one_clan_of_todays_newcomers_from_one_address_and_tomorrow_the_others()
    {
        using var server = StartBehind(IPAddress.Loopback);
        CallFrom("203.0.113.7");
        List<(Login Founder, string Clan)> siblings = [];
        for (int i = 0; i < 3; i++)
        {
            var child = await LogIn($"{i}");
            siblings.Add((child, await Found(child)));
        }
        await Wait(hours: 5);
        // One guest an hour comes to a single clan. Which of the three it is does not matter,
        // hence the sorting.
        Assert.Equal([0, 0, 5], (await Guests()).Order());
        await Wait(hours: 24);
        Assert.All(await Guests(), static guests => Assert.InRange(guests, 4, 12));

        // Somebody calls in every hour.
        async Task Wait(int hours)
        {
            // Moves in steps of an hour instead of one leap, so that the server gets a request at
            // each of them.
            for (; hours > 0; hours--)
            {
                clock.Now += TimeSpan.FromHours(1);
                await Post("state.check", login: siblings[0].Founder.Session);
            }
        }

        async Task<List<int>> Guests()
        {
            List<int> guests = [];
            // Leaves out the founder, who is a member but no guest.
            foreach (var (founder, clan) in siblings)
                guests.Add((int)(await Post("social.requestclaninfo", $$"""{"clantorequesttag":"{{clan}}"}""", founder.Session))["data"]!["member"]! - 1);
            return guests;
        }
    }

    /// <summary>
    /// Starts a server with a database of its own and redirects all later requests to it. The
    /// caller must dispose it.
    /// </summary>
    RunningServer StartBehind(IPAddress? proxy)
    {
        var server = RunningServer.Start(Path.Combine(folder, "strangers.db"), log: log.Add, clock: clock, proxy: proxy);
        address = server.Address;
        return server;
    }

    void CallFrom(string address)
    {
        // Adding alone would append a second address to the header instead of replacing the first.
        client.DefaultRequestHeaders.Remove("X-Forwarded-For");
        client.DefaultRequestHeaders.Add("X-Forwarded-For", address);
    }

    /// <summary>
    /// All clans get the same name, so tests must tell them apart by the tag that this returns.
    /// </summary>
    async Task<string> Found(Login founder) => (string)(await Post("social.clancreate", """{"claninfo":{"name":"Moles"}}""", founder.Session))["data"]!["clantag"]!;

    /// <summary>Returns how many have been let in.</summary>
    async Task<int> Come(string from, int players)
    {
        CallFrom(from);
        int welcome = 0;
        for (int i = 0; i < players; i++)
            if (Status(await Post("link.login.v3", $$"""{"deviceid":"{{devices++}}"}""")) == "ok") welcome++;
        return welcome;
    }
}

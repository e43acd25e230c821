/*
 * Drives the game server through its requests and checks what simulated neighbours do in rankings,
 * clans, friend lists and profiles. A typical test logs in, saves a state with some points, moves
 * the shared clock and asks again, so hours or years pass without waiting. Ask sends a request and
 * insists on the status "ok"; Scores and Save build on it and return ranked scores and the date of
 * a save. A later save by the same player passes on the date that the one before returned. Many
 * expectations are ranges, so the simulation may change within them.
 */
using System.Text.Json.Nodes;
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Tests.Server;

public class SimulatedWorldTests : ServerTest
{
    /// <summary>
    /// The rankings are values of "listtype" in social.personalrank, while Poland is a country
    /// number that is sent at login.
    /// </summary>
    const int MonthRanking = 0,
        CountryRanking = 1,
        FriendsRanking = 4,
        AllTimeRanking = 7,
        RankingAroundPlayer = 16,
        Poland = 170;

    [Fact]
    public async Task Neighbours_keep_playing_while_nobody_is_online()
    {
        var player = await LogIn("phone");
        var before = await Scores(player, AllTimeRanking);
        // The list holds the new player as well as the neighbours.
        Assert.InRange(before.Count, 300, 400);
        for (int hour = 0; hour < 24; hour++)
        {
            clock.Now += TimeSpan.FromHours(1);
            var now = await Scores(player, AllTimeRanking);
            // Looking up the old key in the new list also fails the test if a neighbour has
            // disappeared within the hour.
            Assert.All(before, then => Assert.True(now[then.Key] >= then.Value));
            before = now;
        }
        clock.Now += TimeSpan.FromDays(365);
        var later = await Scores(player, AllTimeRanking);
        // Not everybody has to gain points in a year, but more than 280 of the 300 to 400 must.
        Assert.True(later.Count(now => now.Value > before[now.Key]) > 280);

        // The neighbours' scores do not depend on how often somebody has looked: a new server has the same ones.
        Restart(DeleteDatabase);
        var anew = await LogIn("phone");
        // Compares tags, scores and order. The two players are left out, because each list
        // contains its own one.
        Assert.Equal(later.Where(one => one.Key != player.Tag), (await Scores(anew, AllTimeRanking)).Where(one => one.Key != anew.Tag));
    }

    [Theory, InlineData(1), InlineData(9), InlineData(18)]
    public async Task A_new_player_overtakes_somebody_in_the_months_ranking_almost_every_day(int firstDay)
    {
        // The latest start, 18 March, plus ten days is 28 March, so the loop never leaves the
        // month.
        clock.Now = new(2031, 3, firstDay, 9, 0, 0, TimeSpan.Zero);
        var player = await LogIn("phone");
        long date = 0;
        var ahead = await PlayersAhead();
        int daysWithoutOvertaking = 0;
        for (int day = 1; day <= 10; day++)
        {
            clock.Now += TimeSpan.FromDays(1);
            // The points are a total and not a gain: 150 after the first day, 300 after the second
            // and 1500 after the tenth.
            date = await Save(player, points: day * 150, date);
            var still = await PlayersAhead();
            // Counts a day only if everybody who was ahead yesterday still is. Others who have
            // moved ahead of the player meanwhile do not matter.
            if (!ahead.Except(still).Any())
                daysWithoutOvertaking++;
            ahead = still;
        }
        Assert.InRange(daysWithoutOvertaking, 0, 1);
        Assert.InRange(ahead.Count, 20, 250);

        // In a new month, everybody starts at 0.
        clock.Now = new(2031, 4, 1, 12, 0, 0, TimeSpan.Zero);
        Assert.Equal(0, (await Scores(player, MonthRanking))[player.Tag]);
        // The last save in March had 1500 points, so 1540 gives 40 for April, while the ranking of
        // all time keeps the full 1540.
        await Save(player, points: 1540, date);
        Assert.Equal(40, (await Scores(player, MonthRanking))[player.Tag]);
        Assert.Equal(1540, (await Scores(player, AllTimeRanking))[player.Tag]);

        // Relies on the best player coming first. If the player were missing from the list,
        // everybody in it would count as ahead.
        async Task<List<string>> PlayersAhead() => [.. (await Scores(player, MonthRanking)).Keys.TakeWhile(tag => tag != player.Tag)];
    }

    [Fact]
    public async Task Points_of_the_month_are_not_lost_if_the_servers_clock_was_wrong_for_a_while()
    {
        var player = await LogIn("phone");
        await Save(player, points: 5000);
        var begin = clock.Now;
        // The clock jumps 40 days ahead, back, about 19 years into the past, back again and then
        // to the next day. In the two wrong months the player has 0 points, but looking at the
        // ranking there must not reset the real month.
        foreach (int day in (int[])[40, 0, -7000, 0, 1])
        {
            clock.Now = begin.AddDays(day);
            // Day 1 expects the points of day 0, so the clock must not start on the last day of a
            // month.
            Assert.Equal(day is 0 or 1 ? 5000 : 0, (await Scores(player, MonthRanking))[player.Tag]);
        }
    }

    /// <summary>In this test, the second save is the first request of the new month.</summary>
    /// <param name="earnedElsewhere">Points of a save from another server.</param>
    [Theory, InlineData(0), InlineData(5000)]
    public async Task Points_of_a_new_players_first_month_do_not_count_in_the_next(int earnedElsewhere)
    {
        clock.Now = new(2031, 3, 20, 12, 0, 0, TimeSpan.Zero);
        // The points in the login are the starting value. With 5000 of them, the save below says
        // 5150, but only 150 count for March.
        var player = await LogIn("phone", $""","points":{earnedElsewhere}""");
        long date = await Save(player, earnedElsewhere + 150);
        Assert.Equal(150, (await Scores(player, MonthRanking))[player.Tag]);
        clock.Now = new(2031, 4, 3, 12, 0, 0, TimeSpan.Zero);
        // The gain since the last save in March is 40. If April were counted from the login, it
        // would be 190.
        await Save(player, earnedElsewhere + 190, date);
        Assert.Equal(40, (await Scores(player, MonthRanking))[player.Tag]);
    }

    [Fact]
    public async Task Rankings_show_every_player_at_the_right_place()
    {
        Login last = await LogIn("phone"),
            first = await LogIn("tablet");
        // The first save sets the starting value, so all later points count as earned on this server.
        long date = await Save(first, points: 0);
        clock.Now += TimeSpan.FromDays(300);
        await Save(first, points: 3_000_000, date);
        foreach (int kind in (int[])[MonthRanking, AllTimeRanking])
        {
            var scores = await Scores(last, kind);
            Assert.Equal(scores.Values.OrderDescending(), scores.Values);
            Assert.Equal(first.Tag, scores.Keys.First());
            // This player has never saved any points, and so is far down in both rankings, though
            // not necessarily at the very end.
            Assert.InRange(scores.Keys.ToList().IndexOf(last.Tag), 200, 400);
        }
        // Each kind of clan list is sorted by its own field: kind 2 by "seasoncore" and kind 8 by
        // "score".
        foreach (var (kind, score) in ((int, string)[])[(2, "seasoncore"), (8, "score")])
        {
            var clans = (await Ask("social.requestclanranklist", $$"""{"listType":{{kind}}}""", last))["arrclaninfo"]!.AsArray();
            var scores = clans.Select(clan => (long)clan![score]!);
            Assert.Equal(scores.OrderDescending(), scores);
        }
        // The list around a player is a part of the month's ranking.
        var around = await Ask("social.personalrank", $$"""{"listtype":{{RankingAroundPlayer}}}""", last);
        // "first" is the place of the list's first row in the whole ranking. Skipping that many
        // rows and taking as many as the list has must give the same players with the same scores.
        Assert.Equal(
            (await Scores(last, MonthRanking)).Skip((int)around["first"]!).Take(around["arrfriendinfo"]!.AsArray().Count),
            await Scores(last, RankingAroundPlayer)
        );
        Assert.Contains(last.Tag, (await Scores(last, RankingAroundPlayer)).Keys);
        // Nobody is above the best player, so their list starts with themselves.
        Assert.Equal(first.Tag, (await Scores(first, RankingAroundPlayer)).Keys.First());

        // If there are more players than a list can hold, it ends with the caller, and "own" is their place, counted from 0.
        foreach (int country in (int[])[5, 20, 45, 60, 110, 150, 190, Poland])
            await LogIn($"{country}", $""","country":{country}""");
        var best = await Ask("social.personalrank", $$"""{"listtype":{{MonthRanking}}}""", last);
        around = await Ask("social.personalrank", $$"""{"listtype":{{RankingAroundPlayer}}}""", last);
        // Adds the row within the list to the place of its first row. With "first" at 530 and the
        // player in row 10, the place is 540.
        int place = (int)around["first"]! + around["arrfriendinfo"]!.AsArray().ToList().FindIndex(row => (string)row!["usertag"]! == last.Tag);
        // Without this, the player could be among the best 500 and the next check would not test
        // the shortened list.
        Assert.True(place >= 500);
        // Rows 0 to 499 are the best players and row 500 is the caller, whatever their real place
        // is. Only "own" tells that place.
        Assert.Equal((501, last.Tag, place), (best["arrfriendinfo"]!.AsArray().Count, (string)best["arrfriendinfo"]![500]!["usertag"]!, (int)best["own"]!));
    }

    [Fact]
    public async Task A_players_country_has_thirty_neighbours()
    {
        var player = await LogIn("phone", $""","country":{Poland}""");
        // Thirty neighbours and the player.
        Assert.Equal(31, (await Scores(player, CountryRanking)).Count);
        var profile = await Ask("social.saveusernick", """{"nick":"Ann","country":80}""", player);
        Assert.Equal(80, (int)profile["country"]!);
        // The player has moved to country 80, which must have its own thirty neighbours too.
        Assert.Equal(31, (await Scores(player, CountryRanking)).Count);
    }

    [Fact]
    public async Task Clans_of_neighbours_differ_in_size_and_only_open_ones_accept_a_player()
    {
        var player = await LogIn("phone");
        // Level 12 decides below which clans accept the player.
        await Save(player, points: 100, level: 12);
        var clans = (await Ask("social.requestclanranklist", """{"listType":8}""", player))["arrclaninfo"]!.AsArray();
        Assert.InRange(clans.Count, 24, 48);
        Assert.InRange(clans.Min(clan => (int)clan!["member"]!), 1, 3);
        // Also demands that exactly one clan has 50 members. Its status is 3, so it is not open.
        Assert.Equal([3], clans.Where(clan => (int)clan!["member"]! == 50).Select(clan => (int)clan!["status"]!));
        var recommendedClans = (await Ask("social.requestclanranklist", """{"listType":13}""", player))["arrclaninfo"]!.AsArray();
        var recommended = recommendedClans.Select(clan => (string)clan!["clantag"]!);
        // Those that the player can join come first.
        var canJoin = recommendedClans.Select(clan => (int)clan!["requiredlevel"]! <= 12);
        // In descending order, true comes before false, so a clan that needs more than level 12
        // must not precede one that the player can join.
        Assert.Equal(canJoin.OrderDescending(), canJoin);
        foreach (var clan in clans)
        {
            string tag = (string)clan!["clantag"]!,
                join = $$"""{"clantag":"{{tag}}","join":true}""";
            bool isOpen = (int)clan["status"]! == 0;
            Assert.Equal(isOpen, recommended.Contains(tag));
            // An open clan is recommended even if its required level is too high, but joining it
            // then fails. Post is used here because an error is a valid answer.
            Assert.Equal(isOpen && (int)clan["requiredlevel"]! <= 12 ? "ok" : "error", Status(await Post("social.clanjoinleft", join, player.Session)));
            // Leaves the clan again, so that the next attempt starts without one. The status is
            // not checked, since there is nothing to leave after a refusal.
            await Post("social.clanjoinleft", """{"join":false}""", player.Session);
        }
    }

    [Fact]
    public async Task A_neighbour_joins_a_players_new_clan_every_hour_even_if_nobody_is_online()
    {
        var player = await LogIn("phone");
        // The clan is created while the server's clock is a year ahead.
        clock.Now += TimeSpan.FromDays(365);
        string clan = await ChangeClan("""{"name":"Moles","requiredlevel":20}""");
        // With the clock set back, the clan's creation lies a year in the future. Neighbours must
        // start to join now and not after that year.
        clock.Now -= TimeSpan.FromDays(365);
        for (int hour = 0; hour <= 3; hour++)
        {
            // The founder is alone at first, and there are four members after three hours. The
            // clock moves on once more after the last check, so four neighbours have joined when
            // the guests are read.
            Assert.Equal(1 + hour, (await Members()).Count);
            clock.Now += TimeSpan.FromHours(1);
        }
        var guests = (await Members()).Where(member => (string)member["usertag"]! != player.Tag).ToList();
        Assert.All(guests, guest => Assert.True((int)guest["level"]! >= 20));

        // A removed neighbour does not come back, and nobody joins while the clan is closed.
        string unwanted = (string)guests[0]["usertag"]!;
        await Post("social.clanmembermanage", $$"""{"clantag":"{{clan}}","usertag":"{{unwanted}}"}""", player.Session);
        await ChangeClan($$"""{"clantag":"{{clan}}","name":"Moles","status":2}""");
        clock.Now += TimeSpan.FromDays(2);
        // The founder and three of the four guests. Two days have passed, but the clan was closed.
        Assert.Equal(4, (await Members()).Count);
        // Without a status, the clan is open again. The hours in which it was closed are not made
        // up for, so there are still four members.
        await ChangeClan($$"""{"clantag":"{{clan}}","name":"Moles"}""");
        Assert.Equal(4, (await Members()).Count);
        clock.Now += TimeSpan.FromDays(400);
        var all = await Members();
        // 400 days have 9600 hours, but neighbours stop joining when the clan has twelve members.
        Assert.Equal(12, all.Count);
        Assert.DoesNotContain(all, member => (string)member["usertag"]! == unwanted);

        // Creates a clan if the info has no "clantag" and otherwise changes that clan. Returns its
        // tag in both cases.
        async Task<string> ChangeClan(string info) => (string)(await Ask("social.clancreate", $$"""{"claninfo":{{info}}}""", player))["clantag"]!;

        async Task<List<JsonNode>> Members() =>
            [
                .. (await Ask("social.requestclanmemberlist", $$"""{"clantorequesttag":"{{clan}}","listtype":9}""", player))["arrfriendinfo"]!
                    .AsArray()
                    .Select(member => member!),
            ];
    }

    [Fact]
    public async Task Signing_in_to_the_social_network_brings_stronger_and_weaker_neighbours_as_friends()
    {
        var guest = await LogIn("tablet");
        await Ask("facebook.myinfo", """{"first_name":"Ann"}""", guest);
        // This guest has logged in without a token of the social network, so the request brings no
        // friends.
        Assert.Empty(await Friends(guest));
        var player = await LogIn("phone", ""","facebooktoken":"of Ann","facebookid":"77" """);
        long date = await Save(player, points: 0);
        // Players who have friends already get neighbours as friends, too. That happens only once, even if they remove some of them.
        await Ask("social.followsomeone", """{"someonetag":["MAPLE"],"action":"follow"}""", player);
        await Ask("facebook.myinfo", """{"first_name":"Ann"}""", player);
        await Ask("social.followsomeone", """{"someonetag":["MAPLE"],"action":"unfollow"}""", player);
        await Ask("facebook.myinfo", """{"first_name":"Ann"}""", player);
        // MAPLE was followed before the neighbours came and is gone again. The second request must
        // not add anybody, so five friends remain.
        Assert.Equal(5, (await Friends(player)).Count);
        clock.Now += TimeSpan.FromDays(12);
        await Save(player, points: 20 * 100, date);
        // With five friends, place 2 or 3 counted from 0 means that at least two are stronger and
        // at least two are weaker.
        Assert.InRange((await Scores(player, FriendsRanking)).IndexOf(player.Tag), 2, 3);

        async Task<JsonArray> Friends(Login login) => (await Ask("social.requestfriendlist", "{}", login))["arrfriendinfo"]!.AsArray();
    }

    [Fact]
    public async Task A_profile_shows_the_values_of_the_players_save()
    {
        var player = await LogIn("phone");
        // The end of the pass in seconds, nine days ahead, so it is still running when the state
        // is saved.
        long season = clock.Now.AddDays(9).ToUnixTimeSeconds();
        string save = $$"""
            {"previous":0,"state":{
                "progressData":{"MaxMatch3Level":12,"Currencys":[{"type":1,"value":500},{"type":0,"value":11}]},
                "slotsDataLT":{"levelPoints":345.5,"slotMachine":{"spin":300,"win":90,"heartx3":4} },
                "vintoPassData":{"PayedVintoPassEndingTime":{{season}} } } }
            """;
        long saved = long.Parse((string)(await Ask("state.save", save, player))["date"]!);
        var profile = await Ask("social.requestuserprofile", $$"""{"usertag":"{{player.Tag}}"}""", player);
        string[] fields = ["level", "totalscore", "totalstars", "totalattempts", "totalwins", "tristarwins", "battlepass"];
        // In the order of the fields: 345.5 points lose their fraction, the stars are the currency
        // of type 0 and not the 500 of type 1, and "battlepass" is the current time in
        // milliseconds.
        Assert.Equal([12, 345, 11, 300, 90, 4, clock.Now.ToUnixTimeMilliseconds()], fields.Select(field => (long)profile[field]!));

        // Invalid values count as 0, and an invalid level as 1.
        await Ask(
            "state.save",
            $$"""
            {"previous":{{saved}},"state":{
                "progressData":{"Currencys":[7,{"type":0,"value":-1e999}]},"slotsDataLT":{"levelPoints":"NaN","slotMachine":[]} } }
            """,
            player
        );
        profile = await Ask("social.requestuserprofile", $$"""{"usertag":"{{player.Tag}}"}""", player);
        // The save has a number instead of a currency, a value too large for a double, a text
        // instead of points and a list instead of an object. It must still be accepted, and
        // nothing of the earlier save may remain.
        Assert.Equal([1, 0, 0, 0, 0, 0, 0], fields.Select(field => (long)profile[field]!));
    }

    [Fact]
    public async Task Neighbours_need_as_many_points_for_a_level_as_players()
    {
        using var game = GameHost.Start();
        var machine = SlotMachineSettings.Default;
        var rows = (await Ask("social.personalrank", $$"""{"listtype":{{AllTimeRanking}}}""", await LogIn("phone")))["arrfriendinfo"]!.AsArray();
        // The score must lie between the points at which the row's level begins and those at which
        // the next one does.
        foreach (var row in rows)
            Assert.InRange((long)row!["totalscore"]!, (long)PointsFor((int)row["level"]!), (long)PointsFor((int)row["level"]! + 1));

        // The sum of a geometric series, because each level needs levelGrowth times as many points
        // as the one before. If the first needed 100 and the growth were 1.5, level 3 would begin
        // at 100 + 150 = 250. Level 1 begins at 0.
        double PointsFor(int level) => machine.firstLevelNeed * (Math.Pow(machine.levelGrowth, level - 1) - 1) / (machine.levelGrowth - 1);
    }

    /// <summary>
    /// Keeps the order of the answer, so an index is a place counted from 0. A player who is listed
    /// twice makes the constructor throw.
    /// </summary>
    async Task<OrderedDictionary<string, long>> Scores(Login player, int kind) =>
        new(
            (await Ask("social.personalrank", $$"""{"listtype":{{kind}}}""", player))["arrfriendinfo"]!
                .AsArray()
                .Select(row => KeyValuePair.Create((string)row!["usertag"]!, (long)row["totalscore"]!))
        );

    /// <summary>
    /// Saves a total of points and returns the date of the save, which the player's next save needs
    /// as "previous". 0 stands for no earlier save.
    /// </summary>
    async Task<long> Save(Login player, int points, long previous = 0, int level = 5)
    {
        string save = $$$"""{"state":{"progressData":{"MaxMatch3Level":{{{level}}}},"slotsDataLT":{"levelPoints":{{{points}}}}},"previous":{{{previous}}}}""";
        return long.Parse((string)(await Ask("state.save", save, player))["date"]!);
    }

    /// <summary>
    /// Returns the "data" of an answer and fails with the whole answer if its status is not "ok".
    /// Tests that expect a refusal call Post themselves.
    /// </summary>
    async Task<JsonNode> Ask(string path, string body, Login player)
    {
        var answer = await Post(path, body, player.Session);
        Assert.True(Status(answer) == "ok", answer.ToJsonString());
        return answer["data"]!;
    }
}

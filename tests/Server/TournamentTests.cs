/*
 * Plays star tournaments of single players and clan tournaments on the server, and checks places,
 * prizes and opponents, also when members leave, players come late or the clock is wrong. Star
 * rounds last from Monday to the start of Friday, and clan rounds fill the rest of the week. The
 * usual path is Trigger to enter, Save to raise the collected total, a jump of the clock past the
 * end and Trigger again to check or claim; a state.check request then delivers the prizes. What a
 * player had before entering or collects after the end does not count, so the order of these calls
 * matters.
 */
using System.Text.Json.Nodes;

namespace Hopreel.Tests.Server;

public class TournamentTests : ServerTest
{
    /// <summary>
    /// The first six are trigger types and the last three are list types. For stars and clans
    /// alike, checking is entering plus 2 and claiming is entering plus 4, and a test below
    /// calculates with that.
    /// </summary>
    const int EnrolStar = 1,
        EnrolClan = 2,
        CheckStar = 3,
        CheckClan = 4,
        ClaimStar = 5,
        ClaimClan = 6,
        ClanList = 10,
        ClanMemberList = 11,
        StarList = 12;
    /// <summary>
    /// The states of a tournament, as "tagint" in the answer to a check.
    /// </summary>
    const int Soon = 1,
        Open = 2,
        Finished = 3;

    /// <summary>
    /// Static fields are initialised in the order of the text, so monday must stay before friday.
    /// Both are at 9:00 and so nine hours after the start of a round.
    /// </summary>
    static readonly DateTimeOffset monday = new(2030, 5, 6, 9, 0, 0, TimeSpan.Zero),
        friday = monday.AddDays(4);

    /// <summary>
    /// The date of each player's last save by tag, which Save sends as "previous" the next time.
    /// </summary>
    readonly Dictionary<string, string> saveDates = [];

    [Fact]
    public async Task Tournaments_of_players_and_of_clans_alternate()
    {
        var player = await LogIn("phone");
        await CreateClan(player);
        // Days are counted from Monday: stars are open on days 0 and 3, clans on days 4 and 6, and
        // on day 7 the next round of stars has begun.
        foreach (var (day, star, clan) in ((int, int, int)[])[(0, Open, Soon), (3, Open, Soon), (4, Soon, Open), (6, Soon, Open), (7, Open, Soon)])
        {
            clock.Now = monday.AddDays(day);
            Assert.Equal((star, clan), ((int)(await Trigger(player, CheckStar))["tagint"]!, (int)(await Trigger(player, CheckClan))["tagint"]!));
        }
        // The clock is still at day 7. "taglong" is the end of the current round in seconds, which
        // is midnight at the start of the Friday of that week, day 11.
        Assert.Equal(monday.Date.AddDays(11), DateTimeOffset.FromUnixTimeSeconds((long)(await Trigger(player, CheckStar))["taglong"]!).DateTime);
    }

    /// <summary>
    /// The prizes are the packs that the player must get. Without any stars there is no result at
    /// all, whereas a single shield makes a result that can be claimed but brings no pack.
    /// </summary>
    [Theory]
    [InlineData(EnrolStar, 10_000, "StarTourReward_Purple")]
    [InlineData(EnrolStar, 0)]
    [InlineData(EnrolClan, 10_000, "ClanTourReward_1", "ClanTourPersonalReward_1")]
    [InlineData(EnrolClan, 1)]
    public async Task A_result_waits_until_the_player_claims_it_and_brings_its_prizes_only_once(int enrol, int collected, params string[] prizes)
    {
        clock.Now = enrol == EnrolStar ? monday : friday;
        var player = await LogIn("phone");
        string clan = await CreateClan(player);
        // For stars 1 becomes 3 and 5, and for clans 2 becomes 4 and 6.
        int check = enrol + 2,
            claim = enrol + 4;
        // The player has collected far more shields than stars before.
        const int moreShields = 50_000;
        // The player has 700 stars and 50,700 shields before entering. If a total were taken for a
        // gain, or the two were confused, even the player who collects nothing would have a score.
        await Save(player, 700, moreShields);
        Assert.False((bool)(await Trigger(player, check))["tagbool"]!);
        Assert.True((bool)(await Trigger(player, enrol))["tagbool"]!);
        await Save(player, 700 + collected, moreShields);
        // While the round is open, claiming must fail and must not use up the result.
        Assert.False((bool)(await Trigger(player, claim))["tagbool"]!);
        Assert.Equal(Open, (int)(await Trigger(player, check))["tagint"]!);

        // What the player collects after the end does not count, and leaving the clan changes nothing.
        clock.Now = monday.AddDays(20);
        await Save(player, 1_000_000);
        await Ask("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":false}""", player);
        bool hasScore = collected > 0;
        // Day 20 is a Sunday, when no star round is open, so a player without a result sees the
        // next one as coming soon. With a result, the state is Finished until it has been claimed.
        Assert.Equal(
            (hasScore, hasScore ? Finished : Soon),
            ((bool)(await Trigger(player, check))["tagbool"]!, (int)(await Trigger(player, check))["tagint"]!)
        );
        Assert.Equal(hasScore, (bool)(await Trigger(player, claim))["tagbool"]!);
        // The first claim has used up the result, if there was one.
        Assert.False((bool)(await Trigger(player, claim))["tagbool"]!);
        Assert.NotEqual(Finished, (int)(await Trigger(player, check))["tagint"]!);
        // The packs must come in this order, the clan's before the personal one. An answer without
        // "grants" counts as no packs.
        Assert.Equal(prizes, (await Post("state.check", login: player.Session))["grants"]?.AsArray().Select(grant => (string)grant!["pack"]!) ?? []);
    }

    [Fact]
    public async Task Each_of_the_first_ten_players_gets_a_prize()
    {
        clock.Now = monday;
        // WhenAll returns the players in the order of their numbers, even though they log in at
        // the same time.
        Login[] players = await Task.WhenAll(Enumerable.Range(1, 10).Select(number => LogIn($"phone {number}")));
        foreach (var player in players)
            await Trigger(player, EnrolStar);
        // The scores go from 9000 down to 8991, so the index of each player is also their place.
        for (int place = 0; place < players.Length; place++)
            await Save(players[place], 9_000 - place);
        clock.Now = monday.AddDays(5);
        for (int place = 0; place < players.Length; place++)
        {
            // The place follows the underscore in "tagstring" and is counted from 0.
            Assert.Equal($"{place}", ((string)(await Trigger(players[place], ClaimStar))["tagstring"]!).Split('_')[1]);
            Assert.Single((await Post("state.check", login: players[place].Session))["grants"]!.AsArray());
        }
    }

    [Fact]
    public async Task A_field_of_opponents_is_deleted_when_all_players_in_it_have_claimed_the_result()
    {
        Login player = await LogIn("phone"),
            away = await LogIn("tablet");
        foreach (int week in (int[])[0, 1, 2, 3, 4])
        {
            clock.Now = monday.AddDays(7 * week);
            // Takes the result of the week before, so that the player no longer needs its field.
            // In the first week there is nothing to claim.
            await Trigger(player, ClaimStar);
            await Trigger(player, EnrolStar);
            await Save(player, 100 + 100 * week);
            // This player takes part only in the first week.
            if (week > 0)
                continue;
            await Trigger(away, EnrolStar);
            await Save(away, 50);
        }
        // A field has fifty opponents, so five rounds without any deletion would leave 250 rows.
        // At most four fields may remain, and the one where the other player has not claimed yet
        // must be among them.
        Assert.InRange((long)RunSql("SELECT count(*) FROM effort")!, 150, 200);
        // The result of the first week is still there after four weeks.
        Assert.True((bool)(await Trigger(away, ClaimStar))["tagbool"]!);
    }

    /// <param name="wasIdle">After hours without requests, all is settled at once.</param>
    [Theory, InlineData(false), InlineData(true)]
    public async Task A_large_tournament_is_settled_in_steps_while_players_can_already_claim_their_results(bool wasIdle)
    {
        clock.Now = monday;
        Login first = await LogIn("phone"),
            second = await LogIn("tablet");
        foreach (var player in (Login[])[first, second])
            await Trigger(player, EnrolStar);
        await Save(first, 9_000);
        await Save(second, 8_000);
        // Adds fields that are settled before that of the two players. Each has one player, who wins it.
        RunSql(
            """
            CREATE TEMP TABLE number AS WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 250) SELECT i FROM n;
            INSERT INTO player (tag, cups, came) SELECT 'ROBOT' || i, 10, 1 FROM number;
            INSERT INTO field (id, round, strength, begun) SELECT -i, round, strength, begun FROM number, field;
            INSERT INTO effort (field, player, entrant, start) SELECT -i, 'ROBOT' || i, 'ROBOT' || i, 0 FROM number;
            """
        );
        // Midnight at the start of Friday, because the nine hours of monday are taken off.
        var end = monday.AddDays(4) - monday.TimeOfDay;
        // A login one minute before the end keeps the server from being idle. Otherwise, its last
        // request was on Monday.
        if (!wasIdle)
        {
            clock.Now = end.AddMinutes(-1);
            await LogIn("phone");
        }
        clock.Now = end;
        // These stars come too late.
        await Save(second, 10_000);
        // After an idle time, this one request has settled every field. Otherwise, some are still
        // open, and the claims below come in the middle of the work.
        Assert.Equal(wasIdle, (long)RunSql("SELECT count(*) FROM field WHERE NOT settled")! == 0);
        Assert.EndsWith("_0", (string)(await Trigger(first, ClaimStar))["tagstring"]!);
        Assert.EndsWith("_1", (string)(await Trigger(second, ClaimStar))["tagstring"]!);
        // The server leaves time for requests between the steps.
        for (int tries = 0; (long)RunSql("SELECT count(*) FROM field WHERE NOT settled")! > 0; tries++)
        {
            Assert.True(tries < 3000, "the tournament was not settled in time");
            await Post("state.check", login: first.Session);
            await Task.Delay(20);
        }
        // Every robot was alone in its field and so has place 0. The count comes from the database
        // as a long, hence 250L.
        Assert.Equal(250L, RunSql("SELECT count(*) FROM player WHERE tag LIKE 'ROBOT%' AND star_rank = 0"));

        // The clock was ahead, so the tournament continues. It brings no second prize.
        clock.Now = monday.AddDays(2);
        await Trigger(first, EnrolStar);
        await Save(first, 15_000);
        clock.Now = monday.AddDays(4);
        // The player has already claimed this round before the clock was set back, so a higher
        // score in it changes nothing.
        Assert.False((bool)(await Trigger(first, ClaimStar))["tagbool"]!);
    }

    [Fact]
    public async Task A_field_has_fifty_players_and_its_ranking_does_not_change_in_the_last_hour()
    {
        clock.Now = monday;
        Login player = await LogIn("phone"),
            other = await LogIn("tablet");
        await Trigger(player, EnrolStar);
        await Trigger(other, EnrolStar);
        Assert.Equal(50, (await Standings(player)).Count);
        for (int day = 1; day <= 3; day++)
        {
            clock.Now = monday.AddDays(day);
            await Save(player, day * 40);
        }
        // Thursday at 23:00, one hour before the round ends.
        clock.Now = new(2030, 5, 9, 23, 0, 0, TimeSpan.Zero);
        var last = await Standings(player);
        Assert.Equal(last.OrderByDescending(one => one.Score), last);
        // The saves are totals, so the score is the last one, 120, and not the sum of 40, 80 and
        // 120.
        Assert.Equal(120, last.Single(one => one.Tag == player.Tag).Score);
        Assert.InRange(last.FindIndex(one => one.Tag == player.Tag), 0, 15);
        Assert.Equal(
            last.FindIndex(one => one.Tag == player.Tag),
            (int)(await Ask("social.requestuserprofile", $$"""{"usertag":"{{player.Tag}}"}""", player))["startourrank"]!
        );
        // Real players of the same strength who enter at the same time are in the same field.
        Assert.Contains(last, one => one.Tag == other.Tag);

        // Another star round has come and gone since then, but the player did not enter it. They
        // still see the old standings, with the same scores in the same order.
        clock.Now += TimeSpan.FromDays(9);
        Assert.Equal(last, await Standings(player));
        Assert.Equal($"{last.FindIndex(one => one.Tag == player.Tag)}", ((string)(await Trigger(player, ClaimStar))["tagstring"]!).Split('_')[1]);
    }

    [Fact]
    public async Task A_much_stronger_player_does_not_compete_with_a_newcomer()
    {
        clock.Now = monday;
        Login expert = await LogIn("phone"),
            newcomer = await LogIn("tablet");
        await Trigger(expert, EnrolStar);
        await Save(expert, 20_000);
        clock.Now = monday.AddDays(7);
        // Claims the first round, whose 20,000 stars make the expert much stronger than a newcomer
        // without any round.
        await Trigger(expert, ClaimStar);
        foreach (var player in (Login[])[expert, newcomer])
            await Trigger(player, EnrolStar);
        Assert.DoesNotContain(await Standings(newcomer), one => one.Tag == expert.Tag);
    }

    [Fact]
    public async Task No_prize_is_lost_if_the_servers_clock_was_a_year_ahead_for_a_while()
    {
        var player = await LogIn("phone");
        int cups = 0;
        // Day 364 is a Monday 52 weeks later. There, the player claims the first round and enters
        // one in the future. Back on day 0 they enter again, but on day 7 that round brings
        // nothing more, since it has been claimed. The round of day 7 must not suffer from this,
        // so day 14 has a prize again.
        foreach (var (day, hasPrize) in ((int, bool)[])[(0, false), (364, true), (0, false), (7, false), (14, true)])
        {
            clock.Now = monday.AddDays(day);
            Assert.Equal(hasPrize, (bool)(await Trigger(player, ClaimStar))["tagbool"]!);
            await Trigger(player, EnrolStar);
            // The total must grow in each step, because only the gain since entering counts.
            await Save(player, cups += 100);
        }
    }

    [Theory, InlineData(false), InlineData(true)]
    public async Task A_round_that_ended_early_because_of_a_wrong_clock_continues_and_brings_only_one_prize(bool takesPrize)
    {
        clock.Now = monday;
        var player = await LogIn("phone");
        await Trigger(player, EnrolStar);
        await Save(player, 10_000);
        // Saturday, after the end of the round.
        clock.Now = monday.AddDays(5);
        Assert.Equal(Finished, (int)(await Trigger(player, CheckStar))["tagint"]!);
        if (takesPrize)
            await Trigger(player, ClaimStar);

        // Back to the first day. The round must be open again for the player, without entering it
        // a second time.
        clock.Now = monday.AddHours(2);
        await Save(player, 20_000);
        Assert.Equal((true, Open), ((bool)(await Trigger(player, CheckStar))["tagbool"]!, (int)(await Trigger(player, CheckStar))["tagint"]!));
        // The score is still counted from the first entry, so it is the whole 20,000 and not just
        // the 10,000 collected since the clock was set back.
        Assert.Equal(20_000, (await Standings(player)).Single(one => one.Tag == player.Tag).Score);
        clock.Now = monday.AddDays(5);
        // The claim succeeds here only if the player has not claimed before, so there is exactly
        // one prize in both cases.
        Assert.Equal(!takesPrize, (bool)(await Trigger(player, ClaimStar))["tagbool"]!);
        Assert.Single((await Post("state.check", login: player.Session))["grants"]!.AsArray());
    }

    [Fact]
    public async Task A_player_keeps_their_place_in_a_past_round_if_the_server_starts_before_its_clock_is_set()
    {
        clock.Now = monday;
        Login winner = await LogIn("phone"),
            other = await LogIn("tablet");
        await Trigger(winner, EnrolStar);
        await Trigger(other, EnrolStar);
        await Save(winner, 10_000);
        await Save(other, 9_000);
        clock.Now = friday;
        await Trigger(other, ClaimStar);
        // These stars come after the end. They would put the other player first if the server
        // calculated the places anew from the current totals.
        await Save(other, 30_000);

        // The server starts with a clock twenty years behind, when the round has not even begun,
        // and only then gets the right time. The stored result must survive that.
        clock.Now = monday.AddYears(-20);
        Restart();
        clock.Now = friday;
        Assert.EndsWith("_0", (string)(await Trigger(winner, CheckStar))["tagstring"]!);
    }

    [Fact]
    public async Task Players_get_only_one_prize_for_a_round_even_if_the_clock_was_ahead_until_the_next_round_had_ended_too()
    {
        clock.Now = monday;
        var player = await LogIn("phone");
        await CreateClan(player);
        await Trigger(player, EnrolStar);
        await Save(player, 9_000);
        clock.Now = friday;
        // The player takes the prize of the star round here, so the last claim must fail.
        await Trigger(player, ClaimStar);
        await Trigger(player, EnrolClan);
        // By now the clan round has ended as well, so the star round is no longer the latest one
        // that is over.
        clock.Now = monday.AddDays(7);
        await Trigger(player, CheckStar);

        // Back to Thursday of the first week, when the star round that has been claimed is open
        // again.
        clock.Now = monday.AddDays(3);
        await Trigger(player, EnrolStar);
        await Save(player, 18_000);
        clock.Now = friday;
        Assert.False((bool)(await Trigger(player, ClaimStar))["tagbool"]!);
    }

    [Fact]
    public async Task A_profile_shows_the_best_place_that_the_player_has_ever_reached()
    {
        var player = await LogIn("phone");
        int cups = 0;
        // The three gains are added to a growing total. Only the second is enough to win, so the
        // best place must come from the middle round, neither the first nor the last.
        foreach (var (week, collected) in ((int, int)[])[(0, 3), (1, 10_000), (2, 3)])
        {
            clock.Now = monday.AddDays(7 * week);
            await Trigger(player, ClaimStar);
            await Trigger(player, EnrolStar);
            await Save(player, cups += collected);
        }
        clock.Now = monday.AddDays(21);
        var profile = await Ask("social.requestuserprofile", $$"""{"usertag":"{{player.Tag}}"}""", player);
        Assert.Equal(0, (int)profile["beststrank"]!);
        // The place in the last round, which a gain of 3 stars cannot win. It is shown although
        // the player has not claimed that round.
        Assert.InRange((int)profile["startourrank"]!, 1, 49);
    }

    [Fact]
    public async Task Entering_a_round_in_its_last_hours_does_not_make_it_easy_to_win()
    {
        // Thursday at 21:00, three hours before the end.
        clock.Now = monday.AddDays(3.5);
        var player = await LogIn("phone");
        await Trigger(player, EnrolStar);
        await Save(player, 3);
        // At least ten opponents must be ahead of a player with 3 stars, so they cannot all start
        // from 0 when the player enters.
        Assert.InRange((await Standings(player)).FindIndex(one => one.Tag == player.Tag), 10, 49);
    }

    [Fact]
    public async Task A_player_who_joins_a_clan_during_a_tournament_can_compete_for_it_at_once()
    {
        clock.Now = friday;
        Login founder = await LogIn("phone"),
            friend = await LogIn("tablet"),
            other = await LogIn("laptop");
        string clan = await CreateClan(founder);
        await Trigger(founder, EnrolClan);
        // The friend joins after the clan has entered, so they were not a member at that time.
        await Join(friend, clan);
        Assert.True((bool)(await Trigger(friend, EnrolClan))["tagbool"]!);
        // A member who does not look at the tournament takes part, too.
        await Join(other, clan);
        await Save(founder, 9_000);
        await Save(friend, 8_000);
        await Save(other, 7_000);
        // All shields count for the same result of the clan.
        var members = (await Ask("social.requestclanmemberlist", $$"""{"listtype":{{ClanMemberList}}}""", friend))["arrfriendinfo"]!.AsArray();
        // Only the first three rows are compared, because neighbours may have joined the clan too.
        // They would come further down, since the list is sorted by shields.
        Assert.Equal(
            [(founder.Tag, 9_000), (friend.Tag, 8_000), (other.Tag, 7_000)],
            members.Take(3).Select(static one => ((string)one!["usertag"]!, (int)one["totalscore"]!))
        );
    }

    [Fact]
    public async Task Each_member_of_a_clan_can_claim_its_prize_even_after_another_has_done_so_and_entered_the_next_round()
    {
        clock.Now = friday;
        Login founder = await LogIn("phone"),
            friend = await LogIn("tablet");
        await Join(friend, await CreateClan(founder));
        // Enters the clan with all its members.
        await Trigger(founder, EnrolClan);
        await Save(founder, 9_000);
        await Save(friend, 8_000);
        // The next clan round is open, so each of the two can enter it right after claiming the
        // last one.
        clock.Now = friday.AddDays(7);
        foreach (var (player, place) in ((Login, int)[])[(founder, 1), (friend, 2)])
        {
            Assert.True((bool)(await Trigger(player, ClaimClan))["tagbool"]!);
            await Trigger(player, EnrolClan);
            // Both get the prize for the clan's first place, and their own prize depends on their
            // place within the clan. Packs count places from 1, unlike "tagstring".
            Assert.Equal(
                ["ClanTourReward_1", $"ClanTourPersonalReward_{place}"],
                (await Post("state.check", login: player.Session))["grants"]!.AsArray().Select(static grant => (string)grant!["pack"]!)
            );
        }
    }

    /// <param name="days">When the member does so. The round lasts three days.</param>
    [Theory, InlineData("social.clanjoinleft", 1), InlineData("data.remove", 1), InlineData("data.remove", 4)]
    public async Task A_clan_keeps_its_place_if_a_member_leaves_or_deletes_their_data(string path, int days)
    {
        clock.Now = friday;
        var (founder, member) = (await LogIn("phone"), await LogIn("tablet"));
        await Join(member, await CreateClan(founder));
        await Trigger(founder, EnrolClan);
        // Nearly all shields are the other member's, so the clan can only stay first if the 9000
        // still count when they are gone.
        await Save(founder, 1);
        await Save(member, 9_000);
        clock.Now = friday.AddDays(days);
        // The same body serves both paths, and only leaving a clan needs it.
        await Ask(path, """{"join":false}""", member);
        // The round ends, and continues because the clock was ahead.
        foreach (int day in (int[])[days, 4, 2])
        {
            clock.Now = friday.AddDays(day);
            Assert.EndsWith("_0", (string?)(await Trigger(founder, CheckClan))["tagstring"]);
        }
    }

    [Fact]
    public async Task A_clan_moves_up_if_the_only_member_of_a_better_one_deletes_their_data()
    {
        clock.Now = friday;
        var (best, second) = (await LogIn("phone"), await LogIn("tablet"));
        foreach (var (player, collected) in ((Login, long)[])[(best, 9_000), (second, 8_000)])
        {
            await CreateClan(player);
            await Trigger(player, EnrolClan);
            await Save(player, collected);
        }
        // Keeps neighbours (simulated players) out of the clans.
        RunSql("UPDATE clan SET next_guest = 0");
        // The round is over. Its places must still change below when the winner's data is deleted.
        clock.Now = friday.AddDays(4);
        Assert.EndsWith("_1", (string?)(await Trigger(second, CheckClan))["tagstring"]);
        // Nobody is left in the best clan, so its place becomes free. If another member had
        // remained, the clan would have kept it.
        await Ask("data.remove", "{}", best);
        Assert.EndsWith("_0", (string?)(await Trigger(second, CheckClan))["tagstring"]);
    }

    /// <param name="wasAlone">Whether the player has founded and entered the first clan themselves.</param>
    [Theory, InlineData(false), InlineData(true)]
    public async Task A_player_who_has_collected_nothing_for_a_clan_can_compete_for_the_next_one(bool wasAlone)
    {
        clock.Now = friday;
        Login player = await LogIn("phone"),
            stranger = await LogIn("laptop"),
            friend = await LogIn("tablet");
        // Either the player's own clan, or that of a stranger which the player joins below before
        // it enters.
        string clan = await CreateClan(wasAlone ? player : stranger);
        if (!wasAlone)
            await Join(player, clan);
        // Enters the clan with all its members.
        await Trigger(wasAlone ? player : stranger, EnrolClan);
        // Leaves without having saved a single shield, so nothing ties the player to the first
        // clan's result.
        await Ask("social.clanjoinleft", """{"join":false}""", player);
        await Join(player, await CreateClan(friend));
        await Trigger(friend, EnrolClan);
        await Save(player, 9_000);
        // The friend's list has the best member first. That must be the player, with everything
        // collected since the change.
        var best = (await Ask("social.requestclanmemberlist", $$"""{"listtype":{{ClanMemberList}}}""", friend))["arrfriendinfo"]![0]!;
        Assert.Equal((player.Tag, 9_000), ((string)best["usertag"]!, (int)best["totalscore"]!));
    }

    [Fact]
    public async Task A_player_who_changes_the_clan_during_a_tournament_gets_only_one_prize()
    {
        clock.Now = friday;
        Login player = await LogIn("phone"),
            founder = await LogIn("tablet");
        await CreateClan(player);
        await Trigger(player, EnrolClan);
        // The player has entered with their own clan but collected nothing for it.
        await Ask("social.clanjoinleft", """{"join":false}""", player);
        await Join(player, await CreateClan(founder));
        await Trigger(founder, EnrolClan);
        await Save(player, 9_000);
        clock.Now = friday.AddDays(7);
        // Two clans have been entered with this player, but only the first claim may succeed.
        foreach (bool hasPrize in (bool[])[true, false])
            Assert.Equal(hasPrize, (bool)(await Trigger(player, ClaimClan))["tagbool"]!);
    }

    /// <summary>The game reports the last gift that it has received. If the database does not know it, the player must get nothing twice.</summary>
    [Fact]
    public async Task If_the_database_has_lost_a_gift_the_player_can_still_win_the_current_round_but_not_an_earlier_one()
    {
        clock.Now = monday;
        var player = await LogIn("phone");
        // Does not claim in the second week, so the results of both rounds could be waiting.
        foreach (int week in (int[])[0, 1])
        {
            clock.Now = monday.AddDays(7 * week);
            await Trigger(player, EnrolStar);
            await Save(player, 5_000 + 5_000 * week);
        }
        // Reports a gift with a date in the second round, although the server has not given any.
        // From then on, the first round must count as already paid.
        await Post("state.check", login: player.Session, lastGrant: clock.Now.ToUnixTimeMilliseconds());
        clock.Now = monday.AddDays(14);
        // The first claim is for the second round, which was still running at the time of the
        // reported gift. The second claim finds nothing, because the round before is lost.
        foreach (bool hasPrize in (bool[])[true, false])
            Assert.Equal(hasPrize, (bool)(await Trigger(player, ClaimStar))["tagbool"]!);
    }

    [Fact]
    public async Task Clans_that_enter_a_round_in_its_last_hours_all_start_with_what_their_neighbours_have_collected()
    {
        clock.Now = friday;
        const int countries = 6;
        Login[] founders = await Task.WhenAll(Enumerable.Range(1, countries).Select(country => LogIn($"phone {country}", $""","country":{country}""")));
        // The founders are in the order of their countries, so founder i belongs to country i + 1.
        // The update puts all neighbours of that country into the founder's clan.
        for (int i = 0; i < countries; i++)
            RunSql($"UPDATE player SET clan = '{await CreateClan(founders[i])}' WHERE country = {i + 1}");
        // Sunday at 21:00, three hours before the end of the clan round.
        clock.Now = friday.AddDays(2.5);
        foreach (var founder in founders)
            await Trigger(founder, EnrolClan);
        // Some of these clans are of the same strength, and so in the same field.
        Assert.InRange((long)RunSql("SELECT count(*) FROM field")!, 1, countries - 1);
        // None of them is also an opponent in another field, where only its neighbours would collect for it.
        Assert.Equal((long)countries, RunSql("SELECT count(DISTINCT field || entrant) FROM effort WHERE entrant IN (SELECT clan FROM player WHERE came > 0)"));
        // No founder has saved any shields, so the sum comes from the neighbours alone. If they
        // counted only from the late entry, it would be far too low. In SQLite, max with two
        // arguments works on each row, so a negative gain counts as 0.
        foreach (var founder in founders)
            Assert.InRange(
                (long)
                    RunSql(
                        $"""
                        SELECT sum(max(shields - start, 0)) FROM effort JOIN player ON tag = player
                        WHERE (field, entrant) = (SELECT field, entrant FROM effort WHERE player = '{founder.Tag}')
                        """
                    )!,
                500,
                5000
            );
    }

    [Fact]
    public async Task Neighbours_from_any_country_collect_for_a_players_clan_while_nobody_is_online()
    {
        clock.Now = friday;
        const int poland = 170;
        var player = await LogIn("phone", $""","country":{poland}""");
        string clan = await CreateClan(player);
        // Puts the neighbours of the player's country into the clan at once, without waiting for
        // them to join.
        RunSql($"UPDATE player SET clan = '{clan}' WHERE country = {poland}");
        await Trigger(player, EnrolClan);
        await Save(player, 5);
        clock.Now = friday.AddDays(4);
        // The first request since the first day of the round. It must come before the query, which
        // reads the final results.
        await Trigger(player, CheckClan);
        // The player has collected just 5 shields, so almost everything must come from the
        // neighbours in those days without a request.
        Assert.InRange((long)RunSql($"SELECT sum(final) FROM effort WHERE entrant = '{clan}'")!, 1000, 5000);
    }

    [Fact]
    public async Task A_clans_best_place_is_that_of_its_players_and_not_one_of_its_neighbours_in_another_clans_field()
    {
        // Clans of neighbours, which exist without a player. Each of them gets one player below.
        string[] clans = ["BURROW", "PORCH", "ZUCKER", "MANEGE", "SAMBA", "GELATO"];
        clock.Now = friday;
        foreach (string clan in clans)
        {
            var player = await LogIn(clan);
            await Join(player, clan);
            await Trigger(player, EnrolClan);
            await Save(player, 9_000);
            // The clans enter one after another, so a later one may already be an opponent in the
            // field of an earlier one. The sixth enters 15 hours after the first, when the round
            // is still open.
            clock.Now += TimeSpan.FromHours(3);
        }
        clock.Now = monday.AddDays(8);
        var visitor = await LogIn("phone");
        foreach (string clan in clans)
        {
            var found = await Ask("social.requestclaninfo", $$"""{"clantorequesttag":"{{clan}}"}""", visitor);
            // The player's 9000 shields win the clan's own field. A worse place as an opponent
            // elsewhere must not be shown instead.
            Assert.Equal(0, (int)found["bestctrank"]!);
            // The player's 9000 and what the neighbours in the clan have added.
            Assert.InRange((int)found["bestctscore"]!, 9_000, 20_000);
        }
        // A clan without players competes in several fields. It shows the best of its places, because players have seen it there.
        foreach (string clan in clans)
        {
            var field = (await Ask("social.requestclanranklist", $$"""{"listType":{{ClanList}}}""", await LogIn(clan)))["arrclaninfo"]!.AsArray();
            Assert.Equal(20, field.Count);
            // Index counts places from 0. The clan's best place can be better than the one in this
            // field, but not worse.
            foreach (var (place, other) in field.Index().Where(one => !clans.Contains((string)one.Item!["clantag"]!)))
                Assert.InRange((int)other!["bestctrank"]!, 0, place);
        }
    }

    /// <summary>
    /// Keeps the order of the answer, so the index of a player is their place counted from 0.
    /// </summary>
    async Task<List<(string Tag, long Score)>> Standings(Login player) =>
        [
            .. (await Ask("social.personalrank", $$"""{"listtype":{{StarList}}}""", player))["arrfriendinfo"]!
                .AsArray()
                .Select(one => ((string)one!["usertag"]!, (long)one["totalscore"]!)),
        ];

    async Task<string> CreateClan(Login founder) => (string)(await Ask("social.clancreate", """{"claninfo":{"name":"Moles"}}""", founder))["clantag"]!;

    /// <summary>
    /// The answer is not needed, but Ask still fails the test if the clan refuses the player.
    /// </summary>
    Task Join(Login player, string clan) => Ask("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", player);

    /// <summary>
    /// Enters, checks or claims, depending on the type. A refused claim is also "ok", and only
    /// "tagbool" tells whether it succeeded.
    /// </summary>
    Task<JsonNode> Trigger(Login player, int type) => Ask("social.remotetrigger", $$"""{"triggertype":{{type}}}""", player);

    /// <summary>
    /// Saves totals and not gains. The shields are the same number as the stars unless moreShields
    /// is added, so one call serves both tournaments.
    /// </summary>
    async Task Save(Login player, long collected, long moreShields = 0)
    {
        string previous = saveDates.GetValueOrDefault(player.Tag, "0");
        var answer = await Ask(
            "state.save",
            $$$"""
            {"state":{"tournamentData":{"star":{"collected":{{{collected}}} },"clan":{"counted":{{{collected + moreShields}}} } } },"previous":{{{previous}}} }
            """,
            player
        );
        // Without this, the player's next save would name an outdated one as its predecessor.
        saveDates[player.Tag] = (string)answer["date"]!;
    }

    async Task<JsonNode> Ask(string path, string body, Login player)
    {
        var answer = await Post(path, body, player.Session);
        Assert.True(Status(answer) == "ok", answer.ToJsonString());
        return answer["data"]!;
    }
}

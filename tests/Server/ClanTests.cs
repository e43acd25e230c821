/*
 * Checks the rules of clans through requests to a test server: who leads, who may join, how
 * neighbours, the members who are not players, fill a clan, and what it counts. A test logs in
 * several devices, founds a clan, moves the shared clock and compares the answers that different
 * players get. Neighbours arrive as time passes, so a clan whose clock has not moved holds just
 * its players. Steps that must succeed go through Ask, which checks the status and unwraps the
 * data, while expected refusals call Post and look for an error.
 */
using System.Text.Json.Nodes;

namespace Hopreel.Tests.Server;

public class ClanTests : ServerTest
{
    [Fact]
    public async Task Only_the_founder_can_change_a_clan_and_the_active_member_who_joined_first_succeeds_them()
    {
        Login founder = await LogIn("phone"),
            inactive = await LogIn("attic");
        // If both had joined at the same time, the one whose tag comes first would be the next leader. Here, that is the one who joins last.
        Login[] others = [await LogIn("tablet"), await LogIn("laptop")];
        // The friend gets the tag that sorts last, so choosing by tag instead of by time of
        // joining would pick the novice and fail the test.
        var (friend, novice) = string.CompareOrdinal(others[0].Tag, others[1].Tag) > 0 ? (others[0], others[1]) : (others[1], others[0]);
        string clan = await CreateClan(founder),
            change = $$$"""{"claninfo":{"clantag":"{{{clan}}}","name":"Mine now"}}""";
        foreach (var member in (Login[])[inactive, friend, novice])
        {
            // The three join on days 10, 20 and 30. By then the first has sent nothing for 20 days
            // and no longer counts as active, although he joined before the others.
            clock.Now += TimeSpan.FromDays(10);
            await Ask("state.check", "{}", member);
            await Join(clan, member);
        }
        // Without this request the friend would have been last seen ten days ago. It keeps him
        // clearly active when the heir is chosen.
        await Ask("state.check", "{}", friend);
        // A high level in the save does not make the player the next leader.
        await Ask("state.save", """{"state":{"progressData":{"MaxMatch3Level":90000}},"previous":0}""", novice);
        Assert.Equal("error", Status(await Post("social.clancreate", change, friend.Session)));
        Assert.Equal(friend.Tag, (string?)(await Info(clan, founder))["heirtag"]);
        // The founder is told who the heir is, but the novice is not.
        Assert.Null((await Info(clan, novice))["heirtag"]);

        await Leave(founder);
        // When a member who does not lead the clan leaves it, the leader stays the same.
        await Leave(novice);
        Assert.Equal("Mine now", (string)(await Ask("social.clancreate", change, friend))["name"]!);
        Assert.Contains("Clan.Renamed", (await Ask("social.requestclanchatmsg", $$"""{"clantag":"{{clan}}"}""", friend)).ToJsonString());
        Assert.Equal(friend.Tag, (string)(await Ask("state.check", "{}", friend))["foundertag"]!);

        // A clan is deleted together with its last member.
        clan = await CreateClan(founder);
        // The clock has not moved since this clan was founded, so no neighbour has come and the
        // founder is its last member.
        await Post("data.remove", "{}", founder.Session);
        Assert.Equal("error", Status(await Post("social.requestclaninfo", $$"""{"clantorequesttag":"{{clan}}"}""", friend.Session)));
    }

    [Fact]
    public async Task A_clan_accepts_players_from_its_required_level_on()
    {
        Login founder = await LogIn("phone"),
            player = await LogIn("tablet");
        string clan = await CreateClan(founder),
            date = "0";
        await Ask("social.clancreate", $$$"""{"claninfo":{"clantag":"{{{clan}}}","name":"Moles","requiredlevel":5}}""", founder);
        // The same player tries twice: level 4 is just below the required 5 and is refused, and
        // level 5 is let in. The date returned by the first save goes into the second one as the
        // previous date.
        foreach (var (level, status) in ((int, string)[])[(4, "error"), (5, "ok")])
        {
            string save = $$$"""{"state":{"progressData":{"MaxMatch3Level":{{{level}}} } },"previous":{{{date}}} }""";
            date = (string)(await Ask("state.save", save, player))["date"]!;
            Assert.Equal(status, Status(await Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", player.Session)));
        }
    }

    [Fact]
    public async Task When_a_founder_leaves_another_player_leads_the_clan_and_not_a_neighbour()
    {
        Login founder = await LogIn("phone"),
            friend = await LogIn("tablet");
        string clan = await CreateClan(founder);
        // Nine hours let neighbours settle in before the friend does. They have been there longer,
        // yet the lead must go to the player. More than five members at the end shows that they
        // stayed.
        clock.Now += TimeSpan.FromHours(9);
        await Join(clan, friend);
        await Leave(founder);
        var info = await Info(clan, founder);
        Assert.Equal((friend.Tag, true), ((string)info["foundertag"]!, (int)info["member"]! > 5));
    }

    [Fact]
    public async Task A_founder_who_leaves_only_neighbours_in_a_closed_clan_can_return_and_lead_it_again()
    {
        Login founder = await LogIn("phone"),
            stranger = await LogIn("tablet");
        // This body closes the clan with status 2 and a required level of 50. It is used three
        // times: to close the clan, to show that the founder has lost his rights after leaving,
        // and to show that he has them again.
        string clan = await CreateClan(founder),
            close = $$$"""{"claninfo":{"clantag":"{{{clan}}}","name":"Moles","requiredlevel":50,"status":2}}""";
        clock.Now += TimeSpan.FromHours(3);
        await Ask("social.clancreate", close, founder);
        // With nobody but neighbours beside the founder, there is no heir.
        Assert.Null((await Info(clan, founder))["heirtag"]);
        await Leave(founder);

        Assert.Equal("error", Status(await Post("social.clancreate", close, founder.Session)));
        Assert.Equal("error", Status(await Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", stranger.Session)));
        // The clan comes first in the list for its former founder, and he can join it although it
        // is closed to the stranger.
        Assert.Equal(clan, (string)(await Recommended(founder))[0]!["clantag"]!);
        await Join(clan, founder);
        await Ask("social.clancreate", close, founder);
    }

    [Fact]
    public async Task When_a_founder_is_deleted_a_member_leads_the_clan_and_not_a_player_who_joins_later()
    {
        Login founder = await LogIn("phone"),
            member = await LogIn("tablet"),
            stranger = await LogIn("laptop");
        string clan = await CreateClan(founder);
        clock.Now += TimeSpan.FromHours(3);
        await Ask("state.check", "{}", founder);
        // The founder leaves before the member joins and is deleted only afterwards, so the clan
        // loses its founder while the member is already in it. Three days later the stranger must
        // still find the member in the lead.
        await Leave(founder);
        await Join(clan, member);
        await Post("data.remove", "{}", founder.Session);
        clock.Now += TimeSpan.FromDays(3);
        await Ask("state.check", "{}", member);
        await Join(clan, stranger);
        Assert.Equal(member.Tag, (string)(await Ask("state.check", "{}", stranger))["foundertag"]!);
    }

    /// <summary>
    /// The cases are: the founder is deleted and then the stranger joins, the founder joins another
    /// clan and then the stranger joins, and the stranger joins before the founder goes to another
    /// clan.
    /// </summary>
    [Theory, InlineData(true, false), InlineData(false, false), InlineData(false, true)]
    public async Task A_player_in_a_clan_of_neighbours_leads_it_if_its_founder_was_deleted_or_joins_another(bool isDeleted, bool joinsFirst)
    {
        Login founder = await LogIn("phone"),
            stranger = await LogIn("tablet");
        string clan = await CreateClan(founder);
        // Three hours bring in neighbours, without whom the clan would be deleted when its founder
        // leaves.
        clock.Now += TimeSpan.FromHours(3);
        await Ask("state.check", "{}", founder);
        await Leave(founder);
        if (joinsFirst)
            await Join(clan, stranger);
        if (isDeleted)
            await Post("data.remove", "{}", founder.Session);
        else
            await Join("CLOVER", founder);
        if (!joinsFirst)
            await Join(clan, stranger);
        // If the player was there first, the clan keeps its founder until the next hour.
        clock.Now += TimeSpan.FromHours(joinsFirst ? 1 : 0);
        Assert.Equal(stranger.Tag, (string)(await Ask("state.check", "{}", stranger))["foundertag"]!);
    }

    [Fact]
    public async Task A_removed_member_cannot_rejoin_for_three_days_and_the_profile_shows_that_only_to_them()
    {
        Login founder = await LogIn("phone"),
            member = await LogIn("tablet");
        string clan = await CreateClan(founder),
            join = $$"""{"clantag":"{{clan}}","join":true}""";
        await Join(clan, member);
        await Ask("social.clanmembermanage", $$"""{"clantag":"{{clan}}","usertag":"{{member.Tag}}"}""", founder);
        Assert.Equal((clan, null), (await ClanThatRemovedMember(member), await ClanThatRemovedMember(founder)));
        // 71 of the 72 hours have passed, so the ban has one hour left, and awayuntil must name
        // that moment.
        clock.Now += TimeSpan.FromHours(71);
        Assert.Equal("error", Status(await Post("social.clanjoinleft", join, member.Session)));
        Assert.Equal(clock.Now.AddHours(1).ToUnixTimeSeconds(), (long)(await Info(clan, member))["awayuntil"]!);
        Assert.DoesNotContain(await Recommended(member), found => (string)found!["clantag"]! == clan);
        // The member can still join other clans.
        await Join("CLOVER", member);
        await Leave(member);

        // This completes exactly 72 hours, and joining must work at that very moment, not just
        // after it.
        clock.Now += TimeSpan.FromHours(1);
        await Join(clan, member);
        // This time, the member leaves voluntarily.
        await Leave(member);
        // The profile names a clan after a removal, but not after a member has left by choice,
        // even if the same clan removed them before.
        Assert.Null(await ClanThatRemovedMember(member));

        async Task<string?> ClanThatRemovedMember(Login viewer) =>
            (string?)(await Ask("social.requestuserprofile", $$"""{"usertag":"{{member.Tag}}"}""", viewer))["sentfrom"];
    }

    [Fact]
    public async Task A_founder_cannot_change_another_clan_remove_its_members_or_found_a_second_one()
    {
        Login founder = await LogIn("phone"),
            other = await LogIn("tablet");
        string clan = await CreateClan(founder),
            others = await CreateClan(other);
        // Both attempts must fail for different reasons: the other player is not in the founder's
        // own clan, and the founder does not lead the clan that the other player is in.
        foreach (string tag in (string[])[clan, others])
            Assert.Equal("error", Status(await Post("social.clanmembermanage", $$"""{"clantag":"{{tag}}","usertag":"{{other.Tag}}"}""", founder.Session)));
        foreach (string tag in (string[])["", others])
            Assert.Equal("error", Status(await Post("social.clancreate", $$$"""{"claninfo":{"clantag":"{{{tag}}}","name":"More"}}""", founder.Session)));
        // One member in each clan proves that nobody was removed, as no time has passed in which
        // neighbours could arrive.
        Assert.Equal((1, 1), ((int)(await Info(clan, founder))["member"]!, (int)(await Info(others, founder))["member"]!));
    }

    [Fact]
    public async Task A_clan_with_three_players_gets_no_more_neighbours_once_it_has_five_members()
    {
        Login founder = await LogIn("phone"),
            friend = await LogIn("tablet"),
            other = await LogIn("laptop");
        string clan = await CreateClan(founder);
        clock.Now += TimeSpan.FromHours(2);
        foreach (var member in (Login[])[friend, other])
            await Join(clan, member);
        clock.Now += TimeSpan.FromDays(2);
        // Three players and two neighbours make five, and two days are not enough to bring in a
        // sixth.
        Assert.Equal(5, (int)(await Info(clan, founder))["member"]!);
        await Leave(other);
        clock.Now += TimeSpan.FromHours(2);
        // With one player gone, four members remain and two of them are players. The limit for
        // three players no longer holds, so neighbours fill the clan up to five or six again.
        Assert.InRange((int)(await Info(clan, founder))["member"]!, 5, 6);
    }

    [Fact]
    public async Task Neighbours_move_from_forgotten_clans_to_new_ones_but_one_waits_for_a_founder_who_has_left()
    {
        var founder = await LogIn("phone");
        string forgotten = await CreateClanAmongMany(founder);
        await Leave(founder);
        clock.Now += TimeSpan.FromDays(31);
        var clans = new List<string>();
        for (int i = 0; i < 14; i++)
            clans.Add(await CreateClan(await LogIn($"new phone {i}")));
        // The clock goes forward by single hours with a request after each, so the server meets
        // every hour of the day and not one long jump.
        for (int hour = 0; hour < 24; hour++)
        {
            clock.Now += TimeSpan.FromHours(1);
            await Info(forgotten, founder);
        }
        foreach (string clan in clans)
            Assert.Equal(5, (int)(await Info(clan, founder))["member"]!);
        // Joining succeeds only if the clan still exists, and a clan is deleted with its last
        // member. So a neighbour must have stayed behind in it.
        await Join(forgotten, founder);
    }

    [Fact]
    public async Task Neighbours_stay_in_a_clan_while_its_founder_is_in_none()
    {
        var founder = await LogIn("phone");
        string clan = await CreateClanAmongMany(founder);
        await Leave(founder);
        for (int hour = 0; hour < 5; hour++)
        {
            clock.Now += TimeSpan.FromHours(1);
            await Info(clan, founder);
        }
        await Join(clan, founder);
        // The founder and four neighbours make five. Many clans compete for neighbours here, so
        // any that moved away in these hours would be hard to replace.
        Assert.Equal(5, (int)(await Info(clan, founder))["member"]!);
    }

    [Fact]
    public async Task A_clan_counts_the_points_and_helps_of_its_members()
    {
        // These points come with the login and stand for play on another server. They must not
        // raise the clan's score when the player joins.
        var player = await LogIn("phone", ""","points":900000""");
        var before = await Info("CLOVER", player);
        await Join("CLOVER", player);
        // Points from another server do not count for the clan.
        var after = await Info("CLOVER", player);
        Assert.Equal(((long)before["score"]!, Helps(before)), ((long)after["score"]!, Helps(after)));
        clock.Now += TimeSpan.FromDays(2);
        var (clan, members) = (
            await Info("CLOVER", player),
            (await Ask("social.requestclanmemberlist", """{"clantorequesttag":"CLOVER","listtype":9}""", player))["arrfriendinfo"]!.AsArray()
        );
        // The clan's totals must equal the sums over its member list, neighbours included, so both
        // answers have to follow the same rules for what counts.
        Assert.Equal((long)clan["seasoncore"]!, members.Sum(static member => (long)member!["totalscore"]!));
        Assert.Equal(Helps(clan).Total, members.Sum(static member => (long)member!["livesdonated"]!));
        // The week's helps must be more than none and fewer than the total, which shows that older
        // helps drop out of the week but stay in the total.
        Assert.InRange(Helps(clan).OfWeek, 1, Helps(clan).Total - 1);

        static (long Total, long OfWeek) Helps(JsonNode clan) => ((long)clan["totalhelps"]!, (long)clan["weeklyhelps"]!);
    }

    [Fact]
    public async Task Lives_count_for_the_clan_in_which_they_were_given_even_after_the_giver_has_left()
    {
        Login founder = await LogIn("phone"),
            friend = await LogIn("tablet");
        string clan = await CreateClan(founder);
        await Join(clan, friend);
        var messages = (await Ask("social.postclanchatmsg", $$"""{"clantag":"{{clan}}","msgtype":1}""", founder))["arrclanchatmsg"]!.AsArray();
        // The last message is the founder's own request, just posted, and its timestamp tells the
        // server which request the life is for.
        await Ask("social.postclansendlife", $$"""{"clantag":"{{clan}}","timestamp":"{{messages.Last()!["timestamp"]}}"}""", friend);
        await Leave(friend);
        string next = await CreateClan(friend);
        // No time has passed, so no neighbour can have helped and the friend's life is the only
        // one. It stays with the first clan and does not follow him to his own.
        Assert.Equal((1, 0), ((int)(await Info(clan, founder))["totalhelps"]!, (int)(await Info(next, friend))["totalhelps"]!));
    }

    [Fact]
    public async Task A_player_who_sends_no_request_for_ten_minutes_is_shown_as_offline()
    {
        Login player = await LogIn("phone"),
            friend = await LogIn("tablet");
        string clan = await CreateClan(player);
        await Join(clan, friend);
        await Ask("state.check", "{}", friend);
        // The minutes add up: the first check comes after 9 minutes and the second after 11, on
        // either side of the limit of ten. The friend sends nothing in between, while the player
        // does so before each check and stays online.
        foreach (var (minutes, isOnline) in ((int, bool)[])[(9, true), (2, false)])
        {
            clock.Now += TimeSpan.FromMinutes(minutes);
            await Ask("state.check", "{}", player);
            Assert.Equal(isOnline, (long)(await Ask("social.requestuserprofile", $$"""{"usertag":"{{friend.Tag}}"}""", player))["online"]! > 0);
            Assert.Equal(isOnline ? 2 : 1, (int)(await Ask("social.requestclanchatmsg", $$"""{"clantag":"{{clan}}"}""", player))["online"]!);
        }
    }

    [Fact]
    public async Task A_player_last_seen_while_the_servers_clock_was_a_year_ahead_counts_as_offline_and_inactive()
    {
        Login founder = await LogIn("phone"),
            away = await LogIn("attic"),
            friend = await LogIn("tablet");
        string clan = await CreateClan(founder);
        await Join(clan, away);
        clock.Now += TimeSpan.FromDays(365);
        await Ask("state.check", "{}", away);
        // The clock returns to its old time, so the player in the attic was last seen in the
        // future. After the 20 days below, that moment still lies 345 days ahead.
        clock.Now -= TimeSpan.FromDays(365);
        await Ask("state.check", "{}", founder);
        clock.Now += TimeSpan.FromDays(20);
        await Join(clan, friend);
        await Ask("state.check", "{}", friend);
        Assert.Equal(0, (long)(await Ask("social.requestuserprofile", $$"""{"usertag":"{{away.Tag}}"}""", founder))["online"]!);
        // The player in the attic joined first, but a last visit in the future does not count as
        // activity, so the friend is the heir.
        Assert.Equal(friend.Tag, (string?)(await Info(clan, founder))["heirtag"]);
    }

    [Fact]
    public async Task A_clan_score_too_large_for_the_game_is_sent_as_the_largest_32_bit_integer()
    {
        Login player = await LogIn("phone");
        string clan = await CreateClan(player);
        // This sets the points of all players directly in the database. 3,000,000,000 is above
        // 2,147,483,647, so both scores must be cut to that value instead of overflowing.
        RunSql("UPDATE player SET points = 3000000000");
        var found = await Info(clan, player);
        Assert.Equal((int.MaxValue, int.MaxValue), ((long)found["score"]!, (long)found["seasoncore"]!));
    }

    async Task<string> CreateClan(Login founder)
    {
        // The body has no clantag, so it founds a clan, whereas the bodies with one change an
        // existing clan.
        const string clan = """{"claninfo":{"name":"Moles","desc":"","badge":"1_1_1","requiredlevel":0,"status":0,"location":80}}""";
        return (string)(await Ask("social.clancreate", clan, founder))["clantag"]!;
    }

    // Lets others found so many clans that there are not enough neighbours for all.
    async Task<string> CreateClanAmongMany(Login founder)
    {
        string clan = await CreateClan(founder);
        // The first clan gets a day to gather neighbours before 40 others are founded, and then
        // another day passes in which all of them compete.
        clock.Now += TimeSpan.FromDays(1);
        for (int i = 0; i < 40; i++)
            await CreateClan(await LogIn($"other phone {i}"));
        clock.Now += TimeSpan.FromDays(1);
        return clan;
    }

    Task<JsonNode> Info(string clan, Login player) => Ask("social.requestclaninfo", $$"""{"clantorequesttag":"{{clan}}"}""", player);

    async Task<JsonArray> Recommended(Login player) => (await Ask("social.requestclanranklist", """{"listType":13}""", player))["arrclaninfo"]!.AsArray();

    Task Join(string clan, Login player) => Ask("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", player);

    /// <summary>
    /// No clan is named here: the player leaves whichever one he is in.
    /// </summary>
    Task Leave(Login player) => Ask("social.clanjoinleft", """{"join":false}""", player);

    async Task<JsonNode> Ask(string path, string body, Login player)
    {
        var answer = await Post(path, body, player.Session);
        // A failed request shows the whole answer in the test's message. Calls that are meant to
        // be refused must use Post, as this check would fail them.
        Assert.True(Status(answer) == "ok", answer.ToJsonString());
        return answer["data"]!;
    }
}

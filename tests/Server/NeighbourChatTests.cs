/*
 * Checks what neighbours write in a clan's chat, when they do it, and how they react to a player
 * who joins, asks for lives, helps, wins or climbs in the ranking. A test usually puts a player
 * into a clan, uploads saves or posts a request, moves the shared clock, and then reads the chat
 * with ReadMessages. The messages are parsed with the game's own classes and keyed by their
 * timestamps, so two readings can be compared by key. Saves form a chain in which each upload
 * names the date of the one before.
 */
using Hopreel.Game.Social.Clans.Chat;

namespace Hopreel.Tests.Server;

public class NeighbourChatTests : ServerTest
{
    [Fact]
    public async Task Neighbours_write_messages_even_if_nobody_reads_them_and_do_not_repeat_themselves()
    {
        var player = await LogInAndJoinClan("phone");
        var heard = await ReadMessages(player);
        // This is the first reading, straight after joining, so these messages are dated to a time
        // when the player was not there.
        Assert.InRange(heard.Count, 20, 100);
        for (int day = 0; day < 120; day++)
        {
            // Three steps take 34 hours, so the readings move through the times of day. All 120
            // steps together cover about 57 days.
            clock.Now += TimeSpan.FromHours(day % 3 == 0 ? 24 : 5);
            var now = await ReadMessages(player);
            // The response starts with the oldest messages. What was heard before and is newer
            // than the oldest text still shown must therefore be present with the same content. A
            // missing key makes the lookup below throw.
            long first = long.Parse(now.First(static one => one.Value is ClanChatMsgWords).Key);
            // A text stays until a hundred newer messages push it out. Requests for lives are not checked, because they disappear after a day.
            Assert.All(heard.Where(then => long.Parse(then.Key) > first && then.Value is ClanChatMsgWords), then => Assert.Equal(then.Value, now[then.Key]));
            heard = now;
        }
        var words = heard.Values.OfType<ClanChatMsgWords>().ToArray();
        Assert.InRange(words.Length, 40, 100);
        // A pair of topic and line stands for one text, and none may occur twice among the texts
        // that are shown together.
        Assert.True(words.Select(static said => (said.topic, said.line)).Distinct().Count() == words.Length);

        // After a year, there are no more new messages than after a day. The neighbours go on writing when the server's clock is set back.
        int before = heard.Count;
        clock.Now += TimeSpan.FromDays(365);
        Assert.InRange((await ReadMessages(player)).Keys.Except(heard.Keys).Count(), 1, 20);
        // By then, the server has deleted all messages that were pushed out.
        Assert.InRange((long)RunSql("SELECT count(*) FROM message WHERE clan = 'CLOVER'")!, 100, 200);
        // Together with the year added above, this leaves the clock two days after the last
        // reading in the loop.
        clock.Now -= TimeSpan.FromDays(365 - 2);
        var after = await ReadMessages(player);
        Assert.NotEmpty(after.Keys.Except(heard.Keys));
        // Going back five hours must not make up messages for a time that has already been read.
        clock.Now -= TimeSpan.FromHours(5);
        Assert.Empty((await ReadMessages(player)).Keys.Except(after.Keys));
    }

    [Theory, InlineData("CLOVER", 0), InlineData("BURROW", 11)]
    public async Task Neighbours_are_awake_and_greet_others_by_the_clock_of_their_own_country(string clan, int hoursAhead)
    {
        var player = await LogIn("phone");
        await Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", player.Session);
        foreach (var (time, message) in await ReadMessages(player, clan))
        {
            // Timestamps are milliseconds in UTC. For BURROW, 22:30 UTC becomes 9:30 the next
            // morning, when a good morning is right.
            int hour = DateTimeOffset.FromUnixTimeMilliseconds(long.Parse(time)).AddHours(hoursAhead).Hour;
            // Nothing may be written from 1:00 to 6:59. The hour after midnight is still allowed.
            Assert.False(hour is > 0 and < 7);
            if (message is ClanChatMsgWords { topic: "Talk.Morning" or "Talk.Evening" } greeting)
                Assert.Equal(greeting.topic == "Talk.Morning", hour < 12);
        }
        Assert.Equal((true, false), (await IsAnyOnlineAt(20), await IsAnyOnlineAt(4)));

        async Task<bool> IsAnyOnlineAt(int hour)
        {
            // The hour is local and is converted to UTC. For BURROW, 20:00 is 9:00 UTC, and 4:00
            // is 17:00 UTC on the day before.
            clock.Now = new DateTimeOffset(2030, 5, 10, hour, 0, 0, TimeSpan.FromHours(hoursAhead)).ToUniversalTime();
            var members = await Post("social.requestclanmemberlist", $$"""{"clantorequesttag":"{{clan}}","listtype":9}""", player.Session);
            // The player is left out, because their own requests could make them count as online.
            return members["data"]!["arrfriendinfo"]!.AsArray().Any(member => (string)member!["usertag"]! != player.Tag && (long)member["online"]! > 0);
        }
    }

    /// <summary>
    /// The first pass ended nine days ago and counts as none. The second still runs for nine days.
    /// </summary>
    [Theory, InlineData(-9, 3), InlineData(9, 5)]
    public async Task Neighbours_greet_a_new_member_by_name_and_send_three_lives_on_request_or_five_with_the_pass(int daysUntilPassEnds, int lives)
    {
        var player = await LogInAndJoinClan("phone", "Zoë");
        long passEnds = clock.Now.AddDays(daysUntilPassEnds).ToUnixTimeSeconds();
        // Three dollar signs are needed because two closing braces of the JSON directly follow the
        // inserted value.
        await Save(player, $$$"""{"vintoPassData":{"PayedVintoPassEndingTime":{{{passEnds}}}}}""", previous: 0);
        // Reading the chat resets the number of news, so the count a minute later contains only
        // what was written after joining.
        await ReadMessages(player);
        Assert.Equal(0, await CountNews());
        clock.Now += TimeSpan.FromMinutes(1);
        Assert.InRange(await CountNews(), 1, 3);
        Assert.Contains((await ReadMessages(player)).Values.OfType<ClanChatMsgWords>(), static said => said is { topic: "Talk.Greet", about: "Zoë" });

        await Post("social.postclanchatmsg", """{"clantag":"CLOVER","msgtype":1}""", player.Session);
        int received = 0;
        // The loop stops after 23 hours, because the request itself disappears after a day.
        for (int hour = 0; hour < 23; hour++)
        {
            clock.Now += TimeSpan.FromHours(1);
            int waiting = (int)(await Post("state.check", login: player.Session))["data"]!["gifts"]!;
            // The player opens nothing, so the number of waiting gifts may only grow and must not
            // exceed the limit at any hour.
            Assert.InRange(waiting, received, lives);
            received = waiting;
            if ((await ReadMessages(player)).Values.OfType<ClanChatMsgRequestLife>().FirstOrDefault(request => request.usertag == player.Tag) is { } own)
                Assert.Equal(received, own.received);
        }
        Assert.Equal(lives, received);

        async Task<int> CountNews() => (int)(await Post("state.check", login: player.Session))["data"]!["clan"]!;
    }

    [Fact]
    public async Task Neighbours_greet_a_new_member_who_was_in_the_clan_while_the_servers_clock_was_a_year_ahead()
    {
        clock.Now += TimeSpan.FromDays(365);
        // This visit leaves traces that are dated a year ahead. They must not count as a recent
        // greeting when the same device joins again at the earlier time.
        var player = await LogInAndJoinClan("phone");
        await Post("social.clanjoinleft", """{"join":false}""", player.Session);
        clock.Now -= TimeSpan.FromDays(365);
        await LogInAndJoinClan("phone");
        clock.Now += TimeSpan.FromMinutes(1);
        Assert.Contains((await ReadMessages(player)).Values.OfType<ClanChatMsgWords>(), static said => said.topic == "Talk.Greet");
    }

    [Fact]
    public async Task Neighbours_thank_a_player_for_help_and_comment_on_reaching_level_five()
    {
        var player = await LogInAndJoinClan("phone", "Zoë");
        long date = 0;
        foreach (int level in (int[])[4, 5, 6, 10])
            date = await Save(player, $$$"""{"progressData":{"MaxMatch3Level":{{{level}}}}}""", date);
        ClanChatMsgRequestLife? request = null;
        // Reads the chat hour by hour until a neighbour asks for a life. The clock also moves on
        // after the successful reading, so the help comes an hour later.
        for (; request == null; clock.Now += TimeSpan.FromHours(1))
            request = (await ReadMessages(player)).Values.OfType<ClanChatMsgRequestLife>().FirstOrDefault();
        await Post("social.postclansendlife", $$"""{"clantag":"CLOVER","timestamp":"{{request.timestamp}}"}""", player.Session);
        clock.Now += TimeSpan.FromHours(23);
        var about = (await ReadMessages(player))
            .Values.OfType<ClanChatMsgWords>()
            .Where(static said => said.about == "Zoë")
            .ToLookup(static said => said.topic);
        Assert.All(about["Talk.Level"], static said => Assert.Equal(5, said.number));
        // Of the levels 4, 5, 6 and 10, only 5 may be commented on, and by two neighbours. The
        // thanks must come once, from the neighbour who asked.
        Assert.Equal((2, 1), (about["Talk.Level"].Count(), about["Talk.Thanks"].Count()));
        Assert.Equal(request.usertag, about["Talk.Thanks"].Single().usertag);
    }

    /// <summary>
    /// Both cases win 9000 coins between two saves. Within five seconds that is one great win, but
    /// over three days it may be the sum of many small ones.
    /// </summary>
    [Theory, InlineData(5, true), InlineData(3 * 86400, false)]
    public async Task Neighbours_comment_on_a_great_win_but_not_on_the_sum_of_days_without_the_server(int secondsSinceSave, bool areImpressed)
    {
        var player = await LogInAndJoinClan("phone");
        long date = await Save(player, """{"slotsDataLT":{"lineCoins":500}}""", previous: 0);
        clock.Now += TimeSpan.FromSeconds(secondsSinceSave);
        await Save(player, """{"slotsDataLT":{"lineCoins":9500}}""", date);
        clock.Now += TimeSpan.FromDays(1);
        Assert.Equal(areImpressed, (await ReadMessages(player)).Values.OfType<ClanChatMsgWords>().Any(static said => said.topic == "Talk.Win"));
    }

    [Fact]
    public async Task Neighbours_praise_a_players_place_in_the_months_ranking_only_once()
    {
        // Points from another server do not count in the ranking.
        const int earnedElsewhere = 1_000_000;
        var player = await LogInAndJoinClan("phone", "Zoë", $""","points":{earnedElsewhere}""");
        long date = 0;
        // The first save repeats the points from the login, so it adds nothing to the ranking. The
        // next one raises the total to 1,002,000, of which 2000 count.
        await Earn(0);
        await Earn(2000);
        var ranking = (await Post("social.personalrank", """{"listtype":0}""", player.Session))["data"]!["arrfriendinfo"]!.AsArray();
        int place = ranking.Index().First(one => (string)one.Item!["usertag"]! == player.Tag).Index;
        clock.Now += TimeSpan.FromDays(1);
        // One more point on the next day gives the neighbours a reason to look again, but must not
        // bring more praise than the two messages expected below.
        await Earn(2001);
        clock.Now += TimeSpan.FromDays(1);
        var praise = (await ReadMessages(player)).Values.OfType<ClanChatMsgWords>().Where(static said => said.topic is "Talk.First" or "Talk.Place").ToArray();
        Assert.Equal(2, praise.Length);
        // The place counts from 0, and the number names the top group. Praise for the top 10 needs
        // a place from 3 to 9, because a better one deserves a smaller group. For 1, only place 0
        // fits.
        Assert.All(praise, said => Assert.InRange(place, said.number / 3, said.number - 1));

        async Task Earn(int points) => date = await Save(player, $$$"""{"slotsDataLT":{"levelPoints":{{{earnedElsewhere + points}}}}}""", date);
    }

    [Fact]
    public async Task Neighbours_who_join_a_players_clan_say_hello_before_they_write_anything_else()
    {
        var founder = await LogIn("phone");
        string clan = (string)(await Post("social.clancreate", """{"claninfo":{"name":"Moles"}}""", founder.Session))["data"]!["clantag"]!;
        clock.Now += TimeSpan.FromHours(13);
        // The messages are in the order of the chat, so DistinctBy keeps the first one of each
        // writer.
        var firstMessages = (await ReadMessages(founder, clan)).Values.DistinctBy(static message => message.usertag).ToArray();
        Assert.Equal(12, firstMessages.Length);
        // The cast gives null for other kinds of messages, so a neighbour who begins with a
        // request for a life fails the check, too.
        Assert.All(firstMessages, static message => Assert.Equal("Talk.Hello", (message as ClanChatMsgWords)?.topic));
    }

    [Fact]
    public async Task Joining_and_leaving_a_clan_several_times_leaves_only_one_message_about_each()
    {
        Login founder = await LogIn("phone"),
            guest = await LogIn("tablet");
        string clan = (string)(await Post("social.clancreate", """{"claninfo":{"name":"Moles"}}""", founder.Session))["data"]!["clantag"]!;
        for (int i = 0; i < 3; i++)
        {
            await JoinOrLeave(join: true);
            // When the guest comes back, the message that they have left disappears.
            Assert.Equal(["Clan.Came"], await TopicsAboutGuest());
            if (i < 2)
                await JoinOrLeave(join: false);
            else
                await Post("social.clanmembermanage", $$"""{"clantag":"{{clan}}","usertag":"{{guest.Tag}}"}""", founder.Session);
            Assert.Equal(["Clan.Came", i < 2 ? "Clan.Left" : "Clan.SentAway"], await TopicsAboutGuest());
        }

        Task JoinOrLeave(bool join) => Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":{{(join ? "true" : "false")}}}""", guest.Session);

        async Task<string[]> TopicsAboutGuest() =>
            [
                .. (await ReadMessages(founder, clan))
                    .Values.OfType<ClanChatMsgNews>()
                    .Where(news => news.usertag == guest.Tag)
                    .Select(static news => news.topic),
            ];
    }

    /// <summary>
    /// Sets the nick before joining, so that the neighbours can greet the player by it. The text in
    /// more continues the JSON of the login and has to begin with a comma.
    /// </summary>
    async Task<Login> LogInAndJoinClan(string device, string nick = "", string more = "")
    {
        var player = await LogIn(device, more);
        if (nick != "")
            await Post("social.saveusernick", $$"""{"nick":"{{nick}}"}""", player.Session);
        // If joining failed unnoticed, the tests would blame the neighbours for their silence.
        Assert.Equal("ok", Status(await Post("social.clanjoinleft", """{"clantag":"CLOVER","join":true}""", player.Session)));
        return player;
    }

    /// <summary>Uploads a save that is based on the previous one. Returns its date, which the next upload has to name.</summary>
    async Task<long> Save(Login player, string state, long previous)
    {
        var answer = await Post("state.save", $$"""{"state":{{state}},"previous":{{previous}}}""", player.Session);
        // The server sends the date as a string, but expects it back as a number. The first upload
        // of a player names 0.
        return long.Parse((string)answer["data"]!["date"]!);
    }

    /// <summary>The clan's messages as the game parses them, by their timestamps.</summary>
    async Task<OrderedDictionary<string, ClanChatMsgCommon>> ReadMessages(Login player, string clan = "CLOVER")
    {
        var answer = await Post("social.requestclanchatmsg", $$"""{"clantag":"{{clan}}"}""", player.Session);
        // Keeps the order of the response, on which several tests rely. Two messages with the same
        // timestamp would throw here, so timestamps must be unique within a clan.
        return new(
            FieldJson
                .Read<ClanChat>(answer["data"]!.ToJsonString())
                .arrclanchatmsg.Select(static message => KeyValuePair.Create(message.timestamp, message.Read()!))
        );
    }
}

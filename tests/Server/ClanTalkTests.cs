/*
 * Plays clan chat through requests to a test server, and checks what the neighbours, the clan
 * members who are not players, say there and when. The tests let time pass by moving the shared
 * clock, so they act, move it and read the chat again. Join puts a logged-in player into the
 * existing clan CLOVER, and Talk turns a clan's chat into messages keyed by timestamp, on which
 * the assertions work. Reading has an effect of its own: it brings the count of clan news in
 * state.check back to zero.
 */
using Hopreel.Game.Social.Clans.Chat;

namespace Hopreel.Tests.Server;

public class ClanTalkTests : ServerTest
{
    [Fact]
    public async Task Neighbours_talk_whether_or_not_anybody_looks_and_say_nothing_twice()
    {
        var player = await Join("phone");
        var heard = await Talk(player);
        Assert.InRange(heard.Count, 2, 20);
        for (int day = 0; day < 30; day++)
        {
            // The steps run 24, 5, 5 hours and repeat, 340 hours in all, so the chat is read after
            // long and short silences.
            clock.Now += TimeSpan.FromHours(day % 3 == 0 ? 24 : 5);
            var now = await Talk(player);
            // The first key belongs to the oldest message still kept, and what is not newer than
            // it may have been pushed out. Timestamps arrive as strings, so they are parsed to
            // compare them as numbers.
            long first = long.Parse(now.Keys.First());
            // Whatever was said stays, until a hundred others push it out, or a request is a day old.
            Assert.All(heard.Where(then => long.Parse(then.Key) > first && then.Value is ClanChatMsgWords), then => Assert.Equal(then.Value, now[then.Key]));
            heard = now;
        }
        var words = heard.Values.OfType<ClanChatMsgWords>().ToArray();
        Assert.InRange(words.Length, 40, 100);
        Assert.True(words.Select(static said => (said.topic, said.line)).Distinct().Count() == words.Length);

        // A year costs no more than a day, and a clock that was wrong silences nobody.
        int before = heard.Count;
        clock.Now += TimeSpan.FromDays(365);
        Assert.InRange((await Talk(player)).Keys.Except(heard.Keys).Count(), 1, 20);
        // Going back 363 of the 365 days leaves the clock two days after the last reading before
        // the jump. Messages dated in the year ahead must not keep new ones from appearing.
        clock.Now -= TimeSpan.FromDays(365 - 2);
        var after = await Talk(player);
        Assert.NotEmpty(after.Keys.Except(heard.Keys));
        // These five hours lie in time that has been read already, so no key may be added.
        clock.Now -= TimeSpan.FromHours(5);
        Assert.Empty((await Talk(player)).Keys.Except(after.Keys));
    }

    /// <summary>
    /// A pass that ended nine days ago yields three lives. One that lasts nine more days yields
    /// five, since it outlives the 23 hours that the loop below covers.
    /// </summary>
    [Theory, InlineData(-9, 3), InlineData(9, 5)]
    public async Task Newcomers_are_greeted_by_name_and_get_lives_if_they_ask_and_more_of_them_with_the_pass(int daysOfPass, int lives)
    {
        var player = await Join("phone", "Zoë");
        await Post("state.save", $$$"""{"state":{"vintoPassData":{"PayedVintoPassEndingTime":{{{clock.Now.AddDays(daysOfPass).ToUnixTimeSeconds()}}}}},"previous":0}""", player.Session);
        // The chat must be read before the first count, because reading is what sets the news to
        // zero.
        await Talk(player);
        Assert.Equal(0, await News());
        clock.Now += TimeSpan.FromMinutes(1);
        Assert.InRange(await News(), 1, 3);
        Assert.Contains((await Talk(player)).Values.OfType<ClanChatMsgWords>(), static said => said is { topic: "Talk.Greet", about: "Zoë" });

        await Post("social.postclanchatmsg", """{"clantag":"CLOVER","msgtype":1}""", player.Session);
        int received = 0;
        // The loop stops at 23 hours because a request leaves the chat when it is a day old.
        for (int hour = 0; hour < 23; hour++)
        {
            clock.Now += TimeSpan.FromHours(1);
            int waiting = (int)(await Post("state.check", login: player.Session))["data"]!["gifts"]!;
            // The lower bound is the previous count, so the gifts may never decrease, nor exceed
            // what the player is entitled to.
            Assert.InRange(waiting, received, lives);
            received = waiting;
            if ((await Talk(player)).Values.OfType<ClanChatMsgRequestLife>().FirstOrDefault(request => request.usertag == player.Tag) is { } own)
                Assert.Equal(received, own.received);
        }
        Assert.Equal(lives, received);

        async Task<int> News() => (int)(await Post("state.check", login: player.Session))["data"]!["clan"]!;
    }

    [Fact]
    public async Task They_thank_for_help_and_notice_what_a_player_achieves()
    {
        var player = await Join("phone", "Zoë");
        long date = 0;
        foreach (int level in (int[])[4, 5, 6, 10])
            date = long.Parse((string)(await Post("state.save", $$$"""{"state":{"progressData":{"MaxMatch3Level":{{{level}}}}},"previous":{{{date}}}}""", player.Session))["data"]!["date"]!);
        ClanChatMsgRequestLife? request = null;
        // The clock moves on once more after the read that finds a request. With the 23 hours
        // added below, a full day has passed since that read.
        for (; request == null; clock.Now += TimeSpan.FromHours(1)) request = (await Talk(player)).Values.OfType<ClanChatMsgRequestLife>().FirstOrDefault();
        await Post("social.postclansendlife", $$"""{"clantag":"CLOVER","timestamp":"{{request.timestamp}}"}""", player.Session);
        clock.Now += TimeSpan.FromHours(23);
        var about = (await Talk(player)).Values.OfType<ClanChatMsgWords>().Where(static said => said.about == "Zoë").ToLookup(static said => said.topic);
        Assert.All(about["Talk.Level"], static said => Assert.Equal(5, said.number));
        // Saves of levels 4, 5, 6 and 10 must leave exactly two messages about a level, both with
        // the number 5, and the one life sent must earn a single thanks.
        Assert.Equal((2, 1), (about["Talk.Level"].Count(), about["Talk.Thanks"].Count()));
        Assert.Equal(request.usertag, about["Talk.Thanks"].Single().usertag);
    }

    [Fact]
    public async Task They_praise_a_player_once_for_the_place_that_the_months_ranking_gives_him()
    {
        // What he has brought along counts for none.
        const int brought = 1_000_000;
        var player = await Join("phone", "Zoë", $""","points":{brought}""");
        long date = 0;
        await Earn(0);
        await Earn(2000);
        var ranking = (await Post("social.personalrank", """{"listtype":0}""", player.Session))["data"]!["arrfriendinfo"]!.AsArray();
        int place = ranking.Index().First(one => (string)one.Item!["usertag"]! == player.Tag).Index;
        clock.Now += TimeSpan.FromDays(1);
        await Earn(2001);
        clock.Now += TimeSpan.FromDays(1);
        var praise = (await Talk(player)).Values.OfType<ClanChatMsgWords>().Where(static said => said.topic is "Talk.First" or "Talk.Place").ToArray();
        Assert.Equal(2, praise.Length);
        // The place counts from zero, and the number names the group it falls in. For 10 the range
        // is 3 to 9, so ranks 4 to 10; for 1 it is 0 to 0, so rank 1 alone.
        Assert.All(praise, said => Assert.InRange(place, said.number / 3, said.number - 1));

        // Each save passes on the date that the last one returned, so the calls must be awaited
        // one after another.
        async Task Earn(int points) => date = long.Parse((string)(await Post(
            "state.save", $$$"""{"state":{"slotsDataLT":{"levelPoints":{{{brought + points}}}}},"previous":{{{date}}}}""", player.Session))["data"]!["date"]!);
    }

    [Fact]
    public async Task Whoever_joins_a_players_clan_says_hello_there()
    {
        var founder = await LogIn("phone");
        string clan = (string)(await Post("social.clancreate", """{"claninfo":{"name":"Moles"}}""", founder.Session))["data"]!["clantag"]!;
        clock.Now += TimeSpan.FromHours(4);
        Assert.InRange((await Talk(founder, clan)).Values.OfType<ClanChatMsgWords>().Count(static said => said.topic == "Talk.Hello"), 2, 4);
    }

    [Fact]
    public async Task The_others_read_once_who_has_come_and_who_is_gone()
    {
        Login founder = await LogIn("phone"), guest = await LogIn("tablet");
        string clan = (string)(await Post("social.clancreate", """{"claninfo":{"name":"Moles"}}""", founder.Session))["data"]!["clantag"]!;
        // Being sent away comes in the last round because a removed player could not rejoin this
        // clan for three days.
        for (int i = 0; i < 3; i++)
        {
            await Go(join: true);
            // Who is back has not left.
            Assert.Equal(["Clan.Came"], await News());
            if (i < 2) await Go(join: false);
            else await Post("social.clanmembermanage", $$"""{"clantag":"{{clan}}","usertag":"{{guest.Tag}}"}""", founder.Session);
            Assert.Equal(["Clan.Came", i < 2 ? "Clan.Left" : "Clan.SentAway"], await News());
        }

        Task Go(bool join) => Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":{{(join ? "true" : "false")}}}""", guest.Session);

        // Filtering by the guest's tag leaves out news about neighbours, who come and go by
        // themselves.
        async Task<string[]> News() =>
            [.. (await Talk(founder, clan)).Values.OfType<ClanChatMsgNews>().Where(news => news.usertag == guest.Tag).Select(static news => news.topic)];
    }

    async Task<Login> Join(string device, string nick = "", string more = "")
    {
        var player = await LogIn(device, more);
        // The nick is saved before joining, so that the greeting can use it.
        if (nick != "") await Post("social.saveusernick", $$"""{"nick":"{{nick}}"}""", player.Session);
        Assert.Equal("ok", Status(await Post("social.clanjoinleft", """{"clantag":"CLOVER","join":true}""", player.Session)));
        return player;
    }

    /// <summary>As a game reads it.</summary>
    async Task<OrderedDictionary<string, ClanChatMsgCommon>> Talk(Login player, string clan = "CLOVER")
    {
        var answer = await Post("social.requestclanchatmsg", $$"""{"clantag":"{{clan}}"}""", player.Session);
        // The dictionary keeps the order of the answer, which lets callers take the first key as
        // the oldest. Two messages with the same timestamp would make its constructor throw, and
        // so fail the test.
        return new(FieldJson.Read<ClanChat>(answer["data"]!.ToJsonString()).arrclanchatmsg.Select(static message => KeyValuePair.Create(message.timestamp, message.Read()!)));
    }
}

/*
 * Checks clan messages through the server's own requests: asking for lives, answering, gifts that
 * follow from purchases, and who may read or take what. A test usually creates a clan, posts a
 * request or saves a purchase history, lists the messages with RequestsAndGifts, and answers one
 * with the body from AnswerBody. The effects are then read from state.check, as granted packs or
 * as a count of news. Time passes only where a test moves the shared clock, so waits and daily
 * limits are exact. Successive saves of one player must pass on the date that the previous save
 * returned.
 */
using System.Text.Json.Nodes;

namespace Hopreel.Tests.Server;

public class ClanChatTests : ServerTest
{
    [Fact]
    public async Task Every_other_clan_member_can_answer_a_request_for_lives_once()
    {
        Login asker = await LogIn("phone"),
            friend = await LogIn("tablet");
        string clan = await CreateClan(asker, friend);
        var request = (await Post("social.postclanchatmsg", $$"""{"clantag":"{{clan}}","msgtype":1}""", asker.Session))["data"]!["arrclanchatmsg"]!
            .AsArray()
            .Last()!;
        // A message is one string of fields: "@@" separates the fields and "@;" separates a name
        // from its value. Here nobody has given any of the five lives yet.
        Assert.Equal($"usertag@;{asker.Tag}@@usernick@;@@type@;1@@received@;0@@request@;5@@answered@;0", Content(request));

        string help = AnswerBody(clan, request);
        // Eight equal answers are sent at once, so they compete for the same request. The Single
        // below demands that exactly one gets through, which a server that checks first and
        // records later could fail.
        var answers = await Task.WhenAll(Enumerable.Range(0, 8).Select(_ => Post("social.postclansendlife", help, friend.Session)));
        Assert.Contains(
            "received@;1@@request@;5@@answered@;1",
            Content(answers.Single(static answer => Status(answer) == "ok")["data"]!["arrclanchatmsg"]![1]!)
        );
        // One pack despite eight attempts shows that the refused answers granted nothing either.
        Assert.Equal(["ClanHelp"], await GrantedPacks(friend));

        // A player cannot answer their own request, nor one whose timestamp is missing.
        Assert.Equal("error", Status(await Post("social.postclansendlife", help, asker.Session)));
        Assert.Equal("error", Status(await Post("social.postclansendlife", help.Replace("timestamp", "time"), friend.Session)));

        var mail = (await Post("mails.fetchlist", "{}", asker.Session))["data"]!.AsArray().Single()!;
        Assert.Equal((friend.Tag, "tavclan", 3), ((string)mail["from"]!, (string)mail["socialref"]!, (int)mail["msgtype"]!));
        string take = $$"""{"mailindex":[{{mail["id"]}}],"incominglife":true}""";
        // The friend sends the id of the asker's mail. The list must be empty, and the mail must
        // stay there for its owner, who takes it next.
        Assert.Empty((await Post("mails.acceptlifeorliferequest", take, friend.Session))["data"]!.AsArray());
        var taken = await Task.WhenAll(Enumerable.Range(0, 8).Select(_ => Post("mails.acceptlifeorliferequest", take, asker.Session)));
        // Counts the lives over all eight responses together: one response may hold the mail, and
        // the other seven must be empty.
        Assert.Single(taken.SelectMany(static answer => answer["data"]!.AsArray()));
    }

    // Last month's pass ended 7.5 days ago, at the start of this month.
    [Theory, InlineData(-7.5, 5), InlineData(9, 8)]
    public async Task A_player_can_ask_for_five_lives_every_four_hours_or_eight_with_the_season_pass(double daysUntilPassEnds, int lives)
    {
        var player = await LogIn("phone");
        // The request claims 99 lives in its own content, yet the assertion below expects 5 or 8,
        // so the server must work out the number itself. The space between the closing braces is
        // needed, because in a string that starts with $$ two adjacent braces would end an
        // interpolation.
        string clan = await CreateClan(player),
            ask = $$"""{"clantag":"{{clan}}","msgtype":1,"clanchatmsg":{"msgcontent":"type@;1@@request@;99"} }""";
        // The pass must be saved before the request is posted, since the number of lives depends
        // on its end. The end is given in seconds and counted from the test's clock.
        await Save(player, $$"""{"vintoPassData":{"PayedVintoPassEndingTime":{{clock.Now.AddDays(daysUntilPassEnds).ToUnixTimeSeconds()}} } }""");
        var asked = await Post("social.postclanchatmsg", ask, player.Session);
        Assert.Contains($"request@;{lives}@@", Content(asked["data"]!["arrclanchatmsg"]![0]!));
        // The pause is in seconds: 4 × 3600 = 14400. The steps below test both sides of that
        // limit, with a refusal after 14399 seconds and success one second later.
        Assert.Equal(14400, (int)asked["data"]!["pause"]!);

        // Changing the clan does not shorten the wait, and setting the server's clock back by a day does not extend it.
        clock.Now += TimeSpan.FromSeconds(14399);
        Assert.Equal("error", Status(await Post("social.postclanchatmsg", ask, player.Session)));
        await Post("social.clanjoinleft", """{"join":false}""", player.Session);
        await Post("social.clanjoinleft", """{"join":true,"clantag":"CLOVER"}""", player.Session);
        Assert.Equal("error", Status(await Post("social.postclanchatmsg", ask.Replace(clan, "CLOVER"), player.Session)));
        clock.Now += TimeSpan.FromSeconds(1);
        Assert.Equal("ok", Status(await Post("social.postclanchatmsg", ask.Replace(clan, "CLOVER"), player.Session)));
        clock.Now -= TimeSpan.FromDays(1);
        // The previous request now lies a day in the future. A plain "last request plus four
        // hours" would refuse this one for 28 hours.
        Assert.Equal("ok", Status(await Post("social.postclanchatmsg", ask.Replace(clan, "CLOVER"), player.Session)));
    }

    [Fact]
    public async Task Each_purchased_clan_gift_can_be_taken_once_by_every_other_member()
    {
        Login buyer = await LogIn("phone"),
            friend = await LogIn("tablet");
        // The nickname contains the separators of the message format. Pasted in unchanged, it
        // would add a second request field and a false usertag to every message of this buyer.
        await Post("social.saveusernick", """{"nick":"@@request@;99@@usertag@;MAPLE@"}""", buyer.Session);
        string clan = await CreateClan(buyer, friend);
        long date = 0;
        // Each row holds the purchase counts in the save and the number of gifts then visible. The
        // counts are totals, so repeating (1, 0) adds nothing, and (1, 2) brings the sum to 3.
        // Falling to zero takes no gift back, and returning to (1, 2) leaves none again.
        foreach (var (passes, presents, gifts) in ((int, int, int)[])[(0, 0, 0), (1, 0, 1), (1, 0, 1), (1, 2, 3), (0, 0, 3), (1, 2, 3)])
        {
            // The history also holds another product and a bare number. Neither may count as a
            // gift or make the save fail.
            date = await Save(
                buyer,
                $$"""
                {"iapData":{"IAPHistory":{"_itemsList":[
                    {"ProductKey":"battle_pass_999","PurchaseCount":{{passes}}},{"ProductKey":"team_gift","PurchaseCount":{{presents}}},
                    {"ProductKey":"coins","PurchaseCount":9},7
                ]} } }
                """,
                date
            );
            Assert.Equal(gifts, (await RequestsAndGifts(clan, friend)).Count);
        }
        string[] pairs = Content((await RequestsAndGifts(clan, friend))[0]!).Split("@@");
        // Comparing the whole list, in order, shows that the nickname has smuggled in no field.
        // Its own field is left out because only its effect on the others matters here.
        Assert.Equal(
            [$"usertag@;{buyer.Tag}", "type@;1", "received@;0", "request@;99", "answered@;0"],
            pairs.Where(static pair => !pair.StartsWith("usernick"))
        );

        // A player who joins the clan later gets none of these gifts.
        clock.Now += TimeSpan.FromSeconds(1);
        var latecomer = await LogIn("watch");
        await Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", latecomer.Session);
        Assert.Empty(await RequestsAndGifts(clan, latecomer));
        // Three gifts and four attempts each make twelve answers. Only the friend's first attempt
        // at each gift may succeed, hence the three packs below.
        foreach (var gift in await RequestsAndGifts(clan, friend))
        foreach (var taker in (Login[])[friend, friend, buyer, latecomer])
            await Post("social.postclansendlife", AnswerBody(clan, gift!), taker.Session);
        Assert.Equal(["ClanGift", "ClanGift", "ClanGift"], await GrantedPacks(friend));
        foreach (var other in (Login[])[buyer, latecomer])
            Assert.Empty(await GrantedPacks(other));
    }

    [Fact]
    public async Task A_gift_waits_for_a_member_who_is_away_for_weeks_even_if_its_giver_leaves_and_the_others_write_much()
    {
        Login buyer = await LogIn("phone"),
            away = await LogIn("tablet");
        string clan = await CreateClan(buyer, away);
        await Save(buyer, PurchasedGifts(1));
        long time = clock.Now.ToUnixTimeMilliseconds();
        // Written straight into the table, the 200 messages follow the gift at intervals of one
        // second, as time is in milliseconds. A list cut to the newest messages would lose the
        // gift behind them.
        RunSql(
            $"""
            -- Keeps neighbours (simulated players) out of the clan.
            UPDATE clan SET next_guest = 0;
            WITH RECURSIVE n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 200)
            INSERT INTO message (clan, time, player, topic) SELECT '{clan}', {time} + i * 1000, '{buyer.Tag}', 'Talk.Any' FROM n
            """
        );
        await Post("social.clanjoinleft", """{"join":false}""", buyer.Session);
        clock.Now += TimeSpan.FromDays(28);
        // The gift still counts as new after the member has read the messages without opening it.
        for (int visit = 0; visit < 2; visit++)
        {
            // The 200 later messages do not raise the count, and reading the list in the first
            // round does not lower it.
            Assert.Equal(1, await CountNews(away));
            Assert.Contains("request@;99", Content((await RequestsAndGifts(clan, away)).Single()));
        }
        await Post("social.postclansendlife", AnswerBody(clan, (await RequestsAndGifts(clan, away)).Single()), away.Session);
        Assert.Equal(["ClanGift"], await GrantedPacks(away));
        // Taking the gift ends its news for the member, and the buyer, who has left the clan, is
        // told of nothing.
        Assert.Equal((0, 0), (await CountNews(away), await CountNews(buyer)));
    }

    [Fact]
    public async Task Invented_purchases_leave_only_five_clan_gifts_a_day_and_hide_no_request_for_lives()
    {
        Login asker = await LogIn("phone"),
            liar = await LogIn("tablet"),
            friend = await LogIn("laptop");
        string clan = await CreateClan(asker, liar, friend);
        await Post("social.postclanchatmsg", $$"""{"clantag":"{{clan}}","msgtype":1}""", asker.Session);
        long date = 0;
        // A step of 1.1 days goes safely past a daily limit, whether it is counted by calendar day
        // or over 24 hours.
        for (int day = 0; day < 2; day++, clock.Now += TimeSpan.FromDays(1.1))
        {
            // The next day's gifts need no further purchase.
            for (int save = 0; save < 5; save++)
                date = await Save(liar, PurchasedGifts(900), date);
            // The messages about many players who join and leave must not push out the request and the gifts.
            for (int i = 0; i < 120; i++)
            {
                var visitor = await LogIn($"visitor {i}");
                await Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", visitor.Session);
                await Post("social.clanjoinleft", """{"join":false}""", visitor.Session);
            }
            var seen = await RequestsAndGifts(clan, friend);
            // Gifts add up over the days while the claim stays at 900: 5 are visible on the first
            // day and 10 on the second. The tag ties them to the liar.
            Assert.Equal(5 * (day + 1), seen.Count(message => Content(message).Contains("request@;99") && Content(message).Contains(liar.Tag)));
            // The request for lives must outlast the 240 messages of the first day's visitors, but
            // is gone a day later.
            Assert.Equal(day == 0, seen.Exists(message => Content(message).Contains(asker.Tag)));
        }
    }

    [Fact]
    public async Task Only_the_first_ten_helps_a_day_earn_coins_but_each_sends_a_life_and_clan_gifts_still_arrive()
    {
        var helper = await LogIn("phone");
        for (int day = 1; day <= 2; day++, clock.Now += TimeSpan.FromDays(1.1))
        {
            for (int i = 0; i < 12; i++)
            {
                // A new player asks each time, so the four-hour wait between requests never gets
                // in the way.
                var asker = await LogIn($"{day} {i}");
                string clan = await CreateClan(asker, helper);
                var request = (await Post("social.postclanchatmsg", $$"""{"clantag":"{{clan}}","msgtype":1}""", asker.Session))["data"]!["arrclanchatmsg"]!
                    .AsArray()
                    .Last()!;
                // All twelve answers must succeed, including the two beyond the limit. Only the
                // helper's reward is capped, and the asker's waiting life is checked next.
                Assert.Equal("ok", Status(await Post("social.postclansendlife", AnswerBody(clan, request), helper.Session)));
                Assert.Equal(1, (int)(await Post("state.check", login: asker.Session))["data"]!["gifts"]!);
                // The helper leaves so that the next round can bring them into another clan.
                await Post("social.clanjoinleft", """{"join":false}""", helper.Session);
            }
            var buyer = await LogIn($"buyer {day}");
            string lastClan = await CreateClan(buyer, helper);
            await Save(buyer, PurchasedGifts(1));
            await Post("social.postclansendlife", AnswerBody(lastClan, (await RequestsAndGifts(lastClan, helper)).Single()), helper.Session);
            await Post("social.clanjoinleft", """{"join":false}""", helper.Session);
            var packs = (await GrantedPacks(helper)).ToLookup(static pack => pack);
            // Packs from earlier days are reported again, so the expected numbers grow: 10 and 1
            // on the first day, 20 and 2 on the second. The clan gift comes after the helps are
            // used up, so it must not share their limit.
            Assert.Equal((10 * day, day), (packs["ClanHelp"].Count(), packs["ClanGift"].Count()));
        }
    }

    [Fact]
    public async Task A_player_is_told_of_new_clan_messages_after_reading_the_last_ones_while_the_servers_clock_was_a_year_ahead()
    {
        Login reader = await LogIn("phone"),
            friend = await LogIn("tablet");
        string clan = await CreateClan(reader, friend);
        // The message that a player has joined is no news to that player.
        Assert.Equal((1, 0), (await CountNews(reader), await CountNews(friend)));
        clock.Now += TimeSpan.FromDays(365);
        // Listing the messages marks them as read, here at a time a year ahead. If only that time
        // were kept, the friend's later request would seem old and the last count would be 0.
        await RequestsAndGifts(clan, reader);
        clock.Now -= TimeSpan.FromDays(365);
        Assert.Equal(0, await CountNews(reader));
        clock.Now += TimeSpan.FromSeconds(1);
        await Post("social.postclanchatmsg", $$"""{"clantag":"{{clan}}","msgtype":1}""", friend.Session);
        Assert.Equal(1, await CountNews(reader));
    }

    /// <summary>The game reports the last gift that it has received. If the database does not know it, the player must get nothing twice.</summary>
    [Fact]
    public async Task If_the_database_has_lost_a_gift_no_earlier_clan_gift_can_be_taken_or_left_again()
    {
        Login buyer = await LogIn("phone"),
            friend = await LogIn("tablet");
        string clan = await CreateClan(buyer, friend);
        long date = await Save(buyer, PurchasedGifts(1));
        string take = AnswerBody(clan, (await RequestsAndGifts(clan, friend)).Single());
        clock.Now += TimeSpan.FromHours(1);
        // Both report a gift dated an hour after the clan gift, which the database does not know.
        // The friend's report blocks taking the earlier gift, and the buyer's affects what the
        // next saves leave.
        foreach (var player in (Login[])[buyer, friend])
            await Post("state.check", login: player.Session, lastGrant: clock.Now.ToUnixTimeMilliseconds());
        Assert.Equal("error", Status(await Post("social.postclansendlife", take, friend.Session)));
        // The two gifts in the first save count as left already. Only the one that the player buys afterwards is new.
        foreach (var (bought, visible) in ((int, int)[])[(2, 1), (3, 2)])
        {
            date = await Save(buyer, PurchasedGifts(bought), date);
            // The gift from before the loss stays in the list, though it can no longer be taken.
            // It makes up the 1, and the third purchase makes it 2.
            Assert.Equal(visible, (await RequestsAndGifts(clan, friend)).Count);
        }
    }

    [Fact]
    public async Task Only_members_can_read_a_clans_messages_and_those_of_deleted_players_disappear()
    {
        Login founder = await LogIn("phone"),
            friend = await LogIn("tablet"),
            stranger = await LogIn("watch");
        string clan = await CreateClan(founder, friend);
        foreach (var writer in (Login[])[founder, friend])
            await Post("social.postclanchatmsg", $$"""{"clantag":"{{clan}}","msgtype":1}""", writer.Session);
        Assert.Equal("error", Status(await Post("social.requestclanchatmsg", $$"""{"clantag":"{{clan}}"}""", stranger.Session)));
        await Post("data.remove", "{}", friend.Session);
        // Both had posted a request, so Single shows that the deleted friend's is gone, and the
        // tag shows that the founder's is the one left.
        Assert.Contains(founder.Tag, Content((await RequestsAndGifts(clan, founder)).Single()!));
    }

    /// <summary>Creates a clan with these members, and returns its tag.</summary>
    async Task<string> CreateClan(Login founder, params Login[] others)
    {
        string clan = (string)(await Post("social.clancreate", """{"claninfo":{"name":"Moles"}}""", founder.Session))["data"]!["clantag"]!;
        foreach (var other in others)
            await Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", other.Session);
        return clan;
    }

    /// <summary>
    /// The default of 0 suits a player's first save. The returned date must be passed as previous
    /// to that player's next one, and it arrives as a string, hence the parsing.
    /// </summary>
    async Task<long> Save(Login player, string state, long previous = 0) =>
        long.Parse((string)(await Post("state.save", $$"""{"state":{{state}},"previous":{{previous}}}""", player.Session))["data"]!["date"]!);

    /// <summary>The save of a player who has bought this many gifts for clans.</summary>
    static string PurchasedGifts(int count) => $$"""{"iapData":{"IAPHistory":{"_itemsList":[{"ProductKey":"team_gift","PurchaseCount":{{count}}}]} } }""";

    /// <summary>The clan's requests for lives and its gifts, without the texts between them.</summary>
    async Task<List<JsonNode>> RequestsAndGifts(string clan, Login player) =>
        [
            .. (await Post("social.requestclanchatmsg", $$"""{"clantag":"{{clan}}"}""", player.Session))["data"]!["arrclanchatmsg"]!
                .AsArray()
                .OfType<JsonNode>()
                .Where(static message => Content(message).Contains("type@;1")),
        ];

    async Task<int> CountNews(Login player) => (int)(await Post("state.check", login: player.Session))["data"]!["clan"]!;

    /// <summary>
    /// Order and duplicates are kept, so a pack granted twice shows up twice and fails the tests
    /// that compare the whole list.
    /// </summary>
    async Task<IEnumerable<string>> GrantedPacks(Login player) =>
        (await Post("state.check", login: player.Session))["grants"]!.AsArray().Select(static grant => (string)grant!["pack"]!);

    static string Content(JsonNode message) => (string)message["msgcontent"]!;

    /// <summary>
    /// An answer names its message only by clan and timestamp, so it can be built from any listed
    /// message and sent by any player, which the tests use for forbidden attempts.
    /// </summary>
    static string AnswerBody(string clan, JsonNode message) => $$"""{"clantag":"{{clan}}","timestamp":"{{message["timestamp"]}}"}""";
}

/*
 * Sends lives, requests for lives and offers of friendship between players through the server's
 * requests, moves the shared clock, and checks what arrives in the inbox. Letters reads an inbox,
 * and OpenLetters accepts or declines what it returned by the ids in it. The msgtype tells letters
 * apart: 0 asks for a life, 1 brings one, 3 brings one given in a clan, and 7 offers friendship.
 * Neighbours write and answer without a login in the tests, so their letters are mostly checked by
 * ranges instead of exact counts.
 */
using System.Text.Json.Nodes;

namespace Hopreel.Tests.Server;

public class MailTests : ServerTest
{
    [Fact]
    public async Task A_friend_gets_one_life_a_day_and_the_sender_none()
    {
        Login player = await LogIn("phone"),
            friend = await LogIn("tablet");
        // The friend is named twice and the sender once, and the request is sent three times. Of
        // these nine deliveries, only one may arrive.
        string send = $$"""{"to":["{{friend.Tag}}","{{player.Tag}}","{{friend.Tag}}"],"msgtype":1}""";
        for (int i = 0; i < 3; i++)
            await Post("mails.sendorrequestlife", send, player.Session);
        Assert.Single(await Letters(friend));
        Assert.Empty(await Letters(player));
    }

    [Fact]
    public async Task Lives_can_still_be_sent_after_the_servers_clock_was_a_year_ahead()
    {
        Login player = await LogIn("phone"),
            friend = await LogIn("tablet");
        var begin = clock.Now;
        // The second 0 goes back to a day on which a life was already sent, so five requests bring
        // four letters, for days 0, 365, 7 and 14. The letter dated a year ahead must not block
        // the later ones.
        foreach (int day in (int[])[0, 365, 0, 7, 14])
        {
            clock.Now = begin.AddDays(day);
            await Post("mails.sendorrequestlife", $$"""{"to":["{{friend.Tag}}"],"msgtype":1}""", player.Session);
        }
        Assert.Equal(4, (await Letters(friend)).Count);
    }

    [Fact]
    public async Task Letters_from_the_fair_and_from_friends_are_shown_even_if_many_strangers_write()
    {
        clock.Now = new(2030, 6, 21, 12, 0, 0, TimeSpan.Zero);
        Login player = await LogIn("phone"),
            friend = await LogIn("friend");
        await Befriend(player, friend.Tag);
        // The inbox is read on the day of the fair before anyone else writes. The fair's letter
        // and the friend's life are then older than the hundred lives that follow, so a list cut
        // to the newest letters would lose them.
        await Letters(player);
        await SendLife(friend);
        clock.Now += TimeSpan.FromMinutes(1);
        for (int i = 0; i < 100; i++)
            await SendLife(await LogIn($"{i}"));
        var letters = await Letters(player);
        Assert.Contains(letters, static letter => (string)letter!["socialref"]! == "admin");
        Assert.Contains(letters, letter => (string)letter!["from"]! == friend.Tag);

        Task SendLife(Login from) => Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":1}""", from.Session);
    }

    [Fact]
    public async Task Opened_letters_and_offers_of_friendship_are_deleted_after_a_month_but_lives_are_not()
    {
        Login player = await LogIn("phone"),
            friend = await LogIn("tablet"),
            member = await LogIn("laptop");
        string clan = (string)(await Post("social.clancreate", """{"claninfo":{"name":"Moles"}}""", player.Session))["data"]!["clantag"]!;
        foreach (var other in (Login[])[friend, member])
            await Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", other.Session);
        var messages = await Post("social.postclanchatmsg", $$"""{"clantag":"{{clan}}","msgtype":1}""", player.Session);
        // A request for help in the clan's chat is identified by its timestamp. The player has
        // just posted it, so it is the last message in the response.
        string time = (string)messages["data"]!["arrclanchatmsg"]!.AsArray()[^1]!["timestamp"]!;
        string help = $$"""{"clantag":"{{clan}}","timestamp":"{{time}}"}""";
        await Post("social.postclansendlife", help, friend.Session);
        // Only the life from the friend's help is opened here. The member's help, the offer of
        // friendship and the friend's life come afterwards and stay unopened.
        await OpenLetters(player, await Letters(player));
        await Post("social.postclansendlife", help, member.Session);
        await Befriend(friend, player.Tag);
        await Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":1}""", friend.Session);
        clock.Now += TimeSpan.FromDays(31);
        // Type 3 is the member's help and type 1 the friend's life. The opened letter and the
        // unopened offer of type 7 are gone after 31 days.
        Assert.Equal([1, 3], (await Letters(player)).Select(static letter => (int)letter!["msgtype"]!).Order());
        // Counting the rows shows that the other letters were deleted from the table and not just
        // left out of the response.
        Assert.Equal(2L, RunSql($"SELECT count(*) FROM mail WHERE receiver = '{player.Tag}'"));
        var profile = await Post("social.requestuserprofile", $$"""{"usertag":"{{player.Tag}}"}""", player.Session);
        Assert.Equal(2, (int)profile["data"]!["livesreceived"]!);
    }

    [Fact]
    public async Task Lives_that_neighbours_give_each_other_in_a_clan_are_deleted_after_a_month()
    {
        var player = await LogIn("phone");
        await Post("social.clanjoinleft", """{"clantag":"CLOVER","join":true}""", player.Session);
        for (int day = 0; day < 4; day++)
        {
            clock.Now += TimeSpan.FromDays(1);
            await Post("state.check", login: player.Session);
        }
        var lastVisit = clock.Now;
        // Without this check, the zero at the end would also pass if the neighbours had never
        // given each other a life.
        Assert.NotEqual(0, CountOldLives());
        clock.Now += TimeSpan.FromDays(31);
        await Post("state.check", login: player.Session);
        Assert.Equal(0, CountOldLives());

        // The limit stays at the last daily visit, so lives that are given after it do not count.
        // The query covers all receivers, because these lives are not addressed to the player
        // alone.
        long CountOldLives() => (long)RunSql($"SELECT count(*) FROM mail WHERE time <= {lastVisit.ToUnixTimeSeconds()}")!;
    }

    [Fact]
    public async Task Neighbours_answer_requests_within_a_day_and_write_unasked_but_do_not_fill_the_inbox()
    {
        var player = await SignIn();
        var friends = await Friends(player);
        // Ten unopened letters keep neighbours from writing unasked, but not from answering.
        for (int i = 0; i < 10; i++)
        {
            var stranger = await LogIn($"stranger {i}");
            // The strangers need a nick, because their letters are still in the inbox when the
            // test checks below that no letter has an empty one.
            await Post("social.saveusernick", """{"nick":"Bob"}""", stranger.Session);
            await Befriend(stranger, player.Tag);
        }
        string ask = $$"""{"to":{{friends.ToJsonString()}},"msgtype":0}""";
        // The same request goes out twice on one day, but the list of the day must name each
        // friend just once.
        await Post("mails.sendorrequestlife", ask, player.Session);
        await Post("mails.sendorrequestlife", ask, player.Session);
        Assert.Equal(friends.Count, (await Ask("mails.lifesenttoday", player)).Count);

        // Reading the mail every hour must change nothing.
        for (int hour = 0; hour < 24; hour++)
        {
            clock.Now += TimeSpan.FromHours(1);
            await Letters(player);
        }
        var answers = await Letters(player);
        // Each friend has to answer, and nobody else may send a life. Distinct allows a friend to
        // have sent more than one.
        Assert.Equal(
            friends.Select(friend => (string)friend!).Order(),
            answers.Where(letter => (int)letter!["msgtype"]! == 1).Select(letter => (string)letter!["from"]!).Distinct().Order()
        );
        Assert.All(answers, letter => Assert.NotEqual("", (string)letter!["nick"]!));

        // For a month, the player opens all letters every day.
        await OpenLetters(player, answers);
        int unasked = 0;
        for (int day = 0; day < 30; day++)
        {
            clock.Now += TimeSpan.FromDays(1);
            var letters = await Letters(player);
            // The inbox is emptied every day, so each day's count contains only new letters and
            // the sum counts none twice.
            unasked += letters.Count;
            await OpenLetters(player, letters);
            Assert.Empty(await Letters(player));
        }
        // Over 30 days, this range means between one letter every other day and three letters a
        // day.
        Assert.InRange(unasked, 15, 90);

        clock.Now += TimeSpan.FromDays(365);
        // Nobody opens letters during this year, so the neighbours must stop at ten instead of
        // adding a year's worth.
        Assert.InRange((await Letters(player)).Count, 0, 10);
    }

    [Fact]
    public async Task A_neighbour_does_not_ask_for_another_life_before_the_player_has_answered()
    {
        var player = await SignIn();
        int asking = 0;
        for (int day = 0; day < 20; day++)
        {
            clock.Now += TimeSpan.FromDays(1);
            var letters = await Letters(player);
            string[] requests = [.. letters.Where(letter => (int)letter!["msgtype"]! == 0).Select(letter => (string)letter!["from"]!)];
            Assert.Distinct(requests);
            // Requests are never opened here, so they pile up from day to day. The last day's
            // number is therefore the number of neighbours who are waiting for an answer.
            asking = requests.Length;
            // All letters except the requests are opened, so that they do not fill the inbox and
            // silence the neighbours. DeepClone is needed because a JsonNode that already belongs
            // to one array cannot be added to another.
            await OpenLetters(player, [.. letters.Where(letter => (int)letter!["msgtype"]! != 0).Select(letter => letter!.DeepClone())]);
        }
        Assert.InRange(asking, 2, 10);
    }

    // This limits the carrots that a player can get, because each life brings one.
    [Fact]
    public async Task Neighbours_write_only_a_few_letters_per_day_even_if_a_player_asks_sixty_friends_every_day()
    {
        var player = await LogIn("phone");
        var others = (await Post("social.personalrank", """{"listtype":0}""", player.Session))["data"]!["arrfriendinfo"]!.AsArray();
        // The tags are copied into new nodes, because those in the response already have a parent.
        // The resulting JSON text serves both for following the sixty players and for asking them.
        string tags = new JsonArray([.. others.Take(60).Select(other => JsonValue.Create((string)other!["usertag"]!))]).ToJsonString();
        await Post("social.followsomeone", $$"""{"someonetag":{{tags}},"action":"follow"}""", player.Session);
        int received = 0;
        for (int day = 1; day <= 10; day++)
        {
            await Post("mails.sendorrequestlife", $$"""{"to":{{tags}},"msgtype":0}""", player.Session);
            clock.Now += TimeSpan.FromDays(1);
            var letters = await Letters(player);
            received += letters.Count;
            await OpenLetters(player, letters);
            // The total may lie between 2 and 20 after the first day and between 20 and 110 after
            // the tenth, although 600 requests were sent by then. The extra ten allow for an
            // uneven start.
            Assert.InRange(received, 2 * day, 10 * (day + 1));
        }
    }

    [Fact]
    public async Task A_request_for_a_life_can_be_answered_even_if_one_was_already_sent_that_day()
    {
        Login player = await LogIn("phone"),
            friend = await LogIn("tablet");
        // The player must have the friend on their list, or else the friend's request below would
        // not reach them.
        await Befriend(player, friend.Tag);
        await Post("mails.sendorrequestlife", $$"""{"to":["{{friend.Tag}}"],"msgtype":1}""", player.Session);
        await Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":0}""", friend.Session);
        // Accepting a request sends a life back. It arrives as a second one on the same day, which
        // the limit for lives sent unasked would have prevented.
        await OpenLetters(player, await Letters(player));
        Assert.Equal(2, (await Letters(friend)).Count(static letter => (int)letter!["msgtype"]! == 1));
    }

    [Fact]
    public async Task Letters_that_the_player_declines_bring_no_gift_no_friend_and_no_answer()
    {
        Login player = await LogIn("phone"),
            friend = await LogIn("tablet"),
            stranger = await LogIn("laptop");
        await Befriend(player, friend.Tag);
        foreach (int type in (int[])[0, 1])
            await Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":{{type}}}""", friend.Session);
        await Befriend(stranger, player.Tag);
        var letters = await Letters(player);
        Assert.Equal([0, 1, 7], letters.Select(static letter => (int)letter!["msgtype"]!).Order());
        // One call declines all three letters. The checks below cover one each: no grant for the
        // life, no life in return for the request, and no friendship for the offer.
        await OpenLetters(player, letters, isAccepted: false);
        Assert.Empty((await Post("state.check", login: player.Session))["grants"]!.AsArray());
        Assert.DoesNotContain(await Letters(friend), static letter => (int)letter!["msgtype"]! == 1);
        // A 2 means that only the stranger has added the player. Accepting the offer would have
        // made it 3.
        Assert.Equal(2, await Relations(player, stranger.Tag));
    }

    [Fact]
    public async Task A_request_for_a_life_reaches_only_players_who_have_the_sender_as_a_friend()
    {
        Login player = await LogIn("phone"),
            stranger = await LogIn("tablet");
        await Befriend(stranger, player.Tag);
        foreach (int type in (int[])[0, 1])
            await Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":{{type}}}""", stranger.Session);
        // The letter of type 7 offers friendship. It disappears when the player makes the sender a friend, too.
        Assert.Equal([1, 7], (await Letters(player)).Select(static letter => (int)letter!["msgtype"]!));
        // The number depends on who asks: 1 if only the asking player has added the other, 2 if
        // only the other has added them, and 3 if both have.
        Assert.Equal((1, 2), (await Relations(stranger, player.Tag), await Relations(player, stranger.Tag)));
        await Befriend(player, stranger.Tag);
        await Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":0}""", stranger.Session);
        // The two letters are the earlier life and the new request, which now arrives because the
        // friendship is mutual.
        Assert.Equal((2, 3), ((await Letters(player)).Count, await Relations(player, stranger.Tag)));
    }

    // The player may add the same friend again because the response to the first request was lost.
    [Fact]
    public async Task A_friend_request_arrives_however_often_the_sender_adds_and_removes_the_friend()
    {
        Login player = await LogIn("phone"),
            friend = await LogIn("tablet");
        // The inbox must hold 1, 1, 0 and 1 letters after these steps. Removing the friend takes
        // the unopened offer back, and adding them again sends a new one.
        foreach (string action in (string[])["follow", "follow", "unfollow", "follow"])
        {
            await Post("social.followsomeone", $$"""{"someonetag":["{{friend.Tag}}"],"action":"{{action}}"}""", player.Session);
            Assert.Equal(action == "follow" ? 1 : 0, (await Letters(friend)).Count);
        }
    }

    [Fact]
    public async Task A_yearly_letter_from_the_fair_comes_once_a_year_and_its_gifts_form_one_grant()
    {
        var player = await LogIn("phone");
        foreach (int year in (int[])[2030, 2031])
        {
            // The letter is sent from 24 December to 1 February, but must not come again in the new year, nor a month after it was opened.
            foreach (var day in (DateTime[])[new(year, 12, 23), new(year, 12, 24), new(year + 1, 1, 1), new(year + 1, 2, 1), new(year + 1, 2, 2)])
            {
                clock.Now = new(day.AddHours(12), TimeSpan.Zero);
                var letters = await Letters(player);
                Assert.Equal(day.Month == 12 && day.Day == 24 ? 1 : 0, letters.Count);
                if (letters.Count == 0)
                    continue;
                Assert.Equal(
                    ("admin", "bear", "Christmas"),
                    ((string)letters[0]!["socialref"]!, (string)letters[0]!["from"]!, (string)letters[0]!["subject"]!)
                );
                await OpenLetters(player, letters);
                // Opening the same letter again must not bring its gifts twice. The count of two
                // grants below, one for each year, would reveal it.
                await OpenLetters(player, letters);
            }
        }
        var grants = (await Post("state.check", login: player.Session))["grants"]!.AsArray();
        Assert.Equal(2, grants.Count);
        // The amount of keys is missing in letters.json.
        Assert.Equal(
            ["15 Carrot", "1500 Coins", "60 Timed_Lives", "1 Keys"],
            grants[0]!["gifts"]!.AsArray().Select(static gift => $"{gift!["amount"]} {gift["id"]}")
        );
    }

    [Fact]
    public async Task An_unopened_letter_stays_after_its_entry_in_letters_json_was_removed()
    {
        clock.Now = new(2030, 6, 21, 12, 0, 0, TimeSpan.Zero);
        var player = await LogIn("phone");
        Assert.Single(await Letters(player));
        clock.Now += TimeSpan.FromDays(300);
        Restart(() =>
        {
            // Changing the sender in the table has the same effect as removing the entry, because
            // the stored letter then no longer matches one in letters.json. The subject expected
            // below is this text without the year.
            RunSql("UPDATE mail SET sender = 'A fair day 2030' WHERE source = 'admin'");
        });
        var letter = (await Letters(player)).Single(letter => (string)letter!["socialref"]! == "admin")!;
        Assert.Equal(("watchman", "A fair day"), ((string)letter["from"]!, (string)letter["subject"]!));
    }

    [Fact]
    public async Task A_correction_of_letters_json_also_reaches_players_who_have_not_opened_the_letter_yet()
    {
        clock.Now = new(2030, 6, 21, 12, 0, 0, TimeSpan.Zero);
        var player = await LogIn("phone");
        Assert.Single(await Letters(player));
        // The misspelt name stands only in the stored row. The response must say Carrot, which
        // shows that the gifts of an unopened letter are read from letters.json.
        RunSql("UPDATE mail SET attachments = 'Carot@;15' WHERE source = 'admin'");
        Assert.Equal("Carrot", (string)(await Letters(player)).Single()!["attachments"]![0]!["type"]!);
    }

    async Task<Login> SignIn()
    {
        // The text continues the JSON object of the login, so it begins with a comma. The space at
        // its end keeps the last quote apart from the three that close the string. The facebookid
        // must be the same in both requests.
        var player = await LogIn("phone", ""","facebooktoken":"of Ann","facebookid":"77" """);
        await Post("facebook.myinfo", """{"facebookid":"77","first_name":"Ann"}""", player.Session);
        return player;
    }

    /// <summary>
    /// Returns the tags as new nodes, so that the array can be written into a request as it is.
    /// After SignIn, it has entries although the tests have not followed anyone.
    /// </summary>
    async Task<JsonArray> Friends(Login player) =>
        [
            .. (await Post("social.requestfriendlist", login: player.Session))["data"]!["arrfriendinfo"]!
                .AsArray()
                .Select(friend => JsonValue.Create((string)friend!["usertag"]!)),
        ];

    async Task<int> Relations(Login player, string other) =>
        (int)(await Post("social.requestuserprofile", $$"""{"usertag":"{{other}}"}""", player.Session))["data"]!["relations"]!;

    Task<JsonArray> Letters(Login player) => Ask("mails.fetchlist", player);

    /// <summary>
    /// Answers all given letters in one request, using the ids that Letters returned, so the inbox
    /// must be read first. The flag is written out as text because C# would format a bool as True,
    /// which is not valid JSON.
    /// </summary>
    Task OpenLetters(Login player, JsonArray letters, bool isAccepted = true) =>
        Post(
            "mails.acceptlifeorliferequest",
            $$"""{"mailindex":[{{string.Join(',', letters.Select(letter => letter!["id"]))}}],"incominglife":{{(isAccepted ? "true" : "false")}}}""",
            player.Session
        );

    async Task<JsonArray> Ask(string path, Login player)
    {
        var answer = await Post(path, login: player.Session);
        // A refused request fails here with the server's log as the message, instead of with a
        // missing array in the next line.
        Assert.True(Status(answer) == "ok", string.Join('\n', log));
        return answer["data"]!.AsArray();
    }
}

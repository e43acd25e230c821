/*
 * Checks that gifts from letters, invitations, clans and operators reach a player once, whatever
 * happens to responses, saves, the clock or the database. The server numbers a player's gifts in
 * rising order and lists them under "grants"; the game reports the last number it has taken,
 * either with a request or in its save as "LastGrant". Game imitates the game's side of this: Take
 * accepts only higher numbers, and Save stores them or adopts the server's copy. A state.check
 * that names no last gift makes the server rely on the save, and the helpers that count gifts use
 * this.
 */
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Hopreel.Tests.Server;

public class GrantTests : ServerTest
{
    [Fact]
    public async Task A_gift_that_an_operator_has_added_with_a_database_tool_arrives_unless_it_is_invalid()
    {
        var player = await LogIn("phone");
        string gifts = """[{"id":"Carrot","amount":5}]""";
        // The first row holds text that is no JSON and must be skipped without keeping back the
        // valid row behind it.
        Restart(() =>
            RunSql(
                $"""
                INSERT INTO grant (player, number, source, gifts)
                VALUES ('{player.Tag}', 1, 'support', 'five carrots'), ('{player.Tag}', 2, 'support', '{gifts}')
                """
            )
        );
        var grant = Assert.Single((await Post("state.check", login: player.Session))["grants"]!.AsArray());
        // The gifts must arrive just as they were stored, so the text is compared as a whole.
        Assert.Equal(gifts, grant!["gifts"]!.ToJsonString());
    }

    [Fact]
    public async Task A_player_who_gets_a_gift_from_an_operator_keeps_their_unopened_letters()
    {
        Login friend = await LogIn("friend"),
            player = await LogIn("phone");
        await Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":1}""", friend.Session);
        // The number is ahead of the server's clock, for example because the operator has computed it from the local time.
        long number = clock.Now.AddHours(2).ToUnixTimeMilliseconds();
        RunSql($"INSERT INTO grant (player, number, source, pack) VALUES ('{player.Tag}', {number}, 'support', 'FacebookGifts')");
        // Reports the operator's gift as taken, with a number two hours ahead of the clock. The
        // letter was never opened, so it must not count as taken along with it.
        await Post("state.check", login: player.Session, lastGrant: number);
        var letter = Assert.Single((await Post("mails.fetchlist", login: player.Session))["data"]!.AsArray())!;
        // The gift in the letter needs a number above the operator's, although the clock is still
        // behind that. With a lower one, the game would take it for a gift it already has.
        var opened = await Post("mails.acceptlifeorliferequest", $$"""{"mailindex":[{{letter["id"]}}],"incominglife":true}""", player.Session, number);
        Assert.Single(opened["grants"]!.AsArray());
    }

    /// <summary>
    /// A player takes gifts on two computers. Responses get lost, or arrive late or twice, the server is killed, its clock is changed, and the player continues
    /// with the save of either computer. In the end, the saves of both must contain each gift exactly once.
    /// </summary>
    [Theory, InlineData(1), InlineData(2), InlineData(3), InlineData(4)]
    public async Task Each_gift_arrives_exactly_once_despite_lost_responses_crashes_and_clock_changes(int seed)
    {
        // With a fixed seed, the choices of a failed run can be repeated.
        var random = new Random(seed);
        Login friend = await LogIn("friend"),
            player = await LogIn("phone");
        string clan = (string)(await Post("social.clancreate", """{"claninfo":{"name":"Moles"}}""", friend.Session))["data"]!["clantag"]!;
        await Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", player.Session);
        // Closes the clan. Otherwise, neighbours would join it and write messages.
        await Post("social.clancreate", $$$"""{"claninfo":{"clantag":"{{{clan}}}","name":"Moles","status":2}}""", friend.Session);
        // The laptop logs in with the tag and token of the first login, so both computers play as
        // the same player but keep separate saves.
        Game[] computers = [new(player), new(await LogIn("laptop", $""","usertag":"{player.Tag}","token":"{player.Token}" """))];
        // Requests that fetch a gift. They stay in the list after use and are sent again at
        // random, and the same one may be added several times.
        var claims = new List<(string Path, string Body)>();
        var lateResponses = new List<Action>();
        // Counts the friend's purchases, and keeps the date of the friend's last save, which the
        // next save must name as the previous one.
        var (clanGifts, saved) = (0, 0L);

        for (int i = 0; i < 250; i++)
        {
            var game = computers[random.Next(2)];
            switch (random.Next(10))
            {
                case 0:
                    // Raising the count by one is what tells the server of a new purchase, which
                    // it turns into a present in the clan's chat.
                    string bought = $$$"""{"iapData":{"IAPHistory":{"_itemsList":[{"ProductKey":"team_gift","PurchaseCount":{{{++clanGifts}}} }]} } }""";
                    saved = long.Parse((string)(await Post("state.save", $$"""{"state":{{bought}},"previous":{{saved}}}""", friend.Session))["data"]!["date"]!);
                    // Collects all presents that the chat still shows, including earlier ones, so
                    // the list gets duplicates.
                    foreach (
                        var present in (await Post("social.requestclanchatmsg", $$"""{"clantag":"{{clan}}"}""", friend.Session))["data"]!["arrclanchatmsg"]!
                            .AsArray()
                            .Where(static message => $"{message!["msgcontent"]}".Contains("request@;99"))
                    )
                        claims.Add(("social.postclansendlife", $$"""{"clantag":"{{clan}}","timestamp":"{{present!["timestamp"]}}"}"""));
                    break;
                case 1:
                    // Moves the clock by -1, 0, 1 or 2 days, so a later gift may be created at an
                    // earlier time than the one before.
                    clock.Now += TimeSpan.FromDays(random.Next(-1, 3));
                    await Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":1}""", friend.Session);
                    foreach (var mail in (await Post("mails.fetchlist", login: game.Login.Session))["data"]!.AsArray())
                        claims.Add(("mails.acceptlifeorliferequest", $$"""{"mailindex":[{{mail!["id"]}}],"incominglife":true}"""));
                    break;
                case 2:
                    Kill();
                    break;
                case 3 or 4:
                    // Half of the saves that meet a newer copy overwrite it, and the others
                    // continue with it.
                    await Save(game, keepsOwnSave: random.Next(2) == 0);
                    break;
                // Without a waiting response, this number falls through to the default case.
                case 5 when lateResponses.Count > 0:
                    int index = random.Next(lateResponses.Count);
                    lateResponses[index]();
                    // A response that stays in the list can arrive a second time.
                    if (random.Next(2) == 0)
                        lateResponses.RemoveAt(index);
                    break;
                default:
                    // Sends a plain check in a quarter of the cases, and otherwise any claim so
                    // far, even one that has long been granted.
                    var (path, body) = claims.Count == 0 || random.Next(4) == 0 ? ("state.check", "{}") : claims[random.Next(claims.Count)];
                    // Remembers the number at the time of the request, since the game may have
                    // moved on, or back to an older save, when the answer arrives.
                    long lastGrant = game.LastGrant;
                    // Sends the same request one to three times at once, so that the copies
                    // compete in the server. Only the first answer is used.
                    var answer = (await Task.WhenAll(Enumerable.Range(0, random.Next(1, 4)).Select(_ => Post(path, body, game.Login.Session, lastGrant))))[0];
                    // Half of the answers arrive at once, a quarter late, and a quarter are lost.
                    if (random.Next(2) == 0)
                        game.Take(answer, lastGrant);
                    else if (random.Next(2) == 0)
                        lateResponses.Add(() => game.Take(answer, lastGrant));
                    break;
            }
        }

        // Makes sure that each claim has reached the server at least once. The answers are
        // dropped, so these gifts must come with the checks below.
        foreach (var (path, body) in claims)
            await Post(path, body, player.Session);
        // The tuples compare by value, so a claim that was collected repeatedly counts as one
        // gift.
        int gifts = claims.Distinct().Count();
        // Finally, the player returns to a save from before all gifts. The requests do not name the last gift, so the server must know it from the save.
        foreach (var game in (Game[])[.. computers, new(player)])
        {
            // Each game in turn overwrites the server's copy with its own numbers. The new one
            // starts at 0 and must therefore get everything again.
            await Save(game, keepsOwnSave: true);
            game.Take(await Post("state.check", "{}", game.Login.Session), game.LastGrant);
            // The first check finds missing gifts, the second one those that came twice.
            Assert.Equal(gifts, game.Got.Distinct().Count());
            Assert.Equal(gifts, game.Got.Count);
        }
        // Guards against a run with hardly any gifts, which would prove little.
        Assert.True(gifts > 20);
        Assert.Empty(log);
    }

    [Fact]
    public async Task Opening_letters_delivers_their_gifts_and_sends_a_life_to_friends_who_asked()
    {
        Login friend = await LogIn("friend"),
            player = await LogIn("phone");
        await Befriend(player, friend.Tag);
        // Type 0 asks the player for a life, and type 1 below sends one.
        await Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":0}""", friend.Session);
        await Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":1}""", friend.Session);
        // Adds a letter with two gifts: "@@" separates them, and "@;" separates the name from the
        // amount.
        RunSql($"INSERT INTO mail (sender, receiver, source, type, attachments, time) VALUES ('', '{player.Tag}', 'admin', 4, 'Coins@;200@@Keys@;1', 0)");

        var letters = (await Post("mails.fetchlist", login: player.Session))["data"]!.AsArray();
        string take = $$"""{"mailindex":[{{string.Join(',', letters.Select(letter => letter!["id"]))}}],"incominglife":true}""";
        var grants = (await Post("mails.acceptlifeorliferequest", take, player.Session))["grants"]!.AsArray();
        // The test's clock stands still, so the first gift has exactly the current time as its
        // number, and the next one has the number after it.
        long first = clock.Now.ToUnixTimeMilliseconds();
        Assert.Equal($$"""{"number":{{first}},"source":"mail","pack":"FacebookGifts"}""", grants[0]!.ToJsonString());
        Assert.Equal(
            $$"""{"number":{{first + 1}},"source":"mail","gifts":[{"id":"Coins","amount":200},{"id":"Keys","amount":1}]}""",
            grants[1]!.ToJsonString()
        );
        // Three letters were opened, but the one that asks for a life holds no gift.
        Assert.Equal(2, grants.Count);
        // The answer to the request for a life is a letter from the player to the friend.
        Assert.Equal(player.Tag, (string)(await Post("mails.fetchlist", login: friend.Session))["data"]![0]!["from"]!);
    }

    [Fact]
    public async Task An_invited_player_gets_a_gift_at_once_and_the_inviter_when_that_player_reaches_level_three()
    {
        Login inviter = await LogIn("phone"),
            player = await LogIn("tablet"),
            other = await LogIn("laptop");
        // An unknown tag and the player's own one get the same code.
        Assert.Equal(10001, await ClaimInvitation(player, "NOBODY"));
        Assert.Equal(10001, await ClaimInvitation(player, player.Tag));
        // The tag is accepted in lower case, with a space and "#" before it. Claiming the same
        // inviter again succeeds but brings no second gift, as the counts below show.
        for (int i = 0; i < 2; i++)
            Assert.Equal(0, await ClaimInvitation(player, $" #{inviter.Tag.ToLowerInvariant()}"));
        Assert.Equal(10002, await ClaimInvitation(player, other.Tag));
        // Two players cannot have invited each other.
        Assert.Equal(10002, await ClaimInvitation(inviter, player.Tag));

        string date = "0";
        // The inviter has nothing at level 2 and one gift at level 3. Level 4 must not bring
        // another, and the player's own gift stays the only one throughout.
        foreach (var (level, presents) in ((int, int)[])[(2, 0), (3, 1), (4, 1)])
        {
            date = await ReachLevel(player, level, date);
            Assert.Equal((1, presents), (await CountInvitationGifts(player), await CountInvitationGifts(inviter)));
        }
        foreach (var (one, friend) in ((Login, Login)[])[(player, inviter), (inviter, player)])
            Assert.Equal(
                friend.Tag,
                (string)(await Post("social.requestfriendlist", login: one.Session))["data"]!["arrfriendinfo"]!.AsArray().Single()!["usertag"]!
            );
    }

    [Fact]
    public async Task Only_the_first_twenty_invited_players_bring_gifts_but_all_become_friends()
    {
        var player = await LogIn("phone");
        for (int i = 0; i < 30; i++)
        {
            var guest = await LogIn($"folder {i}");
            // The guest is past level three before naming the inviter, so the gift is due as soon
            // as the claim is made.
            await ReachLevel(guest, level: 30);
            await ClaimInvitation(guest, player.Tag);
            // Deleted players count towards the limit, too.
            if (i % 2 == 0)
                await Post("data.remove", login: guest.Session);
        }
        Assert.Equal(20, await CountInvitationGifts(player));
        // Of the thirty guests, the fifteen with even numbers were deleted. The remaining ones are
        // all friends, including those who came after the twentieth.
        Assert.Equal(15, (await Post("social.requestfriendlist", login: player.Session))["data"]!["arrfriendinfo"]!.AsArray().Count);
    }

    [Fact]
    public async Task Waiting_gifts_are_not_lost_if_the_servers_clock_was_far_ahead_for_a_while()
    {
        Login player = await LogIn("phone"),
            first = await LogIn("first"),
            second = await LogIn("second");
        await SendLife(first);
        var letter = (await Post("mails.fetchlist", login: player.Session))["data"]![0]!["id"];
        var answer = await Post("mails.acceptlifeorliferequest", $$"""{"mailindex":[{{letter}}],"incominglife":true}""", player.Session, lastGrant: 0);
        long got = (long)answer["grants"]![0]!["number"]!;
        // This letter stays unopened, so it is the one that could get lost.
        await SendLife(second);

        // To the server, the gift that the save names is now forty days old, and so is the waiting
        // letter. Neither may be cleared away for good because of a clock that is soon set back.
        clock.Now += TimeSpan.FromDays(40);
        await Post("state.save", $$$"""{"state":{"progressData":{"LastGrant":{{{got}}} } },"previous":0}""", player.Session);
        clock.Now -= TimeSpan.FromDays(40);
        await Post("state.check", login: player.Session, lastGrant: got);
        Assert.Single((await Post("mails.fetchlist", login: player.Session))["data"]!.AsArray());
        // The invitation was never used, so it must still be open after the clock's jump.
        Assert.Equal(0, await ClaimInvitation(player, first.Tag));

        Task SendLife(Login friend) => Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":1}""", friend.Session);
    }

    [Fact]
    public async Task A_manipulated_game_cannot_fill_the_database_with_invented_gift_numbers()
    {
        var player = await LogIn("phone");
        // Reports fifty different numbers that were never given out, each a millisecond below the
        // one before.
        for (int i = 0; i < 50; i++)
            await Post("state.check", login: player.Session, lastGrant: clock.Now.ToUnixTimeMilliseconds() - i);
        // Naming 1 as the last gift asks for all that the server has kept, which must be ten
        // entries and not fifty.
        Assert.Equal(10, (await Post("state.check", login: player.Session, lastGrant: 1))["grants"]!.AsArray().Count);
    }

    [Theory, InlineData(true), InlineData(false)]
    public async Task After_restoring_an_older_database_no_gift_comes_twice_and_none_is_lost(bool hasLetters)
    {
        // At this date the server sends the fair's letter, whose subject is "Christmas".
        clock.Now = new(2030, 12, 24, 12, 0, 0, TimeSpan.Zero);
        Login friend = await LogIn("friend"),
            eager = await LogIn("phone"),
            other = await LogIn("tablet");
        // Otherwise, the fair's letter reaches the players only after the older database was copied.
        if (hasLetters)
            foreach (var player in (Login[])[eager, other])
                Assert.Single(await Letters(player));
        byte[] older = [];
        // The copy is made during a restart, when the file can be read as a whole.
        Restart(() => older = File.ReadAllBytes(DatabaseFile));
        // What follows is missing from the copy, and its gifts have numbers that the restored
        // server does not know.
        clock.Now += TimeSpan.FromHours(1);
        await Post("mails.sendorrequestlife", $$"""{"to":["{{eager.Tag}}","{{other.Tag}}"],"msgtype":1}""", friend.Session);
        // Both players open the letter with the life. Only "eager" also opens the fair's letter, and takes the gift for invited players.
        long life = await OpenFirst(other);
        await OpenFirst(eager);
        long letter = await OpenFirst(eager);
        // The clock stands still, so this gift gets the number after the fair's letter, which is
        // the "letter + 1" below.
        Assert.Equal(0, await ClaimInvitation(eager, friend.Tag));
        Restart(() => File.WriteAllBytes(DatabaseFile, older));

        // The numbers are what each game remembers from before the restoration; 0 means that
        // "other" has opened no letter of the fair.
        foreach (var (player, lastGrant, lastLetter, hasAll) in ((Login, long, long, bool)[])[(eager, letter + 1, letter, true), (other, life, 0, false)])
        {
            // From these two numbers the restored server learns what the player already has.
            await Post("state.check", "{}", player.Session, lastGrant, lastLetter);
            // The fair's letter must stay away from the player who opened it and still wait for
            // the other. The letter with the life comes back to neither.
            Assert.Equal(hasAll ? [] : ["Christmas"], (await Letters(player)).Select(static mail => (string)mail!["subject"]!));
            await Post(
                "state.save",
                $$$"""
                {"state":{"progressData":{"LastGrant":{{{lastGrant}}},"EverInputInviteCode":{{{(hasAll ? "true" : "false")}}} } },"previous":0}
                """,
                player.Session
            );
            // The restored server no longer knows whom "eager" named, so the flag in the save must
            // refuse even the same friend, who would otherwise be accepted again.
            Assert.Equal(hasAll ? 10002 : 0, await ClaimInvitation(player, friend.Tag));
        }

        async Task<JsonArray> Letters(Login player) => (await Post("mails.fetchlist", login: player.Session))["data"]!.AsArray();

        async Task<long> OpenFirst(Login player)
        {
            string taking = $$"""{"mailindex":[{{(await Letters(player))[0]!["id"]}}],"incominglife":true}""";
            // Without a last gift in the request, the answer may list earlier gifts too, so the
            // newest is the last one.
            return (long)(await Post("mails.acceptlifeorliferequest", taking, player.Session))["grants"]!.AsArray()[^1]!["number"]!;
        }
    }

    /// <summary>
    /// Returns the server's code: 0 for an accepted claim, 10001 for a tag that cannot be used,
    /// 10002 if the claim comes too late.
    /// </summary>
    async Task<int> ClaimInvitation(Login player, string tag) =>
        (int)(await Post("invite.claimreward", $$"""{"inviteUseId":"{{tag}}"}""", player.Session))["data"]!["code"]!;

    /// <summary>
    /// Returns the date of the new save, which the next call must pass as previous. The default "0"
    /// fits only a player without a save.
    /// </summary>
    async Task<string> ReachLevel(Login player, int level, string previous = "0")
    {
        string save = $$$"""{"state":{"progressData":{"MaxMatch3Level":{{{level}}} } },"previous":{{{previous}}} }""";
        return (string)(await Post("state.save", save, player.Session))["data"]!["date"]!;
    }

    /// <summary>
    /// Names no last gift, so gifts that were already listed are counted again and the result is a
    /// total. Gifts without a pack are left out.
    /// </summary>
    async Task<int> CountInvitationGifts(Login player) =>
        (await Post("state.check", login: player.Session))["grants"]!.AsArray().Count(static grant => (string)grant!["pack"]! == "InviteGift");

    /// <summary>
    /// Saves as the game does when another computer may have saved in between. Code 100 reports a
    /// newer copy on the server; the game then loads it, takes over its date and tries once more,
    /// either with its own progress or with that of the copy.
    /// </summary>
    async Task Save(Game game, bool keepsOwnSave)
    {
        var sent = await Send();
        if ((int)sent["code"]! == 100)
        {
            var copy = (await Post("state.load", login: game.Login.Session))["data"]!;
            // Naming the date of the copy is what allows the second attempt to replace it.
            game.Previous = (string)copy["date"]!;
            if (!keepsOwnSave)
            {
                // The last number and the list must change together, or the save would claim gifts
                // that the list lacks.
                game.LastGrant = (long)copy["state"]!["progressData"]!["LastGrant"]!;
                game.Got = copy["state"]!["got"].Deserialize<List<long>>()!;
            }
            sent = await Send();
        }
        game.Previous = (string)sent["data"]!["date"]!;

        // Reads the game's values when it is called, so the second attempt sends what was changed
        // after the first.
        Task<JsonNode> Send() =>
            Post(
                "state.save",
                $$$"""
                {"state":{"progressData":{"LastGrant":{{{game.LastGrant}}}},"got":{{{JsonSerializer.Serialize(game.Got)}}}},"previous":{{{game.Previous}}}}
                """,
                game.Login.Session
            );
    }

    /// <summary>The player's game on one of their computers.</summary>
    sealed class Game(Login login)
    {
        public Login Login => login;

        public long LastGrant { get; set; }

        /// <summary>
        /// A list and not a set, so that a gift taken twice shows up in the count.
        /// </summary>
        public List<long> Got { get; set; } = [];

        public string Previous { get; set; } = "0";

        /// <summary>
        /// Takes the gifts of a response that are newer than the last one taken. Example: a request
        /// was sent at number 5, and the player has since returned to a save at 3. A response that
        /// starts with 6 would raise the number past 4 and 5, which would then never come, so it is
        /// dropped.
        /// </summary>
        public void Take(JsonNode answer, long lastGrantOfRequest)
        {
            // The player has continued with an older save since the request. It may lack more gifts than the response lists.
            if (LastGrant < lastGrantOfRequest)
                return;
            foreach (var grant in answer["grants"]!.AsArray())
            {
                long number = (long)grant!["number"]!;
                // Skips what a repeated or late response lists again. This relies on rising
                // numbers: a lower one after a higher one would be lost.
                if (number <= LastGrant)
                    continue;
                LastGrant = number;
                Got.Add(number);
            }
        }
    }
}

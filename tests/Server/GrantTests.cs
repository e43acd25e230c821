using System.Text.Json;
using System.Text.Json.Nodes;
using Microsoft.Data.Sqlite;

namespace Hopreel.Tests.Server;

public class GrantTests : ServerTest
{
    /// <summary>
    /// A player with two computers takes gifts while answers get lost, come late and twice, the server is killed and its clock turned, and he
    /// goes on with the save of either. Whichever he has in the end, it holds each gift once.
    /// </summary>
    [Theory, InlineData(1), InlineData(2), InlineData(3), InlineData(4)]
    public async Task Whatever_goes_wrong_each_gift_comes_exactly_once(int seed)
    {
        var random = new Random(seed);
        Login friend = await LogIn("friend"), player = await LogIn("phone");
        string clan = (string)(await Post("social.clancreate", """{"claninfo":{"name":"Moles"}}""", friend.Session))["data"]!["clantag"]!;
        await Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", player.Session);
        // Neighbours would come in and talk.
        await Post("social.clancreate", $$$"""{"claninfo":{"clantag":"{{{clan}}}","name":"Moles","status":2}}""", friend.Session);
        Game[] computers = [new(player), new(await LogIn("laptop", $""","usertag":"{player.Tag}","token":"{player.Token}" """))];
        var claims = new List<(string Path, string Body)>();
        var late = new List<Action>();
        var (presents, saved) = (0, 0L);

        for (int i = 0; i < 250; i++)
        {
            var game = computers[random.Next(2)];
            switch (random.Next(10))
            {
                case 0:
                    string bought = $$$"""{"iapData":{"IAPHistory":{"_itemsList":[{"ProductKey":"team_gift","PurchaseCount":{{{++presents}}} }]} } }""";
                    saved = long.Parse((string)(await Post("state.save", $$"""{"state":{{bought}},"previous":{{saved}}}""", friend.Session))["data"]!["date"]!);
                    foreach (var present in (await Post("social.requestclanchatmsg", $$"""{"clantag":"{{clan}}"}""", friend.Session))["data"]!["arrclanchatmsg"]!.AsArray().Where(static message => $"{message!["msgcontent"]}".Contains("request@;99")))
                        claims.Add(("social.postclansendlife", $$"""{"clantag":"{{clan}}","timestamp":"{{present!["timestamp"]}}"}"""));
                    break;
                case 1:
                    clock.Now += TimeSpan.FromDays(random.Next(-1, 3));
                    await Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":1}""", friend.Session);
                    foreach (var mail in (await Post("mails.fetchlist", login: game.Login.Session))["data"]!.AsArray())
                        claims.Add(("mails.acceptlifeorliferequest", $$"""{"mailindex":[{{mail!["id"]}}],"incominglife":true}"""));
                    break;
                case 2:
                    Kill();
                    break;
                case 3 or 4:
                    await Save(game, takesOwn: random.Next(2) == 0);
                    break;
                case 5 when late.Count > 0:
                    int one = random.Next(late.Count);
                    late[one]();
                    if (random.Next(2) == 0) late.RemoveAt(one);
                    break;
                default:
                    var (path, body) = claims.Count == 0 || random.Next(4) == 0 ? ("state.check", "{}") : claims[random.Next(claims.Count)];
                    long asked = game.LastGrant;
                    var answer = (await Task.WhenAll(Enumerable.Range(0, random.Next(1, 4)).Select(_ => Post(path, body, game.Login.Session, asked))))[0];
                    if (random.Next(2) == 0) game.Take(answer, asked);
                    else if (random.Next(2) == 0) late.Add(() => game.Take(answer, asked));
                    break;
            }
        }

        foreach (var (path, body) in claims) await Post(path, body, player.Session);
        int gifts = claims.Distinct().Count();
        foreach (var game in computers)
        {
            await Save(game, takesOwn: true);
            game.Take(await Post("state.check", "{}", game.Login.Session, game.LastGrant), game.LastGrant);
            Assert.Equal(gifts, game.Got.Distinct().Count());
            Assert.Equal(gifts, game.Got.Count);
        }
        Assert.True(gifts > 20);
        Assert.Empty(log);
    }

    [Fact]
    public async Task Letters_bring_what_is_in_them_and_answer_who_asks()
    {
        Login friend = await LogIn("friend"), player = await LogIn("phone");
        await Befriend(player, friend.Tag);
        await Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":0}""", friend.Session);
        await Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":1}""", friend.Session);
        using (var records = new SqliteConnection($"Data Source={DatabaseFile};Pooling=false"))
        {
            records.Open();
            new SqliteCommand($"""
                INSERT INTO mail (sender, receiver, source, type, attachments, time) VALUES ('', '{player.Tag}', 'admin', 4, 'Coins@;200@@Keys@;1', 0)
                """, records).ExecuteNonQuery();
        }

        var letters = (await Post("mails.fetchlist", login: player.Session))["data"]!.AsArray();
        string take = $$"""{"mailindex":[{{string.Join(',', letters.Select(letter => letter!["id"]))}}],"incominglife":true}""";
        var grants = (await Post("mails.acceptlifeorliferequest", take, player.Session))["grants"]!.AsArray();
        long first = clock.Now.ToUnixTimeMilliseconds();
        Assert.Equal($$"""
            [{"number":{{first}},"source":"mail","pack":"FacebookGifts"},{"number":{{first + 1}},"source":"mail","gifts":[{"id":"Coins","amount":200},{"id":"Keys","amount":1}]}]
            """, grants.ToJsonString());
        Assert.Equal(player.Tag, (string)(await Post("mails.fetchlist", login: friend.Session))["data"]![0]!["from"]!);
    }

    [Fact]
    public async Task Whoever_was_invited_has_his_present_at_once_and_whoever_invited_him_when_he_has_played_a_little()
    {
        Login inviter = await LogIn("phone"), player = await LogIn("tablet"), other = await LogIn("laptop");
        Assert.Equal(10001, await Claim(player, "NOBODY"));
        Assert.Equal(10001, await Claim(player, player.Tag));
        for (int i = 0; i < 2; i++) Assert.Equal(0, await Claim(player, $" #{inviter.Tag.ToLowerInvariant()}"));
        Assert.Equal(10002, await Claim(player, other.Tag));
        // Nobody invites whoever has invited him.
        Assert.Equal(10002, await Claim(inviter, player.Tag));

        string date = "0";
        foreach (var (level, presents) in ((int, int)[])[(2, 0), (3, 1), (4, 1)])
        {
            date = await Reach(player, level, date);
            Assert.Equal((1, presents), (await Presents(player), await Presents(inviter)));
        }
        foreach (var (one, friend) in ((Login, Login)[])[(player, inviter), (inviter, player)])
            Assert.Equal(friend.Tag, (string)(await Post("social.requestfriendlist", login: one.Session))["data"]!["arrfriendinfo"]!.AsArray().Single()!["usertag"]!);
    }

    [Fact]
    public async Task Many_guests_bring_few_presents_and_are_all_friends()
    {
        var player = await LogIn("phone");
        for (int i = 0; i < 30; i++)
        {
            var guest = await LogIn($"folder {i}");
            await Reach(guest, level: 30);
            await Claim(guest, player.Tag);
            // That he is gone changes nothing.
            if (i % 2 == 0) await Post("data.remove", login: guest.Session);
        }
        Assert.Equal(20, await Presents(player));
        Assert.Equal(15, (await Post("social.requestfriendlist", login: player.Session))["data"]!["arrfriendinfo"]!.AsArray().Count);
    }

    [Fact]
    public async Task A_clock_that_was_far_ahead_for_a_while_takes_nothing_that_waits()
    {
        Login player = await LogIn("phone"), first = await LogIn("first"), second = await LogIn("second");
        await Write(first);
        var letter = (await Post("mails.fetchlist", login: player.Session))["data"]![0]!["id"];
        var answer = await Post("mails.acceptlifeorliferequest", $$"""{"mailindex":[{{letter}}],"incominglife":true}""", player.Session, lastGrant: 0);
        long got = (long)answer["grants"]![0]!["number"]!;
        await Write(second);

        clock.Now += TimeSpan.FromDays(40);
        await Post("state.save", $$$"""{"state":{"progressData":{"LastGrant":{{{got}}} } },"previous":0}""", player.Session);
        clock.Now -= TimeSpan.FromDays(40);
        await Post("state.check", login: player.Session, lastGrant: got);
        Assert.Single((await Post("mails.fetchlist", login: player.Session))["data"]!.AsArray());
        Assert.Equal(0, await Claim(player, first.Tag));

        Task Write(Login friend) => Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":1}""", friend.Session);
    }

    [Fact]
    public async Task A_game_that_names_ever_more_gifts_fills_no_records()
    {
        var player = await LogIn("phone");
        for (int i = 0; i < 50; i++) await Post("state.check", login: player.Session, lastGrant: clock.Now.ToUnixTimeMilliseconds() - i);
        Assert.Equal(10, (await Post("state.check", login: player.Session, lastGrant: 1))["grants"]!.AsArray().Count);
    }

    [Fact]
    public async Task Older_records_give_nothing_twice_and_take_nothing_that_nobody_has_had()
    {
        clock.Now = new(2030, 12, 24, 12, 0, 0, TimeSpan.Zero);
        Login friend = await LogIn("friend"), eager = await LogIn("phone"), other = await LogIn("tablet");
        foreach (var player in (Login[])[eager, other]) Assert.Single(await Letters(player));
        byte[] older = [];
        Restart(() => older = File.ReadAllBytes(DatabaseFile));
        clock.Now += TimeSpan.FromHours(1);
        await Post("mails.sendorrequestlife", $$"""{"to":["{{eager.Tag}}","{{other.Tag}}"],"msgtype":1}""", friend.Session);
        // Both take the life, and one the fair's letter, too, and the present for whom a friend has invited.
        long life = await TakeFirst(other);
        await TakeFirst(eager);
        long letter = await TakeFirst(eager);
        Assert.Equal(0, await Claim(eager, friend.Tag));
        Restart(() => File.WriteAllBytes(DatabaseFile, older));

        foreach (var (player, lastGrant, lastLetter, hasAll) in ((Login, long, long, bool)[])[(eager, letter + 1, letter, true), (other, life, 0, false)])
        {
            await Post("state.check", "{}", player.Session, lastGrant, lastLetter);
            Assert.Equal(hasAll ? [] : ["Christmas"], (await Letters(player)).Select(static mail => (string)mail!["subject"]!));
            await Post("state.save", $$$"""
                {"state":{"progressData":{"LastGrant":{{{lastGrant}}},"EverInputInviteCode":{{{(hasAll ? "true" : "false")}}} } },"previous":0}
                """, player.Session);
            Assert.Equal(hasAll ? 10002 : 0, await Claim(player, friend.Tag));
        }

        async Task<JsonArray> Letters(Login player) => (await Post("mails.fetchlist", login: player.Session))["data"]!.AsArray();

        async Task<long> TakeFirst(Login player)
        {
            string taking = $$"""{"mailindex":[{{(await Letters(player))[0]!["id"]}}],"incominglife":true}""";
            return (long)(await Post("mails.acceptlifeorliferequest", taking, player.Session))["grants"]!.AsArray()[^1]!["number"]!;
        }
    }

    async Task<int> Claim(Login player, string tag) =>
        (int)(await Post("invite.claimreward", $$"""{"inviteUseId":"{{tag}}"}""", player.Session))["data"]!["code"]!;

    async Task<string> Reach(Login player, int level, string previous = "0") => (string)(await Post(
        "state.save", $$$"""{"state":{"progressData":{"MaxMatch3Level":{{{level}}} } },"previous":{{{previous}}} }""", player.Session))["data"]!["date"]!;

    async Task<int> Presents(Login player) =>
        (await Post("state.check", login: player.Session))["grants"]!.AsArray().Count(static grant => (string)grant!["pack"]! == "InviteGift");

    async Task Save(Game game, bool takesOwn)
    {
        var sent = await Send();
        if ((int)sent["code"]! == 100)
        {
            var copy = (await Post("state.load", login: game.Login.Session))["data"]!;
            game.Previous = (string)copy["date"]!;
            if (!takesOwn)
            {
                game.LastGrant = (long)copy["state"]!["progressData"]!["LastGrant"]!;
                game.Got = copy["state"]!["got"].Deserialize<List<long>>()!;
            }
            sent = await Send();
        }
        game.Previous = (string)sent["data"]!["date"]!;

        Task<JsonNode> Send() => Post("state.save", $$$"""
            {"state":{"progressData":{"LastGrant":{{{game.LastGrant}}}},"got":{{{JsonSerializer.Serialize(game.Got)}}}},"previous":{{{game.Previous}}}}
            """, game.Login.Session);
    }

    /// <summary>What a computer knows.</summary>
    sealed class Game(Login login)
    {
        public Login Login => login;

        public long LastGrant { get; set; }

        public List<long> Got { get; set; } = [];

        public string Previous { get; set; } = "0";

        public void Take(JsonNode answer, long asked)
        {
            // He has gone on with an older save since, which lacks more than the answer lists.
            if (LastGrant < asked) return;
            foreach (var grant in answer["grants"]!.AsArray())
            {
                long number = (long)grant!["number"]!;
                if (number <= LastGrant) continue;
                LastGrant = number;
                Got.Add(number);
            }
        }
    }
}

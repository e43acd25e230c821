using System.Text.Json.Nodes;
using Microsoft.Data.Sqlite;

namespace Hopreel.Tests.Server;

public class MailTests : ServerTest
{
    const string Everything = """{"incominglife":true,"mailindex":[""";

    [Fact]
    public async Task However_many_players_write_what_the_fair_and_friends_have_written_is_seen()
    {
        clock.Now = new(2030, 6, 21, 12, 0, 0, TimeSpan.Zero);
        Login player = await LogIn("phone"), friend = await LogIn("friend");
        await Befriend(player, friend.Tag);
        await Letters(player);
        await SendLife(friend);
        clock.Now += TimeSpan.FromMinutes(1);
        for (int i = 0; i < 100; i++) await SendLife(await LogIn($"{i}"));
        var letters = await Letters(player);
        Assert.Contains(letters, static letter => (string)letter!["socialref"]! == "admin");
        Assert.Contains(letters, letter => (string)letter!["from"]! == friend.Tag);

        Task SendLife(Login from) => Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":1}""", from.Session);
    }

    [Fact]
    public async Task Friends_answer_within_a_day_and_write_by_themselves_but_fill_no_inbox()
    {
        var player = await SignIn();
        var friends = await Friends(player);
        string ask = $$"""{"to":{{friends.ToJsonString()}},"msgtype":0}""";
        await Post("mails.sendorrequestlife", ask, player.Session);
        await Post("mails.sendorrequestlife", ask, player.Session);
        Assert.Equal(friends.Count, (await Ask("mails.lifesenttoday", player)).Count);

        // Whether or not he looks again and again.
        for (int hour = 0; hour < 24; hour++)
        {
            clock.Now += TimeSpan.FromHours(1);
            await Letters(player);
        }
        var answers = await Letters(player);
        Assert.Equal(friends.Select(friend => (string)friend!).Order(), answers.Where(letter => (int)letter!["msgtype"]! == 1).Select(letter => (string)letter!["from"]!).Distinct().Order());
        Assert.All(answers, letter => Assert.NotEqual("", (string)letter!["nick"]!));

        // A month in which he takes all that comes.
        await Take(player, answers);
        int unasked = 0;
        for (int day = 0; day < 30; day++)
        {
            clock.Now += TimeSpan.FromDays(1);
            var letters = await Letters(player);
            unasked += letters.Count;
            await Take(player, letters);
            Assert.Empty(await Letters(player));
        }
        Assert.InRange(unasked, 15, 90);

        clock.Now += TimeSpan.FromDays(365);
        Assert.InRange((await Letters(player)).Count, 0, 10);
    }

    [Fact]
    public async Task Who_has_asked_for_a_life_does_not_ask_again_while_he_waits_for_it()
    {
        var player = await SignIn();
        int asking = 0;
        for (int day = 0; day < 20; day++)
        {
            clock.Now += TimeSpan.FromDays(1);
            var letters = await Letters(player);
            string[] requests = [.. letters.Where(letter => (int)letter!["msgtype"]! == 0).Select(letter => (string)letter!["from"]!)];
            Assert.Distinct(requests);
            asking = requests.Length;
            await Take(player, [.. letters.Where(letter => (int)letter!["msgtype"]! != 0).Select(letter => letter!.DeepClone())]);
        }
        Assert.InRange(asking, 2, 10);
    }

    // A life brings a carrot.
    [Fact]
    public async Task However_many_friends_one_has_a_few_write_on_a_day()
    {
        var player = await LogIn("phone");
        var others = (await Post("social.personalrank", """{"listtype":0}""", player.Session))["data"]!["arrfriendinfo"]!.AsArray();
        string tags = new JsonArray([.. others.Take(60).Select(other => JsonValue.Create((string)other!["usertag"]!))]).ToJsonString();
        await Post("social.followsomeone", $$"""{"someonetag":{{tags}},"action":"follow"}""", player.Session);
        await Post("mails.sendorrequestlife", $$"""{"to":{{tags}},"msgtype":0}""", player.Session);
        var writers = new HashSet<string>();
        for (int day = 1; day <= 5; day++)
        {
            clock.Now += TimeSpan.FromDays(1);
            var letters = await Letters(player);
            writers.UnionWith(letters.Select(letter => (string)letter!["from"]!));
            await Take(player, letters);
            Assert.InRange(writers.Count, 2 * day, 5 * (day + 1));
        }
    }

    [Fact]
    public async Task Whoever_is_asked_for_a_life_sends_it_though_he_has_sent_one_today()
    {
        Login player = await LogIn("phone"), friend = await LogIn("tablet");
        await Befriend(player, friend.Tag);
        await Post("mails.sendorrequestlife", $$"""{"to":["{{friend.Tag}}"],"msgtype":1}""", player.Session);
        await Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":0}""", friend.Session);
        await Take(player, await Letters(player));
        Assert.Equal(2, (await Letters(friend)).Count(static letter => (int)letter!["msgtype"]! == 1));
    }

    [Fact]
    public async Task Only_who_has_somebody_among_his_friends_hears_him_ask_for_a_life()
    {
        Login player = await LogIn("phone"), stranger = await LogIn("tablet");
        await Befriend(stranger, player.Tag);
        foreach (int type in (int[])[0, 1]) await Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":{{type}}}""", stranger.Session);
        // The other letter offers him friendship, as long as he has not answered.
        Assert.Equal([1, 7], (await Letters(player)).Select(static letter => (int)letter!["msgtype"]!));
        Assert.Equal((1, 2), (await Relations(stranger, player.Tag), await Relations(player, stranger.Tag)));
        await Befriend(player, stranger.Tag);
        await Post("mails.sendorrequestlife", $$"""{"to":["{{player.Tag}}"],"msgtype":0}""", stranger.Session);
        Assert.Equal((2, 3), ((await Letters(player)).Count, await Relations(player, stranger.Tag)));
    }

    [Fact]
    public async Task The_fair_writes_to_everybody_once_a_year_and_its_gifts_come_as_one_grant()
    {
        var player = await LogIn("phone");
        foreach (int year in (int[])[2030, 2031])
        {
            // It lies in the post over the turn of the year.
            foreach (var day in (DateTime[])[new(year, 12, 23), new(year, 12, 24), new(year + 1, 1, 1), new(year + 1, 1, 2)])
            {
                clock.Now = new(day.AddHours(12), TimeSpan.Zero);
                var letters = await Letters(player);
                Assert.Equal(day.Month == 12 && day.Day == 24 ? 1 : 0, letters.Count);
                if (letters.Count == 0) continue;
                Assert.Equal(("admin", "bear", "Christmas"), ((string)letters[0]!["socialref"]!, (string)letters[0]!["from"]!, (string)letters[0]!["subject"]!));
                await Take(player, letters);
                await Take(player, letters);
            }
        }
        var grants = (await Post("state.check", login: player.Session))["grants"]!.AsArray();
        Assert.Equal(2, grants.Count);
        Assert.Equal(["Carrot", "Coins", "Timed_Lives"], grants[0]!["gifts"]!.AsArray().Select(gift => (string)gift!["id"]!));
    }

    [Fact]
    public async Task A_letter_that_waits_outlives_its_row()
    {
        clock.Now = new(2030, 6, 21, 12, 0, 0, TimeSpan.Zero);
        var player = await LogIn("phone");
        Assert.Single(await Letters(player));
        clock.Now += TimeSpan.FromDays(300);
        Restart(() =>
        {
            using var records = new SqliteConnection($"Data Source={DatabaseFile};Pooling=False");
            records.Open();
            new SqliteCommand("UPDATE mail SET sender = 'A fair day 2030' WHERE source = 'admin'", records).ExecuteNonQuery();
        });
        var letter = (await Letters(player)).Single(letter => (string)letter!["socialref"]! == "admin")!;
        Assert.Equal(("watchman", "A fair day"), ((string)letter["from"]!, (string)letter["subject"]!));
    }

    async Task<Login> SignIn()
    {
        var player = await LogIn("phone", ""","facebooktoken":"of Ann","facebookid":"77" """);
        await Post("facebook.myinfo", """{"facebookid":"77","first_name":"Ann"}""", player.Session);
        return player;
    }

    async Task<JsonArray> Friends(Login player) =>
        [.. (await Post("social.requestfriendlist", login: player.Session))["data"]!["arrfriendinfo"]!.AsArray().Select(friend => JsonValue.Create((string)friend!["usertag"]!))];

    async Task<int> Relations(Login player, string other) =>
        (int)(await Post("social.requestuserprofile", $$"""{"usertag":"{{other}}"}""", player.Session))["data"]!["relations"]!;

    Task<JsonArray> Letters(Login player) => Ask("mails.fetchlist", player);

    Task Take(Login player, JsonArray letters) =>
        Post("mails.acceptlifeorliferequest", $"{Everything}{string.Join(',', letters.Select(letter => letter!["id"]))}]}}", player.Session);

    async Task<JsonArray> Ask(string path, Login player)
    {
        var answer = await Post(path, login: player.Session);
        Assert.True(Status(answer) == "ok", string.Join('\n', log));
        return answer["data"]!.AsArray();
    }
}

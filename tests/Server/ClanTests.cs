using System.Text.Json.Nodes;
using Microsoft.Data.Sqlite;

namespace Hopreel.Tests.Server;

public class ClanTests : ServerTest
{
    [Fact]
    public async Task A_friend_gets_one_life_a_day_and_the_sender_none()
    {
        Login player = await LogIn("phone"), friend = await LogIn("tablet");
        string send = $$"""{"to":["{{friend.Tag}}","{{player.Tag}}","{{friend.Tag}}"],"msgtype":1}""";
        for (int i = 0; i < 3; i++) await Post("mails.sendorrequestlife", send, player.Session);
        Assert.Single((await Ask("mails.fetchlist", "{}", friend)).AsArray());
        Assert.Empty((await Ask("mails.fetchlist", "{}", player)).AsArray());
    }

    [Fact]
    public async Task Only_the_founder_changes_a_clan_and_hands_it_to_the_best_member_when_leaving()
    {
        Login founder = await LogIn("phone"), friend = await LogIn("tablet"), novice = await LogIn("laptop");
        string clan = await Found(founder), change = $$$"""{"claninfo":{"clantag":"{{{clan}}}","name":"Mine now"}}""";
        foreach (var member in (Login[])[novice, friend]) await Ask("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", member);
        await Ask("state.save", """{"state":{"progressData":{"MaxMatch3Level":9}},"previous":0}""", friend);
        Assert.Equal("error", Status(await Post("social.clancreate", change, friend.Session)));

        await Ask("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":false}""", founder);
        Assert.Equal("Mine now", (string)(await Ask("social.clancreate", change, friend))["name"]!);
        foreach (var member in (Login[])[novice, friend]) await Post("data.remove", "{}", member.Session);
        Assert.Equal("error", Status(await Post("social.requestclaninfo", $$"""{"clantorequesttag":"{{clan}}"}""", founder.Session)));
    }

    [Fact]
    public async Task A_clan_stays_with_its_players_however_good_the_neighbours_in_it_are()
    {
        Login founder = await LogIn("phone"), friend = await LogIn("tablet");
        string clan = await Found(founder);
        clock.Now += TimeSpan.FromHours(9);
        await Ask("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", friend);
        await Ask("social.clanjoinleft", """{"join":false}""", founder);
        var left = await Ask("social.requestclaninfo", $$"""{"clantorequesttag":"{{clan}}"}""", founder);
        Assert.Equal((friend.Tag, true), ((string)left["foundertag"]!, (int)left["member"]! > 5));
    }

    [Fact]
    public async Task Who_has_not_been_heard_of_for_ten_minutes_is_online_no_more()
    {
        Login player = await LogIn("phone"), friend = await LogIn("tablet");
        await Ask("state.check", "{}", friend);
        foreach (var (minutes, isOnline) in ((int, bool)[])[(9, true), (2, false)])
        {
            clock.Now += TimeSpan.FromMinutes(minutes);
            Assert.Equal(isOnline, (long)(await Ask("social.requestuserprofile", $$"""{"usertag":"{{friend.Tag}}"}""", player))["online"]! > 0);
        }
    }

    [Fact]
    public async Task A_clock_that_was_wrong_for_a_while_costs_no_letter()
    {
        Login player = await LogIn("phone"), friend = await LogIn("tablet");
        var begin = clock.Now;
        foreach (int day in (int[])[0, 365, 0, 7, 14])
        {
            clock.Now = begin.AddDays(day);
            await Post("mails.sendorrequestlife", $$"""{"to":["{{friend.Tag}}"],"msgtype":1}""", player.Session);
        }
        Assert.Equal(4, (await Ask("mails.fetchlist", "{}", friend)).AsArray().Count);
    }

    [Fact]
    public async Task A_score_that_games_cannot_count_is_as_high_as_they_can()
    {
        Login player = await LogIn("phone");
        string clan = await Found(player);
        using (var records = new SqliteConnection($"Data Source={DatabaseFile};Pooling=false"))
        {
            records.Open();
            new SqliteCommand("UPDATE player SET points = 3000000000", records).ExecuteNonQuery();
        }
        var found = await Ask("social.requestclaninfo", $$"""{"clantorequesttag":"{{clan}}"}""", player);
        Assert.Equal((int.MaxValue, int.MaxValue), ((long)found["score"]!, (long)found["seasoncore"]!));
    }

    async Task<string> Found(Login founder) =>
        (string)(await Ask("social.clancreate", """{"claninfo":{"name":"Moles","desc":"","badge":"1_1_1","requiredlevel":0,"status":0,"location":80}}""", founder))["clantag"]!;

    async Task<JsonNode> Ask(string path, string body, Login player)
    {
        var answer = await Post(path, body, player.Session);
        Assert.True(Status(answer) == "ok", answer.ToJsonString());
        return answer["data"]!;
    }
}

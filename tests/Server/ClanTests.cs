using System.Text.Json.Nodes;

namespace Hopreel.Tests.Server;

public class ClanTests : ServerTest
{
    [Fact]
    public async Task Members_of_a_clan_ask_each_other_for_lives()
    {
        Login founder = await LogIn("phone"), friend = await LogIn("tablet");
        string clan = await Found(founder);
        Assert.Equal(clan, (string)(await Ask("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", friend))["clantag"]!);

        string message = $"usertag@;{founder.Tag}@@usernick@;Ann@@type@;1@@received@;0@@request@;5@@content@;received@;0";
        string post = $$$"""{"clantag":"{{{clan}}}","msgtype":1,"clanchatmsg":{"msgcontent":"{{{message}}}"}}""";
        Assert.Equal("error", Status(await Post("social.postclanchatmsg", post, friend.Session)));
        var posted = (await Ask("social.postclanchatmsg", post, founder))["arrclanchatmsg"]![0]!;
        Assert.Equal(message, (string)posted["msgcontent"]!);

        string help = $$"""{"clantag":"{{clan}}","receivertag":"{{founder.Tag}}","timestamp":"{{posted["timestamp"]}}"}""";
        var answered = await Ask("social.postclansendlife", help, friend);
        Assert.Equal(message.Replace("@@received@;0", "@@received@;1"), (string)answered["arrclanchatmsg"]![0]!["msgcontent"]!);

        var mail = (await Ask("mails.fetchlist", "{}", founder))[0]!;
        Assert.Equal((friend.Tag, "tavclan", 3), ((string)mail["from"]!, (string)mail["socialref"]!, (int)mail["msgtype"]!));
        string take = $$"""{"mailindex":[{{mail["id"]}}],"incominglife":true}""";
        Assert.Empty((await Ask("mails.acceptlifeorliferequest", take, friend)).AsArray());
        Assert.Equal(1, (int)(await Ask("state.check", "{}", founder))["gifts"]!);
        var taken = await Task.WhenAll(Enumerable.Range(0, 8).Select(_ => Ask("mails.acceptlifeorliferequest", take, founder)));
        Assert.Single(taken.SelectMany(ids => ids.AsArray()));

        // Again, for oneself, and without a request.
        Assert.Equal("error", Status(await Post("social.postclansendlife", help, friend.Session)));
        Assert.Equal("error", Status(await Post("social.postclansendlife", help, founder.Session)));
        Assert.Equal("error", Status(await Post("social.postclansendlife", help.Replace("timestamp", "time"), friend.Session)));
        Assert.Empty((await Ask("mails.fetchlist", "{}", founder)).AsArray());
    }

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
    public async Task What_a_clan_writes_is_read_by_its_members_and_in_their_own_names()
    {
        Login founder = await LogIn("phone"), stranger = await LogIn("tablet");
        string clan = await Found(founder);
        Assert.Equal("error", Status(await Post("social.requestclanchatmsg", $$"""{"clantag":"{{clan}}"}""", stranger.Session)));
        string post = $$$"""{"clantag":"{{{clan}}}","clanchatmsg":{"msgcontent":"usertag@;{{{founder.Tag}}}@@content@;Hi@@usertag@;{{{stranger.Tag}}}"}}""";
        Assert.Equal("error", Status(await Post("social.postclanchatmsg", post, founder.Session)));
    }

    [Fact]
    public async Task What_somebody_wrote_goes_with_him()
    {
        Login founder = await LogIn("phone"), friend = await LogIn("tablet");
        string clan = await Found(founder);
        await Ask("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", friend);
        foreach (var writer in (Login[])[founder, friend])
            await Ask("social.postclanchatmsg", $$$"""{"clantag":"{{{clan}}}","clanchatmsg":{"msgcontent":"usertag@;{{{writer.Tag}}}@@content@;Hi"}}""", writer);
        await Post("data.remove", "{}", friend.Session);
        var left = (await Ask("social.requestclanchatmsg", $$"""{"clantag":"{{clan}}"}""", founder))["arrclanchatmsg"]!.AsArray();
        Assert.Contains(founder.Tag, (string)left.Single()!["msgcontent"]!);
    }

    [Fact]
    public async Task Only_the_founder_changes_a_clan_and_hands_it_on_when_leaving()
    {
        Login founder = await LogIn("phone"), friend = await LogIn("tablet");
        string clan = await Found(founder), change = $$$"""{"claninfo":{"clantag":"{{{clan}}}","name":"Mine now"}}""";
        await Ask("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", friend);
        Assert.Equal("error", Status(await Post("social.clancreate", change, friend.Session)));

        await Ask("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":false}""", founder);
        Assert.Equal("Mine now", (string)(await Ask("social.clancreate", change, friend))["name"]!);
        await Post("data.remove", "{}", friend.Session);
        Assert.Equal("error", Status(await Post("social.requestclaninfo", $$"""{"clantorequesttag":"{{clan}}"}""", founder.Session)));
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

    async Task<string> Found(Login founder) =>
        (string)(await Ask("social.clancreate", """{"claninfo":{"name":"Moles","desc":"","badge":"1_1_1","requiredlevel":0,"status":0,"location":80}}""", founder))["clantag"]!;

    async Task<JsonNode> Ask(string path, string body, Login player)
    {
        var answer = await Post(path, body, player.Session);
        Assert.True(Status(answer) == "ok", answer.ToJsonString());
        return answer["data"]!;
    }
}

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
    public async Task A_clock_that_was_wrong_for_a_while_costs_no_prize_and_no_letter()
    {
        Login player = await LogIn("phone"), friend = await LogIn("tablet");
        var begin = clock.Now;
        foreach (var (day, hasPrize) in ((int, bool)[])[(0, false), (365, true), (0, false), (7, false), (14, true)])
        {
            clock.Now = begin.AddDays(day);
            Assert.Equal(hasPrize, (bool)(await Ask("social.remotetrigger", """{"triggertype":5}""", player))["tagbool"]!);
            await Ask("social.remotetrigger", """{"triggertype":1}""", player);
            await Post("mails.sendorrequestlife", $$"""{"to":["{{friend.Tag}}"],"msgtype":1}""", player.Session);
        }
        Assert.Equal(4, (await Ask("mails.fetchlist", "{}", friend)).AsArray().Count);
    }

    [Fact]
    public async Task Whoever_joins_a_clan_after_a_tournament_has_no_part_in_its_prize()
    {
        Login founder = await LogIn("phone"), late = await LogIn("tablet");
        string clan = await Found(founder);
        await Ask("social.remotetrigger", """{"triggertype":2}""", founder);
        clock.Now += TimeSpan.FromDays(7);
        await Ask("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", late);
        Assert.False((bool)(await Ask("social.remotetrigger", """{"triggertype":6}""", late))["tagbool"]!);
        Assert.True((bool)(await Ask("social.remotetrigger", """{"triggertype":6}""", founder))["tagbool"]!);
    }

    [Theory, InlineData(1, "StarTourReward_Purple"), InlineData(2, "ClanTourReward_1", "ClanTourPersonalReward_1")]
    public async Task A_finished_tournament_pays_once_and_makes_way_for_the_next(int enrol, params string[] prizes)
    {
        var player = await LogIn("phone");
        await Post("state.save", """{"state":{"slotsDataLT":{"levelPoints":30000000}},"previous":0}""", player.Session);
        await Found(player);
        int check = enrol + 2, claim = enrol + 4;
        Assert.False((bool)(await Trigger(check))["tagbool"]!);
        Assert.True((bool)(await Trigger(enrol))["tagbool"]!);
        Assert.False((bool)(await Trigger(claim))["tagbool"]!);
        Assert.True((long)(await Trigger(check))["taglong"]! > clock.Now.ToUnixTimeSeconds());

        clock.Now += TimeSpan.FromDays(7);
        Assert.Equal(3, (int)(await Trigger(check))["tagint"]!);
        Assert.True((bool)(await Trigger(claim))["tagbool"]!);
        Assert.False((bool)(await Trigger(claim))["tagbool"]!);
        Assert.InRange((int)(await Trigger(check))["tagint"]!, 1, 2);
        Assert.Equal(prizes, (await Post("state.check", login: player.Session))["grants"]!.AsArray().Select(grant => (string)grant!["pack"]!));

        Task<JsonNode> Trigger(int type) => Ask("social.remotetrigger", $$"""{"triggertype":{{type}}}""", player);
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

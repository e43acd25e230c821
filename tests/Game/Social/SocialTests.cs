using Hopreel.Game.Net;
using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Mail;
using Hopreel.Game.Social.Network;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Social;

/// <summary>Checks that the game server understands the game's requests about players, clans and letters.</summary>
public sealed class SocialTests : OnlineGameTest
{
    readonly GameHost game;

    public SocialTests()
    {
        game = GameHost.StartOnMap(folder, prepare: () => UseServer());
        game.WaitFor(() => CoinsOnServer() == 1000);
    }

    static GameServer Server => GameServer.Instance;

    static string Me => AppUtils.GetUserTag();

    public override void Dispose()
    {
        Assert.Empty(game.Errors);
        game.Dispose();
        base.Dispose();
    }

    [Fact]
    public void The_player_can_set_a_name_see_others_add_friends_and_enter_an_invitation_code()
    {
        var profile = Answer(Server.SaveUserNick("Zoë"));
        Assert.Equal((Me, "Zoë"), (profile.usertag, profile.nick));
        Assert.Equal("Maple", Answer(Server.RequestUserProfile("MAPLE")).nick);
        Assert.Contains(Answer(Server.RequestPersonalRankList(ListType.PersonalRankMonthGlobal)).arrfriendinfo, player => player.nick == "Zoë");

        Do(Server.FollowSomeone("MAPLE"));
        Assert.Equal("MAPLE", Assert.Single(Answer(Server.RequestTavFriendList()).arrfriendinfo).usertag);
        Do(Server.FollowSomeone("MAPLE", follows: false));
        Assert.Empty(Answer(Server.RequestTavFriendList()).arrfriendinfo);
        Assert.Equal([0, 10002], new[] { "#maple", "WREN" }.Select(inviter => Answer(Server.InviteClaimReward(inviter)).code));
    }

    [Fact]
    public void The_player_can_found_a_clan_use_its_chat_and_leave_it()
    {
        Assert.Contains(Answer(Server.RequestClanRankList(ListType.ClanRankMonthCountry, ISOCountryCode.IE)).arrclaninfo, clan => clan.clantag == "CLOVER");
        var clan = Answer(Server.PostNewClanInfoToServer(new() { name = "Moles", badge = "1_2_3" }));
        clan.desc = "We dig.";
        Answer(Server.PostNewClanInfoToServer(clan));
        clan = Answer(Server.RequestClanInfo(clan.clantag));
        Assert.Equal(("Moles", "We dig.", "1_2_3", Me, 1), (clan.name, clan.desc, clan.badge, clan.foundertag, clan.member));
        Assert.Equal(Me, Assert.Single(Answer(Server.RequestClanMemberList(clan.clantag)).arrfriendinfo).usertag);

        string friend = JoinWithGift(clan.clantag),
            message = Answer(Server.PostClanChatMsg(clan.clantag)).arrclanchatmsg[1].timestamp;
        Assert.Contains("received@;1", Answer(Server.PostClanSendLife(friend, message, clan.clantag)).arrclanchatmsg[1].msgcontent);
        Assert.Equal(3, Answer(Server.RequestClanChatMsgList(clan.clantag)).arrclanchatmsg.Count);
        Assert.Equal("", Answer(Server.PostJoinOrLeftClan(clan.clantag, join: false)).clantag);
    }

    [Fact]
    public void Lives_can_be_sent_and_received_as_letters()
    {
        Do(Server.PostSendOrRequestLife(["MAPLE"], sends: true));
        Assert.Equal("MAPLE", Assert.Single(Answer(Server.RequestLifeSentToday())).to);
        SendGift();
        var letter = Assert.Single(Answer(Server.RequestMailList()));
        Assert.Equal(("friendlist", "life", "1"), (letter.socialref, letter.attachments[0].type, letter.attachments[0].amount));
        Assert.Equal([letter.id], Answer(Server.PostAcceptMailAttachments(letter.id)));
        Assert.Empty(Answer(Server.RequestMailList()));
    }

    /// <summary>A friend joins the clan and buys a gift for all members. Returns the friend's tag.</summary>
    string JoinWithGift(string clan)
    {
        var friend = LogIn("friend").Result;
        Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", friend.Session).Wait();
        const string bought = """{"iapData":{"IAPHistory":{"_itemsList":[{"ProductKey":"team_gift","PurchaseCount":1}]}}}""";
        Post("state.save", $$"""{"previous":0,"state":{{bought}}}""", friend.Session).Wait();
        return friend.Tag;
    }

    T Answer<T>(GameServerRequest<T> request)
        where T : class => Do(request).data!;

    GameServerResponse<T> Do<T>(GameServerRequest<T> request)
        where T : class
    {
        game.WaitFor(() => request.IsDone);
        Assert.True(request.Answer!.Status == GameServerResponseStatus.Ok, request.Answer.gameErrorMessage);
        return request.Answer;
    }
}

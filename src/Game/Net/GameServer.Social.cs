using System.Text.Json.Nodes;

namespace Hopreel.Game.Net;

// What the player asks of others and does with them. Nothing of it is kept here: the answer is for whoever asks.
partial class GameServer
{
    static string Me => AppUtils.GetUserTag();

    public GameServerRequest<UserProfileS> SaveUserNick(string nick)
    {
        if (!Enum.TryParse(StorageController.User.country, out ISOCountryCode country)) country = ISOCountryCode.XX;
        return Ask<UserProfileS>("social.saveusernick", new JsonObject { ["usertag"] = Me, ["nick"] = nick, ["country"] = (int)country });
    }

    public GameServerRequest<UserProfileS> RequestUserProfile(string userTag) =>
        Ask<UserProfileS>("social.requestuserprofile", new JsonObject { ["usertag"] = userTag });

    public GameServerRequest<object> FollowSomeone(string userTag, bool follows = true) => Ask<object>("social.followsomeone",
        new JsonObject { ["mytag"] = Me, ["someonetag"] = new JsonArray(userTag), ["action"] = follows ? "follow" : "unfollow" });

    public GameServerRequest<FriendList> RequestTavFriendList() => Ask<FriendList>("social.requestfriendlist", new JsonObject { ["usertag"] = Me });

    public GameServerRequest<FriendList> RequestPersonalRankList(ListType list) =>
        Ask<FriendList>("social.personalrank", new JsonObject { ["listtype"] = (int)list });

    /// <summary>Founds a clan; one with a tag is changed, which only its founder may do.</summary>
    public GameServerRequest<ClanInfoS> PostNewClanInfoToServer(ClanInfoS clan) =>
        Ask<ClanInfoS>("social.clancreate", new JsonObject { ["usertag"] = Me, ["claninfo"] = JsonNode.Parse(FieldJson.Write(clan)) });

    /// <summary>Answers with the player's own profile, which names his clan.</summary>
    public GameServerRequest<UserProfileS> PostJoinOrLeftClan(string clanTag, bool join) =>
        Ask<UserProfileS>("social.clanjoinleft", new JsonObject { ["usertag"] = Me, ["clantag"] = clanTag, ["join"] = join });

    /// <summary>The founder sends a member away.</summary>
    public GameServerRequest<object> PostClanMemberManage(string clanTag, string userTag) =>
        Ask<object>("social.clanmembermanage", new JsonObject { ["clantag"] = clanTag, ["usertag"] = userTag, ["join"] = false });

    public GameServerRequest<ClanList> RequestClanRankList(ListType list, ISOCountryCode country = ISOCountryCode.XX) =>
        Ask<ClanList>("social.requestclanranklist", new JsonObject { ["listType"] = (int)list, ["countrycode"] = (int)country });

    public GameServerRequest<ClanInfoS> RequestClanInfo(string clanTag) =>
        Ask<ClanInfoS>("social.requestclaninfo", new JsonObject { ["clantorequesttag"] = clanTag });

    public GameServerRequest<FriendList> RequestClanMemberList(string clanTag, ListType list = ListType.ClanMember) =>
        Ask<FriendList>("social.requestclanmemberlist", new JsonObject { ["clantorequesttag"] = clanTag, ["listtype"] = (int)list });

    public GameServerRequest<ClanChat> RequestClanChatMsgList(string clanTag) =>
        Ask<ClanChat>("social.requestclanchatmsg", new JsonObject { ["clantag"] = clanTag });

    /// <param name="type">0 for words, 1 for a call for lives or a gift.</param>
    public GameServerRequest<ClanChat> PostClanChatMsg(int type, string content, string clanTag) => Ask<ClanChat>("social.postclanchatmsg",
        new JsonObject { ["clantag"] = clanTag, ["msgtype"] = type, ["clanchatmsg"] = new JsonObject { ["msgcontent"] = content } });

    /// <summary>Answers a call for lives, or takes a gift.</summary>
    /// <param name="timestamp">That of the message.</param>
    public GameServerRequest<ClanChat> PostClanSendLife(string receiverTag, string timestamp, string clanTag) => Ask<ClanChat>("social.postclansendlife",
        new JsonObject { ["clantag"] = clanTag, ["receivertag"] = receiverTag, ["timestamp"] = timestamp });

    public GameServerRequest<RemoteTriggerS> CommonRemoteTrigger(RemoteTriggerType trigger) => Ask<RemoteTriggerS>("social.remotetrigger",
        new JsonObject { ["triggertype"] = (int)trigger, ["myusertag"] = Me, ["someoneusertag"] = "" });

    public GameServerRequest<List<MailObjectS>> RequestMailList() => Ask<List<MailObjectS>>("mails.fetchlist", new JsonObject { ["usertag"] = Me });

    /// <summary>Takes what came with these letters. The answer names those that had not been taken before: only they bring something.</summary>
    public GameServerRequest<List<int>> PostAcceptMailAttachments(params IEnumerable<int> mails) => Ask<List<int>>("mails.acceptlifeorliferequest",
        new JsonObject { ["mailindex"] = new JsonArray([.. mails.Select(mail => (JsonNode)mail)]), ["incominglife"] = true });

    public GameServerRequest<List<LifeSent>> RequestLifeSentToday() => Ask<List<LifeSent>>("mails.lifesenttoday", new JsonObject());

    /// <summary>Sends each of them a life, or asks for one.</summary>
    public GameServerRequest<object> PostSendOrRequestLife(IEnumerable<string> userTags, bool sends) => Ask<object>("mails.sendorrequestlife", new JsonObject
    {
        ["from"] = Me, ["to"] = ListOf(userTags), ["socialref"] = "friendlist", ["attachments"] = "life@;1", ["msgtype"] = sends ? 1 : 0,
    });

    /// <summary>Friends in the social network become friends here, once they play.</summary>
    public GameServerRequest<object> PostMyFacebookFriendsInfoToServer(IEnumerable<string> networkIds) =>
        Ask<object>("facebook.sendmyfriendlist", new JsonObject { ["myusertag"] = Me, ["fbfriendidlist"] = ListOf(networkIds) });

    /// <summary>Tells, once, who has invited the player.</summary>
    public GameServerRequest<InviteClaim> InviteClaimReward(string inviterTag) => Ask<InviteClaim>("invite.claimreward",
        new JsonObject { ["inviteUseId"] = inviterTag, ["myGameName"] = GameController.Instance!.GetUserInput(GameController.UserInputNick) ?? "" });

    static JsonArray ListOf(IEnumerable<string> texts) => [.. texts.Select(text => (JsonNode)text)];
}

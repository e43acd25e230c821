/*
 * Runs the game against a game server and sends it the requests for players, clans, chat and
 * letters. The constructor starts the game with a TerseConnection between it and the server, which
 * records request bodies and can shorten some answers. Tests send a request through Server and
 * pass it to Answer or Do, which run the game until the request is done and fail unless its status
 * is Ok. A second player is played by raw posts with a session of their own, without a second
 * game.
 */
using System.Collections.Concurrent;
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
    /// <summary>
    /// Field initialisers run before the constructor's body, so the connection exists when the
    /// prepare callback hands it to UseServer.
    /// </summary>
    readonly TerseConnection connection = new();

    /// <summary>
    /// Returns only when the server reports 1000 coins, so the player's save has arrived there
    /// before a test sends its first request.
    /// </summary>
    public SocialTests()
    {
        game = GameHost.StartOnMap(folder, prepare: () => UseServer(connection));
        game.WaitFor(() => CoinsOnServer() == 1000);
    }

    static GameServer Server => GameServer.Instance;

    static string Me => AppUtils.GetUserTag();

    /// <summary>
    /// xUnit calls this after each test, so a test also fails if the game has collected errors that
    /// the test itself did not look at.
    /// </summary>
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
        // Select runs as the comparison reads it, so the second code is requested only after the
        // first has arrived. A tag is accepted in lower case and with a leading #. The refusal of
        // the second comes as code 10002 in the data while the status is still Ok, otherwise Do
        // would fail.
        Assert.Equal([0, 10002], new[] { "#maple", "WREN" }.Select(inviter => Answer(Server.InviteClaimReward(inviter)).code));
    }

    [Fact]
    public void The_player_can_found_a_clan_use_its_chat_and_leave_it()
    {
        Assert.Contains(Answer(Server.RequestClanRankList(ListType.ClanRankMonthCountry, ISOCountryCode.IE)).arrclaninfo, clan => clan.clantag == "CLOVER");
        // The same request founds and edits a clan. This one has no tag yet; the answer brings it,
        // and sending that object back with a description changes the clan instead of founding
        // another.
        var clan = Answer(Server.PostNewClanInfoToServer(new() { name = "Moles", badge = "1_2_3" }));
        clan.desc = "We dig.";
        Answer(Server.PostNewClanInfoToServer(clan));
        clan = Answer(Server.RequestClanInfo(clan.clantag));
        Assert.Equal(("Moles", "We dig.", "1_2_3", Me, 1), (clan.name, clan.desc, clan.badge, clan.foundertag, clan.member));
        Assert.Equal(Me, Assert.Single(Answer(Server.RequestClanMemberList(clan.clantag)).arrfriendinfo).usertag);

        // The friend has joined before the player asks the clan for five lives. The answer lists
        // that message at index 1, and its timestamp tells PostClanSendLife which message the life
        // is for.
        string friend = JoinWithGift(clan.clantag),
            message = Answer(Server.PostClanChatMsg(clan.clantag, lives: 5)).arrclanchatmsg[1].timestamp;
        // The message was posted with received at 0, and the friend's one life raises it to 1. The
        // text is made of pairs: @; stands between key and value, @@ between pairs.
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
        // The answer names the letters that were taken, and a taken letter is gone from the list.
        Assert.Equal([letter.id], Answer(Server.PostAcceptMailAttachments(letter.id)));
        Assert.Empty(Answer(Server.RequestMailList()));
    }

    /// <summary>The game may also be used with other game servers. They read more of these requests than this project's server does.</summary>
    [Fact]
    public void Requests_contain_all_that_a_game_server_may_read()
    {
        // The name has to be set first, because the chat message and the invitation below carry
        // it.
        Answer(OwnProfile.Instance.Rename("Ann"));
        string clan = Answer(Server.PostNewClanInfoToServer(new() { name = "Moles" })).clantag;
        Do(Server.RequestClanInfo(clan));
        Do(Server.RequestClanMemberList(clan));
        Do(Server.RequestClanRankList(ListType.ClanRankMonthGlobal));
        Do(Server.PostClanChatMsg(clan, lives: 5));
        Do(Server.InviteClaimReward("MAPLE"));
        (string Path, string Body)[] expected =
        [
            ("social.saveusernick", $$"""{"usertag":"{{Me}}","nick":"Ann","country":{{(int)StorageController.User.Country}}}"""),
            ("social.requestclaninfo", $$"""{"myclantag":"{{clan}}","clantorequesttag":"{{clan}}"}"""),
            ("social.requestclanmemberlist", $$"""{"myclantag":"{{clan}}","clantorequesttag":"{{clan}}","listtype":9}"""),
            ("social.requestclanranklist", """{"listType":2,"countrycode":999,"search":""}"""),
            (
                "social.postclanchatmsg",
                $$$"""{"clantag":"{{{clan}}}","msgtype":1,"clanchatmsg":{"msgcontent":"usertag@;{{{Me}}}@@usernick@;Ann@@type@;1@@received@;0@@request@;5"}}"""
            ),
            (
                "invite.claimreward",
                $$"""{"inviteUseId":"MAPLE","myUserID":"{{Server.SessionId}}","myFacebookID":"","myFacebookName":"","myFacebookIconUrl":"","myGameName":"Ann"}"""
            ),
        ];
        // Bodies are compared as whole strings, so the order of fields, their upper and lower case
        // and empty values all count. Only the latest body of each path is kept; a second request
        // to the same path would replace the one expected here.
        Assert.All(expected, request => Assert.Equal(request.Body, connection.Bodies[request.Path]));
    }

    [Fact]
    public void New_friends_and_taken_letters_need_no_data_in_the_answer()
    {
        SendGift();
        game.App.Step(300);
        // Take needs the letter in MessagesManager, so the game must first have fetched it from
        // the server.
        game.WaitFor(() => MessagesManager.Instance.Count == 1);
        // From here on, following a player and accepting a letter are answered with a status
        // alone. Other requests, such as the one for the profile below, still get their data.
        connection.IsTerse = true;
        bool isTaken = false;
        MessagesManager.Instance.Take(MessagesManager.Instance.Entries, _ => isTaken = true);
        UIUserProfilePopup.Open(Answer(Server.RequestUserProfile("MAPLE")));
        game.WaitFor(() => game.Find("Profile.Befriend") != null).Step(1);
        // The button for parting shows that the game counts MAPLE as a friend, though the answer
        // did not say so.
        game.Choose("Profile.Befriend").WaitFor(() => game.Find("Profile.Part") != null && isTaken);
        Assert.False(game.IsOpen("LostConnection"));
    }

    /// <summary>A friend joins the clan and buys a gift for all members. Returns the friend's tag.</summary>
    string JoinWithGift(string clan)
    {
        // Result and Wait block until the server has answered, so the friend is a member and the
        // purchase is stored when this method returns. The purchase is sent as part of a saved
        // state, not by a request of its own.
        var friend = LogIn("friend").Result;
        Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", friend.Session).Wait();
        const string bought = """{"iapData":{"IAPHistory":{"_itemsList":[{"ProductKey":"team_gift","PurchaseCount":1}]}}}""";
        Post("state.save", $$"""{"previous":0,"state":{{bought}}}""", friend.Session).Wait();
        return friend.Tag;
    }

    /// <summary>
    /// For requests whose answer must have data. Use Do where the data may be missing or does not
    /// matter.
    /// </summary>
    T Answer<T>(GameServerRequest<T> request)
        where T : class => Do(request).data!;

    /// <summary>
    /// Lets the game run until the request is done. If the status is not Ok, the test fails with
    /// the server's own error message.
    /// </summary>
    GameServerResponse<T> Do<T>(GameServerRequest<T> request)
        where T : class
    {
        game.WaitFor(() => request.IsDone);
        Assert.True(request.Answer!.Status == GameServerResponseStatus.Ok, request.Answer.gameErrorMessage);
        return request.Answer;
    }

    /// <summary>Records the latest body of each request. Can leave the data out of the answers to requests that only change something.</summary>
    sealed class TerseConnection() : DelegatingHandler(new SocketsHttpHandler())
    {
        /// <summary>
        /// The key is the last segment of the address, such as social.saveusernick. Requests may
        /// overlap on several threads, hence the concurrent dictionary.
        /// </summary>
        public readonly ConcurrentDictionary<string, string> Bodies = [];
        /// <summary>
        /// Set by the test and read wherever a request continues, so it is volatile.
        /// </summary>
        public volatile bool IsTerse;

        /// <summary>
        /// The body is read before the request goes on; reading buffers it, so it can still be
        /// sent. The server handles the request in full even when terse, and only its answer is
        /// replaced.
        /// </summary>
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            string path = request.RequestUri!.Segments[^1];
            if (request.Content != null)
                Bodies[path] = await request.Content.ReadAsStringAsync(cancellation);
            var answer = await base.SendAsync(request, cancellation);
            // The word or joins the two patterns, so IsTerse applies to both paths.
            if (IsTerse && path is "social.followsomeone" or "mails.acceptlifeorliferequest")
                answer.Content = new StringContent("""{"status":"ok"}""");
            return answer;
        }
    }
}

/*
 * Covers how a player's name and face are chosen, shown and passed on to other players. Most tests
 * start the game on a save folder, drive it with taps, keys and waits, and then compare what the
 * client shows with what a second login reads from the server. The last two tests post JSON
 * straight to the server, so they can send values that the windows do not offer. The helpers at
 * the end supply the two views: SeenByFriend reads the server's copy, and OwnRow reads the ranking
 * on screen.
 */
using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Social;

public sealed class NamesAndFacesTests : OnlineGameTest
{
    static string Me => AppUtils.GetUserTag();

    [Fact]
    public void A_player_without_a_name_is_shown_as_You_to_themselves_and_as_Guest_to_others()
    {
        using var game = StartOnline(folder);
        // The nick of the other player is a zero-width joiner and a space. It is not an empty
        // string, yet it must count as no name.
        var (me, other) = (OwnProfile.Instance.Profile, new FriendInfoS { usertag = "MAPLE", nick = "\u200d " });
        Assert.Equal(("You", $"Guest #{Me}", "Guest #MAPLE"), (me.DisplayName, me.PublicName, other.DisplayName));
        // Both objects were created before the switch, so the German words show that DisplayName
        // is worked out on each read and not stored.
        Language.SwitchLanguage(LanguageCode.DE);
        Assert.Equal(("Du", "Gast #MAPLE"), (me.DisplayName, other.DisplayName));
        OwnProfile.Instance.Rename("Zoë");
        // The new name is also shown for an entry of a list that was loaded before the player had a name.
        Assert.Equal("Zoë", new FriendInfoS { usertag = Me }.DisplayName);
    }

    [Fact]
    public void The_player_is_asked_for_a_name_before_others_see_them_and_may_postpone_it()
    {
        using var game = GameHost.StartOnMap(folder);
        // Collects the occasions whose action was allowed to go ahead, in order.
        List<string> done = [];
        // Escape abandons the action itself, so the callback must not run, whereas "Later" below
        // lets it go ahead without a name.
        Try("Cup").Press(Key.Escape).Step(1);
        Assert.Empty(done);
        Try("Cup").Choose("UserInput.Later").Step(1);
        Assert.Equal(["Cup"], done);
        // Postponing is remembered for the occasion, so the second "Cup" runs at once. "Clan" is a
        // new occasion and asks again.
        Try("Cup");
        Assert.Equal(["Cup", "Cup"], done);

        // A tap beside the text field does not close the window, and typing still goes to the field.
        Try("Clan").TapAt(new(0, 300)).Step(1).Type("Zoë").Press(Key.Enter).Step(1);
        // The player has a name by now, so even a new occasion goes ahead without a question.
        Try("Climb");
        Assert.Equal("Cup Cup Clan Climb Zoë", $"{string.Join(' ', done)} {OwnProfile.Instance.Profile.nick}");
        Assert.Empty(game.Errors);

        GameHost Try(string occasion)
        {
            int before = done.Count;
            UIUserInputWindow.AskForNameBefore(occasion, _ => done.Add(occasion));
            game.Step(1);
            // One step after the call, exactly one of two things must be true: the callback has
            // run, or the window is open and the callback is still waiting.
            Assert.Equal(done.Count == before, game.IsOpen("UserInput"));
            return game;
        }
    }

    [Fact]
    public void A_newly_chosen_face_appears_everywhere_at_once_and_for_other_players()
    {
        using var game = StartOnline(folder);
        // The row exists only once the ranking has come from the server.
        game.Choose("Tab.Leaderboard").WaitFor(() => OwnRow() != null);
        OwnRow()!.Click();
        game.Step(1).Tap("Portrait").Step(1);
        var wall = game.Window("FacesPopup")!.GetInChildren<KitList>()!;
        // The toggles are named from 1 but indexed from 0, so index 22 is "Face 23". It is
        // scrolled to first so that the tap meets a toggle in view.
        wall.ScrollTo(wall.GetAllInChildren<Toggle>()[22]);
        game.Step().Tap("Face 23").Tap("Faces.Take");
        Assert.All(App.Root.GetAllInChildren<UIUserProfilePopup>()[0].GetAllInChildren<PlayerIcon>().Where(icon => icon.IsActiveInTree), IsNew);
        // The list may just be reloading.
        game.Step();
        game.WaitFor(() => OwnRow() != null);
        Assert.All(OwnRow()!.GetAllInChildren<PlayerIcon>(), IsNew);

        // The friend reads the server's copy, so the new face has to be uploaded before it can be
        // compared.
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        Assert.Equal("23", SeenByFriend());
        Assert.Empty(game.Errors);

        // The saved avatar is a number counted from 1: "23" stands for Faces.All[22].
        static void IsNew(PlayerIcon icon) => Assert.Equal(Faces.All[22], icon.Picture!.Name);
    }

    [Fact]
    public void A_face_chosen_on_one_computer_replaces_the_one_on_the_players_other_computer()
    {
        string first = Path.Combine(folder, "first"),
            second;
        using (var game = StartOnline(first))
        {
            game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
            // Copied while the first game is still running and after its state has reached the
            // server, so both folders belong to the same player.
            second = CopyAfterKill(first);
        }
        using (var game = StartOnline(second))
        {
            OwnProfile.Instance.SetAvatar("23");
            game.WaitFor(() => SeenByFriend() == "23");
        }
        // The save in this folder was last written before the face was chosen, so "23" can only
        // come from the server.
        using (var game = StartOnline(first))
            game.WaitFor(() => OwnProfile.Instance.Avatar == "23");
    }

    [Fact]
    public async Task Every_server_response_that_lists_players_includes_their_faces()
    {
        Login player = await LogIn("somebody"),
            friend = await LogIn("friend");
        // The save is uploaded directly, without a game. Its "previous" is 0 because there is no
        // earlier upload to name.
        await Post("state.save", """{"state":{"profileData":{"avatar":"23"}},"previous":0}""", player.Session);
        await Post("social.saveusernick", """{"nick":"Zoë","country":80}""", player.Session);
        // The next steps put the player into each list requested below: as a friend, as a member
        // of the same clan and as the sender of a message.
        await Befriend(friend, player.Tag);
        foreach (var login in (Login[])[player, friend])
            await Post("social.clanjoinleft", """{"clantag":"CLOVER","join":true}""", login.Session);
        await Post("mails.sendorrequestlife", $$"""{"to":["{{friend.Tag}}"],"msgtype":1}""", player.Session);
        (string, string)[] requests =
        [
            ("social.requestfriendlist", "{}"),
            ("social.personalrank", $$"""{"listtype":{{(int)ListType.PlayerSearching}},"search":"Zoë"}"""),
            ("social.requestclanmemberlist", """{"clantorequesttag":"CLOVER"}"""),
            ("social.requestclanchatmsg", """{"clantag":"CLOVER"}"""),
            ("mails.fetchlist", "{}"),
            ("facebook.playerlist", """{"count":1}"""),
        ];
        // The requests are made in the session of the friend, who has saved no face, so the
        // friend's own entry cannot supply the match.
        foreach (var (path, body) in requests)
            Assert.Contains("\"avatar\":\"23\"", (await Post(path, body, friend.Session)).ToJsonString());
    }

    // The server accepts numbers for which this build may have no face.
    [Theory]
    [InlineData("\"64\"", "64", 64)]
    [InlineData("\"65\"", "65", 0)]
    [InlineData("\"-1\"", "", 0)]
    [InlineData("\"../../x\"", "", 0)]
    [InlineData("\"99999999999\"", "", 0)]
    [InlineData("7", "", 0)]
    [InlineData("[\"7\"]", "", 0)]
    public async Task An_invalid_face_is_replaced_by_the_default_face_for_the_players_tag(string claimed, string told, int shown)
    {
        var player = await LogIn("somebody");
        // The claimed value is inserted as raw JSON with its own quotes, so the cases can also
        // send a bare number or an array.
        await Post("state.save", $$$"""{"state":{"profileData":{"avatar":{{{claimed}}}}},"previous":0}""", player.Session);
        string avatar = (string)(await Post("social.requestuserprofile", $$"""{"usertag":"{{player.Tag}}"}""", player.Session))["data"]!["avatar"]!;
        using var host = new Host();
        // "shown" counts from 1, and 0 means the default face for the tag. The server passes "64"
        // and "65" on, but only 64 leads to a face, Faces.All[63]; the other values come back
        // empty.
        Assert.Equal((told, shown > 0 ? Faces.All[shown - 1] : Faces.Of(player.Tag)), (avatar, Faces.Of(player.Tag, avatar)));
    }

    /// <summary>
    /// Logs in as a second player and blocks until the server has answered, so the result never
    /// comes from the client's own state.
    /// </summary>
    string SeenByFriend() => (string)Post("social.requestuserprofile", $$"""{"usertag":"{{Me}}"}""", LogIn("friend").Result.Session).Result["data"]!["avatar"]!;

    /// <summary>
    /// Rows are named by the player's tag. The result is null while the list is not loaded, so
    /// callers wait for it first.
    /// </summary>
    static UIGlobalRankPlayerItem? OwnRow() => App.Root.GetAllInChildren<UIGlobalRankPlayerItem>().Find(row => row.Name == Me);
}

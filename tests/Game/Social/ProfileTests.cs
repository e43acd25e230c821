/*
 * Tests the profile window: opening it from the ranking, a search or a bare tag, and using its
 * buttons to rename, befriend, part and send away clan members. Many tests close or reload the
 * window while a request is pending, using a connection that can hold back or lose a response, to
 * check that a late answer neither disturbs another profile nor blocks a button.
 * LetOtherPlayerAddThisOne and LetFriendJoin act as a second player directly on the server. Rows
 * and Words read the scene, and are usually polled because content arrives with the responses.
 */
using Hopreel.Game.Net;
using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Social;

public sealed class ProfileTests : OnlineGameTest
{
    [Fact]
    public void A_tap_on_a_player_in_the_ranking_opens_their_profile()
    {
        using var game = StartOnline(folder);
        game.Choose("Tab.Leaderboard").WaitFor(() => Rows().Count > 3);
        var neighbour = Rows().First(row => row.Name != AppUtils.GetUserTag());
        string tag = neighbour.Name;
        neighbour.Click();
        game.WaitFor(() => game.Find("Profile.Wins") != null);
        // Only the end is compared, since the words before the tag depend on the player's name and
        // the language.
        Assert.Contains(Words(), words => words.EndsWith($"#{tag}"));
        // Renaming is offered only on the player's own profile.
        Assert.Null(game.Find("Profile.Rename"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_player_found_by_code_appears_in_the_friends_list_as_soon_as_they_are_added()
    {
        using var game = StartOnline(folder);
        game.Choose("Tab.Leaderboard").WaitFor(() => Rows().Count > 3);
        game.Choose("Friends").WaitFor(() => Words().Contains(Language.Get("invite.friends")));
        // The code is typed as people may copy it, with a number sign, in lower case and with a
        // trailing space. It must still find MAPLE.
        game.Find<TextField>("Search").Text = "#maple ";
        // The pattern demands exactly one row, so the wait also covers the time in which the
        // earlier list is still shown.
        game.Choose("Find").WaitFor(() => Rows() is [{ Name: "MAPLE" }]);
        Rows()[0].Click();
        game.WaitFor(() => game.Find("Profile.Befriend") != null).Step(1);
        // The button turns from Befriend into Part once the player has been added.
        game.Choose("Profile.Befriend").WaitFor(() => game.Find("Profile.Part") != null);
        // The list also contains the player's own row.
        game.Choose("Close").Choose("ShowAll").WaitFor(() => Rows() is { Count: 2 } all && all.Exists(static row => row.Name == "MAPLE"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void The_profile_of_a_deleted_player_only_says_that_they_have_left()
    {
        using var game = StartOnline(folder);
        // The entry still carries a name, as one from a list loaded earlier would. The window must
        // go by the server's answer instead.
        UIUserProfilePopup.Open(new() { usertag = "GONE", nick = "Gone" });
        game.WaitFor(() => Words().Contains(Language.Get("Profile.Gone")));
        Assert.Null(game.Find("Profile.Befriend"));
    }

    [Fact]
    public void A_late_response_about_one_player_does_not_replace_the_profile_open_now()
    {
        var connection = new ResponseLosingConnection();
        using var game = GameHost.StartOnMap(folder, prepare: () => UseServer(connection));
        // Requests are held by name, so the player's own profile has to be in first. Otherwise a
        // request for it could be the one that is held.
        game.WaitFor(() => StorageController.Part<ProfileData>().profile != null);
        var release = new TaskCompletionSource();
        connection.Holds = ("requestuserprofile", release.Task);
        UIUserProfilePopup.Open(new() { usertag = "MAPLE" });
        game.WaitFor(() => connection.IsHolding).Press(Key.Escape);
        // No request has this name, so the one for WREN goes through, while the one for MAPLE
        // keeps waiting for its release.
        connection.Holds = ("nothing", release.Task);
        UIUserProfilePopup.Open(new() { usertag = "WREN" });
        game.WaitFor(() => game.Find("Profile.Befriend") != null);
        // Now the answer about MAPLE arrives while the profile of WREN is open.
        release.SetResult();
        game.WaitForResponses().Step(1);
        Assert.Contains(Words(), words => words.EndsWith("#WREN"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void The_player_can_change_their_name_offline()
    {
        // No server is set up, so the new name has to take effect without any response.
        using var game = GameHost.StartOnMap(folder);
        UIUserProfilePopup.Open(OwnProfile.Instance.Profile);
        game.Step(1).Tap("Profile.Rename").Step(1);
        game.Type("Zoë");
        game.Press(Key.Enter).Step(1);
        Assert.Equal("Zoë", OwnProfile.Instance.Profile.nick);
        Assert.Contains("Zoë", Words());

        // The second attempt is ended with Escape, which must discard the typed text and keep the
        // name.
        game.Tap("Profile.Rename").Step(1);
        game.Type("!");
        game.Press(Key.Escape).Step(1);
        Assert.Equal("Zoë", OwnProfile.Instance.Profile.nick);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_new_name_appears_in_the_open_ranking_at_once()
    {
        using var game = StartOnline(folder);
        game.Choose("Tab.Leaderboard").WaitFor(() => Rows().Exists(row => row.Name == AppUtils.GetUserTag()));
        Rows().Find(row => row.Name == AppUtils.GetUserTag())!.Click();
        game.Step(1).Tap("Profile.Rename").Step(1);
        game.Type("Zoë");
        game.Press(Key.Enter).Step(1);
        // Words covers the whole scene, so the profile has to be closed before "Zoë" can be taken
        // as text of the ranking.
        game.Choose("Close").WaitFor(() => !game.IsOpen("UserProfilePopup") && Words().Contains("Zoë"));
        Assert.True(game.IsOpen("LeaderboardPopup"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_friend_can_be_added_and_removed_on_their_profile()
    {
        using var game = StartOnline(folder);
        UIUserProfilePopup.Open(new() { usertag = "MAPLE" });
        // Each row gives the button to tap, the answer to the question that follows (null if none
        // is asked), the button expected afterwards and the number of friends the server should
        // then report. Answering "No" must leave the friend in place, so the count stays 1.
        foreach (
            var (tap, answer, then, friends) in ((string, string?, string, int)[])
                [
                    ("Profile.Befriend", null, "Profile.Part", 1),
                    ("Profile.Part", "Button.No", "Profile.Part", 1),
                    ("Profile.Part", "Button.Yes", "Profile.Befriend", 0),
                ]
        )
        {
            game.WaitFor(() => game.Find(tap) != null).Step(1);
            game.Choose(tap);
            if (answer != null)
                game.Choose(answer);
            game.WaitFor(() => game.Find(then) != null);
            // The list is requested again each time, because the button alone would only prove
            // what the client believes.
            var known = GameServer.Instance.RequestTavFriendList();
            game.WaitFor(() => known.IsDone);
            Assert.Equal(friends, known.Result!.arrfriendinfo.Count);
        }
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Two_players_who_have_added_each_other_are_told_that_they_are_friends()
    {
        using var game = StartOnline(folder);
        // The other player adds this one first, so adding them back below makes it mutual.
        string other = LetOtherPlayerAddThisOne();
        UIUserProfilePopup.Open(new() { usertag = other });
        game.WaitFor(() => game.Find("Profile.Befriend") != null).Step(1);
        game.Choose("Profile.Befriend").WaitFor(() => game.Find("Profile.Part") != null).Step(1);
        // The other player has no name, so the expected text is built with the same guest name
        // that the window derives from the tag.
        Assert.Contains(Language.Get("Profile.Friends", new FriendInfoS { usertag = other }.DisplayName), Words());
    }

    [Fact]
    public void Profile_buttons_work_again_after_the_profile_was_closed_before_the_response()
    {
        using var game = StartOnline(folder);
        // Escape follows the tap directly, so the profile is gone before the response is there.
        Open("Profile.Befriend").Press(Key.Escape);
        // That Part is offered shows that the interrupted request succeeded. Tapping it must bring
        // up the question, which it would not do if the button still counted as busy.
        Open("Profile.Part").Step(1);
        Assert.True(game.IsOpen("AlertWindowPopup"));
        Assert.Empty(game.Errors);

        GameHost Open(string button)
        {
            UIUserProfilePopup.Open(new() { usertag = "MAPLE" });
            // The buttons depend on the loaded profile, so the tap has to wait for them.
            game.WaitFor(() => game.Find(button) != null).Step(1);
            game.Tap(button);
            return game;
        }
    }

    [Fact]
    public void A_request_that_fails_after_its_profile_was_closed_shows_no_retry_message()
    {
        var connection = new ResponseLosingConnection();
        using var game = GameHost.StartOnMap(folder, prepare: () => UseServer(connection));
        game.WaitFor(() => StorageController.Part<ProfileData>().profile != null);
        UIUserProfilePopup.Open(new() { usertag = "MAPLE" });
        game.WaitFor(() => game.Find("Profile.Befriend") != null).Step(1);
        var release = new TaskCompletionSource();
        (connection.Holds, connection.Loses) = (("followsomeone", release.Task), "followsomeone");
        // The profile is closed while the request is verifiably pending, so the loss can only be
        // noticed afterwards.
        game.Choose("Profile.Befriend").WaitFor(() => connection.IsHolding).Press(Key.Escape);
        release.SetResult();
        game.WaitForResponses().Step(1);
        // A retry message would refer to a window that the player has already left.
        Assert.False(game.IsOpen("LostConnection"));
    }

    [Fact]
    public void The_founder_of_a_clan_can_remove_members()
    {
        using var game = StartOnline(folder);
        GameServer.Instance.PostNewClanInfoToServer(new() { name = "Moles" });
        // The clan's tag is known only once the answer to the founding has arrived, and the friend
        // needs it to join.
        game.WaitFor(() => OwnProfile.Instance.Clan != null);
        string clan = OwnProfile.Instance.Clan!.clantag,
            friend = LetFriendJoin(clan);

        UIUserProfilePopup.Open(new() { usertag = friend });
        game.WaitFor(() => game.Find("Profile.SendAway") != null).Step(1);
        game.Choose("Profile.SendAway").Choose("Button.Yes");
        // The window closes by itself after a successful removal.
        game.WaitFor(() => !game.IsOpen("UserProfilePopup"));
        var members = GameServer.Instance.RequestClanMemberList(clan);
        game.WaitFor(() => members.IsDone);
        // Assert.Single also fails on an empty list, so exactly one member must be left, and it
        // must be the founder.
        Assert.Equal(OwnProfile.Instance.Profile.usertag, Assert.Single(members.Result!.arrfriendinfo).usertag);
    }

    [Fact]
    public void A_removal_whose_response_is_lost_offers_a_retry_that_succeeds_even_if_the_profile_is_loaded_again()
    {
        var connection = new ResponseLosingConnection();
        using var game = GameHost.StartOnMap(folder, prepare: () => UseServer(connection)).WaitFor(() => GameServer.Instance.IsOnline);
        GameServer.Instance.PostNewClanInfoToServer(new() { name = "Moles" });
        game.WaitFor(() => OwnProfile.Instance.Clan != null);
        string clan = OwnProfile.Instance.Clan!.clantag,
            friend = LetFriendJoin(clan);

        connection.Loses = "requestuserprofile";
        // The clan's tag is passed along because the profile itself fails to load. The button to
        // send the member away has to work from this entry alone.
        UIUserProfilePopup.Open(new() { usertag = friend, clantag = clan });
        game.WaitFor(() => game.Find("LostConnectionPopup.TryAgain") != null).Step(1);
        var release = new TaskCompletionSource();
        (connection.Holds, connection.Loses) = (("clanmembermanage", release.Task), "clanmembermanage");
        game.Choose("Profile.SendAway").Choose("Button.Yes").WaitFor(() => connection.IsHolding);
        // Loads the profile again while the removal is still held, which must not detach the
        // pending removal from the window.
        game.Choose("LostConnectionPopup.TryAgain").WaitFor(() => game.Find("LostConnectionPopup.TryAgain") == null);
        connection.IsCut = true;
        release.SetResult();
        game.WaitFor(() => game.IsOpen("LostConnection"));

        // The server has removed the member although its response was lost. The retry must notice that.
        (connection.IsCut, connection.Loses) = (false, "nothing");
        // The member is already gone when the retry reaches the server. This must count as success
        // and close the profile, not raise the message again.
        game.Choose("Accept").WaitFor(() => !game.IsOpen("UserProfilePopup"));
        Assert.False(game.IsOpen("LostConnection"));
    }

    [Fact]
    public void The_founder_can_remove_members_while_a_removal_waits_for_its_response()
    {
        var connection = new ResponseLosingConnection();
        using var game = GameHost.StartOnMap(folder, prepare: () => UseServer(connection)).WaitFor(() => GameServer.Instance.IsOnline);
        GameServer.Instance.PostNewClanInfoToServer(new() { name = "Moles" });
        game.WaitFor(() => OwnProfile.Instance.Clan != null);
        // This task never completes, so each removal below stays pending for the rest of the test.
        connection.Holds = ("clanmembermanage", Task.Delay(Timeout.Infinite));
        // The second name shows that a pending removal does not block another member, and its
        // repetition that it does not block the same member either.
        foreach (string member in new[] { "FIRST", "SECOND", "SECOND" })
        {
            UIUserProfilePopup.Open(new() { usertag = member, clantag = OwnProfile.Instance.Clan!.clantag });
            game.Step(1);
            game.Choose("Profile.SendAway").Choose("Button.Yes");
        }
    }

    // The chat format uses some characters as separators, and lists show names on one line.
    [Theory]
    [InlineData("  Big   Red ", "Big Red")]
    [InlineData("O'Hare@@type@;1", "OHaretype;1")]
    [InlineData("The rabbit who talks", "The rabbit who ta")]
    [InlineData(" '@ ", null)]
    public void Typed_names_are_cleaned_and_shortened_and_empty_ones_are_refused(string typed, string? name)
    {
        using var game = GameHost.StartOnMap();
        // Stays null unless the window accepts the text and runs the callback.
        object? given = null;
        // The limit is 17 characters: "The rabbit who talks" is cut after "The rabbit who ta". The
        // separators ' and @ are dropped, while a semicolon stays.
        UIMainController.Window<UIUserInputWindow>().OpenPopup(answer => given = answer.CustomData, new("", 17));
        game.Step(1).Type(typed);
        game.Press(Key.Enter).Step(1);
        Assert.Equal(name, given);
        // A refused name leaves the window open for another try. For " '@ " nothing remains after
        // cleaning, so no answer is given.
        Assert.Equal(name == null, game.IsOpen("UserInput"));
    }

    /// <summary>
    /// Blocks until the server has stored the friendship, so a profile opened afterwards already
    /// reflects it. Returns the other player's tag.
    /// </summary>
    string LetOtherPlayerAddThisOne()
    {
        var other = LogIn("friend").Result;
        Befriend(other, AppUtils.GetUserTag()).Wait();
        return other.Tag;
    }

    /// <summary>
    /// Joins on the server without the game's knowledge, so the clan must already exist there.
    /// Returns the new member's tag.
    /// </summary>
    string LetFriendJoin(string clan)
    {
        var friend = LogIn("friend").Result;
        Post("social.clanjoinleft", $$"""{"clantag":"{{clan}}","join":true}""", friend.Session).Wait();
        return friend.Tag;
    }

    static List<UIGlobalRankPlayerItem> Rows() => App.Root.GetAllInChildren<UIGlobalRankPlayerItem>();

    /// <summary>
    /// Labels are not filtered by IsActiveInTree, so a match alone does not tell which window shows
    /// the text.
    /// </summary>
    static List<string> Words() => [.. App.Root.GetAllInChildren<Label>().Select(label => label.Text)];
}

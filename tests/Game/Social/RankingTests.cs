/*
 * Covers the rankings: the lists on the tabs, the monthly counting of points, the places and
 * medals, and the window that announces that the player has passed others. Online tests give other
 * players points by uploading saves directly to the server, then wait until the rows on screen
 * follow. The tests of the announcement instead hand ready-made lists to
 * UIPlayerLevelRankPopup.OpenIfClimbed, which compares them with what was remembered from the last
 * time. EarnPoints changes the player's own total, and Shown reads the rows as tags.
 */
using Hopreel.Game.Net;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Social;

public sealed class RankingTests : OnlineGameTest
{
    [Fact]
    public void Each_ranking_tab_shows_its_own_list_including_the_player()
    {
        using var game = StartOnline(folder);
        game.Choose("Tab.Leaderboard");
        string me = AppUtils.GetUserTag();
        game.WaitFor(() => Shown<UIGlobalRankPlayerItem>().Contains(me));
        game.Choose("Clans").WaitFor(() => Shown<UIGlobalRankClanItem>().Contains("BIGTOP"));
        // Shown does not filter by IsActiveInTree, so this demands that the player rows are gone
        // from the scene and not merely hidden.
        Assert.Empty(Shown<UIGlobalRankPlayerItem>());
        game.Choose("Country").WaitFor(() => Shown<UIGlobalRankPlayerItem>().Contains(me));
        // The clans are those of the country of the player's clan, not of the player's own.
        GameServer.Instance.PostJoinOrLeftClan("CLOVER", join: true);
        // The country tab for clans depends on the player's clan, so the answer to joining has to
        // be in first.
        game.WaitFor(() => OwnProfile.Instance.Clan != null);
        game.Choose("ClansOfCountry").WaitFor(() => Shown<UIGlobalRankClanItem>().Contains("CLOVER"));
        game.Choose("Friends").WaitFor(() => game.Find("icons/leaderboard") != null);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_player_far_behind_the_best_is_shown_after_them_with_their_own_rank()
    {
        var list = new FriendList { arrfriendinfo = [new(), new(), new()], own = 4999 };
        // Places count from 0. The own place lies beyond the three entries, so the last entry is
        // the player and gets 4999, while the first two keep their index.
        Assert.Equal([0, 1, 4999], list.Ranking.Select(row => row.Place));
    }

    [Fact]
    public void An_open_ranking_updates_without_changing_the_scroll_position()
    {
        using var game = StartOnline(folder);
        // The first upload returns the date that the second one below has to name as its
        // predecessor.
        string saved = SaveElsewhere(points: 5, previous: "0");
        game.Choose("Tab.Leaderboard").WaitFor(() => Shown<UIGlobalRankPlayerItem>().Contains(AppUtils.GetUserTag()));
        // More than one list of this type can be in the scene, so the one on the visible tab is
        // picked.
        var list = App.Root.GetAllInChildren<LongList<UIGlobalRankPlayerItem, Ranked<FriendInfoS>>>().Find(list => list.IsActiveInTree)!;
        list.NormalisedPosition = 1;
        game.Step(1);
        float place = list.Content!.Y;
        // Shown returns a new list of tags, so this snapshot does not change with the ranking.
        var best = Shown<UIGlobalRankPlayerItem>();
        // Raises the friend from 5 to 5000 points, which alters the order while the list stays
        // open.
        SaveElsewhere(points: 5000, saved);
        game.WaitFor(() => !Shown<UIGlobalRankPlayerItem>().SequenceEqual(best));
        // The same list object must still be the active one. Building the tab anew would show the
        // right rows as well, but lose the place the player had scrolled to.
        Assert.Equal((place, true), (list.Content.Y, list.IsActiveInTree));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Signing_the_guest_book_on_the_friends_tab_shows_friends()
    {
        using var game = StartOnline(folder);
        game.Choose("Tab.Leaderboard")
            .Choose("Friends")
            .WaitForResponses()
            .Choose("SettingsWindow.FBLogIn")
            .Tap("Guest")
            .Type("Zoë")
            .Press(Key.Tab)
            .Type("open sesame")
            .Press(Key.Enter);
        // The condition also acts: each poll calls WriteWordAgain before it counts the rows.
        game.WaitFor(() =>
        {
            GuestBookTests.WriteWordAgain(game);
            return Shown<UIGlobalRankPlayerItem>().Count >= 5;
        });
        Assert.NotNull(game.Find("Inbox.ForFriends"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void The_friends_ranking_includes_the_player_and_counts_the_points_of_this_month()
    {
        // Points from before a player joined this server do not count.
        string champion = PlayerWith("champion", before: 9000, points: 9010),
            newcomer = PlayerWith("newcomer", before: 0, points: 0);
        using var game = StartOnline(folder);
        EarnPoints(20);
        // The server computes the ranking, so the player's 20 points must have arrived there
        // before the list is requested.
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        foreach (string friend in (string[])[champion, newcomer])
            GameServer.Instance.FollowSomeone(friend);
        game.Choose("Tab.Leaderboard").Choose("Friends").WaitFor(() => Shown<UIGlobalRankPlayerItem>().Count == 3);
        // This month's points are the total minus the points at joining: 20 for the player, 9010 -
        // 9000 = 10 for the champion and 0 for the newcomer. By plain totals the champion would
        // lead.
        Assert.Equal([AppUtils.GetUserTag(), champion, newcomer], Shown<UIGlobalRankPlayerItem>());
        Assert.NotNull(Headline("Ranks.Friends"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Passing_others_in_the_ranking_is_shown_on_the_map_at_most_once_an_hour()
    {
        using var game = GameHost.StartOnMap(folder, prepare: () => UseServer());
        game.WaitFor(() => GameServer.Instance.IsOnline);
        game.Choose("Tab.Leaderboard");
        // Points earned while the ranking is open must not open the announcement on top of it.
        EarnPoints(400);
        game.Step(5);
        Assert.False(game.IsOpen("PlayerLevelRankPopup"));

        game.Press(Key.Escape).Step(5);
        // Closing the ranking is not enough either. The announcement comes only after the visit to
        // a machine below.
        Assert.False(game.IsOpen("PlayerLevelRankPopup"));

        // The player is asked for a name before others see them.
        game.VisitMachine().WaitFor(() => game.IsOpen("UserInput")).Step(1);
        game.Type("Zoë").Press(Key.Enter);
        game.WaitFor(() => game.IsOpen("PlayerLevelRankPopup"));
        // Looks inside the climbing list only, because a row of the player may also exist
        // elsewhere in the scene.
        var own = App
            .Root.GetAllInChildren<RankClimb<UIGlobalRankPlayerItem, FriendInfoS>>()[0]
            .GetAllInChildren<UIGlobalRankPlayerItem>()
            .Find(row => row.Name == AppUtils.GetUserTag())!;
        // Read before the row starts to move, for comparison with the final place.
        int before = PlaceOf(own);
        // The player's row moves to its new place, then the window closes by itself.
        game.Step(5);
        // The row is looked up again. A smaller number is a better place, so at least one place
        // must have been gained.
        Assert.InRange(PlaceOf(App.Root.GetAllInChildren<UIGlobalRankPlayerItem>().Find(row => row.Name == AppUtils.GetUserTag())!), 1, before - 1);
        game.WaitFor(() => !game.IsOpen("PlayerLevelRankPopup"));

        game.Step(1);
        game.VisitMachine();
        // These points would pass more players, but the last announcement is less than an hour
        // old.
        EarnPoints(4000);
        game.Step(10);
        Assert.False(game.IsOpen("PlayerLevelRankPopup"));

        // A player who reaches the first place can share a picture of that.
        clock.Now += TimeSpan.FromHours(1.1);
        // The test clock and the game both move on by 1.1 hours, just over the limit. The
        // announcement is tried only after the server time counts as reliable again.
        game.Skip(TimeSpan.FromHours(1.1));
        game.WaitFor(() => GameServerTimer.Status == GameServerTimerStatus.Reliable);
        EarnPoints(30_000_000);
        game.WaitFor(() => game.Find("Share") != null);
        game.Step(1).Tap("Share");
        Assert.True(game.IsOpen("SysSharePopup"));
        // The first Escape closes the window for sharing, the second the announcement below it.
        game.Step(1).Press(Key.Escape).Step(1).Press(Key.Escape).Step(1);
        Assert.False(game.IsOpen("PlayerLevelRankPopup"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Points_earned_before_joining_a_server_do_not_count_in_its_monthly_ranking()
    {
        using (GameHost.StartOnMap(folder))
            EarnPoints(4000);
        using var game = StartOnline(folder);
        // EarnPoints sets the total and does not add to it, so 70 points are new since the player
        // joined the server.
        EarnPoints(4070);
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate);
        var request = GameServer.Instance.RequestPersonalRankList(ListType.PersonalRankMonthGlobal);
        game.WaitFor(() => request.IsDone);
        // 4070 - 4000 = 70: the points earned offline in the first run are left out.
        Assert.Equal(70, request.Result!.arrfriendinfo.Single(player => player.usertag == AppUtils.GetUserTag()).totalscore);
    }

    [Theory, InlineData(0), InlineData(40)]
    public void Passing_another_player_is_announced_only_once_even_after_a_restart_or_with_a_slow_clock(int daysBehind)
    {
        using (GameHost.StartOnMap(folder))
        {
            // With 40 days the server's time always lies in a different month from the device's.
            // Anything that mixed the two clocks would take the remembered ranking for an old one.
            GameServerTimer.UpdateServerTS(DateTimeUtils.GetCurrentTimeInMs() + (long)TimeSpan.FromDays(daysBehind).TotalMilliseconds);
            // Without a name the player would be asked for one before the announcement.
            OwnProfile.Instance.Rename("Zoë");
            // The last player earns their first points of the month later, and is not passed.
            Assert.False(IsTold(points: 10, pointsOfLast: 0));
            // B now has 5 points and the player 10. B was behind before as well, so nobody has
            // been passed.
            Assert.False(IsTold(points: 10));
            // 25 points pass A, who has 20.
            Assert.True(IsTold(points: 25));
        }
        // The restart uses the same folder, so what was already announced has to come from the
        // save.
        using var game = GameHost.StartOnMap(folder);
        Assert.False(IsTold(points: 25));
        // The last player has always been behind.
        Assert.False(IsTold(points: 15, pointsOfLast: 12));
        // With 15 points the player had fallen behind A again, so rising to 30 is a new pass and
        // is announced again.
        Assert.True(IsTold(points: 30));
        // The last player moves ahead, and is then passed.
        Assert.False(IsTold(points: 35, pointsOfLast: 40));
        Assert.True(IsTold(points: 50, pointsOfLast: 40));

        static bool IsTold(int points, int pointsOfLast = 5)
        {
            FriendInfoS me = new() { usertag = AppUtils.GetUserTag(), totalscore = points },
                first = new() { usertag = "A", totalscore = 20 },
                last = new() { usertag = "B", totalscore = pointsOfLast };
            // The list is sorted by points, as OpenIfClimbed takes the order of the entries for
            // the ranking.
            UIPlayerLevelRankPopup.OpenIfClimbed(
                new() { arrfriendinfo = [.. ((FriendInfoS[])[me, first, last]).OrderByDescending(player => player.totalscore)] }
            );
            var window = UIMainController.Window<UIPlayerLevelRankPopup>();
            bool isOpen = window.IsWindowVisible();
            // Closed after each call, so that a window left open cannot be mistaken for the result
            // of the next one.
            window.CloseWindow();
            return isOpen;
        }
    }

    [Fact]
    public void The_player_climbs_past_everybody_who_was_passed_even_if_others_are_between_them()
    {
        using var game = GameHost.StartOnMap(folder);
        OwnProfile.Instance.Rename("Zoë");
        // Sets up the memory of an earlier ranking in which only PASSED was ahead. BEHIND is not
        // in it and so does not count as passed.
        var data = StorageController.Part<ProfileData>();
        (data.climbedAt, data.ahead) = (GameServerTimer.GetServerTime(), ["PASSED"]);
        (string, int)[] players = [(AppUtils.GetUserTag(), 30), ("BEHIND", 25), ("PASSED", 20)];
        UIPlayerLevelRankPopup.OpenIfClimbed(
            new() { arrfriendinfo = [.. players.Select(static player => new FriendInfoS { usertag = player.Item1, totalscore = player.Item2 })] }
        );
        // The climb starts below the lowest player who was passed. BEHIND, with 25 points, stands
        // between them, so the player begins third and both others are shown one place higher than
        // they end up.
        Assert.Equal(["BEHIND icons/medal-1", "PASSED icons/medal-2", $"{AppUtils.GetUserTag()} icons/medal-3"], FromTopToBottom());
        game.Step(3);
        Assert.Equal([$"{AppUtils.GetUserTag()} icons/medal-1", "BEHIND icons/medal-2", "PASSED icons/medal-3"], FromTopToBottom());
        // Only PASSED is named, although the row also moves past BEHIND.
        Assert.Contains(App.Root.GetAllInChildren<Label>(), static label => label.Text == Language.Get("LevelRank.One", KitName.GetDisplayName("", "PASSED")));

        // Sorts the rows by their height on screen, where a larger Y is higher up, because the
        // order in the scene need not follow the movement.
        static IEnumerable<string> FromTopToBottom() =>
            App
                .Root.GetAllInChildren<UIGlobalRankPlayerItem>()
                .OrderByDescending(static row => Host.Middle(row).Y)
                .Select(static row => $"{row.Name} {row.GetAllInChildren<RankMark>()[0].Picture?.Name}");
    }

    [Theory]
    [InlineData(0, "icons/medal-1", "")]
    [InlineData(2, "icons/medal-3", "")]
    [InlineData(3, null, "4")]
    [InlineData(499, null, "500")]
    [InlineData(500, null, "500+")]
    [InlineData(-1, null, "-")]
    public void The_first_three_places_show_medals_and_the_others_numbers(int place, string? medal, string number)
    {
        using var host = new Host();
        // Places count from 0, so 499 is shown as 500, the last one with its own number. Place 500
        // becomes "500+", and -1, no place, becomes a dash.
        var mark = App.Root.Add(new RankMark(80) { LastNumberedPlace = 500 });
        mark.Show(place);
        Assert.Equal((medal, number), (mark.Picture?.Name, mark.GetAllInChildren<Label>()[0].Text));
    }

    /// <summary>Creates a player, and uploads a save for them. Returns their tag.</summary>
    /// <param name="before">The player's points when they joined the server.</param>
    /// <param name="points">The points in the save.</param>
    string PlayerWith(string device, int before, int points)
    {
        // The text is appended to the fields of the login, so the server learns the points that
        // the player had on joining.
        var player = LogIn(device, $""","points":{before}""").Result;
        SaveElsewhere(points, "0", player);
        return player.Tag;
    }

    /// <summary>Uploads a save with these points for a friend. Returns its date, which the next upload has to name.</summary>
    string SaveElsewhere(int points, string previous, Login? friend = null) =>
        (string)
            Post(
                "state.save",
                $$$"""{"state":{"slotsDataLT":{"levelPoints":{{{points}}}}},"previous":{{{previous}}}}""",
                (friend ?? LogIn("friend").Result).Session
            ).Result["data"]!["date"]!;

    /// <summary>
    /// Sets the player's total, saves it, and then reports a reached level to make the game react.
    /// Saving comes first so that the reaction finds the new total.
    /// </summary>
    static void EarnPoints(int points)
    {
        StorageController.Part<SlotsDataLT>().levelPoints = points;
        StorageController.Instance.SaveAll();
        GameHost.Game.InvokeLevelReached(2);
    }

    /// <summary>
    /// Works only for rows with a plain number. A medal leaves the label empty, and "500+" is not a
    /// number either, so both would throw.
    /// </summary>
    static int PlaceOf(SceneObject row) => int.Parse(row.GetAllInChildren<RankMark>()[0].GetAllInChildren<Label>()[0].Text);

    static Label? Headline(string key) => App.Root.GetAllInChildren<Label>().Find(label => label.IsActiveInTree && label.Text == Language.Get(key));

    /// <summary>
    /// Returns the names of the rows, which are the tags of players or clans, in the order of the
    /// scene and including rows that are not active.
    /// </summary>
    static List<string> Shown<TRow>()
        where TRow : RankRow => [.. App.Root.GetAllInChildren<TRow>().Select(row => row.Name)];
}

/*
 * Checks the way from the program's start to the map: terms, intro story, loading bar, title
 * screen, and switches to another save at awkward moments. The tests start GameHost from the
 * beginning or on the map, run it by game time and look at which windows are open. Some replace
 * MapParts.All to count greetings. Tests that start the game twice, or that put something in its
 * way, use the fixture's folder, where the save lies.
 */
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Tests.Game.Analytics;

namespace Hopreel.Tests.Game.Startup;

public sealed class StartTests : FolderTest
{
    [Fact]
    public void A_new_player_accepts_the_terms_once_and_then_plays()
    {
        using (var game = GameHost.Start(folder))
        {
            game.WaitFor(() => game.IsOpen("AcceptTermsPopup"));
            // Meanwhile the map is drawn ahead behind the loading window. It must not appear in front of the terms.
            game.WaitFor(() =>
            {
                // Taking a screenshot makes the game draw, and the opacity is checked in every
                // round of the wait, not just at its end.
                using (game.TakeScreenshot(54, 96))
                    Assert.Equal(1, game.Window("AcceptTermsPopup")!.Opacity);
                // Ends when the map's window exists while its top bar cannot be found, so the map
                // is loaded but not yet shown.
                return UIGameWindow.Instance != null && game.Find("TopBar") == null;
            });
            // Escape must neither close the terms nor lead past them to the play button.
            game.Press(Key.Escape).Step(.6f);
            Assert.True(game.IsOpen("AcceptTermsPopup"));
            Assert.Null(game.Find("Button.Play"));
            // The player opens both pages and scrolls to the end, where a stamp appears.
            foreach (var (button, window) in new[] { ("AcceptTerms.Terms", "TermsPopup"), ("AcceptTerms.Privacy", "PrivacyPopup") })
            {
                game.Choose(button).Step(.5f);
                var page = game.Window(window)!;
                // The stamp is in the page from the start but inactive, so it is found only if
                // inactive parts are included.
                Assert.False(page.GetInChildren<Stamp>(includeInactive: true)!.Active);
                // Position 0 is the end of the list.
                page.GetInChildren<KitList>()!.NormalisedPosition = 0;
                game.Step(.5f);
                Assert.True(page.GetInChildren<Stamp>()!.Active);
                game.Press(Key.Escape).Step(1);
                Assert.Equal((false, true, 1), (game.IsOpen(window), game.IsOpen("AcceptTermsPopup"), game.Window("AcceptTermsPopup")!.Opacity));
            }
            game.Tap("AcceptTerms.Accept");
            game.WaitFor(() => game.IsOpen("FirstLoadWindow"));
            game.Step(.5f);
            Assert.Equal(["Story.1"], Pictures());
            // The first page shows one picture after half a second. A tap now brings its other two
            // at once instead of turning the page. The second page is left alone for ten seconds
            // and fills by itself, so the next tap ends the story.
            game.Tap("Story.Next");
            Assert.Equal(["Story.1", "Story.2", "Story.3"], Pictures());
            game.Tap("Story.Next").Step(10);
            Assert.Equal(["Story.4", "Story.5", "Story.6"], Pictures());
            game.Tap("Story.Next").Step(4);
            Assert.Equal((true, false), (game.IsOpen("GameUI"), game.IsOpen("SceneLoadingScreen")));
            Assert.Empty(game.Errors);
        }
        // Analytics has recorded that the player started to play.
        Assert.Contains(AnalyticsTests.ReadRecorded(folder, page: 1), happened => happened.GetValueOrDefault("milestone") == "ClickPlayButton");
        // The same folder is used again, so the accepted terms and the finished story must have
        // been saved.
        using (var game = GameHost.Start(folder))
        {
            Play(game);
            Assert.False(game.IsOpen("AcceptTermsPopup") || game.IsOpen("FirstLoadWindow"));
        }

        // Lists the story pictures that can be found and are active together with all their
        // parents, in order of number.
        static string[] Pictures() => [.. Enumerable.Range(1, 6).Select(i => $"Story.{i}").Where(name => App.Root.Find(name) is { IsActiveInTree: true })];
    }

    [Theory, InlineData(false), InlineData(true)]
    public void A_save_adopted_during_the_intro_story_opens_the_map_with_its_counters(bool minimises)
    {
        using var game = GameHost.Start(folder);
        game.WaitFor(() => game.IsOpen("AcceptTermsPopup")).Step(1).Tap("AcceptTerms.Accept");
        game.WaitFor(() => game.IsOpen("FirstLoadWindow")).Step(.5f);
        // The reset is requested while the story is open. Nobody taps through the story after
        // this, so the game itself must close it and finish the reset within five seconds, also if
        // it is minimised in between.
        GameHost.Game.SoftReset();
        if (minimises)
            game.Minimise().Restore();
        game.Step(5);
        Assert.False(GameHost.Game.IsSoftResetPending);
        // The name of one window alone shows that neither the story nor the loading window has
        // stayed open.
        Assert.Equal("GameUI", UIMainController.Instance.GetAllActiveWindowNameId());
        Assert.NotNull(game.Find("TopBar"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_save_adopted_while_the_title_screen_closes_gets_the_greetings_exactly_once()
    {
        using var game = GameHost.Start(folder);
        Terms.Accept();
        game.WaitFor(() => game.Find("Button.Play") != null);
        var greeted = new List<int>();
        // Each greeting records the coins of that moment, which tells both how often the player
        // was greeted and with which save.
        MapParts.All = MapParts.All with { Announcements = [() => greeted.Add(GameHost.Game.GetCoins())], Tooltips = [] };
        // Stops while the title screen is closing, so the switch comes between the tap and the
        // open map.
        game.Step(1).Tap("Button.Play").StepUntil(() => game.Window("SceneLoadingScreen")!.CurrentState == UIBaseWindow.WindowState.CloseAnimation);
        var other = new SaveUserData();
        other.progressData.AddCurrency(7000, SoftCurrencyType.Coins);
        GameServer.SwitchToSave(other);
        game.Step(5);
        // One entry, equal to the present coins: a greeting for the old save would have left
        // another entry or another number.
        Assert.Equal([GameHost.Game.GetCoins()], greeted);
        Assert.Equal("GameUI", UIMainController.Instance.GetAllActiveWindowNameId());
    }

    [Fact]
    public void A_greeting_that_still_waits_when_the_player_switches_saves_is_shown_once()
    {
        using var game = GameHost.StartOnMap(folder);
        var (isQuiet, greetings) = (false, 0);
        MapParts.All = MapParts.All with { Announcements = [() => UIGameWindow.Instance!.Run(Greet())] };
        // Each switch starts a greeting that waits for isQuiet. The first one must end with its
        // map; if it lived on, both would finish below and the count would be 2.
        for (int i = 0; i < 2; i++)
        {
            GameServer.SwitchToSave(new SaveUserData());
            game.Step(5);
        }
        isQuiet = true;
        game.Step();
        Assert.Equal(1, greetings);

        IEnumerator<Wait> Greet()
        {
            yield return Wait.Until(() => isQuiet);
            greetings++;
        }
    }

    [Fact]
    public void The_player_is_told_if_the_save_cannot_be_written()
    {
        using var game = GameHost.StartOnMap(folder);
        // A folder is in the place of the temporary file.
        Directory.CreateDirectory(Path.Combine(folder, "data.json.new"));
        // The reward gives the game something to save, and writing it fails.
        GameHost.Game.AddRewardCoins(5);
        game.Step(.2f);
        Assert.True(game.IsOpen("LostConnection"));
    }

    [Fact]
    public void A_switch_to_another_save_happens_behind_the_loading_window()
    {
        using var game = GameHost.StartOnMap();
        var covered = new List<bool>();
        // Notes at each change of scene whether the loading window covered everything.
        App.Scenes.Changed += (_, _) => covered.Add(game.Window("SceneLoadingScreen")!.IsWindowCompletelyOpen());
        for (int i = 1; i <= 2; i++)
        {
            GameServer.SwitchToSave(new SaveUserData());
            // The second switch comes before the first is carried out, and both together may
            // change the scene only once. The list therefore holds one entry after the first round
            // and two after the second, not two and four.
            GameServer.SwitchToSave(new SaveUserData());
            game.Step(3);
            Assert.Equal(Enumerable.Repeat(true, i), covered);
            Assert.True(game.Window("SceneLoadingScreen")!.IsWindowCompletelyClosed());
        }
        game.Tap("Tab.Settings");
        Assert.True(game.IsOpen("Settings"));
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// Waits through the loading bar, taps the play button and checks that the map opens and reacts
    /// to a tap.
    /// </summary>
    static void Play(GameHost game)
    {
        // Below zero means that no bar has been seen yet, so its first value is not checked.
        float shown = -1;
        game.WaitFor(() =>
        {
            // Once the bar is gone, the wait ends as soon as the play button is there.
            if (game.Find("LoadingBar")?.GetInChildren<KitBar>() is not { } bar)
                return game.Find("Button.Play") != null;
            // The loading bar must not move backwards or jump.
            if (shown >= 0)
                Assert.InRange(bar.Value, shown, shown + .2f);
            shown = bar.Value;
            return false;
        });
        game.Step(.3f);
        game.Tap("Button.Play").Step(1.7f);
        Assert.False(game.IsOpen("SceneLoadingScreen"));
        Assert.True(game.IsOpen("GameUI"));
        game.Tap("Tab.Settings");
        Assert.True(game.IsOpen("Settings"));
    }
}

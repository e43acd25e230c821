/*
 * Tests the rules that windows share: the stack, the queue, Escape, the callbacks of popups and
 * the fading between panels. Windows are opened through `UIMainController` or by tapping, and the
 * game is then stepped by chosen times, so that a check falls before, during or after an
 * animation. Many of the step lengths are therefore part of the test, and changing an animation's
 * duration can require changing them.
 */
using Hopreel.Common.Ui.Hud;
using SkiaSharp;

namespace Hopreel.Tests.Game.Ui.Windows;

public class WindowTests
{
    static UIMainController Windows => UIMainController.Instance;

    [Fact]
    public void Escape_asks_before_quitting_and_closes_a_popup_only_once_it_is_fully_open()
    {
        using var game = GameHost.StartOnMap();
        game.Press(Key.Escape);
        Assert.True(game.IsOpen("QuitGamePopup"));
        // The popup has only begun to open, so this press must not close it. The same key works
        // after the .6 seconds below.
        game.Press(Key.Escape);
        Assert.True(game.IsOpen("QuitGamePopup"));
        game.Step(.6f);
        game.Press(Key.Escape);
        Assert.False(game.IsOpen("QuitGamePopup"));

        game.Step(.6f);
        game.Press(Key.Escape).Step(.6f).Tap("Button.No").Step(1);
        Assert.False(game.App.HasQuit);
        game.Press(Key.Escape).Step(.6f).Tap("Button.Yes").Step(1);
        Assert.True(game.App.HasQuit);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Queued_popups_open_one_after_another()
    {
        using var game = GameHost.StartOnMap();
        Windows.LoadWindow("AboutPopup")!.OpenWindow();
        Windows.LoadWindow("Settings")!.OpenWindowInQueue();
        Windows.LoadWindow("DataRemovePopup")!.OpenWindowInQueue();
        // "Settings" is already waiting, so this second request must not make it appear twice.
        Windows.LoadWindow("Settings")!.OpenWindowInQueue();
        game.Step(1);
        foreach (var (closing, next) in new[] { ("AboutPopup", "Settings"), ("Settings", "DataRemovePopup") })
        {
            Assert.False(game.IsOpen(next));
            game.Window(closing)!.CloseWindow();
            // The next window must still be closed after .45 seconds and open after .55, so it
            // waits for the closing one to finish.
            game.Step(.45f);
            Assert.False(game.IsOpen(next));
            game.Step(.1f);
            Assert.True(game.IsOpen(next));
            // Does nothing, because the window is open.
            game.Window(next)!.OpenWindowInQueue();
            game.Step(1);
        }
        game.Window("DataRemovePopup")!.CloseWindow();
        game.Step(1);
        // Only the map is left, which shows that neither the repeated request nor those made for
        // open windows stayed in the queue.
        Assert.Equal("GameUI", Windows.GetAllActiveWindowNameId());
    }

    [Fact]
    public void Queued_questions_keep_their_own_texts_and_callbacks_and_only_Yes_accepts_one()
    {
        using var game = GameHost.StartOnMap();
        var told = new List<string>();
        Windows.LoadWindow("AboutPopup")!.OpenWindow();
        foreach (string question in (string[])["Tea?", "Cake?", "Jam?", "Milk?"])
            UIAlertWindowPopup.Ask(new() { DescriptionText = question }, result => told.Add($"{question} {result.CallbackType}"), queue: true);
        // Escape closes "AboutPopup", which had kept the four questions waiting.
        game.Step(1).Press(Key.Escape);
        foreach (string answer in (string[])["Button.Yes", "Button.No", "Close", "Escape"])
        {
            game.Step(1.2f);
            // Recorded before answering, so the list shows that each text belongs to the callback
            // which follows it. The question mark tells the question from the popup's other
            // labels.
            told.Add(game.Window("AlertWindowPopup")!.GetAllInChildren<Label>().Single(label => label.Text.EndsWith('?')).Text);
            if (answer == "Escape")
                game.Press(Key.Escape);
            else
                game.Choose(answer);
        }
        // "Button.No" is a real answer, Denied, while closing by the cross or by Escape counts as
        // Skip.
        Assert.Equal(["Tea?", "Tea? Accepted", "Cake?", "Cake? Denied", "Jam?", "Jam? Skip", "Milk?", "Milk? Skip"], told);
    }

    [Fact]
    public void Only_the_topmost_of_several_open_panels_is_visible_and_reacts_to_Escape()
    {
        using var game = GameHost.StartOnMap();
        string[] windows = ["Settings", "AboutPopup", "DataRemovePopup"];
        // Compares the opacities in the order of `windows`, from the first opened to the last.
        void Sees(params float[] opacities) => Assert.Equal(opacities, windows.Select(name => game.Window(name)!.Opacity));
        foreach (string name in windows)
        {
            Windows.LoadWindow(name)!.OpenWindow();
            game.Step(.5f);
        }
        Sees(0, 0, 1);
        // The middle window closes while it is invisible, and the top one right after it, so
        // "Settings" has to come back from two levels down.
        game.Window("AboutPopup")!.CloseWindow();
        game.Window("DataRemovePopup")!.CloseWindow();
        game.Step(.5f);
        Assert.Equal(1, game.Window("Settings")!.Opacity);
        game.Window("AboutPopup")!.OpenWindow();
        game.Step(.5f);
        // The last value belongs to the closed "DataRemovePopup", so an opacity of 1 does not mean
        // that a window is open.
        Sees(0, 1, 1);
        // A question stays in front of panels that open later, so it must stay visible.
        UIMainController.Open<UIQuitGamePopup>();
        game.Window("Settings")!.OpenWindow();
        game.Step(.5f);
        Assert.Equal((1, 0), (UIMainController.Window<UIQuitGamePopup>().Opacity, game.Window("Settings")!.Opacity));
        game.Step(.5f).Press(Key.Escape);
        Assert.Equal((false, true), (game.IsOpen("QuitGamePopup"), game.IsOpen("Settings")));
    }

    [Fact]
    public void The_map_stays_evenly_dark_while_one_window_replaces_another()
    {
        using var game = GameHost.StartOnMap();
        // Averages rows 80 to 139 of a column at the left edge, where the darkened map shows
        // beside the panels. The picture is small because one is taken for each of many frames.
        float Brightness()
        {
            using var picture = SKBitmap.FromImage(game.TakeScreenshot(108, 192));
            return (float)Enumerable.Range(80, 60).Average(y => picture.GetPixel(1, y).Green);
        }
        game.Choose("Tab.Settings").Step(1);
        float usual = Brightness();
        // The taps open one panel over another, return from it, and change to a different tab.
        foreach (string name in (string[])["SettingsWindow.About", PopupPanel.CloseName, "Tab.Leaderboard"])
        {
            game.Tap(name);
            for (int frame = 0; frame < 20; frame++)
            {
                // Checked in each of the first 20 frames, since a flicker between two fading
                // backgrounds would last only a moment.
                Assert.InRange(Brightness(), usual * .9f, usual * 1.1f);
                game.Step();
            }
            game.Step(1);
        }
    }

    [Fact]
    public void Removed_windows_do_not_block_the_window_queue()
    {
        using var game = GameHost.StartOnMap();
        UIBaseWindow Get(string name) => Windows.LoadWindow(name)!;
        Get("AboutPopup").OpenWindow();
        Get("Settings").OpenWindowInQueue();
        Get("DataRemovePopup").OpenWindowInQueue();
        // The waiting window goes first, then the open one. The queue has to pass over the removed
        // entry and must not wait for a closing that never comes.
        Windows.RemoveWindow(Get("Settings"));
        Windows.RemoveWindow(Get("AboutPopup"));
        game.Step(.6f);
        Assert.True(game.IsOpen("DataRemovePopup"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void The_top_and_bottom_bars_stay_at_the_edges_of_a_tall_window()
    {
        using var game = GameHost.StartOnMap();
        var (top, bottom) = (game.Find("TopBar")!, game.Find("Tab.Map")!);
        float Distance() => Host.Middle(top).Y - Host.Middle(bottom).Y;
        float usual = Distance();
        // Only the change of size matters, so the picture is dropped at once. At a width of 1080,
        // 432 x 960 becomes 2400 high, 480 more than the usual 1920, and the bars must move apart
        // by just that much.
        using (game.TakeScreenshot(432, 960)) { }
        Assert.Equal(usual + 480, Distance(), .5f);
    }

    [Fact]
    public void A_window_reopened_while_it_closes_reverses_its_animation_smoothly()
    {
        using var game = GameHost.StartOnMap();
        var about = Windows.LoadWindow("AboutPopup")!;
        Windows.LoadWindow("DataRemovePopup")!.OpenWindow();
        about.OpenWindow();
        game.Step(1);
        about.CloseWindow();
        // Short enough to catch the panel halfway. The range checked below confirms it, as a panel
        // already gone or not yet fading would make the test meaningless.
        game.Step(.08f);
        var panel = game.Find("Panel")!;
        var (scale, opacity) = (panel.Scale, panel.Opacity);
        Assert.InRange(opacity, .2f, .8f);

        about.OpenWindow();
        game.Step();
        Assert.InRange(panel.Scale, scale - .05f, scale + .05f);
        // The opacity may only rise from here; the scale may differ slightly either way, but must
        // not jump to its starting value.
        Assert.InRange(panel.Opacity, opacity, opacity + .25f);
        game.Step(1);
        Assert.True(about.IsWindowCompletelyOpen());
        Assert.Equal((1, 1), (panel.Scale, panel.Opacity));
        // A window that is opened again while it is open is still on the stack only once.
        about.OpenWindow();
        Assert.Equal("AboutPopup|DataRemovePopup|GameUI", Windows.GetAllActiveWindowNameId());
    }

    [Fact]
    public void A_popup_calls_only_the_callback_it_was_last_opened_with_and_only_once()
    {
        using var game = GameHost.StartOnMap();
        var told = new List<string>();
        var alert = UIMainController.Window<UIAlertWindowPopup>();
        UIAlertWindowPopup.Ask(new(), _ => told.Add("first"));
        // Replaces the callback given to `Ask` while the popup is already open, so "first" must
        // never be told.
        alert.OpenPopup(result =>
        {
            told.Add(result.CallbackType.ToString());
            // Closes the popup with another answer from inside its callback. That must not call it
            // a second time, so "Denied" never appears in `told`.
            alert.CloseWindow(PopupCallbackType.Denied);
        });
        game.Step(.6f);
        game.Choose("Button.Yes");
        Assert.Equal(["Accepted"], told);
        Assert.False(game.IsOpen("AlertWindowPopup"));

        alert.OpenPopup(result => told.Add(result.CallbackType.ToString()));
        game.Press(Key.Escape);
        Assert.Equal(["Accepted", "Skip"], told);

        // Without an answer, nothing is reported, also not when the popup opens for something else.
        alert.OpenPopup(_ => told.Add("late"));
        alert.CloseWindow();
        // Opened without a callback, the popup must not fall back on "late" from the time before,
        // even though it closes with an answer.
        alert.OpenWindow();
        alert.CloseWindow(PopupCallbackType.Accepted);
        Assert.Equal(2, told.Count);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_popup_can_be_opened_again_from_its_own_callback(bool queue)
    {
        using var game = GameHost.StartOnMap();
        int tries = 0;
        void Ask() =>
            UIMainController
                .Window<UIAlertWindowPopup>()
                .OpenPopup(
                    _ =>
                    {
                        // The first and second answers open the popup again from inside the
                        // callback; the third leaves it closed, which ends the chain.
                        if (++tries < 3)
                            Ask();
                    },
                    queue
                );
        Ask();
        for (int i = 1; i <= 3; i++)
        {
            // Leaves time for the popup to close and open again before the next tap, also when it
            // goes through the queue.
            game.Step(1.2f);
            game.Tap("Button.Yes");
            Assert.Equal(i, tries);
        }
        game.Step(2);
        Assert.False(game.IsOpen("AlertWindowPopup"));
    }

    [Fact]
    public void A_closing_window_ignores_taps()
    {
        using var game = GameHost.StartOnMap();
        UIMainController.Open<UIReceiveCurrencyPopup>();
        game.Step(1.5f);
        int clicks = 0;
        var button = game.Find<Button>("Button.OK");
        button.Clicked += () => clicks++;
        // Measured once, because the button may move or vanish while its window closes, and the
        // taps should keep hitting the same spot.
        var place = Host.Middle(button);
        for (int i = 0; i < 12; i++)
            game.TapAt(place);
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void Every_window_opens_without_an_error_or_a_missing_text()
    {
        using var game = GameHost.StartOnMap();
        // "GameUI" is left out because it is the map's own window and already open. Names for
        // which `LoadWindow` gives null are skipped.
        foreach (var name in App.Templates.Names.Where(name => name != "GameUI"))
        {
            if (Windows.LoadWindow(name) is not { } window)
                continue;
            window.OpenWindow();
            game.Step(.7f);
            using (game.TakeScreenshot(270, 480)) { }
            // "#!#" in a label marks a text that was not found.
            Assert.DoesNotContain(window.GetAllInChildren<Label>(), label => label.Text.Contains("#!#"));
            // Hidden without an animation, so that no window is still closing when the next one
            // opens.
            window.HideWindowImmediately();
        }
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_player_who_must_wait_can_go_on_only_after_some_seconds_each_time()
    {
        using var game = GameHost.StartOnMap();
        for (int i = 0; i < 2; i++)
        {
            UIMainController.Open<UIWaitBackground>();
            // After 7 seconds Escape still does nothing; after 9 the button works. The second
            // round shows that the wait starts anew.
            game.Step(7).Press(Key.Escape);
            Assert.True(game.IsOpen("WaitBackground"));
            game.Step(2);
            game.Choose("WaitBackground.GoOn");
            Assert.False(game.IsOpen("WaitBackground"));
        }
    }

    [Fact]
    public void A_short_message_stays_long_enough_to_be_read_each_time()
    {
        using var game = GameHost.StartOnMap();
        for (int i = 0; i < 2; i++)
        {
            UIInformationWindowPopup.TellComingSoon();
            game.Step(1.5f);
            Assert.True(game.IsOpen("InformationTextPopup"));
            // 4.5 seconds after opening, the message has gone by itself. A timer left over from
            // the first round would end the second one too early.
            game.Step(3);
            Assert.False(game.IsOpen("InformationTextPopup"));
        }
    }

    [Fact]
    public void The_black_screen_calls_back_once_when_it_is_opaque_and_then_disappears()
    {
        using var game = GameHost.StartOnMap();
        var black = UIMainController.Window<UIBlackScreen>();
        var darkness = new List<float>();
        // Stores the opacity at the moment of the call, so the single entry 1 proves both that
        // there was one call and that the screen was fully black.
        black.OpenWindow(() => darkness.Add(black.Opacity));
        game.Step(1);
        Assert.Equal([1], darkness);
        Assert.True(black.IsWindowCompletelyClosed());
        Assert.False(black.Active);
    }

    [Fact]
    public void A_HUD_element_shown_again_while_it_is_being_hidden_stays()
    {
        using var game = GameHost.StartOnMap();
        var (tabs, counters) = (game.Find("Tab.Map")!.Parent!, game.Find("TopBar")!);
        float home = tabs.Y;
        UIGameWindow.Instance!.HideHUD();
        game.Step(.2f);
        // Confirms that the tabs are already on their way out when they are called back.
        Assert.True(tabs.Y < home);
        UIGameWindow.Instance!.ShowHUD();
        game.Step(1);
        // The end of the interrupted hiding must neither switch the tabs off nor leave them short
        // of their place.
        Assert.Equal((true, home), (tabs.Active, tabs.Y));

        UIGameWindow.Instance!.HideHUD();
        game.Step(1);
        // The counters stay visible, because rewards of the open window fly to them.
        Assert.Equal((false, true), (tabs.Active, counters.Active));
    }
}

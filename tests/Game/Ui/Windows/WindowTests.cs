using Hopreel.Common.Ui.Hud;

namespace Hopreel.Tests.Game.Ui.Windows;

public class WindowTests
{
    static UIMainController Windows => UIMainController.Instance;

    [Fact]
    public void Escape_asks_before_quitting_and_waits_for_a_popup_to_stand()
    {
        using var game = GameHost.StartOnMap();
        game.Press(Key.Escape);
        Assert.True(game.IsOpen("QuitGamePopup"));
        game.Press(Key.Escape);
        Assert.True(game.IsOpen("QuitGamePopup"));
        game.Step(.6f);
        game.Press(Key.Escape);
        Assert.False(game.IsOpen("QuitGamePopup"));

        game.Step(.6f);
        game.Press(Key.Escape).Step(.6f);
        game.Tap("Button.Yes").Step(1);
        Assert.True(game.App.HasQuit);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Waiting_popups_open_one_after_another()
    {
        using var game = GameHost.StartOnMap();
        Windows.LoadWindow("AboutPopup")!.OpenWindow();
        Windows.LoadWindow("Settings")!.OpenWindowInQueue();
        Windows.LoadWindow("DataRemovePopup")!.OpenWindowInQueue();
        Windows.LoadWindow("Settings")!.OpenWindowInQueue();
        game.Step(1);
        foreach (var (closing, next) in new[] { ("AboutPopup", "Settings"), ("Settings", "DataRemovePopup") })
        {
            Assert.False(game.IsOpen(next));
            game.Window(closing)!.CloseWindow();
            game.Step(.45f);
            Assert.False(game.IsOpen(next));
            game.Step(.1f);
            Assert.True(game.IsOpen(next));
            game.Step(1);
        }
        game.Window("DataRemovePopup")!.CloseWindow();
        game.Step(1);
        Assert.Equal("GameUI", Windows.GetAllActiveWindowNameId());
    }

    [Fact]
    public void Questions_that_wait_keep_their_own_words_and_answers()
    {
        using var game = GameHost.StartOnMap();
        var told = new List<string>();
        Windows.LoadWindow("AboutPopup")!.OpenWindow();
        foreach (string question in (string[])["Tea?", "Cake?"])
            UIAlertWindowPopup.Ask(new() { DescriptionText = question }, result => told.Add($"{question} {result.CallbackType}"), queue: true);
        game.Step(1).Press(Key.Escape);
        foreach (string button in (string[])["Button.Yes", "Button.No"])
        {
            game.Step(1.2f);
            told.Add(game.Window("AlertWindowPopup")!.GetAllBelow<Label>().Single(label => label.Text.EndsWith('?')).Text);
            game.Choose(button);
        }
        Assert.Equal(["Tea?", "Tea? Accepted", "Cake?", "Cake? Denied"], told);
    }

    [Fact]
    public void Of_several_sheets_only_the_topmost_is_seen()
    {
        using var game = GameHost.StartOnMap();
        string[] sheets = ["Settings", "AboutPopup", "DataRemovePopup"];
        void Sees(params float[] opacities) => Assert.Equal(opacities, sheets.Select(name => game.Window(name)!.Opacity));
        foreach (string name in sheets)
        {
            Windows.LoadWindow(name)!.OpenWindow();
            game.Step(.5f);
        }
        Sees(0, 0, 1);
        game.Window("AboutPopup")!.CloseWindow();
        game.Window("DataRemovePopup")!.CloseWindow();
        game.Step(.5f);
        Assert.Equal(1, game.Window("Settings")!.Opacity);
        game.Window("AboutPopup")!.OpenWindow();
        game.Step(.5f);
        Sees(0, 1, 1);
    }

    [Fact]
    public void Windows_that_are_removed_hold_up_nobody()
    {
        using var game = GameHost.StartOnMap();
        UIBaseWindow Get(string name) => Windows.LoadWindow(name)!;
        Get("AboutPopup").OpenWindow();
        Get("Settings").OpenWindowInQueue();
        Get("DataRemovePopup").OpenWindowInQueue();
        Windows.RemoveWindow(Get("Settings"));
        Windows.RemoveWindow(Get("AboutPopup"));
        game.Step(.6f);
        Assert.True(game.IsOpen("DataRemovePopup"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Bars_keep_to_the_edges_of_a_tall_window()
    {
        using var game = GameHost.StartOnMap();
        var (top, bottom) = (game.Find("TopBar")!, game.Find("Tab.Map")!);
        float Distance() => Host.Middle(top).Y - Host.Middle(bottom).Y;
        float usual = Distance();
        using (game.Picture(432, 960)) { }
        Assert.Equal(usual + 480, Distance(), .5f);
    }

    [Fact]
    public void A_window_that_is_reopened_while_it_closes_turns_round_without_a_jump()
    {
        using var game = GameHost.StartOnMap();
        var about = Windows.LoadWindow("AboutPopup")!;
        Windows.LoadWindow("DataRemovePopup")!.OpenWindow();
        about.OpenWindow();
        game.Step(1);
        about.CloseWindow();
        game.Step(.08f);
        var panel = game.Find("Panel")!;
        var (scale, opacity) = (panel.Scale, panel.Opacity);
        Assert.InRange(opacity, .2f, .8f);

        about.OpenWindow();
        game.Step();
        Assert.InRange(panel.Scale, scale - .05f, scale + .05f);
        Assert.InRange(panel.Opacity, opacity, opacity + .25f);
        game.Step(1);
        Assert.True(about.IsWindowCompletelyOpen());
        Assert.Equal((1, 1), (panel.Scale, panel.Opacity));
        Assert.StartsWith("AboutPopup|", Windows.GetAllActiveWindowNameId());
    }

    [Fact]
    public void A_popup_reports_once_and_only_to_whoever_opened_it_last()
    {
        using var game = GameHost.StartOnMap();
        var told = new List<string>();
        var alert = UIMainController.Window<UIAlertWindowPopup>();
        UIAlertWindowPopup.Ask(new(), _ => told.Add("first"));
        alert.OpenPopup(result =>
        {
            told.Add(result.CallbackType.ToString());
            alert.CloseWindow(PopupCallbackType.Denied);
        });
        game.Step(.6f);
        game.Choose("Button.Yes");
        Assert.Equal(["Accepted"], told);
        Assert.False(game.IsOpen("AlertWindowPopup"));

        alert.OpenPopup(result => told.Add(result.CallbackType.ToString()));
        game.Press(Key.Escape);
        Assert.Equal(["Accepted", "Skip"], told);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]     // as one that waits for its turn
    public void A_popup_may_be_opened_again_by_whoever_hears_its_result(bool queue)
    {
        using var game = GameHost.StartOnMap();
        int tries = 0;
        void Ask() => UIMainController.Window<UIAlertWindowPopup>().OpenPopup(_ =>
        {
            if (++tries < 3) Ask();
        }, queue);
        Ask();
        for (int i = 1; i <= 3; i++)
        {
            game.Step(1.2f);
            game.Tap("Button.Yes");
            Assert.Equal(i, tries);
        }
        game.Step(2);
        Assert.False(game.IsOpen("AlertWindowPopup"));
    }

    [Fact]
    public void A_window_that_closes_takes_no_more_taps()
    {
        using var game = GameHost.StartOnMap();
        UIMainController.Open<UIReceiveCurrencyPopup>();
        game.Step(1.5f);
        int clicks = 0;
        var button = game.Find<Button>("Button.OK");
        button.Clicked += () => clicks++;
        var place = Host.Middle(button);
        for (int i = 0; i < 12; i++) game.TapAt(place);
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void Every_window_opens_without_an_error_or_a_missing_text()
    {
        using var game = GameHost.StartOnMap();
        foreach (var name in App.Templates.Names.Where(name => name != "GameUI"))
        {
            if (Windows.LoadWindow(name) is not { } window) continue;
            window.OpenWindow();
            game.Step(.7f);
            using (game.Picture(270, 480)) { }
            Assert.DoesNotContain(window.GetAllBelow<Label>(), label => label.Text.Contains("#!#"));
            window.HideWindowImmediately();
        }
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void The_black_screen_calls_once_when_nothing_shows_and_clears_again()
    {
        using var game = GameHost.StartOnMap();
        var black = UIMainController.Window<UIBlackScreen>();
        var darkness = new List<float>();
        black.OpenWindow(() => darkness.Add(black.Opacity));
        game.Step(1);
        Assert.Equal([1], darkness);
        Assert.True(black.IsWindowCompletelyClosed());
        Assert.False(black.Active);
    }

    [Fact]
    public void An_element_shown_again_while_it_leaves_stays()
    {
        using var game = GameHost.StartOnMap();
        var (tabs, counters) = (game.Find("Tab.Map")!.Parent!, game.Find("TopBar")!);
        float home = tabs.Y;
        UIGameWindow.Instance!.HideHUD();
        game.Step(.2f);
        Assert.True(tabs.Y < home);
        UIGameWindow.Instance!.ShowHUD();
        game.Step(1);
        Assert.Equal((true, home), (tabs.Active, tabs.Y));

        UIGameWindow.Instance!.HideHUD();
        game.Step(1);
        // Rewards of the window that hid the rest fly to the counters.
        Assert.Equal((false, true), (tabs.Active, counters.Active));
    }
}

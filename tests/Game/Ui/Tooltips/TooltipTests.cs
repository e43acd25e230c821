/*
 * Checks which tooltip or question greets a player, in what order and how often. `ComeBack` plays
 * a return to the map and reads the bubble, while questions are provoked by visiting the slot
 * machine. Tests set the progress directly in `StorageController` to meet a tooltip's condition,
 * and what has been shown is remembered within the running game, so the order of the calls
 * matters.
 */
using Hopreel.Common.Ui;
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Tests.Game.Ui.Tooltips;

public class TooltipTests
{
    [Fact]
    public void A_new_player_sees_one_tooltip_on_each_return_to_the_map_and_none_twice()
    {
        using var game = GameHost.StartOnMap(greets: true, features: new InterfaceFeature());
        // Nothing has been played yet, so no condition is met. The next lines meet two at once,
        // which then take one return each.
        Assert.Null(ComeBack(game));
        StorageController.Progress.Spin = 40;
        GameHost.Game.SetCurrency(10, SoftCurrencyType.Carrot);
        Assert.Equal(Language.Get("Tooltip.Carrots"), ComeBack(game));
        Assert.Equal(Language.Get("Tooltip.Rabbit"), ComeBack(game));
        Assert.Null(ComeBack(game));
    }

    [Fact]
    public void The_most_important_tooltip_comes_first_and_none_is_shown_for_an_icon_already_used()
    {
        using var game = GameHost.StartOnMap(greets: true, features: new Tent());
        StorageController.Progress.Spin = 1;
        Assert.Equal(Language.Get("HUD.Hearts"), ComeBack(game));
        // Using the icon named "Tent" makes the tooltip that points at it needless, so
        // "Tooltip.Shop" is left out below although it was never shown.
        game.Choose("Tent").Press(Key.Escape).Step(1);
        Assert.Equal(Language.Get("Tooltip.Rabbit"), ComeBack(game));
        Assert.Null(ComeBack(game));
    }

    sealed class Tent : TestFeature
    {
        public override MapIcon[] Icons => [new("icons/gift", "HUD.Soon") { Name = "Tent", OpenWindow = Open }];

        /// <summary>
        /// Listed neither from high to low nor from low to high, so that the order of the list
        /// cannot pass for the order of importance.
        /// </summary>
        public override TooltipData[] Tooltips =>
            [
                new BubbleTooltip("Tooltip.Rabbit", "Tap rabbit", HasPlayed) { Importance = Importance.Low },
                new BubbleTooltip("Tooltip.Shop", "Tent", HasPlayed),
                new BubbleTooltip("HUD.Hearts", "Hearts", HasPlayed) { Importance = Importance.High },
            ];

        static bool HasPlayed(GameController game) => game.GetSpinCount() > 0;
    }

    [Fact]
    public void A_bubble_closes_when_a_window_opens()
    {
        using var game = GameHost.StartOnMap(greets: true);
        StorageController.Progress.Spin = 10;
        // Makes sure that there is a bubble to close; otherwise the last check would prove
        // nothing.
        Assert.NotNull(ComeBack(game));
        UIMainController.Open<UISettingsWindow>();
        game.Step(1);
        Assert.Null(App.Root.GetInChildren<BubbleTip>());
    }

    [Fact]
    public void The_player_is_asked_at_most_twice_to_follow_the_fair_with_days_in_between()
    {
        using var game = GameHost.StartOnMap(greets: true);
        WebPages.SetAll();
        StorageController.Progress.Spin = 100;
        // Visits the machine and closes the question if it came, so that the next visit starts
        // without it. Each call counts as a visit and may use up one of the two times.
        bool IsAsked()
        {
            game.VisitMachine().Step(6);
            bool asked = game.IsOpen("FollowUSPopup");
            if (asked)
                game.Press(Key.Escape).Step(.5f);
            return asked;
        }
        Assert.True(IsAsked());
        Assert.False(IsAsked());
        game.Skip(TimeSpan.FromDays(3.1));
        Assert.True(IsAsked());
        // Even a month is not enough now, because the limit of two is reached.
        game.Skip(TimeSpan.FromDays(30));
        Assert.False(IsAsked());
    }

    [Fact]
    public void A_question_last_asked_while_the_clock_was_a_year_ahead_is_asked_again()
    {
        using var game = GameHost.StartOnMap(greets: true);
        WebPages.SetAll();
        StorageController.Progress.Spin = 100;
        int nextYear = DateTimeUtils.GetCurrentTime() + 365 * DateTimeUtils.SECONDS_IN_DAY;
        // One earlier showing leaves a second one allowed, so only the date in the future could
        // hold the question back. The time since then is negative, which must not count as too
        // recent.
        StorageController.Part<TooltipsData>().shown["FollowUSPopup"] = new() { times = 1, lastTime = nextYear };
        game.VisitMachine().Step(6);
        Assert.True(game.IsOpen("FollowUSPopup"));
    }

    /// <summary>Returns to the map, and returns what the bubble says that appears there; null if there is none.</summary>
    static string? ComeBack(GameHost game)
    {
        var hud = UIGameWindow.Instance!;
        hud.ShowHUD();
        // A ribbon is shown before the bubble.
        game.Step(6);
        // The `?.` ends the whole chain if there is no bubble, so the label is looked up only in
        // an existing one.
        return hud.GetInChildren<BubbleTip>()?.GetInChildren<Label>()!.Text;
    }
}

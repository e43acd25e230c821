using Hopreel.Common.Ui;
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Tests.Game.Ui.Tooltips;

public class TooltipTests
{
    [Fact]
    public void A_newcomer_is_told_one_thing_each_time_he_is_back_on_the_map_and_never_twice()
    {
        using var game = GameHost.StartOnMap(greets: true, features: new InterfaceFeature());
        Assert.Null(ComeBack(game));
        StorageController.Progress.Spin = 40;
        GameHost.Game.SetCurrency(10, SoftCurrencyType.Carrot);
        Assert.Equal(Language.Get("Tooltip.Carrots"), ComeBack(game));
        Assert.Equal(Language.Get("Tooltip.Rabbit"), ComeBack(game));
        Assert.Null(ComeBack(game));
    }

    [Fact]
    public void What_matters_most_is_told_first_and_what_the_player_has_found_by_himself_never()
    {
        using var game = GameHost.StartOnMap(greets: true, features: new Tent());
        StorageController.Progress.Spin = 1;
        Assert.Equal(Language.Get("HUD.Hearts"), ComeBack(game));
        game.Choose("Tent").Press(Key.Escape).Step(1);
        Assert.Equal(Language.Get("Tooltip.Rabbit"), ComeBack(game));
        Assert.Null(ComeBack(game));
    }

    sealed class Tent : OwnFeature
    {
        public override MapIcon[] Icons => [new("icons/gift", "HUD.Soon") { Name = "Tent", Opens = Open }];

        public override TooltipData[] Tooltips =>
        [
            new BubbleTooltip("Tooltip.Rabbit", "Tap rabbit", HasPlayed) { Importance = Importance.Low },
            new BubbleTooltip("Tooltip.Shop", "Tent", HasPlayed),
            new BubbleTooltip("HUD.Hearts", "Hearts", HasPlayed) { Importance = Importance.High },
        ];

        static bool HasPlayed(GameController game) => game.GetSpinCount() > 0;
    }

    [Fact]
    public void A_bubble_makes_way_for_a_window_that_opens_by_itself()
    {
        using var game = GameHost.StartOnMap(greets: true);
        StorageController.Progress.Spin = 10;
        ComeBack(game);
        UIMainController.Open<UISettingsWindow>();
        game.Step(1);
        Assert.Null(App.Root.GetBelow<BubbleTip>());
    }

    [Fact]
    public void Who_does_not_follow_the_fair_is_asked_twice_with_days_between()
    {
        using var game = GameHost.StartOnMap(greets: true);
        OwnPages.Name();
        StorageController.Progress.Spin = 100;
        bool IsAsked()
        {
            game.ComeBack().Step(6);
            bool asked = game.IsOpen("FollowUSPopup");
            if (asked) game.Press(Key.Escape).Step(.5f);
            return asked;
        }
        Assert.True(IsAsked());
        Assert.False(IsAsked());
        game.Skip(TimeSpan.FromDays(3.1));
        Assert.True(IsAsked());
        game.Skip(TimeSpan.FromDays(30));
        Assert.False(IsAsked());
    }

    /// <summary>What a bubble says then.</summary>
    static string? ComeBack(GameHost game)
    {
        var hud = UIGameWindow.Instance!;
        hud.ShowHUD();
        // A ribbon comes first.
        game.Step(6);
        return hud.GetBelow<BubbleTip>()?.GetBelow<Label>()!.Text;
    }
}

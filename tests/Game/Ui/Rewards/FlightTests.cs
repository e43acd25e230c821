using Hopreel.Game;
using Hopreel.Game.Ui.Hud;
using Hopreel.Game.Ui.Rewards;

namespace Hopreel.Tests.Game.Ui.Rewards;

public sealed class FlightTests : FolderTest
{
    const int OwnCoins = 1000, OwnCarrots = 50;

    static readonly Vector2 From = new(0, -2), To = new(-3, 8);

    Host Start(bool hud = true, double minutesLater = 0) => new(() =>
    {
        GameController.CreateInstance(keepAcrossScenes: true);
        App.Current.Step();
        if (!hud) return;
        HopreelGame.Register();
        UIMainController.Window<UIGameWindow>();
    }, folder, settings => settings with { Start = settings.Start.AddMinutes(minutesLater) });

    static GameController Game => GameController.Instance!;

    static UIAnimationAssistant Flights => UIAnimationAssistant.main;

    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 1)]
    [InlineData(5, 1)]
    [InlineData(6, 6)]
    [InlineData(7, 7)]
    [InlineData(17, 7)]
    [InlineData(100, 7)]
    public void Coins_arrive_to_the_last_one_and_the_balance_only_climbs(int count, int flying)
    {
        using var host = Start();
        var balances = new List<int> { OwnCoins };
        Game.OnCurrencyChanged += (_, change) => balances.Add(change.New);
        var waiting = InvokeHelper.Instance.Run(Flights.FlyCoinRewardsRoutine(count, From, To));
        int seen = 0;
        for (int i = 0; i < 60; i++)
        {
            host.Step();
            seen = Math.Max(seen, UIGameWindow.Instance!.TopContainerForFlyingTrans.Children.Count(thing => thing.Name == "FlyCoin"));
        }
        Assert.Equal(flying, seen);
        Assert.Equal(count == 0, waiting.IsDone);
        host.Step(2);
        Assert.True(waiting.IsDone);
        Assert.Equal(OwnCoins + count, Game.GetCoins());
        Assert.Equal(balances.Order(), balances);
        Assert.Empty(host.Errors);
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, false)]
    [InlineData(true, true)]
    public void What_is_in_the_air_when_the_player_leaves_is_saved_and_not_credited_again(bool minimises, bool comesBack)
    {
        using (var host = Start())
        {
            Flights.FlyCoinRewardsRoutine(100, From, To);
            Flights.TryShowFlyCarrotsRewardsWithData(10);
            Flights.FlyBoosterRewardsRoutine(From, BoosterType.Bomb_Rainbow, 3);
            Flights.FlyTimedLifeRewardsRoutine(From, 30);
            host.Step(.9f);
            Assert.InRange(Game.GetCoins(), OwnCoins + 1, OwnCoins + 99);
            if (minimises) host.Minimise();
            if (comesBack) host.Restore().Step(5);
            if (!minimises || comesBack) host.Close();
            // What follows a crash in the background is the save that was written on leaving.
        }
        using (var host = Start(minutesLater: 1))
        {
            Assert.Equal((OwnCoins + 100, OwnCarrots + 10, 3), (Game.GetCoins(), Game.getCarrots(), Game.GetBoosterCount(BoosterType.Bomb_Rainbow)));
            Assert.InRange(Game.GetInfinityLivesTimeLeft(), 1700, 1800);
        }
    }

    [Fact]
    public void Without_a_hud_to_fly_to_every_reward_still_comes_once()
    {
        using var host = Start(hud: false);
        int gifts = 0;
        Flights.FlyCoinRewardsRoutine(17, From, To);
        Flights.TryShowFlyCarrotsRewardsWithData(5);
        Flights.FlyTimedBoosterRewardsRoutine(From, BoosterType.Timed_Rainbow, () => gifts++);
        host.Step(3);
        Assert.Equal((OwnCoins + 17, OwnCarrots + 5, 1), (Game.GetCoins(), Game.getCarrots(), gifts));
        Assert.Empty(host.Errors);
    }

    [Fact]
    public void A_double_gain_that_lands_shows_its_countdown()
    {
        using var host = Start();
        host.Step();
        Flights.DoubleCollectRewardsRoutineStep4ToLevelButton(From, () => Game.DoubleChip.Use(3600));
        host.Step(.3f);
        Assert.Null(host.Find("DoubleCollect"));
        host.Step(1);
        Assert.NotNull(host.Find("DoubleCollect"));
        Assert.Empty(host.Errors);
    }

    [Fact]
    public void Nothing_flies_off_the_screen_while_its_place_is_hidden()
    {
        using var host = Start();
        UIGameWindow.Instance!.HideHUDElements();
        host.Step(1);
        Flights.FlyBoosterRewardsRoutine(From, BoosterType.Bomb_Rainbow, 1);
        Flights.FlyLifeRewardsRoutine(From, 1);
        for (int i = 0; i < 90; i++)
        {
            host.Step();
            foreach (var thing in UIGameWindow.Instance!.TopContainerForFlyingTrans.Children)
                Assert.InRange(Math.Abs(thing.WorldPosition.Y), 0, 9.6f);
        }
    }

    [Fact]
    public void Coins_that_are_only_shown_raise_the_number_and_not_the_balance()
    {
        using var host = Start();
        host.Step();
        Flights.FlyFakeCoinRewardsRoutine(17, From, To);
        host.Step(3);
        Assert.Equal((OwnCoins, OwnCoins + 17), (Game.GetCoins(), UIGameWindow.Instance!.CurrencyController.GetCurrencyItem(SoftCurrencyType.Coins).GetTextValue()));
    }
}

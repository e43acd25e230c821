/*
 * Checks how rewards fly to their counters and when they are credited. A test registers an amount
 * with `AddPendingReward` and passes the result to `Flights.Fly`; the balance then grows as pieces
 * land, while the host is stepped through the animation. The pending part has to survive
 * minimising and closing, which is tested by starting again on the same `folder`. Tests of the
 * flight alone use the small host from `Start`, and those that need real windows use `GameHost`.
 */
using Hopreel.Common.Ui.Hud;
using Hopreel.Game;
using SkiaSharp;

namespace Hopreel.Tests.Game.Ui.Rewards;

public sealed class FlightTests : FolderTest
{
    /// <summary>
    /// What a new player owns. The tests add rewards to these, so they have to match the starting
    /// balances of the game.
    /// </summary>
    const int OwnCoins = 1000,
        OwnCarrots = 50;

    static readonly Vector2 From = new(0, -2);

    /// <summary>
    /// Builds a host with only the controller and, if `hud` is set, the main window that holds the
    /// counters. `minutesLater` moves the clock of the new host forward, so that a second start can
    /// play a later visit.
    /// </summary>
    Host Start(bool hud = true, double minutesLater = 0) =>
        new(
            () =>
            {
                GameController.CreateInstance(keepAcrossScenes: true);
                App.Current.Step();
                if (!hud)
                    return;
                HopreelGame.Register();
                UIMainController.Window<UIGameWindow>();
            },
            folder,
            settings => settings with { StartTime = settings.StartTime.AddMinutes(minutesLater) }
        );

    static GameController Game => GameController.Instance;

    static UIAnimationAssistant Flights => UIAnimationAssistant.main;

    /// <summary>
    /// `flying` is the largest number of coins in the air at once. Up to 5 coins travel as a single
    /// piece, from 6 on each has its own, and 7 is the limit: 17 coins share 7 pieces.
    /// </summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(1, 1)]
    [InlineData(5, 1)]
    [InlineData(6, 6)]
    [InlineData(7, 7)]
    [InlineData(17, 7)]
    [InlineData(100, 7)]
    public void All_coins_of_a_reward_arrive_and_the_balance_never_drops_meanwhile(int count, int flying)
    {
        using var host = Start();
        // Starts with the balance before the reward, so that a drop at the very first change would
        // show up too.
        var balances = new List<int> { OwnCoins };
        Game.OnCurrencyChanged += (_, change) => balances.Add(change.New);
        var waiting = InvokeHelper.Instance.Run(Flights.Fly(Game.AddPendingReward(Goods.Coins, count), From));
        int seen = 0;
        for (int i = 0; i < 60; i++)
        {
            host.Step();
            seen = Math.Max(seen, UIGameWindow.Instance!.TopContainerForFlyingTrans.Children.Count(thing => thing.Name == "FlyCoin"));
        }
        Assert.Equal(flying, seen);
        // After 60 steps only the empty reward is finished; the others need the two seconds that
        // follow.
        Assert.Equal(count == 0, waiting.IsDone);
        host.Step(2);
        Assert.True(waiting.IsDone);
        Assert.Equal(OwnCoins + count, Game.GetCoins());
        // The list equals its sorted copy only if no change ever lowered the balance.
        Assert.Equal(balances.Order(), balances);
        Assert.Empty(host.Errors);
    }

    [Fact]
    public void Even_many_carrots_arrive_within_seconds()
    {
        using var host = Start();
        Flights.Fly(Game.AddPendingReward(Goods.Carrots, 100), From);
        host.Step(2.3f);
        Assert.Equal(OwnCarrots + 100, Game.getCarrots());
    }

    [Theory]
    [InlineData(true, false)]
    [InlineData(false, false)]
    [InlineData(true, true)]
    public void Rewards_still_flying_when_the_player_leaves_are_credited_exactly_once(bool minimises, bool comesBack)
    {
        using (var host = Start())
        {
            Flights.Fly(Game.AddPendingReward(Goods.Coins, 100), From);
            Flights.Fly(Game.AddPendingReward(Goods.Carrots, 10));
            Flights.Fly(Game.AddPendingReward(Goods.Of(BoosterType.Bomb_Rainbow), 3), From);
            Flights.Fly(Game.AddPendingReward(Goods.InfiniteLives, 1800), From);
            host.Step(1.3f);
            // Proves that the moment is well chosen: some coins have landed and others are still
            // in the air. Without both, the test would say nothing about a flight that is cut
            // short.
            Assert.InRange(Game.GetCoins(), OwnCoins + 1, OwnCoins + 99);
            if (minimises)
                host.Minimise();
            if (comesBack)
                host.Restore().Step(5);
            // The player minimises and never returns, closes the game directly, or minimises,
            // comes back and closes it after the flights have ended. In the last case the amounts
            // saved on minimising must not be credited again.
            if (!minimises || comesBack)
                host.Close();
            // If the minimised game crashes, the next start reads the save that was written on minimising.
        }
        using (var host = Start(minutesLater: 1))
        {
            Assert.Equal((OwnCoins + 100, OwnCarrots + 10, 3), (Game.GetCoins(), Game.getCarrots(), Game.GetBoosterCount(BoosterType.Bomb_Rainbow)));
            // The clock is a minute further on, so about 1740 of the 1800 seconds should be left.
            Assert.InRange(Game.GetInfinityLivesTimeLeft(), 1700, 1800);
        }
    }

    [Fact]
    public void Without_a_HUD_rewards_are_still_credited_exactly_once()
    {
        using var host = Start(hud: false);
        foreach (var (goods, amount) in new[] { (Goods.Coins, 17), (Goods.Carrots, 5), (Goods.Of(BoosterType.Timed_Rainbow), 600) })
            Flights.Fly(Game.AddPendingReward(goods, amount));
        host.Step(3);
        Assert.Equal((OwnCoins + 17, OwnCarrots + 5), (Game.GetCoins(), Game.getCarrots()));
        Assert.InRange(Game.TimedRainbow.SecondsLeft, 590, 600);
        Assert.Empty(host.Errors);
    }

    [Fact]
    public void The_countdown_for_double_collecting_appears_when_the_reward_lands()
    {
        using var host = Start();
        host.Step();
        Flights.Fly(Game.AddPendingReward(Goods.DoubleCollect, 3600), From);
        // Too short for the piece to land, so the countdown must not be there yet.
        host.Step(.3f);
        Assert.Null(host.Find("DoubleCollect"));
        host.Step(1);
        Assert.NotNull(host.Find("DoubleCollect"));
        Assert.Empty(host.Errors);
    }

    [Theory]
    [InlineData("Settings")]
    [InlineData("BankShopPopup")]
    [InlineData("SlotMachinePopup")]
    public void A_reward_lands_on_a_counter_that_the_open_window_does_not_darken(string window)
    {
        using var game = GameHost.StartOnMap(folder);
        UIMainController.Instance.LoadWindow(window)!.OpenWindow();
        game.Step(1);
        // A single coin, so that it is in the air already when the next reward's counter appears and moves that of the coins.
        Flights.Fly(Game.AddPendingReward(Goods.Coins, 5), From);
        game.Step(.3f);
        Flights.Fly(Game.AddPendingReward(Goods.InfiniteLives, 1800), From);
        Dictionary<string, Vector2> landings = [];
        for (int i = 0; i < 180; i++)
        {
            // Each step overwrites the position under the piece's name, so what remains is the
            // last place where a piece of that name was seen, which is its landing.
            foreach (var piece in UIGameWindow.Instance!.TopContainerForFlyingTrans.Children)
                landings[piece.Name] = piece.WorldPosition * SceneObject.UnitsPerWorldUnit;
            game.Step();
        }
        var counter = UIAnimationAssistant.CounterOf(SoftCurrencyType.Coins)!.Icon.WorldPosition * SceneObject.UnitsPerWorldUnit;
        Assert.InRange(Vector2.Distance(landings["FlyCoin"], counter), 0, 10);
        using var picture = SKBitmap.FromImage(game.TakeScreenshot(1080, 1920));
        foreach (string piece in (string[])["FlyCoin", "Effectheart-infinite"])
        {
            // World positions count from the middle of the screen with Y upwards, pixels from the
            // top left with Y downwards. A piece at (100, 300) is therefore looked up at pixel
            // (640, 660).
            var (x, y) = ((int)(540 + landings[piece].X), (int)(960 - landings[piece].Y));
            // A darkened counter would give a low red value here.
            Assert.True(picture.GetPixel(x, y).Red > 200, $"{piece} lands at {x}, {y} on {picture.GetPixel(x, y)}");
        }
    }

    [Fact]
    public void Pieces_that_leave_after_the_slot_machine_has_opened_fly_to_its_counter()
    {
        using var game = GameHost.StartOnMap(folder);
        Flights.Fly(Game.AddPendingReward(Goods.Carrots, 12), From);
        // 50 carrots and 12 more make 62, so at 61 only the last one is still on its way, and by
        // then the machine is open.
        game.Choose("Booth").StepUntil(() => Game.getCarrots() == 61);
        var last = Vector2.Zero;
        game.StepUntil(() =>
        {
            // Keeps the previous position once the piece is gone, because it may be removed in the
            // same step in which it is credited.
            last = UIGameWindow.Instance!.TopContainerForFlyingTrans.Find("Effectcarrot")?.WorldPosition ?? last;
            return Game.getCarrots() == 62;
        });
        Assert.InRange(Vector2.Distance(last, UIAnimationAssistant.CounterOf(SoftCurrencyType.Carrot)!.Icon.WorldPosition), 0, .1f);
    }

    [Fact]
    public void A_doubled_quest_gain_first_shows_half_its_count_and_flies_with_the_quests_icon()
    {
        using var host = Start();
        var hud = UIGameWindow.Instance!;
        var quest = new GoalSign("icons/rabbit-hat", () => null);
        hud.Signs.AddSign(quest);
        Game.DoubleBonus.AddTime(600);
        host.Step();
        var waiting = InvokeHelper.Instance.Run(Flights.DailyQuestCollectedChipFlyRoutine(quest.Icon, 10, isDoubled: true));
        string Count() => hud.TopContainerForFlyingTrans.GetInChildren<Label>()!.Text;
        // The doubled gain of 10 starts as half, 5, and changes to the full count during the
        // flight.
        Assert.Equal("+5", Count());
        host.Step(1.9f);
        Assert.Equal("+10", Count());
        Assert.Equal(7, hud.TopContainerForFlyingTrans.GetAllInChildren<Image>().Count(image => image.Picture == quest.Icon.Picture));
        host.Step(1.5f);
        Assert.True(waiting.IsDone);
        Assert.Empty(hud.TopContainerForFlyingTrans.GetAllInChildren<Image>());
    }

    [Fact]
    public void Rewards_stay_on_the_screen_while_their_counters_are_hidden()
    {
        using var host = Start();
        UIGameWindow.Instance!.HideHUDElements();
        host.Step(1);
        Flights.Fly(Game.AddPendingReward(Goods.Of(BoosterType.Bomb_Rainbow), 1), From);
        Flights.Fly(Game.AddPendingReward(Goods.Hearts, 1), From);
        for (int i = 0; i < 90; i++)
        {
            host.Step();
            // The distance from the middle is limited in both directions, so a piece may leave
            // neither at the top nor at the bottom, even if its hidden counter has moved out of
            // view.
            foreach (var thing in UIGameWindow.Instance!.TopContainerForFlyingTrans.Children)
                Assert.InRange(Math.Abs(thing.WorldPosition.Y), 0, 9.6f);
        }
    }
}

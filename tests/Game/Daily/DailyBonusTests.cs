/*
 * Checks the gifts tied to the calendar: the daily box, the return gift after an absence and the
 * gift for carrots bet in a day, together with the windows that offer them. Most tests play
 * several visits as hosts on one folder, each started on a chosen day, so the save carries over
 * while the clock may go either way. Others keep one host and skip time, to see an open window
 * change at midnight. Gifts are claimed through the controller or by a tap, and TakeAll must then
 * clear the gift window before balances or other windows are checked.
 */
using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game;
using Hopreel.Game.Daily.Bonus;
using Hopreel.Game.Daily.Quests;
using Hopreel.Game.Net;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Slot.View;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Daily;

public sealed class DailyBonusTests : FolderTest
{
    static DailyBonusController Bonus => DailyBonusController.Instance;

    /// <summary>
    /// The day may be a fraction, for a second visit on the same day, or lie before the first one,
    /// for a clock that was set back. With greets on, the windows that open by themselves are part
    /// of the test.
    /// </summary>
    GameHost Start(double day) => GameHost.StartOnMap(folder, settings => settings with { StartTime = settings.StartTime.AddDays(day) }, greets: true);

    static void TakeAll(GameHost game)
    {
        // Taps at least once and goes on while the gift window is open, since one tap may not be
        // enough to get through it. The last two seconds let what was taken arrive.
        do game.TapAt(new(0, -300)).Step(.5f);
        while (game.IsOpen("OpenGiftBoxPopup"));
        game.Step(2);
    }

    // The days on which the player starts the game, and which box of the seven-day cycle is waiting then; 0 for none.
    [Theory]
    [InlineData(new double[] { 0, .2, 1, 2, 3, 4, 5, 6, 7 }, new[] { 1, 0, 2, 3, 4, 5, 6, 7, 1 })]
    [InlineData(new double[] { 0, 1, 3, 4 }, new[] { 1, 2, 1, 2 })] // a day was missed
    [InlineData(new double[] { 0, 1, 0, 1, 2 }, new[] { 1, 2, 0, 0, 3 })] // the clock was set ahead, and back
    [InlineData(new double[] { 0, 300, 1, 2, 3 }, new[] { 1, 1, 0, 2, 3 })]
    [InlineData(new double[] { 0, -5000, .1, 1 }, new[] { 1, 0, 0, 2 })] // the computer's clock had been reset
    public void Every_day_brings_one_box(double[] days, int[] boxes)
    {
        // Each visit is a host of its own on the same save. In the row 0, 300, 1, 2, 3 the jump to
        // day 300 breaks the chain and brings box 1 again; back on day 1 nothing waits, but day 2
        // brings box 2, so a wrong clock does not lock the player out until day 300.
        for (int i = 0; i < days.Length; i++)
        {
            using var game = Start(days[i]);
            StorageController.Progress.Spin = 1;
            game.Step();
            int before = GameHost.Game.getCarrots();
            Assert.Equal(boxes[i], Bonus.IsBoxReady ? Bonus.Day : 0);
            Assert.Equal(boxes[i] != 0, game.Find<MapIcon>("HUD.Icon.DailyBonus").Badge.Active);
            // Boxes are numbered from 1, so a visit without a box has no pack to look up and must
            // add nothing. The first gift of each of these packs is its carrots.
            int carrots = boxes[i] == 0 ? 0 : Bonus.PackOf(boxes[i]).gifts[0].Count;
            Bonus.ApplyReward();
            // The second call must give nothing, and on a visit without a box neither call may.
            // The balance below shows both.
            Bonus.ApplyReward();
            TakeAll(game);
            Assert.Equal(before + carrots, GameHost.Game.getCarrots());
            Assert.Equal("", string.Join('\n', game.Errors));
        }
    }

    [Fact]
    public void A_player_returning_after_days_gets_one_gift_even_if_they_quit_before_picking_it()
    {
        Start(0).Dispose();
        // This visit earns the gift, five and a half days after the first, but ends before a box
        // is picked. The next one comes only a tenth of a day later, so the gift it offers can
        // only be the one that was kept.
        Start(5.5).Dispose();
        using (var game = Start(5.6))
        {
            Assert.True(game.IsOpen("MissingForNDaysPopup"));
            // Assert.Same compares references, so this relies on GiftPack.Of returning the same
            // object for the same name.
            Assert.Same(GiftPack.Of("MissingFor5DaysGifts"), Bonus.ReturnGift);
            game.Step(1);
            // Opening the window once more meanwhile does not bring a second gift.
            UIMainController.Window<UIMissingForNDaysPopup>().OpenWindowInQueue();
            game.Tap("Box 1");
            TakeAll(game);
            // The gift is drawn, so the test cannot know which goods came; it only checks that
            // coins, carrots and keys are not all as they were at the start.
            Assert.NotEqual((1000, 50, 0), (GameHost.Game.GetCoins(), GameHost.Game.getCarrots(), GameHost.Game.GetCurrency(SoftCurrencyType.Keys)));
            Assert.False(game.IsOpen("MissingForNDaysPopup"));
        }
        using (var game = Start(5.7))
            Assert.False(game.IsOpen("MissingForNDaysPopup"));
    }

    [Fact]
    public void An_unpicked_return_gift_is_not_replaced_by_a_smaller_one_after_another_absence()
    {
        Start(0).Dispose();
        Start(8).Dispose();
        // Three and a half days after the last visit. The gift for seven days, earned on day 8,
        // must still be the one that waits.
        using var game = Start(11.5);
        Assert.Same(GiftPack.Of("MissingFor7DaysGifts"), Bonus.ReturnGift);
    }

    [Fact]
    public void A_player_who_left_the_game_minimised_for_days_also_gets_a_return_gift()
    {
        using var game = GameHost.StartOnMap(folder, greets: true, features: new DailyBonusFeature());
        // If the player does not pick the gift, it is offered again after the next absence.
        for (int absence = 0; absence < 2; absence++)
        {
            // The game is not restarted here, so the absence has to be noticed when the window is
            // restored.
            game.Step(1).Minimise().Idle(TimeSpan.FromDays(30)).Restore().Step(1);
            Assert.True(game.IsOpen("MissingForNDaysPopup"));
            game.Press(Key.Escape).Step(1);
            game.VisitMachine();
        }
    }

    [Fact]
    public void A_player_who_returns_after_days_on_another_computer_also_gets_a_return_gift()
    {
        SaveUserData save;
        // The save is written out as text and read back, which gives an object independent of the
        // host that is about to close.
        using (Start(0))
            save = FieldJson.Read<SaveUserData>($"{StorageController.Instance.data}");
        // Started without the folder, so this host knows nothing of the first visit. The absence
        // of five days comes only with the save it switches to.
        using var game = GameHost.StartOnMap(settings: settings => settings with { StartTime = settings.StartTime.AddDays(5) }, greets: true);
        game.Step(1);
        GameServer.SwitchToSave(save);
        game.WaitFor(() => game.IsOpen("MissingForNDaysPopup"));
    }

    [Fact]
    public void Without_carrots_the_player_is_offered_todays_box_or_told_about_tomorrows()
    {
        using var game = Start(0);
        TellThatCarrotsAreGone();
        game.Tap("DailyBonus.Fetch").Step(1).Tap("Day 1").Step(1);
        TakeAll(game);
        game.VisitMachine();
        TellThatCarrotsAreGone();
        Assert.Null(game.Find("DailyBonus.Fetch"));
        // Today's box is taken, so the window must show the contents of box 2 instead, in the
        // order of the pack.
        Assert.Equal(
            Bonus.PackOf(2).gifts.Select(gift => gift.Goods.Name),
            game.Window("AskAdsPopup")!.GetAllInChildren<GoodsIcon>().Select(icon => icon.Name)
        );
        // The window is still open on the next day.
        game.Skip(TimeSpan.FromDays(1)).Step();
        // Nobody reopened the window: it must notice by itself that a new box is ready.
        Assert.NotNull(game.Find("DailyBonus.Fetch"));

        void TellThatCarrotsAreGone()
        {
            UIMainController.Open<UIAskAdsPopup>();
            game.Step(1);
        }
    }

    [Fact]
    public void No_daily_box_is_promised_below_the_level_that_opens_them()
    {
        using var game = Start(0);
        // Set after the start, so the icon and the window must look at the level when they are
        // used.
        GameHost.Game.GameSettings.DailyBonusOpenMatch3Level = 3;
        game.Choose("HUD.Icon.DailyBonus").Step(1);
        Assert.False(game.IsOpen("DailyBonusPopup"));
        UIMainController.Open<UIAskAdsPopup>();
        Assert.Empty(game.Window("AskAdsPopup")!.GetAllInChildren<GoodsIcon>());
    }

    [Fact]
    public void Only_one_window_opens_by_itself_until_the_player_plays_again()
    {
        // Prepares a player who has already played. The values are changed behind the game's back,
        // so they are saved explicitly before the host closes.
        using (Start(0))
        {
            StorageController.Progress.Spin = 1;
            StorageController.Progress.HighestLevel = 2;
            StorageController.Instance.SaveAll();
        }
        using var game = Start(5.5);
        Assert.True(game.IsOpen("MissingForNDaysPopup"));
        // The third step of the quest brings a box.
        StorageController.Part<DailyQuestData>().collected = 10 + 20 + 30;
        game.Step(1).Tap("Box 1");
        int carrots = GameHost.Owned(SoftCurrencyType.Carrot);
        TakeAll(game);
        // Looks once a second, so that a window that opened for a short while would be noticed
        // too.
        for (int second = 0; second < 20; second++)
        {
            game.Step(1);
            Assert.Equal("GameUI", UIMainController.Instance.GetAllActiveWindowNameId());
        }
        Assert.Equal(carrots + 4 + 5, GameHost.Game.getCarrots());

        // A rainbow is short, so no window opens by itself while it lasts.
        GameHost.Game.TimedRainbow.AddTime(60);
        game.VisitMachine().Step(3);
        Assert.False(game.IsOpen("DailyBonusPopup"));
        // The minute uses up the rainbow. The window still needs another visit to the machine,
        // because it opens on the return to the map.
        game.Skip(TimeSpan.FromMinutes(1));
        game.VisitMachine();
        Assert.True(game.IsOpen("DailyBonusPopup"));
    }

    [Fact]
    public void Only_one_window_at_a_time_opens_by_itself_even_if_the_server_time_arrives_late()
    {
        using (Start(0))
        {
            StorageController.Progress.Spin = 1;
            StorageController.Progress.HighestLevel = 5;
            // The reward is never sent flying, so it is still pending when the host closes and is
            // what opens LateRewardsPopup on the next start.
            GameHost.Game.AddPendingReward(Goods.Coins, 5000);
        }
        using var game = GameHost.StartOnMap(
            folder,
            settings => settings with { StartTime = settings.StartTime.AddDays(40) },
            () =>
            {
                ResourceManager.GetGeneralSettings().UseServer("http://fair/");
                GameServerAPI.Handler = new MonitoredConnection(new Silence());
            },
            greets: true,
            features: [.. HopreelGame.Features, new News()]
        );
        // The server never answers, so its time is handed over here, after the map has already
        // opened.
        GameServerTimer.UpdateServerTS(App.Clock.UtcMilliseconds);
        // The return gift, if not picked, is offered again only on the next visit. So the other windows get their turn on this one.
        foreach (string window in (string[])["LateRewardsPopup", "MissingForNDaysPopup", "DailyBonusPopup", TestFeature.Window])
        {
            // Each window must be alone above the game, and the six seconds after closing it would
            // give a second one time to appear. Only the visit to the machine lets the next in
            // line open.
            game.Step(2);
            Assert.Equal($"{window}|GameUI", UIMainController.Instance.GetAllActiveWindowNameId());
            game.Press(Key.Escape).Step(6);
            Assert.Equal("GameUI", UIMainController.Instance.GetAllActiveWindowNameId());
            game.VisitMachine();
        }
    }

    [Fact]
    public void Turning_the_clock_forward_and_back_does_not_bring_repeated_return_gifts()
    {
        // Only the first absence, from day 0 to day 5, brings a gift. The later jumps from 1 to 9
        // and from 2 to 14 are longer but follow a clock that was turned back, so they bring none.
        foreach (var (visit, day) in new[] { 0, 5, 0, 5, 1, 9, 2, 14 }.Index())
        {
            using var game = Start(day);
            Assert.Equal(visit == 1, Bonus.ReturnGift != null);
            // Called on the visits without a gift as well. On visit 1 it uses up the gift, which
            // would otherwise be kept and found again on visit 2.
            Bonus.GiveReturnGift("giftbox2_3");
            TakeAll(game);
        }
    }

    /// <summary>
    /// The target is 50 carrots a day and each gift holds 500 coins. Day 0 ends with 70 bet and day
    /// 1 with 50 more, so two gifts wait on day 2, whose own 30 carrots are not enough for a third.
    /// </summary>
    [Fact]
    public void Fifty_carrots_bet_in_a_day_bring_a_gift()
    {
        using var game = Start(0);
        MachineStatistics.Instance.slotMachine.carrotsBet = 49;
        UIMainController.Open<UIDailyBonusPopup>();
        Assert.False(game.Find<Button>("DailyBonus.Take").Interactable);
        MachineStatistics.Instance.slotMachine.carrotsBet = 70;
        UIMainController.Open<UIDailyBonusPopup>();
        // The gifts of two days are kept overnight, and carrots bet on the new day count towards the next one.
        game.Skip(TimeSpan.FromDays(1)).Step(1);
        MachineStatistics.Instance.slotMachine.carrotsBet += 50;
        game.Skip(TimeSpan.FromDays(1)).Step(1);
        MachineStatistics.Instance.slotMachine.carrotsBet += 30;
        game.Tap("DailyBonus.Take");
        TakeAll(game);
        Assert.Equal(1500, GameHost.Game.GetCoins());
        game.Tap("DailyBonus.Take");
        TakeAll(game);
        Assert.Equal(2000, GameHost.Game.GetCoins());
        // The 20 carrots above the target on day 0 are not carried over: only the 30 of the
        // present day count.
        Assert.Equal((30, false), (Bonus.TargetProgress, Bonus.IsTargetGiftReady));
        MachineStatistics.Instance.slotMachine.carrotsBet += 20;
        // 30 + 20 reach the target exactly. The second call must not pay again, so the balance
        // grows by 500 and not 1000.
        Bonus.GiveTargetGift();
        Bonus.GiveTargetGift();
        TakeAll(game);
        Assert.Equal((2500, true), (GameHost.Game.GetCoins(), Bonus.HasTakenAllTargetGifts));
        game.Skip(TimeSpan.FromDays(1)).Step();
        Assert.Equal((0, false), (Bonus.TargetProgress, Bonus.HasTakenAllTargetGifts));
    }

    [Fact]
    public void The_daily_window_mentions_a_missed_day_and_comes_back_while_another_gift_waits_in_it()
    {
        // Boxes are taken on days 0 and 1 and the next visit is on day 3, so day 2 is the one
        // missed.
        foreach (int day in (int[])[0, 1])
        {
            using var before = Start(day);
            Bonus.ApplyReward();
            TakeAll(before);
        }
        using var game = Start(3);
        MachineStatistics.Instance.slotMachine.carrotsBet = DailyBonusController.TargetCarrots;
        UIMainController.Open<UIDailyBonusPopup>();
        Assert.Equal("DailyBonus.Missed", game.Step(1).Find<Caption>("DailyBonus.Tap").Key);
        game.Tap("Box").Step(1);
        TakeAll(game);
        // The box is gone but the gift for bet carrots still waits, so the window returns; once
        // that is taken too, it stays closed.
        Assert.True(game.IsOpen("DailyBonusPopup"));
        game.Step(1).Tap("DailyBonus.Take").Step(4);
        Assert.False(game.IsOpen("DailyBonusPopup"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void The_open_daily_window_goes_back_to_the_first_box_at_midnight_if_the_player_has_not_opened_the_last_one()
    {
        using var game = Start(0);
        Bonus.ApplyReward();
        TakeAll(game);
        game.Skip(TimeSpan.FromDays(1)).Step();
        UIMainController.Open<UIDailyBonusPopup>();
        game.Step(1);
        // Box 2 waits on day 1 and nothing has been missed yet. It is left unopened, so the next
        // midnight breaks the chain while the window is open.
        Assert.Equal("DailyBonus.Tap", game.Find<Caption>("DailyBonus.Tap").Key);
        game.Skip(TimeSpan.FromDays(1)).Step();
        Assert.Equal("DailyBonus.Missed", game.Find<Caption>("DailyBonus.Tap").Key);
    }

    [Fact]
    public void The_open_daily_window_counts_the_carrots_anew_at_midnight()
    {
        using var game = Start(0);
        MachineStatistics.Instance.OnBet(20, manual: true);
        UIMainController.Open<UIDailyBonusPopup>();
        Assert.Equal("20 / 50", Shown());
        game.Skip(TimeSpan.FromDays(1)).Step();
        Assert.Equal("0 / 50", Shown());

        // Looks the bar up on each call, so the second assert reads what the window shows after
        // midnight.
        string Shown() => game.Window("DailyBonusPopup")!.GetInChildren<KitBar>()!.Words.Text;
    }

    /// <summary>Opens a window by itself once the map has been quiet for a moment and no other such window was shown.</summary>
    sealed class News : TestFeature
    {
        public override void QueueAnnouncements() => InvokeHelper.Invoke(Open, UIGameWindow.WaitUntilMayInterrupt(.8f));
    }

    /// <summary>A game server that never answers.</summary>
    sealed class Silence : HttpMessageHandler
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            await MonitoredConnection.HoldBack(request, Task.Delay(Timeout.Infinite));
            return new();
        }
    }
}

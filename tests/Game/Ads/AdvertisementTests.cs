/*
 * Plays advertising acts in a simulated game whose clock the tests move by hand. Many tests call
 * Start, which opens the slot machine, then tap through an act and compare balances, counts and
 * waiting times; those about the acts of the day begin on the map instead. Where a game is given
 * the test's folder, a second start there, or in a copy made by CopyAfterKill, shows what was
 * saved. Settings and progress are reached through static members, so the tests start their game
 * before they change them.
 */
using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Ads;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.MiniGames;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Game.Slot.View;

namespace Hopreel.Tests.Game.Ads;

public sealed class AdvertisementTests : FolderTest
{
    const PlayType Machine = PlayType.OnFreeCarrotOnSlotMachine;

    static AdvertisementManager Ads => AdvertisementManager.Instance;

    // Opens the slot machine. The player has 5 carrots, or what the given data folder says.
    GameHost Start(double minute = 0, string? data = null)
    {
        // The minute moves the start away from the usual start time, so that a second run can
        // begin later, or earlier, than the first.
        var game = GameHost.StartOnMap(data ?? folder, settings => settings with { StartTime = settings.StartTime.AddMinutes(minute) });
        // With a given data folder the balance is left alone, because the test wants to see what
        // the earlier run saved.
        if (data == null)
            GameHost.Game.SetCurrency(5, SoftCurrencyType.Carrot);
        UIMainController.Open<UISlotMachinePopup>();
        game.Step(1);
        return game;
    }

    [Fact]
    public void Acts_are_always_offered_without_carrots_and_every_five_minutes_with_few_carrots()
    {
        // A player without carrots can watch twice in a row with no waiting time between the acts;
        // each act brings the balance from 0 to 5.
        using var game = Start();
        for (int times = 0; times < 2; times++)
        {
            GameHost.Game.SetCurrency(0, SoftCurrencyType.Carrot);
            game.Tap("Spin").Step(1);
            game.Tap("AskAds.Watch").Step(12);
            Assert.False(game.IsOpen("AskAdsPopup"));
            Assert.Equal(5, GameHost.Game.getCarrots());
        }
        GameHost.Game.SetCurrency(2, SoftCurrencyType.Carrot);
        game.Step();
        game.Tap("FreeCarrots.Tag").Step(12);
        // The second tap comes too soon after the first act and must give nothing: 2 + 5 stays 7.
        game.Tap("FreeCarrots.Tag").Step(12);
        Assert.Equal(7, GameHost.Game.getCarrots());
        for (int i = 0; i < 2; i++)
        {
            // After the first five minutes an act makes 7 + 5 = 12. After the next five the
            // balance stays at 12, because a player with that many carrots is no longer offered an
            // act.
            game.Skip(TimeSpan.FromMinutes(5)).Step();
            game.Tap("FreeCarrots.Tag").Step(12);
            Assert.Equal(12, GameHost.Game.getCarrots());
        }
        Assert.Equal("", string.Join('\n', game.Errors));
    }

    [Fact]
    public void Carrots_from_an_act_pay_for_a_spin_while_they_still_fly_to_their_counter()
    {
        using var game = Start();
        GameHost.Game.SetCurrency(0, SoftCurrencyType.Carrot);
        game.Step().Tap("FreeCarrots.Tag").Step();
        game.StepUntil(() => !Ads.IsShowing).Tap("Spin").Step(1);
        // The act gives 5 carrots and the spin takes 1, which leaves 4. If the spin looked at the
        // counter's display instead of the balance, it would open the window that asks players
        // without carrots to watch an act.
        Assert.Equal((false, 4), (game.IsOpen("AskAdsPopup"), GameHost.Game.getCarrots()));
    }

    /// <summary>
    /// How the act is interrupted. Kill and Quit both continue in a second game on a copy of the
    /// data folder; Quit disposes the first game before the copy is made, while Kill copies the
    /// files with that game still undisposed.
    /// </summary>
    public enum Ending
    {
        Wait,
        Leave,
        Escape,
        Minimise,
        Kill,
        Quit,
    }

    [Theory]
    [InlineData(Ending.Wait, 0)]
    [InlineData(Ending.Leave, 7)]
    [InlineData(Ending.Escape, 7)]
    [InlineData(Ending.Minimise, 3)]
    [InlineData(Ending.Kill, 3)]
    [InlineData(Ending.Quit, 3)]
    [InlineData(Ending.Kill, 10)] // the carrots are still on their way to the counter
    public void An_act_gives_its_reward_once_however_it_ends(Ending ending, float after)
    {
        // Not a using declaration, because the variable may later hold the second game. The last
        // line of the test disposes whichever game it holds then.
        var game = Start();
        game.Tap("FreeCarrots.Tag");
        // An act is already showing, so this second request must be ignored. If its reward were
        // paid as well, the player would end with 110 carrots instead of 10.
        Ads.Show(Machine, () => GameHost.Game.AddRewardCarrots(100, ignoreSave: false));
        game.Step(after);
        if (ending == Ending.Leave)
            game.Tap("Leave");
        if (ending == Ending.Escape)
            game.Press(Key.Escape);
        if (ending == Ending.Minimise)
            game.Minimise().Restore();
        if (ending == Ending.Quit)
            game.Dispose();
        // The new game starts a minute later on the copied data and gets no carrots from Start, so
        // the balance checked below must come from the save.
        if (ending is Ending.Kill or Ending.Quit)
            game = Start(minute: 1, CopyAfterKill(folder));
        // Long enough for an act that still runs to end and for its carrots to reach the counter.
        game.Step(13);
        Assert.Equal("", string.Join('\n', game.Errors));
        // 5 carrots from Start and 5 from the act. A lost reward would leave 5, one that is paid
        // again after the restart 15.
        Assert.Equal(10, GameHost.Game.getCarrots());
        Assert.True(game.IsOpen("SlotMachinePopup"));
        // The game is visible and audible again. Only the map, which the machine covers, stays hidden.
        Assert.Single(App.Root.Children, static layer => layer.Opacity < 1);
        Assert.Equal(1, AudioManager.Instance.SetADVolume);
        // However it ended, the act counts as watched: the next one is not available yet, and is
        // at most five minutes away.
        Assert.InRange(Ads.SecondsUntilAct(Machine)!.Value, 1, 300);
        game.Dispose();
    }

    [Theory]
    [InlineData(1)]
    [InlineData(20)]
    public void Acts_are_available_even_if_the_clock_was_years_ahead_at_the_first_start(int years)
    {
        // This run saves the time of its act in the far future. The second start, in the same
        // folder but at the usual time, must not wait until that time comes.
        using (var game = Start(minute: years * 365.0 * 24 * 60))
        {
            game.Tap("FreeCarrots.Tag").Step(12);
            Assert.Equal("", string.Join('\n', game.Errors));
        }
        // The player waits no longer than after any other act.
        using (Start())
            Assert.InRange(Ads.SecondsUntilAct(Machine)!.Value, 0, 300);
    }

    [Fact]
    public void If_no_act_is_available_a_message_appears_and_the_player_can_try_again()
    {
        using var game = Start();
        var settings = ResourceManager.GetSettings<AdvertisementSettings>();
        // While this is set, the tap brings a message that has to be accepted. The failed attempt
        // must not start the waiting time, or the second tap would give nothing and the balance
        // would stay at 5.
        settings.actsFail = true;
        game.Tap("FreeCarrots.Tag").Step(1);
        game.Tap("Accept").Step(1);
        settings.actsFail = false;
        game.Tap("FreeCarrots.Tag").Step(12);
        Assert.Equal(10, GameHost.Game.getCarrots());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Three_acts_a_day_give_three_gifts_even_if_the_window_is_closed(bool closes)
    {
        using var game = GameHost.StartOnMap();
        var told = new List<string>();
        GiftPack.Given += (pack, _) => told.Add(pack.Name);
        StorageController.Progress.Spin = 1;
        for (int day = 1; day <= 2; day++)
        {
            // The fourth round checks that nothing more can be had that day: the icon has no
            // badge, the bar stays at 3 / 3, and tapping the button changes neither the balances
            // nor the number of offered acts.
            for (int act = 1; act <= 4; act++)
            {
                game.Step(1);
                // The badge counts the acts that are left, but shows an exclamation mark for the
                // last one.
                Assert.Equal(new[] { "3", "2", "!", null }[act - 1], game.Find<MapIcon>("HUD.Icon.DailyAd").Badge.GetInChildren<Label>()?.Text);
                var window = UIMainController.Open<UIDailyRewardsWithWatchingAdsPopup>();
                game.Step(1);
                Assert.Equal($"{act - 1} / 3", window.GetInChildren<KitBar>()!.Words.Text);
                game.Tap("DailyAds.Watch").Step(11);
                if (closes)
                    game.Press(Key.Escape);
                // Repeated taps, half a second apart, take the player through the gift box until
                // the map is free again. In the fourth round there is no box, and the taps must do
                // no harm.
                for (int i = 0; i < 10; i++)
                    game.TapAt(new(0, -690)).Step(.5f);
                game.Skip(TimeSpan.FromMinutes(1));
            }
            // The three gifts of a day add up to 750 coins and 15 carrots, on top of the 1000
            // coins and 50 carrots of a new player. After the second day that makes 2500 and 80.
            Assert.Equal((1000 + day * 750, 50 + day * 15), (GameHost.Game.GetCoins(), GameHost.Game.getCarrots()));
            // This count runs on over the days, unlike the bar in the window, which starts again
            // each day.
            Assert.Equal(day * 3, StorageController.Part<AdvertisementData>().Of(PlayType.OnMapSceneDailyAds).offered);
            game.Skip(TimeSpan.FromDays(1)).Step();
        }
        // The pack "UnfinishedAct", for players whose game ends during an act, is never reported as given.
        Assert.Equal(["DailyAct1", "DailyAct2", "DailyAct3", "DailyAct1", "DailyAct2", "DailyAct3"], told);
        Assert.Equal("", string.Join('\n', game.Errors));
    }

    [Fact]
    public void The_gift_for_an_act_of_the_day_is_not_lost_if_the_game_is_killed_before_it_is_shown()
    {
        using var game = GameHost.StartOnMap(folder);
        UIMainController.Open<UIDailyRewardsWithWatchingAdsPopup>();
        // Stops just after the act has ended. The next line makes sure that the gift box has not
        // opened yet, so that the copy is taken in the gap between the act and its gift.
        game.Step(1).Tap("DailyAds.Watch").Step(1).StepUntil(() => !Ads.IsShowing).Step();
        Assert.False(game.IsOpen("OpenGiftBoxPopup"));
        using var next = GameHost.StartOnMap(CopyAfterKill(folder));
        // The first gift of the day holds 5 carrots, so 50 become 55. The act counts too;
        // otherwise the player could have the same gift again.
        Assert.Equal((55, 1), (GameHost.Owned(SoftCurrencyType.Carrot), Ads.CountToday(PlayType.OnMapSceneDailyAds)));
    }

    [Fact]
    public void The_third_act_of_a_day_gives_the_third_gift_even_if_midnight_passes_during_it()
    {
        using var game = GameHost.StartOnMap();
        UIMainController.Open<UIDailyRewardsWithWatchingAdsPopup>();
        for (int act = 1; act <= 3; act++)
        {
            // Before the third act the clock jumps to three seconds before local midnight. One
            // second passes before the tap, so the day changes about two seconds into the act.
            game.Skip(act < 3 ? TimeSpan.FromMinutes(1) : App.Clock.LocalTime.Date.AddDays(1).AddSeconds(-3) - App.Clock.LocalTime).Step(1);
            game.Tap("DailyAds.Watch").Step(11);
            for (int i = 0; i < 10; i++)
                game.TapAt(new(0, -690)).Step(.5f);
        }
        // The same total as for three acts within one day: 1000 + 750 coins and 50 + 15 carrots.
        // Had the third act been taken for the first of the new day, its gift would be a different
        // one.
        Assert.Equal((1750, 65), (GameHost.Game.GetCoins(), GameHost.Game.getCarrots()));
        // A new day has begun, with no act watched yet.
        Assert.Equal((0, false), (Ads.CountToday(PlayType.OnMapSceneDailyAds), game.IsOpen("DailyRewardsWithWatchingAds")));
    }

    [Fact]
    public void The_open_window_for_the_acts_of_the_day_starts_again_at_midnight()
    {
        using var game = GameHost.StartOnMap();
        // The reward does nothing, because here it matters only that the act is counted.
        Ads.Show(PlayType.OnMapSceneDailyAds, () => { });
        game.Step(11);
        var bar = UIMainController.Open<UIDailyRewardsWithWatchingAdsPopup>().GetInChildren<KitBar>()!;
        game.Step(1);
        Assert.Equal("1 / 3", bar.Words.Text);
        // The window stays open and nothing is tapped, so the bar has to notice the new day by
        // itself.
        game.Skip(TimeSpan.FromDays(1)).Step();
        Assert.Equal("0 / 3", bar.Words.Text);
    }

    [Fact]
    public void Every_act_plays_to_its_end_without_errors()
    {
        using var game = GameHost.StartOnMap();
        foreach (string name in AdsFeature.Acts)
        {
            // Builds each act directly from its template instead of through the manager, so that
            // the test covers the whole list and not just the act that the manager would show.
            var act = App.Root.Add(App.Templates.Build(name)!);
            game.Step(9);
            act.Destroy();
        }
        Assert.Equal("", string.Join('\n', game.Errors));
    }

    /// <summary>
    /// The first row meets all conditions. Each other row breaks one of them: too few mini-games,
    /// too few spins, a player on the first day, or a player who has bought something.
    /// </summary>
    [Theory]
    [InlineData(3, 30, 1, false, true)]
    [InlineData(2, 30, 1, false, false)]
    [InlineData(3, 29, 1, false, false)]
    [InlineData(3, 30, 0, false, false)]
    [InlineData(3, 30, 1, true, false)]
    public void An_act_starts_by_itself_after_some_mini_games_but_not_for_new_or_paying_players(int miniGames, int spins, int days, bool hasBought, bool comes)
    {
        using var game = Start();
        var history = StorageController.Part<IAPData>().IAPHistory;
        history._firstLaunchUnixTime -= days * DateTimeUtils.SECONDS_IN_DAY;
        if (hasBought)
            history.AddNewPurchase("coins", 2.99f, offerVersion: 0);
        StorageController.Progress.Spin = spins;
        // The player has seen another act while the clock was ahead.
        StorageController.Part<AdvertisementData>().Of(PlayType.OnBankShop).time = DateTimeUtils.GetCurrentTime() + DateTimeUtils.SECONDS_IN_DAY;
        var given = new List<string>();
        GiftPack.Given += (pack, _) => given.Add(pack.Name);
        // Lets enough time pass since the start of the game, so that a missing act can be
        // explained only by the conditions in the rows.
        game.App.Step(1000);
        PlayMiniGames(miniGames);
        Assert.Equal(comes, game.Find("Act.Interlude") != null);
        game.Step(8);
        Assert.Equal(comes ? 1 : 0, Ads.CountToday(PlayType.ILLevelComplete));
        Assert.Equal(comes ? ["AdsGifts"] : [], given);
        Assert.Null(game.Find("Act.Interlude"));
        if (!comes)
            return;
        // The next act needs three more mini-games. The first of them counts although it is too early for an act.
        PlayMiniGames(1);
        game.App.Step(1000);
        PlayMiniGames(1);
        Assert.False(Ads.IsShowing);
        // This would be the third mini-game since the last act, but the two settings together hold
        // the act back.
        var settings = ResourceManager.GetGeneralSettings();
        (settings._enableGodFinger, settings._disableAdIL) = (true, true);
        PlayMiniGames(1);
        Assert.False(Ads.IsShowing);
        // The other setting stays on, and the act comes with the next mini-game. So _disableAdIL
        // has no effect without _enableGodFinger, and a held-back act is not forgotten.
        settings._enableGodFinger = false;
        PlayMiniGames(1);
        Assert.True(Ads.IsShowing);

        // Plays no real mini-game, but raises the events with which the machine's body leaves and
        // returns around one. An act starts a while after the return, hence the longer step at the
        // end.
        void PlayMiniGames(int count)
        {
            for (int i = 0; i < count; i++)
            {
                GameHost.Game.InvokeSlotMachineBodyChanged(false);
                game.Step(1);
                GameHost.Game.InvokeSlotMachineBodyChanged(true);
                game.Step(7);
            }
        }
    }

    [Theory]
    [InlineData(1, 5)] // the free spin is still running
    [InlineData(0, .5f)] // the spin has ended, and the player is about to start the next one
    public void No_act_starts_by_itself_if_the_player_has_spun_since_the_mini_game(int freeSpins, float pause)
    {
        using var game = Start();
        StorageController.Part<IAPData>().IAPHistory._firstLaunchUnixTime -= DateTimeUtils.SECONDS_IN_DAY;
        StorageController.Progress.Spin = MachineStatistics.Instance.slotMachine.spin = 30;
        // One mini-game is now enough for an act, so the spin alone can be what prevents it.
        RemoteConfig.Current.RT_IL_LEVELCOMPLETE_INTERVAL = 1;
        game.App.Step(1000);
        var slot = SlotController.Instance;
        // With an empty pay table no spin wins, so no real mini-game can begin and disturb the
        // test.
        slot.settings.payTable = [];
        GameHost.Game.InvokeSlotMachineBodyChanged(false);
        game.Step(1);
        GameHost.Game.InvokeSlotMachineBodyChanged(true);
        slot.controls.AddFreeSpins(freeSpins);
        // The two steps add up to 7 seconds, the time that the test above gives an act to start: 5
        // + 2, or 0.5 + 6.5.
        game.Step(pause).Tap("Spin").Step(7 - pause);
        // In the second row the reels have stopped again, so the act stays away because of the
        // spin that was made, not because one is running.
        Assert.Equal((freeSpins > 0, false), (slot.ReelsSpin, Ads.IsShowing));
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(2, true)]
    public void Remote_config_can_enable_acts_on_leaving_the_machine_and_without_carrots(int interval, bool comes)
    {
        using var game = Start();
        StorageController.Part<IAPData>().IAPHistory._firstLaunchUnixTime -= DateTimeUtils.SECONDS_IN_DAY;
        StorageController.Progress.Spin = 30;
        // The interval says at which break an act comes. With 2 the first break passes without one
        // and the second brings it; 0 turns these acts off.
        RemoteConfig.Current.RT_IL_LevelQuit_INTERVAL = RemoteConfig.Current.RT_IL_OutOfMove_INTERVAL = interval;
        GameHost.Game.SetCurrency(0, SoftCurrencyType.Carrot);
        void Check(Action takeBreak)
        {
            game.App.Step(1000);
            for (int i = 1; i <= 2; i++)
            {
                takeBreak();
                game.Step(8);
                Assert.Equal(comes && i == interval, Ads.IsShowing);
            }
            // Lets the act of the second break end, so that the next kind of break starts without
            // one on the screen.
            game.Step(8);
        }
        // Without carrots, the spin opens the window that offers an act. Closing it is the break.
        Check(() => game.Tap("Spin").Step(1).Tap(PopupPanel.CloseName));
        Check(() =>
        {
            // An earlier round may have left the machine, so the player goes back in before
            // leaving with Escape.
            if (!game.IsOpen("SlotMachinePopup"))
                game.Choose("Booth");
            game.Press(Key.Escape);
        });
        Assert.Equal("", string.Join('\n', game.Errors));
    }

    /// <summary>
    /// An act opens the candy machine for a player without hearts. The hat takes an act even from a
    /// player with 5 hearts, and all 5 are left.
    /// </summary>
    [Theory]
    [InlineData(Symbols.Attack, 0, 0)]
    [InlineData(Symbols.Raid, 5, 5)]
    public void The_missed_top_prize_of_a_mini_game_can_be_had_by_watching_an_act(Symbols symbol, int hearts, int left) =>
        TakeMissed(symbol, hearts, left, seconds: 10.5f);

    /// <summary>
    /// A heart opens the candy machine at once, without an act. During unlimited lives it costs
    /// nothing, even for a player with 0 hearts.
    /// </summary>
    [Theory]
    [InlineData(5, false, 4)]
    [InlineData(0, true, 0)]
    [InlineData(5, true, 5)]
    public void A_missed_candy_machine_can_be_opened_for_a_heart(int hearts, bool isEndless, int left) =>
        TakeMissed(Symbols.Attack, hearts, left, seconds: 1, isEndless);

    [Theory]
    [InlineData(0, 0, false)]
    [InlineData(5, 4, true)]
    public void A_missed_candy_machine_costs_a_heart_if_unlimited_lives_end_before_the_player_decides(int hearts, int left, bool opens)
    {
        using var game = Start();
        StorageController.Progress.Hearts = hearts;
        GameHost.Game.UseInfinityLives(60);
        var (_, _, missed) = PlayMiniGame(game, Symbols.Attack);
        // The offer was made while lives were unlimited, but they run out before the tap. The
        // price has to be worked out at the tap: 5 hearts become 4, and with 0 hearts the coins
        // stay as they are.
        game.Skip(TimeSpan.FromMinutes(1)).Step();
        int before = GameHost.Owned(SoftCurrencyType.Coins);
        game.Tap("Missed").Step();
        Assert.Equal((before + (opens ? missed : 0), left), (GameHost.Owned(SoftCurrencyType.Coins), GameHost.Game.GetHearts()));
    }

    [Theory]
    [InlineData(Symbols.Raid)]
    [InlineData(Symbols.Attack)]
    public void A_player_who_found_the_top_prize_gets_no_offer(Symbols symbol)
    {
        using var game = Start();
        PlayMiniGame(game, symbol, findsTopPrize: true);
        Assert.Null(game.Find("Missed"));
    }

    [Theory]
    [InlineData(Symbols.Raid)]
    [InlineData(Symbols.Attack)]
    public void The_offer_for_a_missed_prize_is_explained_once_and_waits_for_the_player_except_during_automatic_spins(Symbols symbol)
    {
        using var game = Start();
        bool IsExplained(SLMiniGamePopup window) => window.GetInChildren<BubbleTip>() != null;
        var (_, window, _) = PlayMiniGame(game, symbol);
        Assert.Equal((true, true), (game.Find("Missed") != null, IsExplained(window)));
        // A full minute without a tap must not close the window, since the player has not decided
        // yet.
        game.Step(60);
        Assert.True(window.IsWindowVisible());
        game.Tap("Continue").Step(1);
        Assert.False(window.IsWindowVisible());
        PlayMiniGame(game, symbol);
        // The offer comes again, but without its explanation, which the player has seen. Tapping
        // the figure brings the explanation back and takes nothing.
        Assert.Equal((true, false), (game.Find("Missed") != null, IsExplained(window)));
        // The player taps the hat or the candy machine itself instead of the button beside it.
        game.Tap("MissedFigure").Step(1);
        Assert.Equal((true, true), (window.IsWindowVisible(), IsExplained(window)));
        game.Tap("Continue").Step(1);

        // During automatic spins nobody may be there to tap, so the window closes by itself, but
        // leaves the offer up for more than 5 seconds first.
        SlotController.Instance.controls.SetAutoSpinsMode();
        PlayMiniGame(game, symbol);
        game.Step(5);
        Assert.NotNull(game.Find("Missed"));
        game.Step(5);
        Assert.False(window.IsWindowVisible());
    }

    void TakeMissed(Symbols symbol, int hearts, int left, float seconds, bool isEndless = false)
    {
        using var game = Start();
        StorageController.Progress.Hearts = hearts;
        if (isEndless)
            GameHost.Game.UseInfinityLives(3600);
        var (before, window, _) = PlayMiniGame(game, symbol);
        // The caller chooses the time so that the prize has just been opened: 10.5 seconds include
        // an act, 1 second is enough when a heart pays.
        game.Tap("Missed").Step(seconds);
        Assert.False(Ads.IsShowing);
        Assert.True(window.IsWindowVisible());
        game.Step(5);
        Assert.False(window.IsWindowVisible());
        // The balance was read before the first pick, so WonAmount has to cover both the picks and
        // the missed prize.
        Assert.Equal(before + window.WonAmount, GameHost.Game.GetCurrency(symbol == Symbols.Attack ? SoftCurrencyType.Coins : SoftCurrencyType.Carrot));
        Assert.Equal(left, GameHost.Game.GetHearts());
    }

    // Plays a mini-game in which the top prize stays hidden, unless findsTopPrize. Returns what the player had before, the window, and the top prize.
    static (int Before, SLMiniGamePopup Window, int Missed) PlayMiniGame(GameHost game, Symbols symbol, bool findsTopPrize = false)
    {
        var (figure, amounts) = symbol == Symbols.Attack ? ("Machine", new[] { 0, 100, 300, 800 }) : ("Rabbit", [5, 10, 20]);
        // Known amounts that all differ let the test find the button of an amount by its position
        // among the hidden ones.
        SlotMachineSettings.Default.attackPrices = SlotMachineSettings.Default.raidCarrots = [.. amounts];
        var line = new WonLine(new(SlotMachineSettings.Default, symbol));
        int[] hidden = line.Prize.HiddenAmounts;
        int before = GameHost.Game.GetCurrency(line.Prize.Goods.Currency!.Value);
        SLMiniGamePopup window = symbol == Symbols.Attack ? UIMainController.Window<SLAttackPopup>() : UIMainController.Window<SLRaidPopup>();
        window.SetData(line, null);
        window.OpenWindow();
        game.Step(1);
        // Nothing is left of an earlier mini-game.
        Assert.Null(game.Find("Missed"));
        Assert.All(hidden.Select((_, number) => game.Find<Button>($"{figure} {number}")), button => Assert.True(button.Interactable));
        // Taps the smallest amounts first, or the largest if the top prize is to be found. With
        // two picks from 0, 100, 300 and 800 that would be 0 and 100, or 800 and 300.
        foreach (int amount in hidden.OrderBy(amount => findsTopPrize ? -amount : amount).Take(line.Prize.PickCount))
            game.Tap($"{figure} {Array.IndexOf(hidden, amount)}").Step(1);
        game.Step(2.5f);
        // Both lists of amounts ascend, so the last one is the top prize: 800 coins or 20 carrots.
        return (before, window, amounts[^1]);
    }

    [Theory]
    [InlineData(30, false, true)]
    [InlineData(29, false, false)]
    [InlineData(30, true, false)]
    public void The_banner_for_acts_appears_only_to_experienced_players_without_purchases(int spins, bool hasBought, bool comes)
    {
        using var game = GameHost.StartOnMap(greets: true);
        StorageController.Progress.Spin = spins;
        if (hasBought)
            StorageController.Part<IAPData>().IAPHistory.AddNewPurchase("coins", 2.99f, offerVersion: 0);
        // The banner waits for players who go to the slot machine at once.
        game.Choose("Booth").Step(20).Press(Key.Escape).Step(6);
        Assert.Equal(comes, game.Find("Banner") != null);
        if (comes)
            game.Choose("Banner");
        Assert.Equal(comes, game.IsOpen("DailyRewardsWithWatchingAds"));
        // The banner does not appear again on the same day.
        game.Press(Key.Escape).Step(20);
        // Asks for the banner directly, so its absence is not just a matter of waiting longer.
        Ads.ShowBanner();
        Assert.Null(game.Step().Find("Banner"));
    }
}

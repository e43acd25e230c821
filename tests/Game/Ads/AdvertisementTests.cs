using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Ads;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.MiniGames;
using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.View;

namespace Hopreel.Tests.Game.Ads;

public sealed class AdvertisementTests : FolderTest
{
    const PlayType Machine = PlayType.OnFreeCarrotOnSlotMachine;

    static AdvertisementManager Ads => AdvertisementManager.Instance!;

    // With few carrots, or what the player had before.
    GameHost Start(double minute = 0, string? data = null)
    {
        var game = GameHost.StartOnMap(data ?? folder, settings => settings with { Start = settings.Start.AddMinutes(minute) });
        if (data == null) GameHost.Game.SetCurrency(5, SoftCurrencyType.Carrot);
        UIMainController.Open<UISlotMachinePopup>();
        game.Step(1);
        return game;
    }

    [Fact]
    public void An_empty_purse_is_always_offered_an_act_a_light_one_every_five_minutes_and_no_other()
    {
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
        game.Tap("FreeCarrots.Tag").Step(12);
        Assert.Equal(7, GameHost.Game.getCarrots());
        for (int i = 0; i < 2; i++)
        {
            game.Skip(TimeSpan.FromMinutes(5)).Step();
            game.Tap("FreeCarrots.Tag").Step(12);
            Assert.Equal(12, GameHost.Game.getCarrots());
        }
        Assert.Equal("", string.Join('\n', game.Errors));
    }

    public enum Ending { Wait, Leave, Escape, Minimise, Kill, Quit }

    [Theory]
    [InlineData(Ending.Wait, 0)]
    [InlineData(Ending.Leave, 7)]
    [InlineData(Ending.Escape, 7)]
    [InlineData(Ending.Minimise, 3)]
    [InlineData(Ending.Kill, 3)]
    [InlineData(Ending.Quit, 3)]
    [InlineData(Ending.Kill, 10)]       // the carrots are flying
    public void An_act_pays_once_however_it_ends(Ending ending, float after)
    {
        var game = Start();
        game.Tap("FreeCarrots.Tag");
        Ads.Show(Machine, () => GameHost.Game.AddRewardCarrots(100, ignoreSave: false));
        game.Step(after);
        if (ending == Ending.Leave) game.Tap("Leave");
        if (ending == Ending.Escape) game.Press(Key.Escape);
        if (ending == Ending.Minimise) game.Minimise().Restore();
        if (ending == Ending.Quit) game.Dispose();
        if (ending is Ending.Kill or Ending.Quit) game = Start(minute: 1, LeftIn(folder));
        game.Step(13);
        Assert.Equal("", string.Join('\n', game.Errors));
        Assert.Equal(10, GameHost.Game.getCarrots());
        Assert.True(game.IsOpen("SlotMachinePopup"));
        Assert.InRange(Ads.SecondsLeft(Machine)!.Value, 1, 300);
        game.Dispose();
    }

    [Theory]
    [InlineData(1)]
    [InlineData(20)]
    public void A_clock_that_was_ahead_at_the_first_start_keeps_no_act_away(int years)
    {
        using (var game = Start(minute: years * 365.0 * 24 * 60)) Assert.Equal("", string.Join('\n', game.Errors));
        using (Start()) Assert.Equal(0, Ads.SecondsLeft(Machine));
    }

    [Fact]
    public void Without_an_act_there_is_a_word_and_another_try()
    {
        using var game = Start();
        var settings = ResourceManager.GetSettings<AdvertisementSettings>();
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
    public void Three_acts_a_day_bring_three_gifts_also_to_whoever_closes_the_window(bool closes)
    {
        using var game = GameHost.StartOnMap();
        var told = new List<string>();
        GiftPack.Given += (pack, _) => told.Add(pack.Name);
        StorageController.Progress.Spin = 1;
        for (int day = 1; day <= 2; day++)
        {
            for (int act = 1; act <= 4; act++)
            {
                game.Step(1);
                Assert.Equal(new[] { "3", "2", "!", null }[act - 1], game.Find<MapIcon>("HUD.Icon.DailyAd").Badge.GetBelow<Label>()?.Text);
                var window = UIMainController.Open<UIDailyRewardsWithWatchingAdsPopup>();
                game.Step(1);
                Assert.Equal($"{act - 1} / 3", window.GetBelow<KitBar>()!.Words.Text);
                game.Tap("DailyAds.Watch").Step(11);
                if (closes) game.Press(Key.Escape);
                for (int i = 0; i < 10; i++) game.TapAt(new(0, -690)).Step(.5f);
                game.Skip(TimeSpan.FromMinutes(1));
            }
            Assert.Equal((1000 + day * 750, 50 + day * 15), (GameHost.Game.GetCoins(), GameHost.Game.getCarrots()));
            game.Skip(TimeSpan.FromDays(1)).Step();
        }
        // What is there for who is torn out of an act nobody has got.
        Assert.Equal(["DailyAct1", "DailyAct2", "DailyAct3", "DailyAct1", "DailyAct2", "DailyAct3"], told);
        Assert.Equal("", string.Join('\n', game.Errors));
    }

    [Fact]
    public void The_third_act_of_a_day_brings_the_third_gift_also_when_midnight_passes_in_it()
    {
        using var game = GameHost.StartOnMap();
        UIMainController.Open<UIDailyRewardsWithWatchingAdsPopup>();
        for (int act = 1; act <= 3; act++)
        {
            game.Skip(act < 3 ? TimeSpan.FromMinutes(1) : App.Clock.Local.Date.AddDays(1).AddSeconds(-3) - App.Clock.Local).Step(1);
            game.Tap("DailyAds.Watch").Step(11);
            for (int i = 0; i < 10; i++) game.TapAt(new(0, -690)).Step(.5f);
        }
        Assert.Equal((1750, 65), (GameHost.Game.GetCoins(), GameHost.Game.getCarrots()));
        // Another day has begun.
        Assert.Equal((0, false), (Ads.CountToday(PlayType.OnMapSceneDailyAds), game.IsOpen("DailyRewardsWithWatchingAds")));
    }

    [Fact]
    public void Every_act_plays_to_its_end()
    {
        using var game = GameHost.StartOnMap();
        foreach (string name in AdsFeature.Acts)
        {
            var act = App.Root.Add(App.Templates.Build(name)!);
            game.Step(9);
            act.Destroy();
        }
        Assert.Equal("", string.Join('\n', game.Errors));
    }

    [Theory]
    [InlineData(3, 30, 1, false, true)]
    [InlineData(2, 30, 1, false, false)]
    [InlineData(3, 29, 1, false, false)]
    [InlineData(3, 30, 0, false, false)]
    [InlineData(3, 30, 1, true, false)]
    public void An_act_comes_by_itself_only_now_and_then_and_never_to_newcomers_or_buyers(int miniGames, int spins, int days, bool hasBought, bool comes)
    {
        using var game = Start();
        var history = StorageController.Part<IAPData>().IAPHistory;
        history._firstLaunchUnixTime -= days * DateTimeUtils.SECONDS_IN_DAY;
        if (hasBought) history.AddNewPurchase("coins", 2.99f, offerVersion: 0);
        StorageController.Progress.Spin = spins;
        game.App.Step(1000);
        for (int i = 0; i < miniGames; i++)
        {
            GameHost.Game.InvokeSlotMachineBodyChanged(false);
            game.Step(1);
            GameHost.Game.InvokeSlotMachineBodyChanged(true);
            game.Step(7);
        }
        Assert.Equal(comes, game.Find("Act.Interlude") != null);
        game.Step(8);
        Assert.Equal(comes ? 1 : 0, Ads.CountToday(PlayType.ILLevelComplete));
        Assert.Null(game.Find("Act.Interlude"));
    }

    [Theory]
    [InlineData(0, false)]
    [InlineData(2, true)]
    public void From_afar_acts_can_be_let_in_after_the_machine_and_with_an_empty_purse(int interval, bool comes)
    {
        using var game = Start();
        StorageController.Part<IAPData>().IAPHistory._firstLaunchUnixTime -= DateTimeUtils.SECONDS_IN_DAY;
        StorageController.Progress.Spin = 30;
        RemoteConfig.Current.RT_IL_LevelQuit_INTERVAL = RemoteConfig.Current.RT_IL_OutOfMove_INTERVAL = interval;
        GameHost.Game.SetCurrency(0, SoftCurrencyType.Carrot);
        void Check(Action rest)
        {
            game.App.Step(1000);
            for (int i = 1; i <= 2; i++)
            {
                rest();
                game.Step(8);
                Assert.Equal(comes && i == interval, Ads.IsShowing);
            }
            game.Step(8);
        }
        Check(() => game.Tap("Spin").Step(1).Press(Key.Escape));
        Check(() =>
        {
            if (!game.IsOpen("SlotMachinePopup")) game.Choose("Booth");
            game.Press(Key.Escape);
        });
        Assert.Equal("", string.Join('\n', game.Errors));
    }

    [Theory]
    [InlineData(Symbols.Attack, 0, 0)]
    [InlineData(Symbols.Raid, 5, 5)]
    public void The_best_that_was_missed_in_a_mini_game_comes_for_an_act(Symbols symbol, int hearts, int left) =>
        TakeMissed(symbol, hearts, left, seconds: 10.5f);

    [Theory]
    [InlineData(5, false, 4)]
    [InlineData(0, true, 0)]
    public void A_missed_candy_machine_opens_for_a_heart(int hearts, bool isEndless, int left) => TakeMissed(Symbols.Attack, hearts, left, seconds: 1, isEndless);

    [Theory]
    [InlineData(0, 0, false)]
    [InlineData(5, 4, true)]
    public void A_missed_candy_machine_costs_a_heart_when_endless_lives_end_while_the_player_thinks(int hearts, int left, bool opens)
    {
        using var game = Start();
        StorageController.Progress.Hearts = hearts;
        GameHost.Game.UseInfinityLives(60);
        var (_, _, missed) = PlayButForTheBest(game, Symbols.Attack);
        game.Skip(TimeSpan.FromMinutes(1)).Step();
        int before = GameHost.Owned(SoftCurrencyType.Coins);
        game.Tap("Missed").Step();
        Assert.Equal((before + (opens ? missed : 0), left), (GameHost.Owned(SoftCurrencyType.Coins), GameHost.Game.GetHearts()));
    }

    [Theory]
    [InlineData(Symbols.Raid)]
    [InlineData(Symbols.Attack)]
    public void Whoever_has_found_the_best_is_asked_nothing(Symbols symbol)
    {
        using var game = Start();
        PlayButForTheBest(game, symbol, findsBest: true);
        Assert.Null(game.Find("Missed"));
    }

    [Fact]
    public void What_the_offer_is_about_is_said_once_and_automatic_spins_hardly_wait_for_it()
    {
        using var game = Start();
        bool IsExplained(SLMiniGamePopup window) => window.GetBelow<BubbleTip>() != null;
        var (_, window, _) = PlayButForTheBest(game, Symbols.Raid);
        Assert.Equal((true, true), (game.Find("Missed") != null, IsExplained(window)));
        game.Step(6);
        PlayButForTheBest(game, Symbols.Raid);
        Assert.Equal((true, false), (game.Find("Missed") != null, IsExplained(window)));
        game.Step(2);
        Assert.True(window.IsWindowVisible());
        game.Step(4);

        SlotController.Instance!.controls.SetAutoSpinsMode();
        PlayButForTheBest(game, Symbols.Raid);
        Assert.NotNull(game.Find("Missed"));
        game.Step(2);
        Assert.False(window.IsWindowVisible());
    }

    void TakeMissed(Symbols symbol, int hearts, int left, float seconds, bool isEndless = false)
    {
        using var game = Start();
        StorageController.Progress.Hearts = hearts;
        if (isEndless) GameHost.Game.UseInfinityLives(3600);
        var (before, window, missed) = PlayButForTheBest(game, symbol);
        game.Tap("Missed").Step(seconds);
        Assert.False(Ads.IsShowing);
        Assert.True(window.IsWindowVisible());
        game.Step(5);
        Assert.False(window.IsWindowVisible());
        Assert.Equal(before + window.Won + missed, GameHost.Game.GetCurrency(symbol == Symbols.Attack ? SoftCurrencyType.Coins : SoftCurrencyType.Carrot));
        Assert.Equal(left, GameHost.Game.GetHearts());
    }

    // What the player had, the game that he plays, and what it still hides at the end.
    static (int Before, SLMiniGamePopup Window, int Missed) PlayButForTheBest(GameHost game, Symbols symbol, bool findsBest = false)
    {
        var (figure, amounts) = symbol == Symbols.Attack ? ("Machine", new[] { 0, 100, 300, 800 }) : ("Rabbit", [5, 10, 20]);
        SlotMachineSettings.Shipped.attackPrices = SlotMachineSettings.Shipped.raidCarrots = [.. amounts];
        var line = new WonLine(new(SlotMachineSettings.Shipped, symbol));
        int[] hidden = line.Prize.Hidden;
        int before = GameHost.Game.GetCurrency(line.Prize.Goods.Currency!.Value);
        SLMiniGamePopup window = symbol == Symbols.Attack ? UIMainController.Window<SLAttackPopup>() : UIMainController.Window<SLRaidPopup>();
        window.SetData(line, null);
        window.OpenWindow();
        game.Step(1);
        foreach (int amount in hidden.OrderBy(amount => findsBest ? -amount : amount).Take(line.Prize.Picks))
            game.Tap($"{figure} {Array.IndexOf(hidden, amount)}").Step(1);
        game.Step(2.5f);
        return (before, window, amounts[^1]);
    }

    [Theory]
    [InlineData(30, false, true)]
    [InlineData(29, false, false)]
    [InlineData(30, true, false)]
    public void A_banner_flies_over_the_fair_for_whoever_knows_it_and_has_bought_nothing(int spins, bool hasBought, bool comes)
    {
        using var game = GameHost.StartOnMap(greets: true);
        StorageController.Progress.Spin = spins;
        if (hasBought) StorageController.Part<IAPData>().IAPHistory.AddNewPurchase("coins", 2.99f, offerVersion: 0);
        game.Step(26);
        Assert.Equal(comes, game.Find("Banner") != null);
        if (comes) game.Choose("Banner");
        Assert.Equal(comes, game.IsOpen("DailyRewardsWithWatchingAds"));
        // Not again on the same day.
        game.Press(Key.Escape).Step(20);
        Ads.ShowBanner();
        Assert.Null(game.Step().Find("Banner"));
    }
}

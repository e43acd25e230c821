/*
 * Checks the lucky wheel: who may turn it, what a turn costs, which prize it brings and that the
 * prize arrives however the player leaves. Start prepares a fixed case, with 20 carrots as the
 * only prize and paid turns from 500 coins, and single tests then change the live settings or the
 * save before they open the window. A new player owns 1000 coins and 50 carrots, so 70 carrots
 * mean one prize won and 500 coins one turn paid. The first turn of a day goes through
 * Turnplate.Watch unless its placement is removed.
 */
using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Tooltips;
using Hopreel.Game.Ads;
using Hopreel.Game.Analytics;
using Hopreel.Game.Daily.Wheel;
using Hopreel.Game.Shop;
using Hopreel.Game.Shop.Bank;
using Hopreel.Game.Shop.Store;
using Hopreel.Game.Slot.View;

namespace Hopreel.Tests.Game.Daily;

public sealed class WheelTests : FolderTest
{
    static GameController Game => GameController.Instance;

    static GameHost Start(string? data = null)
    {
        var game = GameHost.StartOnMap(data);
        // The settings are changed in the running game, so this has to follow the start. Setting
        // hasTurned below uses up the free first turn, which would otherwise come before the turns
        // that most of these tests look at.
        var wheel = ResourceManager.GetSettings<WheelSettings>();
        (wheel.coinCostEachStop, wheel.rewards) = (500, [new(Goods.Carrots, 20)]);
        StorageController.Part<WheelData>().hasTurned = true;
        return game;
    }

    /// <summary>
    /// Without this placement the first turn of a day is paid with coins too. Call it after Start
    /// and before the window opens.
    /// </summary>
    static void TakeFreeTurnAway() => ResourceManager.GetSettings<AdvertisementSettings>().placements.Remove(PlayType.OnTurnplate);

    [Theory]
    [InlineData(2, true, false)]
    [InlineData(3, true, true)]
    [InlineData(3, false, false)]
    public void A_player_without_carrots_is_also_offered_the_wheel_if_it_is_open_and_has_prizes(int level, bool hasPrizes, bool isLed)
    {
        using var game = Start();
        if (!hasPrizes)
            ResourceManager.GetSettings<WheelSettings>().rewards = [];
        UIMainController.Open<UISlotMachinePopup>();
        game.Step(1);
        StorageController.Progress.HighestLevel = level;
        GameHost.Game.SetCurrency(0, SoftCurrencyType.Carrot);
        game.Tap("Spin").Step(1);
        Assert.Equal(isLed, game.Find("Turnplate.Title") != null);
        // The choice is there to be taken only in the case that leads to the wheel; in the others
        // the window must stay closed.
        if (isLed)
            game.Choose("Turnplate.Title");
        Assert.Equal(isLed, game.IsOpen("Turnplate"));
    }

    [Fact]
    public void No_tooltip_introduces_the_shop_or_the_wheel_to_players_who_have_opened_it_without_its_icon()
    {
        using var game = GameHost.StartOnMap(greets: true);
        StorageController.Progress.HighestLevel = 3;
        Game.AddRewardCoins(100000);
        UIMainController.Open<UIBankShopPopup>();
        UIMainController.Open<UIWheelWindow>();
        game.Press(Key.Escape).Step(1).Press(Key.Escape).Step(1);
        // Both calls must return false; the second is reached only because the first did.
        Assert.False(TooltipsController.TryShowTooltipOf(ShopFeature.Icon) || TooltipsController.TryShowTooltipOf(WheelFeature.Icon));
    }

    [Fact]
    public void The_wheels_icon_keeps_its_place_when_the_chest_and_offers_appear_on_the_map()
    {
        using var game = Start();
        (StorageController.Progress.HighestLevel, StorageController.Progress.Spin) = (25, 1);
        game.Step();
        Vector2 before = Host.Middle(game.Find<MapIcon>("HUD.Icon.Wheel"));
        GameHost.Game.AddRewardCurrency(3, SoftCurrencyType.Keys);
        for (int i = 0; i < 5; i++)
            UIGameWindow.Instance!.Icons.AddTemporary(new("icons/offer", "HUD.Icon.Offer") { OpenWindow = () => { } });
        game.Step(1);
        Assert.Equal(before, Host.Middle(game.Find<MapIcon>("HUD.Icon.Wheel")));
        // Proves that the chest's icon did come, as an unchanged place would mean nothing without
        // it.
        Assert.True(game.Find<MapIcon>("HUD.Icon.Chest").IsActiveInTree);
    }

    [Fact]
    public void The_very_first_turn_of_the_wheel_is_free_and_wins_carrots()
    {
        using (var game = Start(folder))
        {
            StorageController.Part<WheelData>().hasTurned = false;
            // Other turns never win these carrots.
            var carrots = FieldJson.Read<Gift>("""{ "id": "Carrot", "amount": 20, "weight": 0 }""");
            ResourceManager.GetSettings<WheelSettings>().rewards = [new(Goods.Hearts, 1), carrots, new(Goods.Hearts, 1)];
            UIMainController.Open<UIWheelWindow>();
            game.Step(1);
            // The game ends one second after the tap, long before the wheel stops, so the prize
            // has to be in the save by then.
            game.Tap("Present").Step(1);
        }
        // Started without the helper, which sets hasTurned itself and would hide whether the free
        // turn was saved as used.
        using var again = GameHost.StartOnMap(folder);
        Assert.Equal((1000, 70, false), (Game.GetCoins(), Game.getCarrots(), WheelController.IsNextTurnFree));
    }

    [Fact]
    public void The_wheel_stops_with_the_prize_under_the_pointer()
    {
        using var game = Start();
        // The very first turn wins carrots.
        StorageController.Part<WheelData>().hasTurned = false;
        ResourceManager.GetSettings<WheelSettings>().rewards = [new(Goods.Hearts, 1), new(Goods.Carrots, 20), new(Goods.Coins, 1), new(Goods.Stars, 1)];
        UIMainController.Open<UIWheelWindow>();
        game.Step(1).Tap("Present").Step(5.2f);
        // After 5.2 seconds the wheel has stopped. The highest icon on the disc is the one taken
        // as lying under the pointer.
        Assert.Equal(Goods.Carrots.Name, game.Find("Disc")!.GetAllInChildren<GoodsIcon>().MaxBy(icon => icon.WorldPosition.Y)!.Name);
    }

    [Fact]
    public void The_first_turn_of_a_day_is_paid_with_an_act_and_further_ones_with_coins()
    {
        using var game = Start();
        for (int day = 0; day < 2; day++)
        {
            UIMainController.Open<UIWheelWindow>();
            game.Step(1);
            game.Tap("Turnplate.Watch").Step(17);
            Assert.Equal(1000, Game.GetCoins());
            Assert.True(game.IsOpen("OpenGiftBoxPopup"));
            game.Press(Key.Escape).Step(3);
            // The next turn costs coins.
            game.Tap("Turnplate.Spin").Step();
            // The watched turn did not raise the price, and on the second day it is 500 again
            // although the paid turn of the first day doubled it.
            Assert.Equal(500, Game.GetCoins());
            Game.SetCurrency(1000, SoftCurrencyType.Coins);
            UIMainController.Instance.CloseAllWindowByEscape();
            game.Skip(TimeSpan.FromDays(1)).Step();
        }
    }

    [Fact]
    public void Players_who_keep_tapping_after_taking_the_prize_do_not_pay_for_another_turn()
    {
        using var game = Start();
        UIMainController.Open<UIWheelWindow>();
        game.Step(1);
        // The buttons for all kinds of turns have the same place.
        var button = Host.Middle(game.Find("Turnplate.Watch")!);
        game.Tap("Turnplate.Watch").Step(17);
        // The ten taps cover 2 seconds, and the paying button is there at their end, so it must
        // ignore taps for a while. A tap one second later pays again.
        for (int i = 0; i < 10; i++)
            game.TapAt(button).Step(.2f);
        Assert.NotNull(game.Find("Turnplate.Spin"));
        Assert.Equal(1000, Game.GetCoins());
        game.Step(1).Tap("Turnplate.Spin").Step();
        Assert.Equal(500, Game.GetCoins());
    }

    [Fact]
    public void An_open_wheel_window_offers_the_new_days_free_turn_at_midnight_instead_of_a_paid_one()
    {
        using var game = Start();
        UIMainController.Open<UIWheelWindow>();
        game.Step(1).Tap("Turnplate.Watch").Step(17).Press(Key.Escape).Step(3);
        Assert.Null(game.Find("Turnplate.Watch"));
        // From noon, 13 hours lead to one o'clock on the next day while the window stays open.
        game.Skip(TimeSpan.FromHours(13)).Step();
        Assert.NotNull(game.Find("Turnplate.Watch"));
        Assert.Null(game.Find("Turnplate.Spin"));
    }

    [Fact]
    public void An_act_still_brings_the_wheels_prize_if_the_window_was_closed_meanwhile()
    {
        using var game = Start();
        UIMainController.Open<UIWheelWindow>();
        game.Step(1);
        game.Tap("Turnplate.Watch").Step(2);
        // The game closes all windows in this way when the server's copy replaces the local save.
        UIMainController.Instance.CloseAllWindowByEscape();
        // The act goes on without the window, and its prize of 20 carrots still reaches the
        // player's 50.
        game.Step(14);
        Assert.Equal(70, Game.getCarrots());
    }

    [Theory]
    [InlineData(500, 0, "OpenGiftBoxPopup")]
    [InlineData(499, 499, "BankShopPopup")]
    public void A_turn_costs_coins_and_opens_the_shop_if_the_player_has_too_few(int coins, int left, string opens)
    {
        using var game = Start();
        TakeFreeTurnAway();
        Game.SetCurrency(coins, SoftCurrencyType.Coins);
        UIMainController.Open<UIWheelWindow>();
        game.Step(1);
        Assert.Equal(coins >= 500, game.Find<KitButton>("Turnplate.Spin").IsPayable);
        // 500 is exactly enough and 499 one too few, so the limit is tested on both sides.
        game.Tap("Turnplate.Spin").Step();
        // A turn that the player could not pay does not raise the price.
        Assert.Equal((left, coins >= 500 ? 1000 : 500), (Game.GetCoins(), WheelController.Instance.Price));
        game.Step(7);
        Assert.True(game.IsOpen(opens));
        Assert.Equal(opens == "BankShopPopup", IapController.Instance.CurrentVisit.Scene == ShopVisit.Wheel);
    }

    [Fact]
    public void The_wheel_shows_the_gifts_as_they_are_at_the_players_present_level()
    {
        using var game = Start();
        ResourceManager.GetSettings<WheelSettings>().rewards = [FieldJson.Read<Gift>("""{ "id": "Coins", "amount": 100, "aLevel": 20 }""")];
        // Level 1 gives the plain 100. Each further level adds 20, so level 3 gives 100 + 2 × 20 =
        // 140.
        foreach (var (level, amount) in new[] { (1, "×100"), (3, "×140") })
        {
            StorageController.Progress.Level = level;
            UIMainController.Open<UIWheelWindow>();
            game.Step(1);
            Assert.Equal(amount, game.Find("Disc")!.GetAllInChildren<Label>().Single().Text);
            game.Press(Key.Escape).Step(1);
        }
    }

    [Fact]
    public void Each_turn_of_a_day_costs_twice_as_much_as_the_one_before()
    {
        using var game = Start();
        TakeFreeTurnAway();
        foreach (var (day, price) in new[] { (0, 500), (0, 1000), (0, 2000), (1, 500) })
        {
            game.Skip(TimeSpan.FromDays(day)).Step();
            // The player gets exactly the expected price: a cheaper turn would leave coins and a
            // dearer one could not be paid, so only the right price ends at 0.
            Game.SetCurrency(price, SoftCurrencyType.Coins);
            UIMainController.Open<UIWheelWindow>();
            game.Step(1);
            game.Tap("Turnplate.Spin").Press(Key.Escape).Step(6);
            Assert.Equal(0, Game.GetCoins());
        }
    }

    [Theory]
    [InlineData(.1f, false)]
    [InlineData(3, false)]
    [InlineData(3, true)]
    [InlineData(5.2f, true)] // the wheel has stopped
    [InlineData(7, true)] // the gift is shown
    public void The_wheels_prize_is_given_exactly_once_however_the_player_leaves(float after, bool escapes)
    {
        using (var game = Start(folder))
        {
            TakeFreeTurnAway();
            UIMainController.Open<UIWheelWindow>();
            game.Step(1);
            game.Tap("Turnplate.Spin").Step(after);
            // Without Escape the game just ends here, .1 or 3 seconds into the turn, and the prize
            // must come from the save alone.
            if (escapes)
            {
                game.Press(Key.Escape).Step(6);
                Assert.Equal(70, Game.getCarrots());
                UIMainController.Open<UIWheelWindow>();
                Assert.Null(game.Step(1).Find("Slot.GoodLuck"));
            }
        }
        // Coins are 1000 - 500 and carrots 50 + 20; a prize given again at this start would make
        // 90.
        using (GameHost.StartOnMap(folder))
            Assert.Equal((500, 70), (Game.GetCoins(), Game.getCarrots()));
    }
}

/*
 * Checks the treasure hunt on a game without random input: its order of treasures, its link to the
 * shop and its weekly restart. Start builds a game in the test's folder, moves the clock by whole
 * or part days and can put the player at a later place. Tests that call Start twice thereby
 * continue the same save at another time. Places count from 0, and in the shipped settings places
 * 3, 6, 9 and so on up to 21 must be bought.
 */
using Hopreel.Game.Seasonal.Treasure;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;
using Hopreel.Tests.Game.Shop;

namespace Hopreel.Tests.Game.Seasonal;

public sealed class TreasureHuntTests : FolderTest
{
    const string Icon = "HUD.Icon.Treasure";

    static EndlessTreasureController Hunt => EndlessTreasureController.Instance;

    static EndlessTreasureData Data => StorageController.Part<EndlessTreasureData>();

    // Starts the game this many days after noon on Wednesday, 15 May 2030.
    GameHost Start(double day = 0, int place = 0, bool hasOffers = true, Action? prepare = null)
    {
        var game = GameHost.StartOnMap(folder, settings => settings with { StartTime = settings.StartTime.AddDays(day) }, prepare);
        StorageController.Progress.HighestLevel = 15;
        // Skips the treasures before this place without giving them. With 0 the saved place is
        // kept, which the tests with several starts need.
        if (place > 0)
            Data.TreasureToday.currentRewardIndex = place;
        if (hasOffers)
            SpecialOffersController.Instance.Add(OfferTests.Shipped);
        game.Step(1);
        return game;
    }

    [Fact]
    public void Treasures_are_taken_in_order_and_after_the_last_one_the_final_three_repeat()
    {
        using var game = Start();
        var steps = EndlessTreasurePresetSettings.Current.steps;
        for (int place = 0; place < 30; place++)
        {
            // Place 24 uses step 21 again, 25 uses 22, 26 uses 23 and 27 is back at 21.
            int step = place < 24 ? place : 21 + (place - 24) % 3;
            // The view ends at the last step, 23, until the player comes near it. From place 22 on
            // it reaches two places ahead, so 22 shows up to 24.
            Assert.Equal((place, Math.Max(23, place + 2)), (Hunt.NextIndex, Hunt.LastVisibleIndex));
            Assert.Same(steps[step], Hunt.GetStep(place));
            // A treasure ahead of the player gives nothing, and the attempt must not move the hunt
            // on.
            Assert.Empty(Hunt.Claim(place + 1));
            // Step 0 is divisible by three as well, but it is free.
            bool isBought = step % 3 == 0 && step > 0;
            Assert.Equal(isBought, Hunt.Claim(place).Count == 0);
            if (!isBought)
                continue;
            // Claim gave nothing, so only a payment can move the hunt on. The next round of the
            // loop checks that it did.
            Hunt.Buy(place);
            game.Step(1).Tap("Store.Buy").Step(2);
            game.Press(Key.Escape).Step(1);
        }
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_bought_treasure_is_given_by_the_shop_and_the_hunt_continues_with_the_next()
    {
        using var game = Start(place: 2, hasOffers: false);
        game.Choose(Icon).Step(4);
        // Two taps at once count as one.
        var take = Host.Middle(game.Find("Treasure.Take")!);
        game.Down(take).Up(take).Down(take).Up(take).Step(5);
        Assert.Equal((3, 60, 3500), (Hunt.NextIndex, GameHost.Game.getCarrots(), GameHost.Game.GetCoins()));

        // The next treasure cannot be bought until its offer has arrived. A message says so.
        game.Tap("Treasure 4").Step(1);
        Assert.Equal((false, true), (game.IsOpen("StoreSheet"), game.IsOpen("LostConnection")));
        game.Press(Key.Escape).Step(1);
        SpecialOffersController.Instance.Add(OfferTests.Shipped);
        game.Step(1).Tap("Treasure.Take").Step(1).Tap("Store.Buy").Step(2);
        Assert.True(game.IsOpen("OpenGiftBoxPopup"));
        game.Press(Key.Escape).Step(6);
        // The bought treasure added 30 carrots and 72000 coins to the sums above.
        Assert.Equal((4, 90, 75500), (Hunt.NextIndex, GameHost.Game.getCarrots(), GameHost.Game.GetCoins()));
        game.Tap("Treasure.Take").Step(5);
        Assert.Equal((5, 102), (Hunt.NextIndex, GameHost.Game.getCarrots()));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void The_price_of_a_treasure_is_grey_if_the_player_cannot_pay_it()
    {
        // Place 3 is a bought treasure, and a purse of 1 is less than its price.
        using var game = Start(place: 3, prepare: () => ResourceManager.GetSettings<StoreProductsData>().pocketMoney = new() { first = 1, most = 30 });
        game.Choose(Icon).Step(4);
        Assert.False(game.Find<KitSmallButton>("Treasure.Take").IsPayable);
    }

    [Fact]
    public void Without_treasures_in_the_settings_the_map_does_not_lead_to_the_hunt()
    {
        using var game = Start(prepare: () => EndlessTreasurePresetSettings.Current.steps = []);
        // Passes both if the icon is missing and if it is there but inactive.
        Assert.False(game.Find(Icon) is { IsActiveInTree: true });
    }

    [Fact]
    public void The_hunt_starts_over_each_week_but_not_again_if_the_clock_is_set_back()
    {
        using (var game = Start())
        {
            // Half a second is too short for the treasure to be finished, so the week changes
            // halfway through taking it.
            game.Choose(Icon).Step(4).Tap("Treasure.Take").Step(.5f);
            // The new week begins, on Sunday, while the mole is digging.
            game.Skip(TimeSpan.FromDays(3.5)).Step(4);
            Assert.Equal(0, Hunt.NextIndex);
            game.Tap("Treasure.Take").Step(5);
            Assert.Equal((1, 66), (Hunt.NextIndex, GameHost.Game.getCarrots()));
        }
        // The clock is back on Wednesday, before the week that the save already knows. The place
        // must stay at 1, or the player could take the same treasures again.
        using (Start(day: 0))
            Assert.Equal(1, Hunt.NextIndex);
        // Day 4 is noon on Sunday, half a day into the week that began above. Day 11 is a Sunday
        // later and in a new week.
        using (Start(day: 4))
            Assert.Equal(1, Hunt.NextIndex);
        using (Start(day: 11))
            Assert.Equal(0, Hunt.NextIndex);
    }

    [Fact]
    public void A_treasure_paid_for_just_after_the_week_ended_counts_for_the_new_week()
    {
        using (var killed = Start(place: 3))
        {
            killed.Choose(Icon).Step(4).Tap("Treasure.Take").Step(1);
            // The payment window stays open while the week ends, so the player pays in the new
            // week for place 3 of the old one.
            killed.Skip(TimeSpan.FromDays(4)).Step();
            killed.Tap("Store.Buy").Step(2);
            // The hunt is back at 0, but place 3 is marked as claimed ahead of time.
            Assert.Equal((0, 1), (Hunt.NextIndex, Data.claimed[3]));
        }
        using var game = Start(day: 4);
        for (int place = 0; place < 3; place++)
            Assert.NotEmpty(Hunt.Claim(place));
        // After place 2 the hunt jumps over 3, which was paid for already, and stops at 4.
        Assert.Equal(4, Hunt.NextIndex);
    }
}

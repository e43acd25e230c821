/*
 * Follows special offers from their JSON to the delivered reward: when they are available, where
 * they show, how they are bought and when they open or close by themselves. Start puts a player on
 * the map, hands the list to SpecialOffersController and steps until the map has caught up. Tests
 * then press buttons by name: "Offer x" on the map opens the window of offer x, "offer x" buys it
 * for coins, and a pack for money is named by its product key and leads to Store.Buy. Purchase
 * history, statistics and RemoteConfig are shared state that tests change directly.
 */
using Hopreel.Game.Analytics;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;
using Hopreel.Game.Slot.Statistics;
using Hopreel.Phone;
using Hopreel.Tests.Game.Core.Content;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Shop;

/// <summary>
/// Start and end dates are Unix milliseconds, and a new game begins at 1905076800000, Wednesday
/// noon. So 1905076820000 is 20 seconds later, 1905120000000 is the next midnight and 1905163200000
/// is Thursday noon.
/// </summary>
public sealed class OfferTests : OnlineGameTest
{
    /// <summary>
    /// Has no braces, so that a test can append fields before closing the object. A field named
    /// twice takes its last value, which is how tests replace the location, type, reset or rewards
    /// given here.
    /// </summary>
    public const string Sale = """
        "id": "sale", "asset": "Welcome", "location": "discount", "type": "$", "percent": 60, "reset": 1, "previousProductKey": { "key": "coins_chest" },
        "productKey": { "key": "sale", "android": "store.sale", "$android": "1.99" }, "rewards": [{ "id": "Coins", "amount": 700 }]
        """;

    /// <summary>The list of offers that ships with the game server.</summary>
    public static OfferList Shipped => FieldJson.Read<OfferList>(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "offers.json")));

    static SpecialOffersController Offers => SpecialOffersController.Instance;

    static IAPHistory History => StorageController.Part<IAPData>().IAPHistory;

    /// <summary>Starts on the map of a player who has played before, with these offers.</summary>
    public static GameHost Start(string offers, string segments = "", Func<AppSettings, AppSettings>? settings = null, Action? prepare = null)
    {
        var game = GameHost.StartOnMap(settings: settings, prepare: prepare);
        // Players who have never played see no offers.
        StorageController.Progress.Spin = 1;
        // The offers go in after Spin is set, and the step below lets the map take notice. Tests
        // that change a condition later step 1.5 seconds again for the same reason.
        Offers.Add(FieldJson.Read<OfferList>($$"""{ "segments": [{{segments}}], "list": [{{offers}}] }"""));
        game.Step(1.5f);
        return game;
    }

    [Fact]
    public void An_offer_from_the_server_can_be_bought_and_is_delivered()
    {
        using var game = GameHost.StartOnMap(folder, prepare: () => UseServer());
        game.WaitFor(() => Offers.OnMap.Count > 0);
        StorageController.Progress.Spin = 1;
        int coins = GameHost.Game.GetCoins();
        game.Step(1);
        game.Choose("Offer 1").Tap("sales_welcome").Step(1).Tap("Store.Buy").Step(2);
        // The offer's window closes on payment. Escape then dismisses the gift, and the steps let
        // the coins arrive before they are compared.
        Assert.False(game.IsOpen("SpecialOfferPopup"));
        game.Press(Key.Escape).Step(5);
        Assert.Equal(coins + 30000, GameHost.Game.GetCoins());
        Assert.Null(game.Find("Offer 1"));
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// The cases sit on the limits. Level 5 fails "lvl": 5, so that limit is exclusive. An "lvlmax"
    /// equal to "lvl" sets no upper limit: level 9 passes 5 to 5 but not 5 to 8. Spending 4.01
    /// satisfies "wastedMoney": 5 and exceeds "wastedMoneyTo": 4. Both "regday" limits include
    /// their own day, and one matching segment of several is enough.
    /// </summary>
    [Theory]
    [InlineData("", 1, 0, 0, true)]
    [InlineData("""  "lvl": 5  """, 5, 0, 0, false)]
    [InlineData("""  "lvl": 5, "lvlmax": 5  """, 9, 0, 0, true)]
    [InlineData("""  "lvl": 5, "lvlmax": 8  """, 9, 0, 0, false)]
    [InlineData("""  "wastedMoney": 5  """, 1, 0, 4.01f, true)]
    [InlineData("""  "wastedMoneyTo": 4  """, 1, 0, 4.01f, false)]
    [InlineData("""  "regday": 3  """, 1, 2, 0, false)]
    [InlineData("""  "regday": 3, "regdaymax": 3  """, 1, 3, 0, true)]
    [InlineData("""  "regdaymax": 3  """, 1, 4, 0, false)]
    [InlineData("""  "mdwp": 2  """, 1, 4, 1, false)]
    [InlineData("""  "dwpfl": 2  """, 1, 4, 0, true)]
    [InlineData("""  "segments": ["nobody"]  """, 1, 0, 0, false)]
    [InlineData("""  "segments": ["nobody", "new"]  """, 1, 4, 0, true)]
    [InlineData("""  "segments": ["new"]  """, 1, 5, 0, false)]
    [InlineData("""  "segments": ["buyer"]  """, 1, 0, 2.99f, true)]
    [InlineData("""  "segments": ["buyer"]  """, 1, 0, 5, false)]
    [InlineData("""  "purchase": "one-time"  """, 1, 0, 1, false)]
    [InlineData("""  "purchase": "one-time", "reset": 2  """, 1, 0, 1, true)] // the offer is made again after the purchase
    [InlineData("""  "productKey": { "key": "unknown" }  """, 1, 0, 0, false)]
    [InlineData("""  "productKey": { "key": "sale", "android": "store.sale" }, "price": 2  """, 1, 0, 0, false)] // the price is in the wrong place
    [InlineData("""  "rewards": []  """, 1, 0, 0, false)]
    [InlineData("""  "type": "coins", "price": 300, "rewards": []  """, 1, 0, 0, false)]
    public void An_offer_is_available_only_to_players_who_meet_its_conditions(string fields, int level, int days, float spent, bool isAvailable)
    {
        // Segment "new" holds on day 4 and no longer on day 5. For "buyer", a purchase of 2.99
        // just reaches mdvmin, while one of 5 lies within mdvmin and mdvmax and is refused by
        // ldvmax, which is therefore exclusive.
        const string segments = """{ "id": "new", "regmax": 4 }, { "id": "buyer", "isDepositor": true, "ldvmax": 5, "mdvmin": 2.99, "mdvmax": 9 }""";
        using var game = Start($$"""{ {{Sale}} {{(fields == "" ? "" : ",")}} {{fields}} }""", segments);
        StorageController.Progress.HighestLevel = level;
        History._firstLaunchUnixTime -= days * DateTimeUtils.SECONDS_IN_DAY;
        if (spent > 0)
            History.AddNewPurchase("sale", spent, offerVersion: 1);
        Assert.Equal(isAvailable, Offers.GetByKey("sale")!.IsAvailable);
    }

    // The first offer is in its version 1, the next one in its version 5.
    [Theory, InlineData(null, false), InlineData(0, false), InlineData(1, true)]
    public void An_offer_for_buyers_of_another_one_needs_a_purchase_of_that_offers_current_version(int? bought, bool isAvailable)
    {
        using var game = Start(
            $$"""
            { {{Sale}} }, { "id": "next", "purchasedOffer": "sale", "reset": 5, "type": "coins", "price": 300, "rewards": [{ "id": "Carrot", "amount": 4 }] }
            """
        );
        // The history keeps the version at which an offer was bought. Version 0 does not match the
        // first offer's "reset" of 1, so it counts as little as no purchase; the next offer's own
        // 5 plays no part.
        if (bought is { } version)
            History.AddNewPurchase("sale", 1.99f, version);
        Assert.Equal(isAvailable, Offers.GetByKey("next")!.IsAvailable);
    }

    // The game starts on Wednesday at noon.
    [Theory]
    [InlineData("", null)]
    [InlineData("""  "end": "1905163200999"  """, 24 * 60)]
    [InlineData("""  "end": ""  """, null)]
    [InlineData("""  "end": 1905000000000  """, 0)]
    [InlineData("""  "regdaymax": 1  """, 48 * 60)]
    [InlineData("""  "autoCycleStart": 3, "autoCycleLast": 1  """, 12 * 60)]
    [InlineData("""  "autoCycleStart": 2, "autoCycleLast": 3  """, 36 * 60)]
    [InlineData("""  "autoCycleStart": 7, "autoCycleLast": 4  """, 12 * 60)]
    [InlineData("""  "autoCycleStart": 7, "autoCycleLast": 3  """, 0)]
    [InlineData("""  "autoCycleStart": 4, "autoCycleLast": 6  """, 0)]
    [InlineData("""  "autoCycleStart": 3, "autoCycleLast": 3, "regdaymax": 1  """, 48 * 60)]
    [InlineData("""  "autoCycleStart": 4, "autoCycleLast": 1, "end": "1905163200000"  """, 24 * 60)]
    public void An_offer_ends_at_its_end_date_with_its_weekly_cycle_or_at_the_players_age_limit(string fields, int? minutes)
    {
        // A cycle has a first weekday, Monday being 1, and a length in days, and ends at midnight.
        // Start 2 with length 3 covers Tuesday to Thursday, so 36 hours remain; start 7 with
        // length 4 wraps around to Wednesday, 12 hours. An age limit can cut a cycle short: 48
        // hours instead of 60. An end date takes the cycle's place, since a cycle of Thursday
        // alone would give 0 on Wednesday, but 24 hours are expected.
        using var game = Start($$"""{ {{Sale}} {{(fields == "" ? "" : ",")}} {{fields}} }""");
        var offer = Offers.GetByKey("sale")!;
        // Rounds to the nearest minute, because Start has used up a few seconds: 86398 plus 30,
        // divided by 60, gives 1440. An offer that does not end has null here, which passes
        // through the sum, while 0 means it is not running.
        Assert.Equal(minutes, (offer.SecondsLeft + 30) / 60);
        Assert.Equal(minutes != 0, offer.IsAvailable);
        if (minutes is null or 0)
            return;
        game.Skip(TimeSpan.FromMinutes((double)minutes));
        Assert.False(offer.IsAvailable);
    }

    // The computer's clock is slow: it says Wednesday noon, but on the server Thursday has begun.
    [Theory]
    [InlineData("""  "autoCycleStart": 3, "autoCycleLast": 1  """, false)]
    [InlineData("""  "autoCycleStart": 4, "autoCycleLast": 1  """, true)]
    [InlineData("""  "end": 1905120000000  """, false)]
    [InlineData("""  "start": 1905120000000  """, true)]
    public void The_time_of_an_offer_follows_the_game_servers_clock(string time, bool isAvailable)
    {
        using var game = Start($$"""{ {{Sale}}, {{time}} }""");
        // Server time becomes Thursday, one o'clock. By that clock Wednesday's cycle is over,
        // Thursday's is running, and midnight has passed both as an end and as a start.
        GameServerTimer.UpdateServerTS(App.Clock.UtcMilliseconds + 13 * 3600 * 1000);
        Assert.Equal(isAvailable, Offers.GetByKey("sale")!.IsAvailable);
    }

    [Theory]
    [InlineData("""{ "id": "2" }""", 1)] // no type
    [InlineData("""{ "type": "$" }""", 1)] // no id
    [InlineData("""{ "id": "2", "type": "$", "location": "Moon" }""", 1)]
    [InlineData("""{ "id": "2", "type": "coins", "price": "cheap" }""", 1)]
    [InlineData("""{ "id": "2", "type": "$", "rewards": [{ "id": "Moon" }] }""", 1)] // must not be sold without the unknown reward
    [InlineData("""{ "id": "sale", "type": "$" }""", 1)]
    [InlineData("""{ "id": "2", "type": "$", "unknown": {} }""", 3)]
    [InlineData("""{ "id": "2", "type": "$", "productKey": { "$android": 1e99 } }""", 1)]
    [InlineData("[]", 1)]
    public void An_invalid_offer_ends_the_list_and_the_offers_before_it_are_sold(string second, int understood)
    {
        // The doubtful entry stands between two good ones. With 1 understood, reading stopped
        // there and offer 3 was lost too; with 3, an unknown field was merely skipped.
        using var game = Start($$"""{ {{Sale}} }, {{second}}, { "id": "3", "type": "$" }""");
        Assert.Equal(understood, new[] { "sale", "2", "3" }.Count(id => Offers.GetByKey(id) != null));
        Assert.Equal("sale", Assert.Single(Offers.OnMap).Id);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void An_expired_offer_closes_but_a_purchase_in_progress_is_still_delivered()
    {
        // The offer ends 20 seconds after the start. The store sheet is opened within that time
        // and the offer expires behind it, yet paying afterwards must still bring the 700 coins.
        using var game = Start($$"""{ {{Sale}}, "end": 1905076820000 }""");
        int coins = GameHost.Game.GetCoins();
        game.Choose("Offer sale").Tap("sale").Step(1);
        game.Skip(TimeSpan.FromMinutes(1)).Step(2);
        Assert.False(game.IsOpen("SpecialOfferPopup"));
        Assert.Null(game.Find("Offer sale"));
        game.Tap("Store.Buy").Step(2);
        game.Press(Key.Escape).Step(5);
        Assert.Equal(coins + 700, GameHost.Game.GetCoins());
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void After_an_expired_offer_the_same_window_sells_the_next_one_until_that_ends()
    {
        using var game = Start(
            $$"""
            { {{Sale}}, "priority": 1, "end": 1905076820000 },
            {
                "id": "next", "asset": "Harvest", "location": "Discount", "end": 1905163200000,
                "type": "coins", "price": 300, "rewards": [{ "id": "Carrot", "amount": 4 }]
            }
            """
        );
        // The sale runs out after 20 seconds, the second offer on Thursday noon. The latter has no
        // "one-time" rule, so it can be opened again after the purchase, and its window must close
        // when the day is skipped.
        game.Choose("Offer sale").Skip(TimeSpan.FromMinutes(1)).Step(3);
        game.Choose("Offer next").Choose("offer next").Press(Key.Escape).Step(5);
        // The player starts with 50 carrots, so 54 means one delivery of 4.
        Assert.Equal(54, GameHost.Game.getCarrots());
        game.Choose("Offer next").Skip(TimeSpan.FromDays(1)).Step(3);
        Assert.False(game.IsOpen("SpecialOfferPopup"));
    }

    [Fact]
    public void Each_pack_of_a_group_offer_is_sold_once_and_the_offer_disappears_with_the_last()
    {
        string Pack(int number) =>
            $$"""
                { "type": "$", "productKey": { "key": "box {{number}}", "android": "store.box.{{number}}", "$android": "1" }, "rewards": [{ "id": "Coins", "amount": {{number}} }] }
                """;
        using var game = Start(
            $$"""{ "id": "group", "asset": "ThreeBoxes", "location": "Discount", "reset": 1, "type": "group", "group": [{{Pack(1)}}, {{Pack(2)}}] }"""
        );
        // The second round first taps the box that is already sold, which must not lead to a
        // purchase, and then buys box 2. With both packs in the history the group has nothing left
        // and its button goes.
        for (int number = 1; number <= 2; number++)
        {
            game.Choose("Offer group").Tap("box 1").Step(1);
            if (number == 2)
                game.Tap("box 2").Step(1);
            game.Tap("Store.Buy").Step(2);
            game.Press(Key.Escape).Step(5);
            Assert.Equal(number, History._itemsList.Count);
        }
        Assert.Null(game.Find("Offer group"));
    }

    /// <summary>
    /// With 500 coins a price of 300 leaves 200. With 299, one coin too few, nothing is charged and
    /// the shop opens. A price of 0 makes a gift, which disappears once taken even without a
    /// "one-time" rule.
    /// </summary>
    [Theory]
    [InlineData(""" "price": "300", "purchase": "one-time" """, 500, 200, 54, false)]
    [InlineData(""" "price": "300", "purchase": "one-time" """, 299, 299, 50, true)]
    [InlineData(""" "price": "0" """, 500, 500, 54, false)]
    public void An_offer_for_coins_is_bought_at_once_or_opens_the_shop_if_coins_are_missing(string terms, int coins, int coinsLeft, int carrots, bool isInShop)
    {
        using var game = Start(
            $$"""
            { "id": "4", "asset": "Harvest", "location": "Discount", "type": "coins", "reset": 1, {{terms}}, "rewards": [{ "id": "Carrot", "amount": 4 }] }
            """
        );
        GameHost.Game.SetCurrency(coins, SoftCurrencyType.Coins);
        game.Choose("Offer 4").Choose("offer 4");
        Assert.Equal(isInShop, game.IsOpen("BankShopPopup"));
        game.Step(1).Press(Key.Escape).Step(5);
        Assert.Equal((coinsLeft, carrots), (GameHost.Game.GetCoins(), GameHost.Game.getCarrots()));
        // The offer stays open behind the shop, or has been bought and is gone for good.
        Assert.Equal(isInShop, game.IsOpen("SpecialOfferPopup"));
        Assert.Equal(isInShop, Offers.OnMap.Count == 1);
        // Paying with coins does not count as a purchase for money.
        Assert.False(History.IsDepositor());
        Assert.DoesNotContain("FirstPurchase", StorageController.Part<AdjustData>().events);
    }

    [Fact]
    public void A_player_who_buys_missing_coins_returns_to_the_offer()
    {
        using var game = Start(
            """
            { "id": "4", "asset": "Harvest", "location": "Discount", "type": "coins", "price": "30000", "rewards": [{ "id": "Carrot", "amount": 4 }] }
            """
        );
        game.Choose("Offer 4").Choose("offer 4").Step(1);
        // With the pouch the player holds 37000 coins, of which the offer takes 30000 and leaves
        // 7000. The offer is then bought without touching the map button, so its window must have
        // stayed open behind the shop.
        game.Tap("coins_pouch").Step(1).Tap("Store.Buy").Step(4).Press(Key.Escape).Step(1);
        game.Choose("offer 4").Press(Key.Escape).Step(5);
        Assert.Equal((7000, 54, "GameUI"), (GameHost.Game.GetCoins(), GameHost.Game.getCarrots(), UIMainController.Instance.GetAllActiveWindowNameId()));
    }

    [Fact]
    public void A_double_tap_buys_an_offer_for_coins_once()
    {
        using var game = Start(
            """
            { "id": "4", "asset": "Harvest", "location": "Discount", "type": "coins", "price": "300", "purchase": "one-time", "rewards": [{ "id": "Carrot", "amount": 4 }] }
            """
        );
        GameHost.Game.SetCurrency(1000, SoftCurrencyType.Coins);
        game.Choose("Offer 4");
        var buy = game.Find<Button>("offer 4");
        // No step lies between the clicks, so the window gets no time to close. The first click
        // must itself take the price and rule out the second, which would leave 400 coins and 58
        // carrots.
        for (int tap = 0; tap < 2; tap++)
            buy.Click();
        Assert.Equal((700, 54), (GameHost.Game.GetCoins(), GameHost.Owned(SoftCurrencyType.Carrot)));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_offer_is_listed_in_the_shop_until_it_ends_and_delivered_over_the_map(bool ends)
    {
        using var game = Start($$"""{ {{Sale}}, "location": "DefaultOrNoLives", "end": "1905163200000" }""");
        // The second "location" replaces the one in Sale, which moves the offer from the map into
        // the shop behind the Coins button.
        Assert.Empty(Offers.OnMap);
        game.Choose("Coins").Step(1);
        if (ends)
        {
            game.Skip(TimeSpan.FromDays(1)).Step();
            Assert.Null(game.Find("Offer.Look"));
            Assert.Empty(game.Errors);
            return;
        }
        game.Choose("Offer.Look").Tap("sale").Step(1).Tap("Store.Buy").Step(2);
        Assert.Equal((true, false, false), (game.IsOpen("OpenGiftBoxPopup"), game.IsOpen("SpecialOfferPopup"), game.IsOpen("BankShopPopup")));
    }

    [Fact]
    public void A_gift_leaves_the_shop_when_the_player_has_taken_it()
    {
        // An offer of type coins without a price is a gift, so "offer gift" delivers it without
        // payment. The shop stays open and just its entry for the offer goes.
        using var game = Start(
            """{ "id": "gift", "asset": "Evening", "location": "DefaultOrNoLives", "type": "coins", "rewards": [{ "id": "Carrot", "amount": 4 }] }"""
        );
        game.Choose("Coins").Step(1);
        game.Choose("Offer.Look").Choose("offer gift").Step(1).Press(Key.Escape).Step(5);
        Assert.True(game.IsOpen("BankShopPopup"));
        Assert.Null(game.Find("Offer.Look"));
    }

    [Fact]
    public void A_gift_among_the_packs_of_the_shop_is_not_offered_again()
    {
        using var game = Start("""{ "id": "gift", "location": "BankBoosters", "type": "coins", "rewards": [{ "id": "Carrot", "amount": 4 }] }""");
        game.Choose("Coins").Step(1);
        game.Choose("offer gift").Step(1).Press(Key.Escape).Step(5);
        Assert.Equal(54, GameHost.Game.getCarrots());
        Assert.Null(game.Find("offer gift"));
    }

    [Fact]
    public void The_clan_gift_offer_appears_only_to_clan_members_and_in_its_own_window()
    {
        bool isMember = false;
        using var game = Start($$"""{ {{Sale}}, "asset": "TeamGift", "location": "TeamGift" }""");
        Assert.Empty(Offers.OnMap);
        // The offer is hidden until a condition is supplied, and as long as that returns false.
        // The function is asked again on later steps, so changing isMember is enough to bring the
        // offer up.
        SpecialOffer.Conditions.Supply(SpecialOfferLocation.TeamGift, () => isMember);
        game.Step(1.5f);
        Assert.Empty(Offers.OnMap);
        isMember = true;
        game.Step(1.5f);
        int coins = GameHost.Game.GetCoins();
        game.Choose("Offer sale");
        Assert.True(game.IsOpen("GiftOfferPopup"));
        game.Tap("sale").Step(1).Tap("Store.Buy").Step(2);
        Assert.False(game.IsOpen("GiftOfferPopup"));
        game.Press(Key.Escape).Step(5);
        Assert.Equal(coins + 700, GameHost.Game.GetCoins());
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void An_offer_look_added_by_a_bundle_does_not_remove_the_existing_ones()
    {
        // The bundle's settings file knows only "Spring", while the sale needs the look "Welcome".
        // The sale would vanish from the map if the new file replaced the looks instead of adding
        // to them.
        using var game = Start($$"""{ {{Sale}} }""", prepare: () =>
            AssetBundlesLoader.Instance.AddLoadedBundle("spring", Bundles.Of(("settings/SpecialOffers.json", """{ "Spring": { "icon": "icons/gift" } }""")))
        );
        Assert.Single(Offers.OnMap);
    }

    [Fact]
    public void An_offer_whose_window_no_feature_provides_is_not_sold()
    {
        // A promoted product opens its store sheet once it is on sale, so a missing sheet shows
        // that the offer was held back: its look names TomorrowPopup, which nothing here provides.
        using var game = GameHost.StartOnMap(prepare: () => IapController.PromotedProductKey = "pass");
        AssetBundlesLoader.Instance.AddLoadedBundle(
            "season",
            Bundles.Of(("settings/SpecialOffers.json", """{ "OfTomorrow": { "popupName": "TomorrowPopup" } }"""))
        );
        Offers.Add(
            FieldJson.Read<OfferList>(
                """
                { "list": [{
                    "id": "50", "asset": "OfTomorrow", "location": "BattlePass", "type": "$", "rewards": [{ "id": "BattlePass" }],
                    "productKey": { "key": "pass", "android": "store.pass", "$android": 1 }
                }] }
                """
            )
        );
        game.Step(3);
        Assert.False(game.IsOpen("StoreSheet"));
    }

    [Theory]
    [InlineData(""" "type": "$", "productKey": { "key": "carrots", "android": "store.carrots", "$android": 1 } """, "carrots")]
    [InlineData(""" "type": "coins", "price": 300 """, "offer 10")]
    public void A_player_without_carrots_can_buy_some_and_play_on(string terms, string button)
    {
        using var game = Start($$"""{ "id": "10", "location": "OutOfMove", "rewards": [{ "id": "Carrot", "amount": 40 }], {{terms}} }""");
        game.Choose("Booth").Step(1);
        // Carrots are emptied inside the machine, so the next spin cannot be paid and brings up
        // the offer. For money it leads on to the store sheet, for coins it is bought at once. The
        // final 40 shows that the whole reward came and no spin was taken from it.
        GameHost.Game.SetCurrency(0, SoftCurrencyType.Carrot);
        game.Choose("Spin").Tap(button).Step(1);
        if (game.IsOpen("StoreSheet"))
            game.Tap("Store.Buy").Step(2);
        game.Press(Key.Escape).Step(5);
        Assert.Equal(40, GameHost.Game.getCarrots());
        Assert.Equal((false, true), (game.IsOpen("AskAdsPopup"), game.IsOpen("SlotMachinePopup")));
        Assert.Empty(game.Errors);
    }

    [Theory, InlineData(1.98, false), InlineData(1.99, true)]
    public void An_unaffordable_offer_does_not_open_by_itself_but_can_be_opened_from_the_map(double purse, bool opens)
    {
        // The sale costs 1.99, so a purse of 1.98 is a cent short. The cast is needed because an
        // attribute cannot hold a decimal.
        using var game = Start($$"""{ {{Sale}} }""", prepare: () =>
            ResourceManager.GetSettings<StoreProductsData>().pocketMoney = new() { first = (decimal)purse, most = 30 }
        );
        // A day of age and one spin meet the other conditions for opening by itself, which leaves
        // the purse to decide.
        History._firstLaunchUnixTime -= DateTimeUtils.SECONDS_IN_DAY;
        MachineStatistics.Instance.slotMachineCurrentSession.spin = 1;
        game.Step(9);
        Assert.Equal(opens, game.IsOpen("SpecialOfferPopup"));
        if (!opens)
            game.Choose("Offer sale");
        Assert.True(game.IsOpen("SpecialOfferPopup"));
    }

    // The game starts on Wednesday at noon. After the second midnight the purse holds enough pocket money.
    [Theory]
    [InlineData("""  "autoCycleStart": 3, "autoCycleLast": 2  """, false)]
    [InlineData("""  "autoCycleStart": 3, "autoCycleLast": 3  """, true)]
    [InlineData("""  "end": 1905210000000  """, true)] // on Friday at one o'clock in the night
    public void An_offer_that_ends_before_it_is_affordable_is_hidden_and_no_waiting_time_is_shown(string time, bool isInReach)
    {
        var pocketMoney = new PocketMoney
        {
            first = 1,
            aDay = .5m,
            most = 30,
        };
        // The purse holds 1 on Wednesday, 1.50 on Thursday and 2 on Friday, when it first covers
        // 1.99. The two-day cycle ends at that very midnight and is too short; the other two cases
        // leave time to buy.
        using var game = Start($$"""{ {{Sale}}, {{time}} }""", prepare: () => ResourceManager.GetSettings<StoreProductsData>().pocketMoney = pocketMoney);
        Assert.Equal(isInReach, game.Find("Offer sale") != null);
        // Asks the store directly, because a hidden offer has no button on the map.
        IapController.Instance.BuyProductID(IapController.Instance.ProductsStorage.GetItemByProductKey("sale")!);
        game.Step(1);
        Assert.Equal(isInReach, game.Window("StoreSheet")!.GetAllInChildren<Caption>().Exists(words => words.Text.Contains("2 days")));
    }

    /// <summary>
    /// An age of 15 minutes is enough and 14 is not. The other refusals change one thing in the
    /// passing case: a purchase, a visit to a machine, or no spin in the session.
    /// </summary>
    [Theory]
    [InlineData(14, 1, 0, false, false)]
    [InlineData(15, 1, 0, false, true)]
    [InlineData(15, 1, 4.99f, false, false)]
    [InlineData(15, 1, 0, true, false)]
    [InlineData(15, 0, 0, false, false)]
    public void An_offer_opens_by_itself_once_per_run_after_play_but_not_for_new_or_paying_players(int minutes, int spins, float paid, bool plays, bool opens)
    {
        using var game = Start($$"""{ {{Sale}} }""");
        History._firstLaunchUnixTime -= minutes * 60;
        MachineStatistics.Instance.slotMachineCurrentSession.spin = spins;
        if (paid > 0)
            History.AddNewPurchase("coins", paid, offerVersion: 0);
        if (plays)
            game.Choose("Booth");
        game.Step(9);
        Assert.Equal(opens, game.IsOpen("SpecialOfferPopup"));
        if (!opens)
            return;
        game.Press(Key.Escape).Step(30);
        Assert.False(game.IsOpen("SpecialOfferPopup"));
        // Even if remote config allows more offers, the same one does not open twice a day.
        var config = RemoteConfig.Current;
        // The limit now allows a second opening, so an hour later it is the rule for the same
        // offer within a day that stops it. After the skipped day below, the limit of 1 does so
        // instead.
        config.RT_SALES_POP_MAX = 2;
        game.VisitMachine().Skip(TimeSpan.FromHours(1)).Step(30);
        Assert.False(game.IsOpen("SpecialOfferPopup"));
        config.RT_SALES_POP_MAX = 1;
        game.Skip(TimeSpan.FromDays(1)).Step(30);
        Assert.False(game.IsOpen("SpecialOfferPopup"));

        // Remote config can also ask for a win or for three losses in a row.
        (config.RT_SALES_POP_MAX, config.RT_SALES_INR_C_WIN, config.RT_SALES_INR_C_LOST) = (2, 1, 3);
        // Limit and day would now permit it, so the missing win or losses keep the window shut.
        // One win, followed by a visit to the machine, then opens it.
        game.Step(9);
        Assert.False(game.IsOpen("SpecialOfferPopup"));
        MachineStatistics.Instance.OnSpinWinCoin(5);
        game.VisitMachine().Step(9);
        Assert.True(game.IsOpen("SpecialOfferPopup"));
    }

    [Fact]
    public void The_traveller_comes_back_after_two_days_even_if_the_game_runs_on()
    {
        // The offer is there at the start, gone after 1.1 days and back after 2.2, in a single run
        // and without being added anew.
        using var game = Start($$"""{ {{Sale.Replace("discount", "TravelDeal")}} }""");
        foreach (bool isHere in (bool[])[true, false, true])
        {
            Assert.Equal(isHere, game.Find("Offer sale") != null);
            game.Skip(TimeSpan.FromDays(1.1)).Step(2);
        }
    }

    [Fact]
    public void Remote_config_can_remove_all_offers_from_the_map()
    {
        using var game = Start($$"""{ {{Sale}} }""");
        Assert.NotNull(game.Find("Offer sale"));
        RemoteConfig.Current.RT_SPECIALOFFER_ON = -1;
        game.Step(1.5f);
        Assert.Null(game.Find("Offer sale"));
    }

    [Fact]
    public void Offers_for_money_end_when_remote_config_stops_all_sales_for_money()
    {
        using var game = Start($$"""{ {{Sale}}, "location": "OutOfMove" }""");
        Assert.True(Offers.GetByKey("sale")!.IsAvailable);
        RemoteConfig.Current.RT_IAP_ON = -1;
        // No step lies between the change and this check, so availability has to be worked out
        // when asked, not at the last refresh of the map.
        Assert.False(Offers.GetByKey("sale")!.IsAvailable);
    }

    [Fact]
    public void Every_shipped_offer_can_be_shown_and_its_discount_is_based_on_a_real_price()
    {
        using var game = Start("");
        Offers.Add(Shipped);
        game.Step(1);
        var sold = IapController.Instance.ProductsStorage;
        // The shop's own windows show only these offers. Others are a part of another window, or have a window of another feature.
        SpecialOfferLocation[] withWindow =
        [
            SpecialOfferLocation.Discount,
            SpecialOfferLocation.TravelDeal,
            SpecialOfferLocation.DefaultOrNoLives,
            SpecialOfferLocation.TeamGift,
        ];
        foreach (string id in (string[])["1", "2", "3", "4", "5", "6", "7", "8", "9", "10", "11", "53", "54", "55", "50", "61", "68"])
        {
            var offer = Offers.GetByKey(id)!;
            foreach (var pack in offer.Packs.OfType<StoreSpecialOfferMiniPack>().Where(pack => pack.Percent > 0))
            {
                var before = sold.GetItemByProductKey(pack.PreviousProductKey)!;
                // The percentage is cut to a whole number, not rounded: 1.99 against 4.99 gives
                // 60.12, so the pack must state 60. The next check keeps the comparison fair, as
                // the pack must hold at least as many coins as the product it is measured against.
                Assert.Equal(pack.Percent, (int)(100 - 100 * pack.Price / before.Price));
                Assert.True(pack.RewardsList.Sum(gift => gift.Goods == Goods.Coins ? gift.Count : 0) >= before.CoinsReward, pack.ProductKey);
            }
            if (!withWindow.Contains(offer.Location))
                continue;
            var look = SpecialOfferSO.Of(offer)!;
            Assert.True(Language.Has(look.titleTextKey), id);
            // A cycle of seven days covers the whole week, so an offer limited to certain weekdays
            // can be shown on the test's Wednesday too.
            offer.AutoCycleLast = 7;
            Offers.ShowSpecialOffer(offer);
            game.Step(2);
            Assert.True(game.IsOpen(look.popupName));
        }
        Assert.Empty(game.Errors);
    }
}

/*
 * Plays purchases through the shop's windows and checks that a paid product arrives exactly once,
 * with the right contents and price. Most tests start a game on the map, open the payment window
 * by a tap or through BuyProductID, step the clock while the payment runs and close the gift box
 * with Escape. Then they compare the coins and the purchase history. Tests of crashes and lost
 * saves start further games in the same folder, or in a new one that holds only the store's file.
 * The settings are changed in the prepare callback, so they are in place when the shop starts.
 */
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;
using Hopreel.Phone;

namespace Hopreel.Tests.Game.Shop;

public sealed class IapTests : FolderTest
{
    /// <summary>Sells a sack of coins for half its price.</summary>
    const string Bargain = """
        "type": "$", "percent": 50, "previousProductKey": { "key": "coins_sack" },
        "productKey": { "key": "bargain", "android": "bargain", "$android": "1.5" }, "rewards": [{ "id": "Coins", "amount": 200000 }]
        """;

    static IapController Shop => IapController.Instance;

    static IAPProduct Sack => Shop.ProductsStorage.GetItemByProductKey("coins_sack")!;

    static IAPHistory History => StorageController.Part<IAPData>().IAPHistory;

    GameHost Start()
    {
        var game = GameHost.StartOnMap(folder);
        game.Step(1);
        return game;
    }

    /// <summary>
    /// Wraps the fields in a list with a single offer, as the controller takes whole lists. The
    /// fields must be JSON members without a comma at the end.
    /// </summary>
    static void AddBankOffer(string fields) =>
        SpecialOffersController.Instance.Add(FieldJson.Read<OfferList>($$"""{ "list": [{ "id": "1", "location": "bank", {{fields}} }] }"""));

    [Fact]
    public void Coins_bought_in_the_shop_arrive_in_a_gift_box_over_the_map()
    {
        using var game = Start();
        int before = GameHost.Game.GetCoins();
        game.Choose("Coins").Step(1);
        game.Tap("coins_sack").Step(1);
        game.Tap("Store.Buy").Step(3);
        // The coins are still as before while the gift box is open. They are added only after it
        // closes, which is why the test presses Escape before it checks the sum.
        Assert.Equal((true, false, before), (game.IsOpen("OpenGiftBoxPopup"), game.IsOpen("BankShopPopup"), GameHost.Game.GetCoins()));
        game.Press(Key.Escape).Step(5);
        Assert.Equal(before + Sack.CoinsReward, GameHost.Game.GetCoins());
        Assert.True(History.IsDepositor());
    }

    [Theory]
    [InlineData("Store.NotNow")]
    [InlineData("Escape")]
    [InlineData("a tap beside it")]
    public void A_player_who_leaves_the_shops_question_without_buying_pays_nothing_and_can_go_on(string way)
    {
        using var game = Start();
        int before = GameHost.Game.GetCoins();
        game.Choose("Coins").Step(1).Tap("coins_sack").Step(1);
        if (way == "Escape")
            game.Press(Key.Escape);
        else if (way == "Store.NotNow")
            game.Tap(way);
        else
            game.TapAt(new(0, 800));
        game.Step(5);
        Assert.Equal((before, false, false), (GameHost.Game.GetCoins(), History.IsDepositor(), game.IsOpen("StoreSheet")));
        // Opening the window again proves that the shop is not still waiting for an answer to the
        // first question.
        game.Tap("coins_sack").Step(1);
        Assert.True(game.IsOpen("StoreSheet"));
    }

    /// <summary>
    /// The sack costs 2.99. The purse starts with 2, holds 3 after a day and 0.01 after the
    /// purchase. The second game gets only the store's file, so its save is new but its purse is
    /// not.
    /// </summary>
    [Fact]
    public void Pocket_money_is_paid_daily_and_a_new_game_does_not_refill_the_purse()
    {
        var pocketMoney = new PocketMoney
        {
            first = 2,
            aDay = 1,
            most = 5,
        };
        GameHost StartWithPurse(string folder) =>
            GameHost.StartOnMap(folder, prepare: () => ResourceManager.GetSettings<StoreProductsData>().pocketMoney = pocketMoney);

        string later = Path.Combine(folder, "later");
        Directory.CreateDirectory(later);
        using (var game = StartWithPurse(folder))
        {
            game.Step(1).Skip(TimeSpan.FromDays(1));
            Assert.True(CanPay(game));
            game.Tap("Store.Buy").Step(3).Press(Key.Escape).Step(5);
            Assert.False(CanPay(game));
        }
        // The first game has been disposed by now, so its store file is complete and no longer in
        // use.
        File.Copy(Path.Combine(folder, "store.json"), Path.Combine(later, "store.json"));
        using (var game = StartWithPurse(later))
        {
            // By the clock it is a day earlier than in the last run. Pocket money that was paid already is not paid again.
            Assert.False(CanPay(game));
            // The clock now stands on day 3, and money was paid up to day 1. Two more days give
            // 2.01, which is too little. If the day before had been paid again, it would be 3.01
            // and the sack could be bought here.
            game.Skip(TimeSpan.FromDays(3)).Step(1);
            Assert.False(CanPay(game));
            // The next day brings the purse to 3.01.
            game.Skip(TimeSpan.FromDays(1)).Step(1);
            Assert.True(CanPay(game));
            // Products that cost more than the purse can hold are not sold.
            Assert.True(Shop.ProductsStorage.GetItemByProductKey("coins_chest")!.IsProductInitialized);
            Assert.False(Shop.ProductsStorage.GetItemByProductKey("coins_cart")!.IsProductInitialized);
            Assert.Empty(game.Errors);
        }

        // Asks for the sack and reads whether the Buy button works. If it does, the payment window
        // stays open so that the caller can tap Buy. If not, the window is closed, because
        // otherwise the next call would find it still there.
        static bool CanPay(GameHost game)
        {
            game.Step(1);
            Shop.BuyProductID(Sack);
            game.Step(1);
            bool canPay = game.Find<Button>("Store.Buy").Interactable;
            if (!canPay)
                game.Tap("Store.NotNow").Step(2);
            Assert.Equal(canPay, game.IsOpen("StoreSheet"));
            return canPay;
        }
    }

    /// <summary>
    /// With 1.2 the pouch is the cheaper product that the purse can pay for. With 0.5 no product is
    /// suggested, and the same button leads to the free gifts.
    /// </summary>
    [Theory]
    [InlineData(1.2, "coins_pouch")]
    [InlineData(.5, null)]
    public void A_player_who_cannot_pay_is_offered_something_cheaper_or_free(double purse, string? instead)
    {
        using var game = GameHost.StartOnMap(prepare: () =>
            ResourceManager.GetSettings<StoreProductsData>().pocketMoney = new() { first = (decimal)purse, most = 30 }
        );
        game.Step(1);
        int before = GameHost.Game.GetCoins();
        game.Choose("Coins").Step(2).Tap("coins_sack").Step(1);
        Assert.False(game.Find<Button>("Store.Buy").Interactable);
        game.Tap("Store.Instead").Step(2);
        if (instead == null)
        {
            // Either box will do, as the test only needs to reach the free gifts.
            Assert.True(game.Find("Shop.SundayBox") != null || game.Find("Shop.FreeBox") != null);
            // An act (a short show in place of an ad) brings a gift, too.
            game.Find<Button>("AskAds.Watch").Click();
            game.Step(12);
            Assert.True(game.IsOpen("OpenGiftBoxPopup"));
        }
        else
        {
            game.Tap("Store.Buy").Step(3).Press(Key.Escape).Step(5);
            Assert.Equal(before + Shop.ProductsStorage.GetItemByProductKey(instead)!.CoinsReward, GameHost.Game.GetCoins());
        }
        Assert.Empty(game.Errors);
    }

    /// <summary>
    /// A tenth of a second after Buy the payment is still running. The second request must neither
    /// replace the product in that payment nor open a window once it is over.
    /// </summary>
    [Fact]
    public void Choosing_another_product_during_a_payment_does_not_change_what_is_bought()
    {
        using var game = Start();
        Shop.BuyProductID(Sack);
        game.Step(1).Tap("Store.Buy").Step(.1f);
        Shop.BuyProductID(Shop.ProductsStorage.GetItemByProductKey("coins_train")!);
        game.Step(4);
        Assert.Equal("coins_sack", Assert.Single(History._itemsList).ProductKey);
        Assert.False(game.IsOpen("StoreSheet"));
    }

    [Fact]
    public void A_discounted_product_costs_less_until_its_offer_ends()
    {
        using var game = Start();
        game.Choose("Coins").Step(1);
        // The end of the offer falls within the day that is skipped below, so the price is checked
        // on both sides of it.
        AddBankOffer($"""{Bargain}, "end": "1905163200000" """);
        game.Step(1);
        Assert.Equal("$1.50", Price());
        // The offer also has more coins than the product.
        Assert.Contains(game.Window("BankShopPopup")!.GetAllInChildren<Caption>(), words => words.Text == Language.FormatNumber(200000));
        game.Tap("coins_sack").Step(1).Tap("Store.Buy").Step(3);
        // The purchase is recorded under the key of the offer, although the button in the shop has
        // the key of the usual product.
        Assert.True(History.IsProductPurchased("bargain"));
        Assert.False(History.IsProductPurchased("coins_sack"));

        game.Press(Key.Escape).Step(5);
        game.Choose("Coins").Step(1);
        game.Skip(TimeSpan.FromDays(1)).Step();
        Assert.Equal("$2.99", Price());

        // Looks the button up at each call, because the shop is opened anew between the two
        // checks.
        string Price() => game.Find<KitSmallButton>("coins_sack").Word.Text;
    }

    [Theory]
    [InlineData("Bank")]
    [InlineData("Discount")] // the offer also has an icon on the map
    public void A_discounted_pack_costs_less_and_leaves_the_shop_when_its_offer_ends(string location)
    {
        using var game = Start();
        // The pack stands on its own, so the key of a previous product is emptied. It costs 2.99,
        // and the second offer sells the same pack for 1.50.
        string pack = Bargain.Replace("coins_sack", "").Replace("bargain", "pack").Replace("1.5", "2.99");
        string discount = $"""{Bargain.Replace("coins_sack", "pack")}, "location": "{location}", "asset": "Welcome", "end": "1905163200000" """;
        SpecialOffersController.Instance.Add(
            FieldJson.Read<OfferList>($$"""{ "list": [{ "id": "1", {{discount}} }, { "id": "2", "location": "BankBoosters", {{pack}} }] }""")
        );
        game.Step(1);
        game.Choose("Coins").Step(1);
        // The discount takes the place of the pack, so the shop must not list both.
        Assert.Equal(("$1.50", null), (game.Find<KitSmallButton>("bargain").Word.Text, game.Find("pack")));
        Assert.Contains(game.Window("BankShopPopup")!.GetAllInChildren<Caption>(), static words => words.Text.EndsWith(" left"));
        game.Skip(TimeSpan.FromDays(1)).Step(1);
        Assert.Null(game.Find("bargain"));
    }

    [Fact]
    public void A_product_that_is_suggested_instead_of_an_expensive_one_has_the_same_name_and_discount_as_in_the_shop()
    {
        // A purse of 3 is too small for the chest but enough for the sack, which the bargain makes
        // cheaper still.
        using var game = GameHost.StartOnMap(prepare: () => ResourceManager.GetSettings<StoreProductsData>().pocketMoney = new() { first = 3, most = 30 });
        AddBankOffer(Bargain);
        game.Step(1);
        Shop.BuyProductID(Shop.ProductsStorage.GetItemByProductKey("coins_chest")!);
        game.Step(1).Tap("Store.Instead").Step(1);
        // The window names the usual product, while the history below must hold the key of the
        // discount that was really paid.
        Assert.Equal("Store.coins_sack", game.Window("StoreSheet")!.GetInChildren<Caption>()!.Key);
        game.Tap("Store.Buy").Step(3);
        Assert.Equal("bargain", Assert.Single(History._itemsList).ProductKey);
    }

    /// <summary>
    /// Each pack of the group discounts another product. Buying one must use up only that discount
    /// and leave the sack on sale, so the same button sells the bargain in the first round and the
    /// plain sack in the second.
    /// </summary>
    [Fact]
    public void When_a_discounted_pack_of_a_group_is_sold_out_the_shop_sells_the_product_at_its_usual_price()
    {
        using var game = Start();
        string other = Bargain.Replace("coins_sack", "coins_pouch").Replace("bargain", "other");
        AddBankOffer($$""" "type": "group", "group": [{ {{Bargain}} }, { {{other}} }] """);
        game.Step(1);
        foreach (string product in (string[])["bargain", "coins_sack"])
        {
            game.Choose("Coins").Step(1);
            game.Tap("coins_sack").Step(1).Tap("Store.Buy").Step(3).Press(Key.Escape).Step(5);
            Assert.True(History.IsProductPurchased(product));
        }
    }

    [Fact]
    public void A_product_chosen_on_the_stores_own_page_can_be_bought_right_at_the_start()
    {
        // The key is set before the game has started, as when the player comes from the store's
        // page. The test then taps Buy without opening the shop.
        using var game = GameHost.StartOnMap(prepare: () => IapController.PromotedProductKey = "coins_postcard");
        game.Step(1).Tap("Store.Buy").Step(3);
        Assert.True(game.IsOpen("OpenGiftBoxPopup"));
        Assert.True(History.IsProductPurchased("coins_postcard"));
        // The payment window does not open again by itself when the player returns to the map.
        game.Press(Key.Escape).Step(5);
        // The first sale has used up the promoted key, so asking again does nothing.
        Shop.SellPromoted();
        game.Step(1);
        Assert.False(game.IsOpen("StoreSheet"));
    }

    [Fact]
    public void The_shop_lists_its_products_even_if_none_is_expensive_enough_to_end_the_acts()
    {
        // Removes the products above 2 dollars. The pouch is among those that remain, and the list
        // must be built without errors.
        using var game = GameHost.StartOnMap(prepare: () =>
            ResourceManager.GetSettings<StoreProductsData>().ProductsData.RemoveAll(product => product.PriceUSD > 2)
        );
        game.Choose("Coins").Step(3);
        Assert.NotNull(game.Find("coins_pouch"));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_permanent_purchase_is_not_sold_twice_and_is_restored_once_if_the_save_is_lost()
    {
        // Replaces the whole range with one permanent product. Both folders need it, because the
        // settings are made anew at each start and the store can only restore a product that the
        // game knows.
        GameHost StartWithKey(string folder) =>
            GameHost.StartOnMap(folder, prepare: () =>
                ResourceManager.GetSettings<StoreProductsData>().ProductsData = [
                    FieldJson.Read<IAPProduct>(
                        """{ "productKey": "key", "gpProductId": "store.key", "productType": "nonconsumable", "price": 4.99, "rewards": [{ "id": "Keys" }] }"""
                    ),
                ]
            );

        string later = Path.Combine(folder, "later");
        Directory.CreateDirectory(later);
        using (var game = StartWithKey(folder))
        {
            game.Step(1);
            game.Choose("Coins").Step(2).Tap("key").Step(1).Tap("Store.Buy").Step(3).Press(Key.Escape).Step(5);
            game.Choose("Coins").Step(2);
            // The product stays in the list, but its button no longer works.
            Assert.False(game.Find<Button>("key").Interactable);
        }
        // The save is lost, and only the store's own file is left.
        File.Copy(Path.Combine(folder, "store.json"), Path.Combine(later, "store.json"));
        // The first start restores the key from the store's file. The second start has the key in
        // its save and must not add another, so the sum is 1 both times.
        for (int start = 0; start < 2; start++)
        {
            using var game = StartWithKey(later);
            game.Step(3).Press(Key.Escape).Step(5);
            Assert.Equal(1, GameHost.Game.GetCurrency(SoftCurrencyType.Keys));
        }
    }

    /// <summary>
    /// The seconds are counted from the tap on Buy to the end of the game. The number of purchases
    /// is what the player must have received in the end, whichever stage the payment had reached.
    /// </summary>
    [Theory]
    [InlineData(.5f, 0)] // not paid yet
    [InlineData(1.2f, 1)] // paid, but the game has not been told yet
    [InlineData(2, 1)] // the gift box has not opened yet
    [InlineData(6, 1)]
    public void A_purchase_paid_before_a_kill_is_delivered_once_at_the_next_start(float seconds, int purchases)
    {
        int coins;
        using (var game = Start())
        {
            // The expected sum is worked out before the purchase, since the first game may end
            // before or after the coins arrive.
            coins = GameHost.Game.GetCoins() + purchases * Sack.CoinsReward;
            Shop.BuyProductID(Sack);
            game.Step(1).Tap("Store.Buy").Step(seconds);
        }
        // The first start delivers what is owed, and the second shows that it is not delivered
        // again.
        for (int start = 0; start < 2; start++)
        {
            using var game = Start();
            game.Step(3).Press(Key.Escape).Step(5);
            Assert.Equal((coins, purchases), (GameHost.Game.GetCoins(), History._itemsList.Sum(item => item.PurchaseCount)));
        }
    }

    /// <summary>
    /// The contents are noted with the payment, so the player gets what the window showed and not
    /// the 5 coins that the product holds at the next start.
    /// </summary>
    [Fact]
    public void A_paid_purchase_is_delivered_as_shown_even_if_the_shop_has_changed_its_contents_and_closed_since()
    {
        int coins;
        using (var game = Start())
        {
            coins = GameHost.Game.GetCoins() + Sack.CoinsReward;
            Shop.BuyProductID(Sack);
            // After 1.2 seconds the purchase is paid, but the game has not been told.
            game.Step(1).Tap("Store.Buy").Step(1.2f);
        }
        using var next = GameHost.StartOnMap(folder, prepare: () =>
        {
            ResourceManager.GetGeneralSettings()._enableBankShop = false;
            var sold = ResourceManager.GetSettings<StoreProductsData>().ProductsData;
            // The new product keeps the same key and store key, so the paid purchase could be
            // mistaken for it. FindIndex must find the sack, or the index of -1 throws.
            sold[sold.FindIndex(static product => product.Key == "coins_sack")] = FieldJson.Read<IAPProduct>(
                """{ "productKey": "coins_sack", "gpProductId": "hopreel.coins.2", "price": 2.99, "rewards": [{ "id": "Coins", "amount": 5 }] }"""
            );
        });
        next.Step(4).Press(Key.Escape).Step(5);
        Assert.Equal(coins, GameHost.Game.GetCoins());
        // Delivery has worked although the shop itself never opened.
        Assert.False(Shop.IsInitialized);
    }

    [Fact]
    public void A_paid_product_that_the_game_does_not_know_yet_is_delivered_when_its_offer_arrives()
    {
        int coins;
        using (
            var game = GameHost.StartOnMap(folder, prepare: static () =>
                IapController.Store = new FairStore(static (_, _, _, answer) => answer(true), new() { first = 30, most = 30 }, static () => 0, null)
            )
        )
        {
            game.Step(1);
            coins = GameHost.Game.GetCoins();
            // The purchase has no note with the contents, because the player bought the product outside the game.
            IapController.Store.Buy(Sack.StoreKey, note: "", static _ => { });
            game.Step(.5f);
        }
        using var next = GameHost.StartOnMap(folder, prepare: () =>
            ResourceManager.GetSettings<StoreProductsData>().ProductsData.RemoveAll(static product => product.Key == "coins_sack")
        );
        // The store has time to report the purchase while no product matches it. It has to be kept
        // until the offer arrives, not dropped.
        next.Step(3);
        // Only the store's key is changed to that of the paid product. The match is made by this
        // key, and the contents come from the offer: 200000 coins.
        AddBankOffer(Bargain.Replace("\"android\": \"bargain\"", "\"android\": \"hopreel.coins.2\""));
        next.Step(3).Press(Key.Escape).Step(5);
        Assert.Equal(coins + 200000, GameHost.Game.GetCoins());
    }

    /// <summary>
    /// A player who cancelled knows why nothing was bought, so no message appears. In each case the
    /// waiting screen must be gone, or the game could not be played on.
    /// </summary>
    [Theory]
    [InlineData(StoreFailure.Cancelled, false)]
    [InlineData(StoreFailure.Declined, true)]
    [InlineData(StoreFailure.NoConnection, true)]
    public void A_failed_purchase_is_not_recorded_and_shows_a_message_unless_the_player_cancelled(StoreFailure reason, bool isTold)
    {
        using var game = GameHost.StartOnMap(prepare: () => ResourceManager.GetSettings<StoreProductsData>().storeFails = reason);
        game.Step(1);
        Shop.BuyProductID(Sack);
        game.Step(1);
        Assert.Equal((isTold, false), (game.IsOpen("LostConnection"), game.IsOpen("WaitBackground")));
        Assert.Empty(History._itemsList);
    }

    /// <summary>
    /// The two messages tell a shop that is switched off from a store that cannot be reached. Only
    /// the second can recover, so the products appear only if isAllowed is true.
    /// </summary>
    [Theory]
    [InlineData(false, "LostConnectionPopup.iAPNotAllowed")]
    [InlineData(true, "LostConnectionPopup.IAPInitFailed")]
    public void An_unavailable_store_shows_one_message_and_lists_its_products_once_it_is_back(bool isAllowed, string message)
    {
        using var game = GameHost.StartOnMap(prepare: () =>
        {
            ResourceManager.GetGeneralSettings()._enableBankShop = isAllowed;
            ResourceManager.GetSettings<StoreProductsData>().storeFails = StoreFailure.NoConnection;
        });
        game.Choose("HUD.Icon.Shop").Step(1).Tap("Shop.Coins").Step(3);
        Assert.Equal((true, null), (game.Find(message) != null, game.Find("coins_sack")));
        // No payment is made here, so the store need not answer. The purse must be able to hold a
        // lot, because products that cost more than its limit are not sold.
        IapController.Store = new FairStore((_, _, _, _) => { }, new() { most = 100 }, () => 0, null);
        // The shop is still open and nothing is tapped, so it has to try the store again by
        // itself.
        game.Step(4);
        Assert.Equal(isAllowed, game.Find("coins_sack") != null);
    }
}

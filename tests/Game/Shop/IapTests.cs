using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;
using Hopreel.Phone;

namespace Hopreel.Tests.Game.Shop;

public sealed class IapTests : FolderTest
{
    static IapController Shop => IapController.Instance!;

    static IAPProduct Sack => Shop.ProductsStorage.GetItemByProductKey("coins_sack")!;

    static IAPHistory History => StorageController.Part<IAPData>().IAPHistory;

    GameHost Start()
    {
        var game = GameHost.StartOnMap(folder);
        game.Step(1);
        return game;
    }

    [Fact]
    public void A_player_short_of_coins_finds_some_and_they_come_in_a_box_over_the_map()
    {
        using var game = Start();
        int before = GameHost.Game.GetCoins();
        game.Choose("Coins").Step(1);
        game.Tap("coins_sack").Step(1);
        game.Tap("Store.Buy").Step(3);
        Assert.Equal((true, false, before), (game.IsOpen("OpenGiftBoxPopup"), game.IsOpen("BankShopPopup"), GameHost.Game.GetCoins()));
        game.Press(Key.Escape).Step(5);
        Assert.Equal(before + Sack.CoinsReward, GameHost.Game.GetCoins());
        Assert.True(History.IsDepositor());
    }

    [Fact]
    public void Pocket_money_comes_with_the_days_and_no_new_game_fills_the_purse_again()
    {
        static GameHost StartWithPurse(string folder) => GameHost.StartOnMap(folder, prepare: () =>
            ResourceManager.GetSettings<StoreProductsData>().pocketMoney = new() { first = 2, aDay = 1, most = 5 });

        string later = Path.Combine(folder, "later");
        Directory.CreateDirectory(later);
        using (var game = StartWithPurse(folder))
        {
            game.Step(1).Skip(TimeSpan.FromDays(1));
            Assert.True(CanPay(game));
            game.Tap("Store.Buy").Step(3).Press(Key.Escape).Step(5);
            Assert.False(CanPay(game));
        }
        File.Copy(Path.Combine(folder, "store.json"), Path.Combine(later, "store.json"));
        using (var game = StartWithPurse(later))
        {
            // A day earlier by the clock: what has come once does not come again.
            Assert.False(CanPay(game));
            game.Skip(TimeSpan.FromDays(3)).Step(1);
            Assert.False(CanPay(game));
            game.Skip(TimeSpan.FromDays(1)).Step(1);
            Assert.True(CanPay(game));
            // Nothing on the shelf is dearer than what it can hold.
            Assert.Equal((true, false), (Shop.ProductsStorage.GetItemByProductKey("coins_chest")!.IsProductInitialized, Shop.ProductsStorage.GetItemByProductKey("coins_cart")!.IsProductInitialized));
            Assert.Empty(game.Errors);
        }

        static bool CanPay(GameHost game)
        {
            game.Step(1);
            Shop.BuyProductID(Sack);
            game.Step(1);
            bool canPay = game.Find<Button>("Store.Buy").Interactable;
            if (!canPay) game.Tap("Store.NotNow").Step(2);
            return canPay;
        }
    }

    [Theory]
    [InlineData(1.2, "coins_pouch")]
    [InlineData(.5, null)]
    public void Who_cannot_pay_sees_what_he_can_have_instead(double purse, string? instead)
    {
        using var game = GameHost.StartOnMap(prepare: () => ResourceManager.GetSettings<StoreProductsData>().pocketMoney = new() { first = (decimal)purse, most = 30 });
        game.Step(1);
        int before = GameHost.Game.GetCoins();
        game.Choose("Coins").Step(2).Tap("coins_sack").Step(1);
        Assert.False(game.Find<Button>("Store.Buy").Interactable);
        game.Tap("Store.Instead").Step(2);
        if (instead == null) Assert.True(game.Find("Shop.SundayBox") != null || game.Find("Shop.FreeBox") != null);
        else
        {
            game.Tap("Store.Buy").Step(3).Press(Key.Escape).Step(5);
            Assert.Equal(before + Shop.ProductsStorage.GetItemByProductKey(instead)!.CoinsReward, GameHost.Game.GetCoins());
        }
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void What_is_tapped_while_the_sheet_is_stamped_is_not_bought_in_its_place()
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
    public void A_bargain_of_the_stall_costs_less_until_it_ends()
    {
        using var game = Start();
        SpecialOffersController.Instance!.Add(FieldJson.Read<OfferList>("""
            { "list": [{
                "id": "1", "location": "bank", "type": "$", "percent": 50, "previousProductKey": { "key": "coins_sack" }, "end": "1905163200000",
                "productKey": { "key": "bargain", "android": "bargain", "$android": "1.5" }, "rewards": [{ "id": "Coins", "amount": 200000 }]
            }] }
            """));
        game.Step(1);
        game.Choose("Coins").Step(1);
        Assert.Equal("$1.50", Price());
        game.Tap("coins_sack").Step(1).Tap("Store.Buy").Step(3);
        Assert.True(History.IsProductPurchased("bargain"));
        Assert.False(History.IsProductPurchased("coins_sack"));

        game.Press(Key.Escape).Step(5);
        game.Choose("Coins").Step(1);
        game.Skip(TimeSpan.FromDays(1)).Step();
        Assert.Equal("$2.99", Price());

        string Price() => game.Find<KitSmallButton>("coins_sack").Word.Text;
    }

    [Fact]
    public void Whoever_comes_for_something_from_the_store_s_own_page_can_buy_it_at_once()
    {
        using var game = GameHost.StartOnMap(prepare: () => IapController.Promoted = "coins_postcard");
        game.Step(1).Tap("Store.Buy").Step(3);
        Assert.True(game.IsOpen("OpenGiftBoxPopup"));
        Assert.True(History.IsProductPurchased("coins_postcard"));
    }

    [Fact]
    public void What_is_bought_for_good_is_not_sold_twice_and_comes_back_when_the_game_is_lost()
    {
        GameHost StartWithKey(string folder) => GameHost.StartOnMap(folder, prepare: () => ResourceManager.GetSettings<StoreProductsData>().ProductsData =
            [FieldJson.Read<IAPProduct>("""{ "productKey": "key", "gpProductId": "store.key", "productType": "nonconsumable", "price": 4.99, "rewards": [{ "id": "Keys" }] }""")]);

        string later = Path.Combine(folder, "later");
        Directory.CreateDirectory(later);
        using (var game = StartWithKey(folder))
        {
            game.Step(1);
            game.Choose("Coins").Step(2).Tap("key").Step(1).Tap("Store.Buy").Step(3).Press(Key.Escape).Step(5);
            game.Choose("Coins").Step(2);
            Assert.False(game.Find<Button>("key").Interactable);
        }
        // All that is left is what the store knows.
        File.Copy(Path.Combine(folder, "store.json"), Path.Combine(later, "store.json"));
        for (int start = 0; start < 2; start++)
        {
            using var game = StartWithKey(later);
            game.Step(3).Press(Key.Escape).Step(5);
            Assert.Equal(1, GameHost.Game.GetCurrency(SoftCurrencyType.Keys));
        }
    }

    [Theory]
    [InlineData(.5f, 0)]    // not paid yet
    [InlineData(1.2f, 1)]   // the game has not heard of it
    [InlineData(2, 1)]      // the box has not opened
    [InlineData(6, 1)]
    public void Killed_after_paying_he_has_it_at_the_next_start_and_only_once(float seconds, int purchases)
    {
        int coins;
        using (var game = Start())
        {
            coins = GameHost.Game.GetCoins() + purchases * Sack.CoinsReward;
            Shop.BuyProductID(Sack);
            game.Step(1).Tap("Store.Buy").Step(seconds);
        }
        for (int start = 0; start < 2; start++)
        {
            using var game = Start();
            game.Step(3).Press(Key.Escape).Step(5);
            Assert.Equal((coins, purchases), (GameHost.Game.GetCoins(), History._itemsList.Sum(item => item.PurchaseCount)));
        }
    }

    [Fact]
    public void What_was_paid_for_comes_also_when_the_stall_has_closed_since()
    {
        int coins;
        using (var game = Start())
        {
            coins = GameHost.Game.GetCoins() + Sack.CoinsReward;
            Shop.BuyProductID(Sack);
            game.Step(1).Tap("Store.Buy").Step(1.2f);
        }
        using var next = GameHost.StartOnMap(folder, prepare: () => ResourceManager.GetGeneralSettings()._enableBankShop = false);
        next.Step(4).Press(Key.Escape).Step(5);
        Assert.Equal(coins, GameHost.Game.GetCoins());
        Assert.False(Shop.IsInitialized);
    }

    [Theory]
    [InlineData(StoreFailure.Cancelled, false)]
    [InlineData(StoreFailure.Declined, true)]
    [InlineData(StoreFailure.NoConnection, true)]
    public void A_purchase_that_fails_takes_nothing_and_tells_why(StoreFailure reason, bool isTold)
    {
        using var game = GameHost.StartOnMap(prepare: () => ResourceManager.GetSettings<StoreProductsData>().storeFails = reason);
        game.Step(1);
        Shop.BuyProductID(Sack);
        game.Step(1);
        Assert.Equal((isTold, false), (game.IsOpen("LostConnection"), game.IsOpen("WaitBackground")));
        Assert.Empty(History._itemsList);
    }

    [Theory]
    [InlineData(false, "LostConnectionPopup.iAPNotAllowed")]
    [InlineData(true, "LostConnectionPopup.IAPInitFailed")]
    public void A_store_that_is_closed_has_one_message_and_its_goods_come_when_it_opens(bool isAllowed, string message)
    {
        using var game = GameHost.StartOnMap(prepare: () =>
        {
            ResourceManager.GetGeneralSettings()._enableBankShop = isAllowed;
            ResourceManager.GetSettings<StoreProductsData>().storeFails = StoreFailure.NoConnection;
        });
        game.Choose("Coins").Step(3);
        Assert.Equal((true, null), (game.Find(message) != null, game.Find("coins_sack")));
        IapController.Store = new FairStore((_, _, _, _) => { }, new() { most = 100 }, () => 0, null);
        game.Step(4);
        Assert.Equal(isAllowed, game.Find("coins_sack") != null);
    }
}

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
    public void What_is_paid_for_comes_in_a_box_over_the_map()
    {
        using var game = Start();
        int before = GameHost.Game.GetCoins();
        Shop.BuyProductID(Sack);
        game.Step(1).Tap("Store.Buy").Step(.2f);
        Assert.Equal(before, GameHost.Game.GetCoins());
        game.Step(2);
        Assert.True(game.IsOpen("OpenGiftBoxPopup"));
        game.Press(Key.Escape).Step(5);
        Assert.Equal(before + Sack.CoinsReward, GameHost.Game.GetCoins());
        Assert.True(History.IsDepositor());
    }

    [Theory]
    [InlineData(0)]
    [InlineData(.5f)]    // paid, but the game has not heard of it
    [InlineData(1.5f)]   // the box has not opened
    [InlineData(5)]
    public void Killed_after_paying_he_has_it_at_the_next_start_and_only_once(float seconds)
    {
        int coins;
        using (var game = Start())
        {
            coins = GameHost.Game.GetCoins() + Sack.CoinsReward;
            Shop.BuyProductID(Sack);
            game.Step(1).Tap("Store.Buy").Step(seconds);
        }
        for (int start = 0; start < 2; start++)
        {
            using var game = Start();
            game.Step(3).Press(Key.Escape).Step(5);
            Assert.Equal(coins, GameHost.Game.GetCoins());
            Assert.Single(History._itemsList, item => item.PurchaseCount == 1);
        }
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
}

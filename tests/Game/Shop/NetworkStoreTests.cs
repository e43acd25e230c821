/*
 * Checks that a payment made through the social network reaches the player once, even when the
 * exchange with the game server is disturbed. Restart gives the server the payment secret and
 * Start gives the same one to the client's SocialNetworkStore. Purchases go over the shared
 * connection object, which drops the response named in Loses. Expected coins are computed before
 * buying, and extra steps after delivery would reveal a second one.
 */
using System.Text.Json.Nodes;
using Hopreel.Game.Net;
using Hopreel.Game.Shop.Store;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Shop;

/// <summary>Purchases as they work when the game runs inside the social network's page.</summary>
public sealed class NetworkStoreTests : OnlineGameTest
{
    const string Secret = "known to the network and the owner";

    readonly ResponseLosingConnection connection = new();

    static IapController Shop => IapController.Instance;

    static IAPProduct Sack => Shop.ProductsStorage.GetItemByProductKey("coins_sack")!;

    [Theory]
    [InlineData("nothing", false)]
    [InlineData("facebook.payment", false)]
    [InlineData("facebook.payment", true)]
    [InlineData("state.check", false)]
    [InlineData("state.check", true)]
    [InlineData("state.save", true)]
    [InlineData("everything", true)]
    public void A_payment_in_the_network_is_delivered_once_whichever_response_is_lost(string loses, bool isKilled)
    {
        // Without the secret on the server the shop stays closed, and the wait for IsInitialized
        // could not succeed.
        Restart(() => paymentSecret = Secret);
        using var game = Start(folder);
        game.WaitFor(() => Shop.IsInitialized && GameServer.Instance.IsServerUpToDate);
        int coins = GameHost.Owned(SoftCurrencyType.Coins) + Sack.CoinsReward;
        Shop.BuyProductID(Sack);
        game.Step(1);
        (connection.Loses, connection.IsCut) = (loses, loses == "everything");
        game.Tap("Store.Buy");
        if (loses == "nothing")
            game.WaitFor(() => game.IsOpen("OpenGiftBoxPopup"));
        else if (connection.IsCut)
            game.Step(3);
        else
            game.WaitFor(() => connection.HasLost);
        (connection.Loses, connection.IsCut) = ("nothing", false);
        // A kill is played by starting a second game on a copy of the folder, so only what had
        // been saved by then can complete the purchase. Without a kill the same game goes on.
        using var next = isKilled ? Start(CopyAfterKill(folder)) : game;
        next.WaitFor(() => GameHost.Owned(SoftCurrencyType.Coins) == coins && GameServer.Instance.IsServerUpToDate);
        // Checks with the server once more after the coins have arrived: a payment still held as
        // undelivered would be paid out again here and break the totals below.
        GameServer.Instance.DelayedCheck(0);
        next.Step(5);
        Assert.Equal((coins, 1), (GameHost.Owned(SoftCurrencyType.Coins), StorageController.Part<IAPData>().transactions.Count));
    }

    [Fact]
    public void A_payment_for_several_pieces_delivers_all_of_them()
    {
        Restart(() => paymentSecret = Secret);
        using var game = Start(folder);
        game.WaitFor(() => Shop.IsInitialized && GameServer.Instance.IsServerUpToDate);
        int coins = GameHost.Owned(SoftCurrencyType.Coins) + 2 * Sack.CoinsReward;
        var payment = new JsonObject
        {
            ["id"] = "77",
            ["status"] = "completed",
            ["request_id"] = AppUtils.GetUserTag(),
            ["items"] = new JsonArray(new JsonObject { ["product"] = $"{address}fb/{Sack.StoreKey}.html", ["quantity"] = 2 }),
        };
        // Goes to the server directly, without a purchase in the client, so the coins can arrive
        // only through a later state check.
        GameServer.Instance.Ask<object>("facebook.payment", new JsonObject { ["signed_request"] = SocialNetworkStore.Sign(payment, Secret) });
        game.WaitFor(() =>
        {
            GameServer.Instance.DelayedCheck(0);
            return GameHost.Owned(SoftCurrencyType.Coins) == coins;
        });
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate).Step(5);
        Assert.Equal(coins, GameHost.Owned(SoftCurrencyType.Coins));
    }

    [Fact]
    public void The_shop_stays_closed_if_the_game_server_cannot_verify_the_networks_payments()
    {
        // Restart is not called here, so only the client is given a secret.
        using var game = Start(folder);
        game.WaitFor(() => GameServer.Instance.IsServerUpToDate).Step(3);
        Assert.False(Shop.IsInitialized);
    }

    GameHost Start(string data)
    {
        return GameHost.StartOnMap(data, prepare: () =>
        {
            SocialNetworkStore.Secret = Secret;
            UseServer(connection);
        });
    }
}

using System.Text.Json;
using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Net;
using Hopreel.Phone;

namespace Hopreel.Game.Shop.Store;

// The steps of a purchase in the built-in store:
//
//     Step                 What happens                                                If the game is killed then, the next start
//     BuyProductID         the player has tapped a price
//     FairStore.Buy        asks them to pay, in the window UIStoreSheet
//     FairStore.Pay        takes the money, and writes the purchase to its own file    continues with DeliverPurchase
//     DeliverPurchase      adds the goods to the save, as pending rewards              gives these rewards, and continues with FairStore.Confirm
//     ShowRewards          opens a gift box, in which the player takes the goods       the same
//     FairStore.Confirm    removes the purchase from the file                          gives the rewards that the player has not taken
//
// The gift box may still be open after the last step. Products that the player owns for good stay in the store's file.
// To continue, the next start connects to the store as soon as the player is on the map (ShopFeature.OnMapEntered).

/// <summary>
/// Sells products for money. The store keeps each purchase and reports it again and again until the save with its goods is on the disk. The save
/// lists all purchases whose goods it contains. So the player gets the goods exactly once, even after a crash.
/// </summary>
public sealed class IapController : SceneSingleton<IapController>
{
    static readonly PerRun<IStore> store = new(static () =>
    {
        var fair = new FairStore(
            UIStoreSheet.Ask,
            StoreProductsData.Current.pocketMoney,
            static () => GameServerTimer.CanStartNewDay ? DateTimeUtils.GetCurrentLocalDate0HourTimeUtc() : 0,
            StoreProductsData.Current.storeFails
        );
        return SocialNetworkStore.Secret == "" ? fair : new SocialNetworkStore(fair);
    });
    static readonly PerRun<string> promoted = new(() => "");

    /// <summary>
    /// All purchases that the store has reported since the start of the game, by transaction. Kept because another save may replace the current one, and may
    /// not contain the purchased goods.
    /// </summary>
    readonly Dictionary<string, StorePurchase> bought = [];

    /// <summary>
    /// Raised before the player gets the goods of a purchase, which may be some time after they paid. Listeners may change what the pack contains.
    /// </summary>
    public event Action<IAPProduct, GiftPack>? Unpacking;

    /// <summary>Raised after a purchase. What listeners change in the save is saved together with the goods.</summary>
    public event Action<IAPProduct>? ProductPurchased;

    /// <summary>The store where the player pays: the built-in one, or that of the social network.</summary>
    public static IStore Store
    {
        get => store.Value;
        set => store.Value = value;
    }

    /// <summary>
    /// Key of the product that the player has chosen on one of the store's own pages, outside the game. Empty for none. The player can buy it as soon
    /// as they are on the map.
    /// </summary>
    public static string PromotedProductKey
    {
        get => promoted.Value;
        set => promoted.Value = value;
    }

    /// <summary>The player's visit to the shop, for analytics. Has the default values while the shop is closed.</summary>
    public ShopVisit CurrentVisit { get; set; } = new();

    public IAPProductsStorage ProductsStorage { get; } = new(StoreProductsData.Current);

    /// <summary>Whether anything can be bought for money now.</summary>
    public bool IsInitialized => ShopFeature.SellsForMoney && ProductsStorage.Products.Any(product => product.IsProductInitialized);

    /// <summary>The message for players who try to buy something when nothing can be bought.</summary>
    public static PopupMessage UnavailableMessage => ShopFeature.SellsForMoney ? PopupMessage.WaitForIAPInitialized : PopupMessage.IAPNotAllowed;

    /// <summary>Asks the store for all prices that are not known yet. Returns whether anything can be bought now.</summary>
    public bool TryInitializePaymentSystem()
    {
        var withoutPrice = ProductsStorage.Products.Where(product => !product.IsProductInitialized && product.StoreKey != "");
        StoreProduct[] unknown = [.. withoutPrice.Select(product => new StoreProduct(product.StoreKey, product.Price, "USD", product.Type))];
        // Connects to the store even if the game sells nothing for money, because the store then reports earlier purchases. The game asks for no prices
        // in that case.
        if (unknown.Length > 0)
            Store.Connect(ShopFeature.SellsForMoney ? unknown : [], UpdatePrices);
        return IsInitialized;
    }

    /// <summary>Adds the products of offers, so that they can be bought.</summary>
    public void AddOfferProducts(IEnumerable<ISpecialOfferProduct> offers)
    {
        foreach (var offer in offers)
            ProductsStorage.AddNewProductItem(new(offer));
        TryInitializePaymentSystem();
    }

    /// <summary>Lets the player buy the product, and shows them what they get.</summary>
    public void BuyProductID(IAPProduct product)
    {
        var wait = UIMainController.Window<UIWaitBackground>();
        // Allows only one purchase at a time, because there is only one payment window, and its answer would count for both.
        if (wait.IsWindowVisible() || UIMainController.Window<UIStoreSheet>().IsWindowVisible())
            return;
        if (!IsInitialized || !product.IsProductInitialized)
        {
            ReportFailure(product, StoreFailure.NoConnection);
            return;
        }
        wait.OpenWindow();
        product.SoldAt = GameServerTimer.GetServerTime();
        // Stores the product with the purchase, so that the player gets what they were shown, even if the offer changes.
        Store.Buy(product.StoreKey, FieldJson.Write(product), reason =>
        {
            wait.CloseWindow();
            ReportFailure(product, reason);
        });
    }

    /// <summary>
    /// Lets the player buy the product that they have chosen outside the game. Does nothing until they are on the map, because before that they may
    /// not have accepted the terms.
    /// </summary>
    public void SellPromoted()
    {
        if (!GameServer.Instance.IsPlayerOnMap || ProductsStorage.GetItemByProductKey(PromotedProductKey) is not { IsProductInitialized: true } chosen)
            return;
        PromotedProductKey = "";
        BuyProductID(chosen);
    }

    protected override void Init()
    {
        Store.Purchased += DeliverPurchase;
        // After a switch to another save, gives the latest purchases again, because that save may be older than the purchases.
        GameController.Instance.SoftResetBegins += () =>
        {
            if (bought.Count > 0 && !Store.RestoresPurchases)
                DeliverAndConfirm(bought.Values);
            StopRoutines();
        };
    }

    void ReportFailure(IAPProduct product, StoreFailure reason)
    {
        AnalyticsController.Track(new BuyIAPFail(product.Key, product.PriceUSD, $"{reason}", CurrentVisit));
        if (reason != StoreFailure.Cancelled)
            UILostConnectionPopup.Tell(reason == StoreFailure.NoConnection ? UnavailableMessage : PopupMessage.PurchaseFailed);
    }

    void UpdatePrices(IReadOnlyList<StoreProduct> sold)
    {
        foreach (var product in ProductsStorage.Products)
            product.MobileProductData = sold.FirstOrDefault(known => known.Id == product.StoreKey) ?? product.MobileProductData;
        SellPromoted();
    }

    void DeliverPurchase(StorePurchase purchase)
    {
        if (ProductOf(purchase) == null)
        {
            App.Log.Warn($"The store reports a purchase of an unknown product: {purchase}");
            return;
        }
        bought[purchase.transaction] = purchase;
        DeliverAndConfirm([purchase]);
    }

    void DeliverAndConfirm(IReadOnlyCollection<StorePurchase> purchases)
    {
        bool isSafe = StorageController.Instance.SaveDurably(() =>
        {
            foreach (var purchase in purchases)
                GiveOnce(purchase);
        });
        if (!isSafe)
            return;
        foreach (var purchase in purchases)
            Store.Confirm(purchase.transaction);
    }

    void GiveOnce(StorePurchase purchase)
    {
        var (data, transaction) = (StorageController.Part<IAPData>(), purchase.transaction);
        if (data.transactions.Contains(transaction) || ProductOf(purchase) is not { } product)
            return;
        data.transactions.Add(transaction);
        // Closed before the purchase is reported, because the report tells in which windows the player has bought the product.
        var wait = UIMainController.Window<UIWaitBackground>();
        bool isAwaited = wait.IsWindowVisible();
        if (isAwaited)
            wait.CloseWindow();
        bool wasDepositor = data.IAPHistory.IsDepositor();
        data.IAPHistory.AddNewPurchase(product.Key, product.PriceUSD, product.OfferVersion, UIGameWindow.IsMachineOpen);
        var pack = product.Pack;
        pack.IsBought = true;
        Unpacking.Raise(product, pack);
        var rewards = pack.RecordAsPending(product.Key);
        AnalyticsController.Track(new BuyIAP(product.Key, product.PriceUSD, wasDepositor, CurrentVisit) { Id = transaction });
        ProductPurchased.Raise(product);
        GameServer.SaveMoney(product.Key, product.Price, product.Currency, product.PriceUSD);
        Run(ShowRewards(rewards, pack.box, isAwaited));
    }

    // Returns the purchased product. Null if only a newer build knows the product, or if its offer has not arrived yet. The store then keeps the
    // purchase.
    IAPProduct? ProductOf(StorePurchase purchase)
    {
        var known = ProductsStorage.Products.FirstOrDefault(product => product.StoreKey == purchase.productId);
        if (purchase.note == "")
            return known;
        try
        {
            var product = FieldJson.Read<IAPProduct>(purchase.note);
            product.MobileProductData = known?.MobileProductData;
            return product;
        }
        catch (JsonException)
        {
            return known;
        }
    }

    // If the player is still waiting for the purchase, they see the goods at once. Otherwise they see them when they are back on the map.
    static IEnumerator<Wait> ShowRewards(List<PendingReward> rewards, string box, bool isAwaited)
    {
        if (!isAwaited)
            yield return Wait.Until(() => UIMainController.Instance.IsHomeInFront);
        if (rewards.Count > 0)
            UIMainController.Window<UIOpenGiftBoxPopup>().Open(rewards, SkeletalTitle.TitleType.Congratulaions, box, offersExtraGift: false);
    }
}

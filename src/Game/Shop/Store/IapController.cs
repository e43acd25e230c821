using System.Text.Json;
using Hopreel.Common.Gifts;
using Hopreel.Game.Net;
using Hopreel.Phone;

namespace Hopreel.Game.Shop.Store;

/// <summary>
/// Sells for money. The store keeps each purchase, and hands it in again, until the save that has its goods is on the disk, and the save
/// knows each purchase that it has the goods of. So they are given once, whatever happens in between.
/// </summary>
public sealed class IapController : SceneSingleton<IapController>
{
    static readonly PerRun<IStore> store = new(static () =>
    {
        var fair = new FairStore(
            UIStoreSheet.Ask, StoreProductsData.Current.pocketMoney, static () => GameServerTimer.IsKnown ? DateTimeUtils.GetCurrentLocalDate0HourTimeUtc() : 0,
            StoreProductsData.Current.storeFails);
        return NetworkStore.Secret == "" ? fair : new NetworkStore(fair);
    });
    static readonly PerRun<string> promoted = new(() => "");

    /// <summary>What a save that takes the place of this one may lack.</summary>
    readonly Dictionary<string, StorePurchase> bought = [];

    /// <summary>Purchases of other games that the player has left in this run. The game server has their goods.</summary>
    readonly HashSet<string> elsewhere = [];

    /// <summary>The store has told prices, for the first time or of products that came later.</summary>
    public event Action? PaymentSystemInitialized;

    /// <summary>Something was bought, perhaps some time ago, and what the pack holds is about to be the player's: a listener may change that.</summary>
    public event Action<IAPProduct, GiftPack>? Unpacking;

    /// <summary>Something was bought. What a listener changes in the save now is saved together with the goods.</summary>
    public event Action<IAPProduct>? ProductPurchased;

    /// <summary>The one that this phone has.</summary>
    public static IStore Store
    {
        get => store.Value;
        set => store.Value = value;
    }

    /// <summary>The key of what the player has chosen on a page of the store, outside the game. He may buy it as soon as he is here.</summary>
    public static string Promoted
    {
        get => promoted.Value;
        set => promoted.Value = value;
    }

    public IAPProductsStorage ProductsStorage { get; } = new(StoreProductsData.Current);

    /// <summary>Whether anything can be bought.</summary>
    public bool IsInitialized => ShopFeature.IsOpen && ProductsStorage.Products.Any(product => product.IsProductInitialized);

    /// <summary>What to say where nothing can be bought.</summary>
    public static PopupMessage WhyClosed => ShopFeature.IsOpen ? PopupMessage.WaitForIAPInitialized : PopupMessage.IAPNotAllowed;

    /// <summary>Asks the store for all prices that are not known yet. True when something can be bought by now.</summary>
    public bool TryInitializePaymentSystem()
    {
        StoreProduct[] unknown =
        [
            .. ProductsStorage.Products.Where(product => !product.IsProductInitialized && product.StoreKey != "")
                .Select(product => new StoreProduct(product.StoreKey, product.Price, "USD", product.Type)),
        ];
        // A closed stall sells nothing, but what was paid for before comes all the same.
        if (unknown.Length > 0) Store.Connect(ShopFeature.IsOpen ? unknown : [], TakePrices);
        return IsInitialized;
    }

    /// <summary>What offers sell can be bought from now on.</summary>
    public void AddOfferProducts(IEnumerable<ISpecialOfferProduct> offers)
    {
        foreach (var offer in offers) ProductsStorage.AddNewProductItem(new(offer));
        TryInitializePaymentSystem();
    }

    /// <summary>Lets the player buy it, and shows him what he gets.</summary>
    public void BuyProductID(IAPProduct product)
    {
        var wait = UIMainController.Window<UIWaitBackground>();
        // One after another: the sheet would answer for both.
        if (wait.IsWindowVisible() || UIMainController.Window<UIStoreSheet>().IsWindowVisible()) return;
        if (!IsInitialized || !product.IsProductInitialized)
        {
            Tell(product, StoreFailure.NoConnection);
            return;
        }
        wait.OpenWindow();
        product.SoldAt = GameServerTimer.GetServerTime();
        // Offers change: he gets what he was shown.
        Store.Buy(product.StoreKey, FieldJson.Write(product), reason =>
        {
            wait.CloseWindow();
            Tell(product, reason);
        });
    }

    /// <summary>Lets the player buy what he has come for. Before he is on the map he may not even have agreed to the terms.</summary>
    public void SellPromoted()
    {
        if (!GameServer.Instance!.IsPlayerOnMap || ProductsStorage.GetItemByProductKey(Promoted) is not { IsProductInitialized: true } chosen) return;
        Promoted = "";
        BuyProductID(chosen);
    }

    protected override void Init()
    {
        Store.Purchased += Take;
        GameServer.Instance!.GameLeft += paid =>
        {
            elsewhere.UnionWith(paid);
            // If that game went on at another computer, it lacks what was bought here since: that comes along.
            foreach (var purchase in StorageController.Part<IAPData>().latest) bought.TryAdd(purchase.transaction, purchase);
        };
        // The save that comes may not know what was bought since it was stored.
        GameController.Instance!.SoftResetBegins += () =>
        {
            if (bought.Count > 0 && !Store.FollowsSaves) GiveForGood(bought.Values);
            StopRoutines();
        };
    }

    static void Tell(IAPProduct product, StoreFailure reason)
    {
        AnalyticsController.Track(new BuyIAPFail(product.Key, product.PriceUSD, $"{reason}"));
        if (reason != StoreFailure.Cancelled)
            UILostConnectionPopup.Tell(reason == StoreFailure.NoConnection ? WhyClosed : PopupMessage.PurchaseFailed);
    }

    void TakePrices(IReadOnlyList<StoreProduct> sold)
    {
        foreach (var product in ProductsStorage.Products)
            product.MobileProductData = sold.FirstOrDefault(known => known.Id == product.StoreKey) ?? product.MobileProductData;
        if (sold.Count > 0) PaymentSystemInitialized.Raise();
        SellPromoted();
    }

    void Take(StorePurchase purchase)
    {
        if (ProductOf(purchase) == null)
        {
            App.Log.Warn($"nobody knows yet what this is: {purchase}");
            return;
        }
        bought[purchase.transaction] = purchase;
        GiveForGood([purchase]);
    }

    void GiveForGood(IReadOnlyCollection<StorePurchase> purchases)
    {
        bool isSafe = StorageController.Instance!.SaveForGood(() =>
        {
            foreach (var purchase in purchases) GiveOnce(purchase);
        });
        foreach (var purchase in purchases)
            if (isSafe || elsewhere.Contains(purchase.transaction)) Store.Confirm(purchase.transaction);
    }

    void GiveOnce(StorePurchase purchase)
    {
        var (data, transaction) = (StorageController.Part<IAPData>(), purchase.transaction);
        if (data.transactions.Contains(transaction) || ProductOf(purchase) is not { } product) return;
        if (elsewhere.Contains(transaction) && product.Type != ProductType.NonConsumable) return;
        data.transactions.Add(transaction);
        if (GameServer.Instance!.KnowsAll) data.latest.Clear();
        data.latest.Add(purchase);
        bool onLevel = UIMainController.Instance.GetWindow("SlotMachinePopup")?.IsWindowVisible() == true;
        data.IAPHistory.AddNewPurchase(product.Key, product.PriceUSD, product.OfferVersion, onLevel);
        AnalyticsController.Track(new BuyIAP(product.Key, product.PriceUSD) { Id = transaction });
        var pack = product.Pack;
        Unpacking.Raise(product, pack);
        var rewards = pack.Owe();
        ProductPurchased.Raise(product);
        GameServer.SaveMoney(product.Key, product.Price, product.Currency, product.PriceUSD);
        Run(HandOver(rewards, pack.box));
    }

    // Null for what a newer build sells, or an offer that has not come yet: the store keeps it.
    IAPProduct? ProductOf(StorePurchase purchase)
    {
        var known = ProductsStorage.Products.FirstOrDefault(product => product.StoreKey == purchase.productId);
        if (purchase.note == "") return known;
        try
        {
            var product = FieldJson.Read<IAPProduct>(purchase.note);
            product.MobileProductData = known?.MobileProductData;
            return product;
        }
        catch (JsonException) { return known; }
    }

    // At once to who waits for it. What comes late waits until he is back on the map.
    static IEnumerator<Wait> HandOver(List<PendingReward> rewards, string box)
    {
        var wait = UIMainController.Window<UIWaitBackground>();
        if (wait.IsWindowVisible()) wait.CloseWindow();
        else yield return Wait.Until(() => UIMainController.Instance.IsHomeInFront);
        if (rewards.Count > 0) UIMainController.Window<UIOpenGiftBoxPopup>().Open(rewards, SkeletalTitle.TitleType.Congratulaions, box, offersMore: false);
    }
}

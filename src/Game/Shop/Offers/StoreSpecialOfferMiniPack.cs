using System.Text.Json.Serialization;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Shop.Offers;

/// <summary>A pack of an offer that costs money.</summary>
public sealed class StoreSpecialOfferMiniPack : SpecialOfferMiniPack, ISpecialOfferProduct
{
    [JsonInclude]
    Keys productKey = new(),
        previousProductKey = new();

    public string ProductKey => productKey.key;

    public string StoreKey => productKey.android;

    public decimal Price => productKey.price;

    public string PreviousProductKey => previousProductKey.key;

    int ISpecialOfferProduct.OfferVersion => Offer.OfferVersion;

    public override string HistoryKey => ProductKey;

    // Also asks whether the game still sells for money, because the game server may stop that after the store has answered.
    public override bool IsInitialized => ShopFeature.SellsForMoney && Product is { IsProductInitialized: true };

    public override bool IsPayable => CanPayIn(days: 0);

    public override string PriceText => Product?.GetPrice() ?? "";

    public override string OldPriceText => Percent > 0 && Find(PreviousProductKey) is { } previous ? previous.GetPrice() : "";

    /// <summary>The product that the store sells. Null if no product has this key.</summary>
    public IAPProduct? Product => Find(ProductKey);

    public override bool CanPayIn(int days) => Product is { } product && IapController.Store.CanPay(product.Price, days);

    public override void Use(Action? whenBought = null)
    {
        if (!IsSoldOut && Product is { } product)
            IapController.Instance.BuyProductID(product);
    }

    static IAPProduct? Find(string key) => IapController.Instance.ProductsStorage.GetItemByProductKey(key);

    /// <summary>The keys of a product in the game and in the store, and its price in dollars.</summary>
    sealed class Keys
    {
        public string key = "",
            android = "";

        [JsonPropertyName("$android")]
        public decimal price = 0;
    }
}

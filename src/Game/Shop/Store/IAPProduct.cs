using System.Text.Json.Serialization;
using Hopreel.Common.Gifts;
using Hopreel.Phone;

namespace Hopreel.Game.Shop.Store;

/// <summary>Something that costs money: a row of content/settings/StoreProductsData.json, or a product of one of the game server's offers.</summary>
public sealed class IAPProduct
{
    [JsonInclude]
    string productKey = "",
        gpProductId = "";

    [JsonInclude]
    List<StoreGift> rewards = [];

    [JsonInclude]
    decimal price;

    [JsonInclude]
    int offerVersion;

    [JsonInclude]
    string previousKey = "";

    [JsonInclude]
    bool isOffer;

    public IAPProduct() { }

    public IAPProduct(ISpecialOfferProduct offer)
    {
        (productKey, gpProductId, rewards, price) = (offer.ProductKey, offer.StoreKey, offer.RewardsList, offer.Price);
        (offerVersion, previousKey, isOffer) = (offer.OfferVersion, offer.PreviousProductKey, true);
    }

    /// <summary>The product's key in the game and in the player's purchase history.</summary>
    public string Key => productKey;

    /// <summary>The product's ID in the store. Empty if the store cannot sell the product.</summary>
    public string StoreKey => gpProductId;

    public IReadOnlyList<StoreGift> RewardsList => rewards;

    /// <summary>Whether the product can be bought again or stays with the player for good.</summary>
    [JsonInclude, JsonPropertyName("productType")]
    public ProductType Type { get; private set; }

    /// <summary>
    /// The Unix time at which the player last began to buy the product in this run, by the game server's clock. 0 for never. A product that is read from a
    /// stored purchase has the time of that purchase.
    /// </summary>
    [JsonInclude]
    public int SoldAt { get; internal set; }

    /// <summary>Whether the product stays with the player for good and they already have it.</summary>
    public bool IsOwned => Type == ProductType.NonConsumable && StorageController.Part<IAPData>().IAPHistory.IsProductPurchased(productKey);

    /// <summary>The price that the game uses for its own decisions. The player pays the store's price.</summary>
    public float PriceUSD => (float)price;

    public bool IsOfferProduct => isOffer;

    public int OfferVersion => offerVersion;

    /// <inheritdoc cref="ISpecialOfferProduct.PreviousProductKey"/>
    public string PreviousKey => previousKey;

    /// <summary>The store's data about the product, such as the price. Null if the store has not answered yet, or if it does not sell the product.</summary>
    [JsonIgnore]
    public StoreProduct? MobileProductData { get; set; }

    /// <summary>Whether the store has answered and sells the product.</summary>
    public bool IsProductInitialized => MobileProductData != null;

    public int CoinsReward => rewards.Where(gift => gift.Goods == Goods.Coins).Sum(gift => gift.Count);

    /// <summary>The goods in their gift box.</summary>
    public GiftPack Pack => new() { gifts = [.. rewards], box = StoreProductsData.Current.BoxOf(productKey) };

    /// <summary>The price that the player pays, or the game's own price if the store has not answered yet.</summary>
    public decimal Price => MobileProductData?.Price ?? price;

    /// <summary>The currency of <see cref="Price"/>: three letters, such as "EUR".</summary>
    public string Currency => MobileProductData?.Currency ?? "USD";

    /// <summary>The price as text for a button.</summary>
    public string GetPrice() => Language.FormatPrice(Price, Currency);

    /// <summary>Creates the product's own picture or, if it has none, a picture of its gift box.</summary>
    public SceneObject CreatePicture(float side) => App.Art.Has($"shop/{Key}") ? new KitIcon($"shop/{Key}", side) : new PackIcon(Pack, side);
}

using System.Text.Json.Serialization;
using Hopreel.Common.Gifts;
using Hopreel.Phone;

namespace Hopreel.Game.Shop.Store;

/// <summary>Something that can be had for money: a row of content/settings/StoreProductsData.json, or what an offer of the server sells.</summary>
public sealed class IAPProduct
{
    [JsonInclude] string productKey = "", gpProductId = "";
    [JsonInclude] List<StoreGift> rewards = [];
    [JsonInclude] decimal price;
    [JsonInclude] int offerVersion;
    [JsonInclude] string previousKey = "";
    [JsonInclude] bool isOffer;

    public IAPProduct() { }

    public IAPProduct(ISpecialOfferProduct offer)
    {
        (productKey, gpProductId, rewards, price) = (offer.ProductKey, offer.StoreKey, offer.RewardsList, offer.Price);
        (offerVersion, previousKey, isOffer) = (offer.OfferVersion, offer.PreviousProductKey, true);
    }

    /// <summary>Its name here, in the store and in the player's history.</summary>
    public string Key => productKey;

    /// <summary>The store's own name for it; without one it cannot be sold.</summary>
    public string StoreKey => gpProductId;

    public IReadOnlyList<StoreGift> RewardsList => rewards;

    /// <summary>What becomes of it once it is bought.</summary>
    [JsonInclude, JsonPropertyName("productType")] public ProductType Type { get; private set; }

    /// <summary>When the player last went to buy it, by the time that days are counted by; 0 for never.</summary>
    [JsonInclude] public int SoldAt { get; internal set; }

    /// <summary>The player has it for good, and needs no other.</summary>
    public bool IsOwned => Type == ProductType.NonConsumable && StorageController.Part<IAPData>().IAPHistory.IsProductPurchased(productKey);

    /// <summary>What the game itself counts with. What the player pays is the store's price.</summary>
    public float PriceUSD => (float)price;

    public bool IsOfferProduct => isOffer;

    public int OfferVersion => offerVersion;

    /// <inheritdoc cref="ISpecialOfferProduct.PreviousProductKey"/>
    public string PreviousKey => previousKey;

    /// <summary>Null until the store has answered.</summary>
    [JsonIgnore] public StoreProduct? MobileProductData { get; set; }

    /// <summary>Whether the store sells it.</summary>
    public bool IsProductInitialized => MobileProductData != null;

    public int CoinsReward => rewards.Where(gift => gift.Goods == Goods.Coins).Sum(gift => gift.Count);

    /// <summary>What is handed over, in its box.</summary>
    public GiftPack Pack => new() { gifts = [.. rewards], box = StoreProductsData.Current.BoxOf(productKey) };

    /// <summary>What the player pays, as far as that is known.</summary>
    public decimal Price => MobileProductData?.Price ?? price;

    /// <summary>Three letters.</summary>
    public string Currency => MobileProductData?.Currency ?? "USD";

    /// <summary>As it is written on a button.</summary>
    public string GetPrice() => Language.Money(Price, Currency);

    /// <summary>Its own picture, or the box that it comes in.</summary>
    public SceneObject CreatePicture(float side) => App.Art.Has($"shop/{Key}") ? new KitIcon($"shop/{Key}", side) : new PackIcon(Pack, side);
}

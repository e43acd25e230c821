using Hopreel.Phone;

namespace Hopreel.Game.Shop.Store;

/// <summary>What can be had for money: content/settings/StoreProductsData.json.</summary>
public sealed class StoreProductsData
{
    /// <summary>What is always on the shelf.</summary>
    public List<IAPProduct> ProductsData = [];

    /// <summary>What only the store itself shows, outside the game.</summary>
    public List<IAPProduct> PromotedProducts = [];

    /// <summary>The key of the one that the bear praises.</summary>
    public string bearsFavourite = "";

    /// <summary>The boxes that products come in, as packs name them, by the product's key.</summary>
    public Dictionary<string, string> boxes = [];

    /// <summary>That of every other product.</summary>
    public string usualBox = "giftbox_2";

    /// <summary>What players pay with as long as no real store takes the place of the fair's own.</summary>
    public PocketMoney pocketMoney = new();

    /// <summary>Nothing can be bought, for this reason: to try what the game says then.</summary>
    public StoreFailure? storeFails;

    /// <summary>Newer content may bring it anew.</summary>
    public static StoreProductsData Current => ResourceManager.GetNewestSettings<StoreProductsData>();

    public string BoxOf(string productKey) => boxes.GetValueOrDefault(productKey, usualBox);
}

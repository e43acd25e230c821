using Hopreel.Phone;

namespace Hopreel.Game.Shop.Store;

/// <summary>The products that cost money: content/settings/StoreProductsData.json.</summary>
public sealed class StoreProductsData
{
    /// <summary>Products that are always for sale in the shop.</summary>
    public List<IAPProduct> ProductsData = [];

    /// <summary>Products that only the store's own pages show, outside the game.</summary>
    public List<IAPProduct> PromotedProducts = [];

    /// <summary>Key of the product that the shopkeeper recommends.</summary>
    public string bearsFavourite = "";

    /// <summary>The gift boxes of products, by the product's key. The boxes have the same names as in gift packs.</summary>
    public Dictionary<string, string> boxes = [];

    /// <summary>The gift box of all other products.</summary>
    public string usualBox = "giftbox_2";

    /// <summary>The play money that players pay with as long as the game has no real store.</summary>
    public PocketMoney pocketMoney = new();

    /// <summary>For testing: every purchase fails for this reason, so the game shows its message. Null for normal sales.</summary>
    public StoreFailure? storeFails;

    /// <summary>The settings, with changes from content bundles.</summary>
    public static StoreProductsData Current => ResourceManager.GetNewestSettings<StoreProductsData>();

    public string BoxOf(string productKey) => boxes.GetValueOrDefault(productKey, usualBox);
}

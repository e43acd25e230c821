namespace Hopreel.Game.Shop.Store;

/// <summary>All products that cost money. If two products have the same key, the first one counts, unless the second is a newer version of an offer.</summary>
public sealed class IAPProductsStorage
{
    readonly OrderedDictionary<string, IAPProduct> products = [];

    public IAPProductsStorage(StoreProductsData settings)
    {
        settings.ProductsData.ForEach(AddNewProductItem);
        BankProducts = [.. products.Values];
        settings.PromotedProducts.ForEach(AddNewProductItem);
    }

    /// <summary>The products that are always for sale in the shop, in the order in which they are shown.</summary>
    public IReadOnlyList<IAPProduct> BankProducts { get; }

    public IEnumerable<IAPProduct> Products => products.Values;

    /// <summary>Adds a product. Leaves it out if it has no price or no goods, which is a mistake, or if this build does not know the goods.</summary>
    public void AddNewProductItem(IAPProduct product)
    {
        if (product.PriceUSD <= 0 || product.RewardsList.Count == 0)
            return;
        // If the same offer is made again, it may sell something else, so its product replaces the old one.
        if (!products.TryAdd(product.Key, product) && products[product.Key] is { IsOfferProduct: true } old && old.OfferVersion < product.OfferVersion)
            products[product.Key] = product;
    }

    public IAPProduct? GetItemByProductKey(string key) => products.GetValueOrDefault(key);
}

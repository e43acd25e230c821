namespace Hopreel.Game.Shop.Store;

/// <summary>Everything that can be had for money. Of two products with one key the first counts.</summary>
public sealed class IAPProductsStorage
{
    readonly OrderedDictionary<string, IAPProduct> products = [];

    public IAPProductsStorage(StoreProductsData settings)
    {
        AddWhatIsWhole(settings.ProductsData);
        BankProducts = [.. products.Values];
        AddWhatIsWhole(settings.PromotedProducts);
    }

    /// <summary>What is always on the shelf, in its order there.</summary>
    public IReadOnlyList<IAPProduct> BankProducts { get; }

    public IEnumerable<IAPProduct> Products => products.Values;

    public void AddNewProductItem(IAPProduct product)
    {
        // An offer that is made anew sells something else.
        if (!products.TryAdd(product.Key, product) && products[product.Key] is { IsOfferProduct: true } old && old.OfferVersion < product.OfferVersion)
            products[product.Key] = product;
    }

    public IAPProduct? GetItemByProductKey(string key) => products.GetValueOrDefault(key);

    // Newer content may sell what only a newer build can give. Settings leave that out, and a price that is none.
    void AddWhatIsWhole(List<IAPProduct> sold)
    {
        foreach (var product in sold)
            if (product is { RewardsList.Count: > 0, PriceUSD: > 0 }) AddNewProductItem(product);
    }
}

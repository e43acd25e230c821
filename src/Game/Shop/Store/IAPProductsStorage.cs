namespace Hopreel.Game.Shop.Store;

/// <summary>Everything that can be had for money. Of two products with one key the first counts.</summary>
public sealed class IAPProductsStorage
{
    readonly OrderedDictionary<string, IAPProduct> products = [];

    public IAPProductsStorage(StoreProductsData settings)
    {
        foreach (var product in settings.ProductsData) AddNewProductItem(product);
        BankProducts = [.. products.Values];
        foreach (var product in settings.PromotedProducts) AddNewProductItem(product);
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
}

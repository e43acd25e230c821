namespace Hopreel.Phone;

/// <summary>A product of the store, at the price for this player.</summary>
/// <param name="Currency">Three letters, such as "EUR".</param>
public sealed record StoreProduct(string Id, decimal Price, string Currency, ProductType Type = ProductType.Consumable);

/// <summary>A paid purchase.</summary>
public sealed record StorePurchase
{
    /// <summary>The purchase's unique id.</summary>
    public string transaction = "";

    public string productId = "";

    /// <summary>Whether the player owns the product for good.</summary>
    public bool isOwned;

    /// <summary>The text that the game has passed to <see cref="IStore.Buy"/>.</summary>
    public string note = "";
}

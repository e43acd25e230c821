namespace Hopreel.Phone;

/// <summary>Something that the store sells, at the price that this player pays.</summary>
/// <param name="Currency">Three letters, such as "EUR".</param>
public sealed record StoreProduct(string Id, decimal Price, string Currency, ProductType Type = ProductType.Consumable);

/// <summary>Something that was paid for.</summary>
public sealed record StorePurchase
{
    /// <summary>No other purchase has the same.</summary>
    public string transaction = "";

    public string productId = "";

    /// <summary>It belongs to the player for good.</summary>
    public bool isOwned;

    /// <summary>What the game has written on it.</summary>
    public string note = "";
}

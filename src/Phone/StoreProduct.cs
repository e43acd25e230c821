namespace Hopreel.Phone;

/// <summary>Something that the store sells, at the price that this player pays.</summary>
/// <param name="Currency">Three letters, such as "EUR".</param>
public sealed record StoreProduct(string Id, decimal Price, string Currency);

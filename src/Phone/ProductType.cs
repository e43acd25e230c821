using System.Text.Json.Serialization;

namespace Hopreel.Phone;

/// <summary>What becomes of a product once it is bought.</summary>
[JsonConverter(typeof(JsonStringEnumConverter<ProductType>))]
public enum ProductType
{
    /// <summary>It is used up, and can be bought again.</summary>
    Consumable,

    /// <summary>It belongs to the player for good: nobody buys it twice, and it comes back to him in every new game.</summary>
    NonConsumable,

    /// <summary>It is paid for again and again.</summary>
    Subscription,
}

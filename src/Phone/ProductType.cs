using System.Text.Json.Serialization;

namespace Hopreel.Phone;

/// <summary>What happens to a product after it is bought.</summary>
[JsonConverter(typeof(JsonStringEnumConverter<ProductType>))]
public enum ProductType
{
    /// <summary>The product is used up and can be bought again.</summary>
    Consumable,

    /// <summary>The player owns the product for good: it can be bought only once, and is delivered again in every new game.</summary>
    NonConsumable,

    /// <summary>The product is paid for regularly.</summary>
    Subscription,
}

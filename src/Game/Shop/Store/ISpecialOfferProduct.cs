using Hopreel.Common.Gifts;

namespace Hopreel.Game.Shop.Store;

/// <summary>A product that an offer sells for money.</summary>
public interface ISpecialOfferProduct
{
    string ProductKey { get; }
    List<StoreGift> RewardsList { get; }

    /// <summary>The price in dollars.</summary>
    decimal Price { get; }

    string StoreKey { get; }
    int OfferVersion { get; }

    /// <summary>Key of the product whose price is shown as the old price of this product. Empty for none.</summary>
    string PreviousProductKey { get; }
}

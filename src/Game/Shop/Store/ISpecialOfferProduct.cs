using Hopreel.Common.Gifts;

namespace Hopreel.Game.Shop.Store;

/// <summary>What an offer sells for money, as the catalogue wants to know it.</summary>
public interface ISpecialOfferProduct
{
    string ProductKey { get; }
    List<StoreGift> RewardsList { get; }

    /// <summary>Dollars.</summary>
    decimal Price { get; }

    string StoreKey { get; }
    int OfferVersion { get; }

    /// <summary>The product whose price is shown crossed out, or "".</summary>
    string PreviousProductKey { get; }
}

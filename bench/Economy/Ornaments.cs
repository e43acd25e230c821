using Hopreel.Common.Core.Content;
using Hopreel.Game.Shop.Bank;

namespace Hopreel.Bench.Economy;

/// <summary>
/// Permanent decorations of the fair. At the end of a visit, the player buys the cheapest missing one if this leaves them enough coins for ten carrots.
/// </summary>
sealed class Ornaments : Pastime
{
    // Seasonal ornaments are sold only in some months. The simulated month offers that of January.
    static readonly ShopItem[] ornaments =
    [
        .. ResourceManager.GetSettings<ShopSettings>().ornaments.Where(item => item.months is [] or [1, ..]).OrderBy(item => item.Price),
    ];

    public int Bought { get; private set; }

    public override void EndVisit(Visitor visitor)
    {
        if (Bought < ornaments.Length && visitor.Coins >= ornaments[Bought].Price + ShopPurchases.PriceOf(10))
            visitor.Pay(ornaments[Bought++].Price);
    }
}

using Hopreel.Common.Core.Content;
using Hopreel.Game.Shop.Bank;

namespace Hopreel.Bench.Economy;

/// <summary>What stands at the fair for good. He buys the next as soon as he could still pay for a bunch of carrots.</summary>
sealed class Ornaments : Pastime
{
    // Of those that a season brings there is one in a month.
    static readonly ShopItem[] ornaments = [.. ResourceManager.GetSettings<ShopSettings>().ornaments.Where(item => item.months is [] or [1, ..]).OrderBy(item => item.Price)];

    public int Bought { get; private set; }

    public override void EndVisit(Visitor visitor)
    {
        if (Bought < ornaments.Length && visitor.Coins >= ornaments[Bought].Price + Stall.PriceOf(10)) visitor.Pay(ornaments[Bought++].Price);
    }
}

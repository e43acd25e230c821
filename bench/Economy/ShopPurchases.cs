using Hopreel.Common.Core.Content;
using Hopreel.Common.Core.State;
using Hopreel.Game.Shop.Bank;

namespace Hopreel.Bench.Economy;

/// <summary>The shop: a free box and a cheap offer each day, and carrots for coins.</summary>
sealed class ShopPurchases : Pastime
{
    static readonly ShopSettings shop = ResourceManager.GetSettings<ShopSettings>();
    static readonly ShopItem bunch = shop.items.First(item => item.pack.gifts[0].Goods == Goods.Carrots);

    public int Bought { get; private set; }

    /// <summary>Returns the lowest price in coins of the given number of carrots. Leaves out packs with more carrots than that.</summary>
    public static int PriceOf(int carrots) =>
        shop
            .items.Where(item => item.pack.gifts[0] is var gift && gift.Goods == Goods.Carrots && gift.Count <= carrots)
            .Min(item => item.Price * carrots / item.pack.gifts[0].Count);

    public override (string, int, int, int)? Aim => ("carrots bought in the month", Bought, 20, 60);

    public override int? CarrotPrice => bunch.Price;

    public override void BeginDay(Visitor visitor, int day)
    {
        var today = (DayOfWeek)(day % 7);
        visitor.Take(shop.freeItems.First(item => item.minLevel <= visitor.Level && (item.days.Count == 0 || item.days.Contains(today))).pack);
        var little = shop.littleItems[day % shop.littleItems.Count];
        if (visitor.Coins < little.Price)
            return;
        visitor.Pay(little.Price);
        visitor.Take(little.pack);
    }

    public override void GetCarrots(Visitor visitor)
    {
        Bought += bunch.pack.gifts[0].Count;
        visitor.Take(bunch.pack);
    }
}

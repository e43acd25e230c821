using Hopreel.Common.Core.State;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;
using Hopreel.Phone;

namespace Hopreel.Bench.Economy;

/// <summary>Purchases with pocket money: packs with carrots when these run short. A player who wants the golden ticket buys that first.</summary>
sealed class MoneyPurchases(Wish wish) : Pastime
{
    /// <summary>The shop's price of a carrot in coins.</summary>
    static readonly int coinsForACarrot = ShopPurchases.PriceOf(10) / 10;

    static readonly PocketMoney pocketMoney = StoreProductsData.Current.pocketMoney;
    static readonly SpecialOffer[] offers = ReadOffers();

    readonly HashSet<string> bought = [];
    decimal purse = pocketMoney.first;
    int today = 1,
        carrots;

    public decimal Spent { get; private set; }

    /// <summary>The day on which the player bought the golden ticket, or 0.</summary>
    public int TicketDay { get; private set; }

    // Leaves out the carrots that the golden ticket brings, because the pastimes that give them count them themselves.
    public override int CarrotsForMoney => carrots;

    public override int? CarrotPrice => wish != Wish.Nothing && (wish != Wish.Ticket || TicketDay > 0) && FindBestPack() != null ? 0 : null;

    public override void BeginDay(Visitor visitor, int day)
    {
        purse = Math.Min(pocketMoney.most, purse + (day - today) * pocketMoney.aDay);
        today = day;
    }

    public override void EndVisit(Visitor visitor)
    {
        if (wish != Wish.Ticket || TicketDay > 0 || Packs(SpecialOfferLocation.BattlePass).Single() is var ticket && ticket.Price > purse)
            return;
        Pay(ticket);
        TicketDay = today;
        visitor.HasTicket = true;
    }

    public override void GetCarrots(Visitor visitor)
    {
        var pack = FindBestPack()!;
        Pay(pack);
        carrots += CountOf(pack, Goods.Carrots);
        foreach (var gift in pack.RewardsList)
            visitor.Take(gift.Goods, gift.Count);
    }

    void Pay(StoreSpecialOfferMiniPack pack)
    {
        purse -= pack.Price;
        Spent += pack.Price;
        bought.Add(pack.ProductKey);
    }

    /// <summary>Returns the pack with the most carrots and coins for a dollar, of those with carrots that the player can buy. Null if there is none.</summary>
    StoreSpecialOfferMiniPack? FindBestPack() =>
        Packs(SpecialOfferLocation.BankBoosters, SpecialOfferLocation.OutOfMove, SpecialOfferLocation.Discount, SpecialOfferLocation.DefaultOrNoLives)
            .Where(pack =>
                IsOnSale(pack.Offer) && pack.Price <= purse && CountOf(pack, Goods.Carrots) > 0 && !(pack.Offer.SellsOnce && bought.Contains(pack.ProductKey))
            )
            .MaxBy(pack => (CountOf(pack, Goods.Carrots) + CountOf(pack, Goods.Coins) / coinsForACarrot) / pack.Price);

    bool IsOnSale(SpecialOffer offer) =>
        today > offer.DaysAfterFirstLaunchMin
        && (offer.DaysAfterFirstLaunchMax == 0 || today <= offer.DaysAfterFirstLaunchMax + 1)
        && (offer.AutoCycleStart == 0 || (today - offer.AutoCycleStart + 7) % 7 < offer.AutoCycleLast);

    static int CountOf(StoreSpecialOfferMiniPack pack, Goods goods) => pack.RewardsList.Where(gift => gift.Goods == goods).Sum(gift => gift.Count);

    static IEnumerable<StoreSpecialOfferMiniPack> Packs(params SpecialOfferLocation[] places) =>
        offers.Where(offer => places.Contains(offer.Location)).SelectMany(offer => offer.Packs).OfType<StoreSpecialOfferMiniPack>();

    // Leaves out offers that are only for certain groups of players, such as those who were away.
    static SpecialOffer[] ReadOffers()
    {
        var list = FieldJson.Read<OfferList>(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "offers.json")));
        return [.. list.list.Where(offer => !offer.TryGetProperty("segments", out _)).Select(offer => SpecialOffer.Read(offer, list.segments))];
    }
}

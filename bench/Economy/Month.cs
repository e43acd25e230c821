using Hopreel.Common.Core.Content;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Bench.Economy;

/// <summary>
/// Lets many players live at the fair for a month by the real settings, and tells how they fare, and how some others do who spend their
/// pocket money. Coins are to have weight: there is always something that is worth earning, nobody hoards, and nobody stands before the
/// machine without a way to a carrot.
/// </summary>
static class Month
{
    const int Players = 1000, Spenders = 50, WithPurse = 300, Endless = 50000, Days = 30, Wide = 44;

    static readonly int[] toldDays = [1, 2, 3, 4, 5, 6, 7, 14, Days];

    /// <summary>What brings or costs something beside the spins, whatever he wishes for.</summary>
    static readonly Type[] pastimes =
        [.. typeof(Pastime).Assembly.GetTypes().Where(static type => type.IsSubclassOf(typeof(Pastime))).Except([typeof(Treats), typeof(Ornaments)])];

    // Ornaments are for what is left in the end.
    static Pastime[] PastimesOf(Wish wish) => [new Treats(wish), .. pastimes.Select(static type => (Pastime)Activator.CreateInstance(type)!), new Ornaments()];

    /// <returns>Whether all is as it should be.</returns>
    public static bool Print()
    {
        using var host = new Host();
        var visitors = Enumerable.Range(0, Players).Select(_ => new Visitor(PastimesOf(Wish.Nothing))).ToArray();
        Console.WriteLine($"{Players:N0} players live at the fair; the middle one has");
        for (int day = 1; day <= Days; day++)
        {
            foreach (var visitor in visitors) visitor.Live(day);
            if (toldDays.Contains(day))
                Console.WriteLine($"  after {day,2} days level {Middle(visitor => visitor.Level),2}, {Middle(visitor => visitor.Carrots),3} carrots and {Middle(visitor => visitor.Coins),7:N0} coins; {ShortOn(day)} % ran short of carrots that day");
        }
        Console.WriteLine("each day brings, less what it costs");
        foreach (var balances in visitors.SelectMany(visitor => visitor.Balances).GroupBy(balance => balance.Key.GetType().Name, balance => balance.Value))
            Console.WriteLine($"  {balances.Key.PadRight(Wide)}{balances.Average(balance => balance.Coins) / Days,7:N0} coins {balances.Average(balance => balance.Carrots) / Days,5:0.0} carrots");
        Print("ornaments", visitor => Of<Ornaments>(visitor).Bought);
        Print("carrots in the end", visitor => visitor.Carrots);
        Print("acts for want of a carrot", visitor => visitor.Acts);

        bool isFair = Judge("coins in the end", Print("coins in the end", visitor => visitor.Coins), 0, Stall.PriceOf(100))
            & Judge("% run short of carrots on the second or third day", ShortOn(2, 3), 50, 100)
            & Judge("visits end without a carrot or a way to one", visitors.Sum(visitor => visitor.Cut), 0, 0);

        foreach (var pastime in visitors[0].Balances.Keys)
            if (pastime.Aim is var (what, _, least, most)) isFair &= Judge(what, Print(what, visitor => SameOf(visitor, pastime.GetType()).Aim!.Value.Figure), least, most);

        foreach (var wish in (Wish[])[Wish.Carrots, Wish.Ticket]) isFair &= TellOf(wish);

        Print("spins that all they have pays for", visitor => visitor.SpendAll(Endless), Spenders);
        foreach (var product in ResourceManager.GetSettings<StoreProductsData>().ProductsData)
            Print($"then, spins for $ {product.PriceUSD}", visitor => visitor.SpendAll(Endless, product.CoinsReward), Spenders);
        return isFair;

        int ShortOn(params int[] days) => visitors.Count(visitor => visitor.ShortDays.Overlaps(days)) * 100 / Players;

        int Middle(Func<Visitor, int> figure) => visitors.Select(figure).Order().ElementAt(Players / 2);

        int Print(string what, Func<Visitor, int> figure, int players = Players)
        {
            var sorted = visitors.Take(players).Select(figure).Order().ToArray();
            Console.WriteLine($"  {what.PadRight(Wide)}{sorted[players / 2],7:N0}, and from {sorted[players / 20]:N0} to {sorted[players * 19 / 20]:N0}");
            return sorted[players / 2];
        }
    }

    /// <summary>How those fare who spend their pocket money: it is to be a treat, and not what they play by.</summary>
    static bool TellOf(Wish wish)
    {
        var visitors = Enumerable.Range(0, WithPurse).Select(_ => new Visitor(PastimesOf(wish))).ToArray();
        for (int day = 1; day <= Days; day++)
            foreach (var visitor in visitors) visitor.Live(day);
        Console.WriteLine($"with pocket money for {wish} the middle one has");
        Tell("dollars spent", visitor => (int)Of<Treats>(visitor).Spent);
        Tell("the golden ticket on day", visitor => Of<Treats>(visitor).TicketDay);
        Tell("days short of carrots", visitor => visitor.ShortDays.Count);
        Tell("acts for want of a carrot", visitor => visitor.Acts);
        Tell("carrots bought for coins", visitor => Of<Stall>(visitor).Bought);
        Tell("ornaments", visitor => Of<Ornaments>(visitor).Bought);
        Tell("coins in the end", visitor => visitor.Coins);
        return Judge("% of the spins are paid with it", Middle(visitor => visitor.Balances.Keys.Sum(static pastime => pastime.CarrotsForMoney) * 100 / visitor.Spins), 3, 12);

        void Tell(string what, Func<Visitor, int> figure) => Console.WriteLine($"  {what.PadRight(Wide)}{Middle(figure),7:N0}");

        int Middle(Func<Visitor, int> figure) => visitors.Select(figure).Order().ElementAt(WithPurse / 2);
    }

    static T Of<T>(Visitor visitor) where T : Pastime => (T)SameOf(visitor, typeof(T));

    static Pastime SameOf(Visitor visitor, Type type) => visitor.Balances.Keys.Single(pastime => pastime.GetType() == type);

    static bool Judge(string what, int figure, int least, int most)
    {
        bool holds = figure >= least && figure <= most;
        Console.WriteLine($"{(holds ? "  " : "! ")}{figure:N0} {what}: {least:N0} to {most:N0}");
        return holds;
    }
}

using Hopreel.Common.Core.Content;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Bench.Economy;

/// <summary>
/// Simulates many players for a month with the game's real settings, first without and then with pocket money, and prints the results. Coins must keep their
/// value: there is always something to save up for, players do not pile up coins, and they can always get a carrot for the next spin.
/// </summary>
static class Month
{
    const int Players = 1000,
        Days = 30,
        ColumnWidth = 44;

    /// <summary>How many players spend all that they have on spins at the end of the month.</summary>
    const int PlayersWhoSpendAll = 50;

    /// <summary>How many players have pocket money to spend.</summary>
    const int PlayersWithMoney = 300;

    /// <summary>The largest number of spins that a player makes at the end of the month. Needed in case the player's coins never run out.</summary>
    const int MaxSpins = 50_000;

    static readonly int[] printedDays = [1, 2, 3, 4, 5, 6, 7, 14, Days];

    /// <summary>All pastimes but those that <see cref="PastimesOf"/> adds itself.</summary>
    static readonly Type[] pastimes =
    [
        .. typeof(Pastime).Assembly.GetTypes().Where(static type => type.IsSubclassOf(typeof(Pastime))).Except([typeof(MoneyPurchases), typeof(Ornaments)]),
    ];

    // Ornaments come last, because players buy them with the coins that are left.
    static Pastime[] PastimesOf(Wish wish) =>
        [new MoneyPurchases(wish), .. pastimes.Select(static type => (Pastime)Activator.CreateInstance(type)!), new Ornaments()];

    /// <returns>Whether all checked figures are within their limits.</returns>
    public static bool Print()
    {
        using var host = new Host();
        var visitors = Enumerable.Range(0, Players).Select(_ => new Visitor(PastimesOf(Wish.Nothing))).ToArray();
        Console.WriteLine($"{Players:N0} simulated players. The median player has");
        for (int day = 1; day <= Days; day++)
        {
            foreach (var visitor in visitors)
                visitor.Live(day);
            if (printedDays.Contains(day))
                PrintDay(day);
        }
        Console.WriteLine("average income a day, less costs");
        foreach (var balances in visitors.SelectMany(visitor => visitor.Balances).GroupBy(balance => balance.Key.GetType().Name, balance => balance.Value))
        {
            double coins = balances.Average(balance => balance.Coins) / Days,
                carrots = balances.Average(balance => balance.Carrots) / Days;
            Console.WriteLine($"  {balances.Key.PadRight(ColumnWidth)}{coins, 7:N0} coins {carrots, 5:0.0} carrots");
        }
        Print("ornaments bought", visitor => Of<Ornaments>(visitor).Bought);
        Print("carrots at the end", visitor => visitor.Carrots);
        Print("acts watched to get a carrot", visitor => visitor.Acts);

        bool isFair =
            Judge("coins at the end", Print("coins at the end", visitor => visitor.Coins), 0, ShopPurchases.PriceOf(100))
            & Judge("% of the players run short of carrots on the second or third day", ShortOn(2, 3), 50, 100)
            & Judge("visits end early, because there is no way to get a carrot", visitors.Sum(visitor => visitor.VisitsEndedEarly), 0, 0);

        foreach (var pastime in visitors[0].Balances.Keys)
            if (pastime.Aim is var (what, _, min, max))
                isFair &= Judge(what, Print(what, visitor => PastimeOf(visitor, pastime.GetType()).Aim!.Value.Figure), min, max);

        foreach (var wish in (Wish[])[Wish.Carrots, Wish.Ticket])
            isFair &= PrintSpenders(wish);

        Print("spins if they spend all that they have", visitor => visitor.SpendAll(MaxSpins), PlayersWhoSpendAll);
        foreach (var product in ResourceManager.GetSettings<StoreProductsData>().ProductsData)
            Print($"more spins with the coins sold for $ {product.PriceUSD}", visitor => visitor.SpendAll(MaxSpins, product.CoinsReward), PlayersWhoSpendAll);
        return isFair;

        void PrintDay(int day)
        {
            var (level, carrots, coins) = (Median(visitor => visitor.Level), Median(visitor => visitor.Carrots), Median(visitor => visitor.Coins));
            Console.Write($"  after {day, 2} days: level {level, 2}, {carrots, 3} carrots and {coins, 7:N0} coins. ");
            Console.WriteLine($"{ShortOn(day)} % of the players ran short of carrots that day");
        }

        int ShortOn(params int[] days) => visitors.Count(visitor => visitor.ShortDays.Overlaps(days)) * 100 / Players;

        int Median(Func<Visitor, int> figure) => visitors.Select(figure).Order().ElementAt(Players / 2);

        int Print(string what, Func<Visitor, int> figure, int players = Players)
        {
            var sorted = visitors.Take(players).Select(figure).Order().ToArray();
            Console.WriteLine(
                $"  {what.PadRight(ColumnWidth)}{sorted[players / 2], 7:N0}, most players from {sorted[players / 20]:N0} to {sorted[players * 19 / 20]:N0}"
            );
            return sorted[players / 2];
        }
    }

    /// <summary>Prints the month of players who spend pocket money. Returns whether this money has paid for only a small part of their spins.</summary>
    static bool PrintSpenders(Wish wish)
    {
        var visitors = Enumerable.Range(0, PlayersWithMoney).Select(_ => new Visitor(PastimesOf(wish))).ToArray();
        for (int day = 1; day <= Days; day++)
            foreach (var visitor in visitors)
                visitor.Live(day);
        Console.WriteLine($"The median player who spends pocket money on {wish} has");
        Print("dollars spent", visitor => (int)Of<MoneyPurchases>(visitor).Spent);
        Print("day of buying the golden ticket (0: never)", visitor => Of<MoneyPurchases>(visitor).TicketDay);
        Print("days short of carrots", visitor => visitor.ShortDays.Count);
        Print("acts watched to get a carrot", visitor => visitor.Acts);
        Print("carrots bought for coins", visitor => Of<ShopPurchases>(visitor).Bought);
        Print("ornaments bought", visitor => Of<Ornaments>(visitor).Bought);
        Print("coins at the end", visitor => visitor.Coins);
        return Judge(
            "% of the spins are paid with pocket money",
            Median(visitor => visitor.Balances.Keys.Sum(static pastime => pastime.CarrotsForMoney) * 100 / visitor.Spins),
            3,
            12
        );

        void Print(string what, Func<Visitor, int> figure) => Console.WriteLine($"  {what.PadRight(ColumnWidth)}{Median(figure), 7:N0}");

        int Median(Func<Visitor, int> figure) => visitors.Select(figure).Order().ElementAt(PlayersWithMoney / 2);
    }

    static T Of<T>(Visitor visitor)
        where T : Pastime => (T)PastimeOf(visitor, typeof(T));

    static Pastime PastimeOf(Visitor visitor, Type type) => visitor.Balances.Keys.Single(pastime => pastime.GetType() == type);

    static bool Judge(string what, int figure, int min, int max)
    {
        bool holds = figure >= min && figure <= max;
        Console.WriteLine($"{(holds ? "  " : "! ")}{figure:N0} {what}: expected {min:N0} to {max:N0}");
        return holds;
    }
}

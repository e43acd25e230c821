using Hopreel.Game.Core.Content;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Bench.Economy;

/// <summary>
/// Lets many players live at the fair for a month by the real settings, and tells how they fare. Coins are to have weight: there is
/// always something that is worth earning, nobody hoards, and nobody stands before the machine without a way to a carrot.
/// </summary>
static class Month
{
    const int Players = 1000, Spenders = 50, Endless = 50000, Days = 30, Wide = 44;

    static readonly int[] toldDays = [1, 2, 3, 4, 5, 6, 7, 14, Days];

    /// <summary>All that brings or costs something beside the spins.</summary>
    static Pastime[] Pastimes => [new LevelUps(), new DailyBoxes(), new Quests(), new Stall(), new Wheel(), new TreasureHunt(), new SeasonPass(), new ClanLife(), new StarCup(), new Festival()];

    /// <returns>Whether all is as it should be.</returns>
    public static bool Print()
    {
        using var host = new Host();
        var visitors = Enumerable.Range(0, Players).Select(_ => new Visitor(Pastimes)).ToArray();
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
        Print("carrots in the end", visitor => visitor.Carrots);
        Print("acts for want of a carrot", visitor => visitor.Acts);

        bool isFair = Judge("carrots bought in the month", Print("carrots bought", BoughtBy), 20, 60)
            & Judge("steps of the season pass without paying", Print("steps of the season pass", StepsOf), 26, 31)
            & Judge("coins in the end", Print("coins in the end", visitor => visitor.Coins), 0, Stall.PriceOf(100))
            & Judge("% run short of carrots on the second or third day", ShortOn(2, 3), 50, 100)
            & Judge("visits end without a carrot or a way to one", visitors.Sum(visitor => visitor.Cut), 0, 0);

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

    static int BoughtBy(Visitor visitor) => visitor.Balances.Keys.OfType<Stall>().Single().Bought;

    static int StepsOf(Visitor visitor) => visitor.Balances.Keys.OfType<SeasonPass>().Single().Steps;

    static bool Judge(string what, int figure, int least, int most)
    {
        bool holds = figure >= least && figure <= most;
        Console.WriteLine($"{(holds ? "  " : "! ")}{figure:N0} {what}: {least:N0} to {most:N0}");
        return holds;
    }
}

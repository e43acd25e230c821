namespace Hopreel.Game.Slot.Rules;

/// <summary>What so many of a symbol bring, for players to read.</summary>
/// <param name="Icon">Of what is won.</param>
/// <param name="Game">The icon of the mini-game that hides it, if one does.</param>
public sealed record Payout(Symbols Symbol, int Count, string Icon, int Least, int Most, string? Game = null)
{
    /// <summary>All that a machine pays for a stake: what is counted first, then its lines.</summary>
    /// <param name="lines">How many of them are played.</param>
    /// <param name="bet">Carrots on each.</param>
    public static IEnumerable<Payout> Of(SlotMachineSettings settings, int lines = int.MaxValue, int bet = 1)
    {
        int all = Math.Max(1, settings.CreateLines().Length), carrots = Math.Min(lines, all) * bet;
        foreach (var pays in new[] { settings.goldPays, settings.bagPays, settings.scatterPays, settings.starPays })
            foreach (var row in pays.rows.Where(_ => pays.use))
                if (Fixed(pays.symbol, row.count, row.pay * carrots / all, row.freeSpins, row.freeStars * carrots / all) is { Most: > 0 } win) yield return win;

        foreach (var row in settings.payTable)
        {
            var symbol = row.line.FirstOrDefault(shown => shown != Symbols.Any, Symbols.End);
            int count = row.line.Count(shown => shown != Symbols.Any);
            if (row.LineEvent is >= Symbols.Star and < Symbols.End) yield return OfLine(settings, row.LineEvent, bet) with { Symbol = symbol, Count = count };
            else if (row.pay + row.freeSpins > 0) yield return Fixed(symbol, count, row.pay * bet, row.freeSpins);
        }
    }

    static Payout Fixed(Symbols symbol, int count, int coins, int freeSpins, int stars = 0) =>
        coins > 0 ? new(symbol, count, Goods.Coins.Icon, coins, coins)
        : stars > 0 ? new(symbol, count, Goods.Of(SoftCurrencyType.Stars).Icon, stars, stars)
        : new(symbol, count, "icons/refresh", freeSpins, freeSpins);

    static Payout OfLine(SlotMachineSettings settings, Symbols prize, int bet)
    {
        const int spoons = 3;
        var candy = settings.attackPrices.Order().ToArray();
        return prize switch
        {
            Symbols.Star => Win(Goods.Coins, settings.starCoins, settings.starCoins),
            Symbols.Energy => Win(Goods.Carrots, settings.energyCarrots, settings.energyCarrots),
            Symbols.Attack => Win(Goods.Coins, candy.Take(spoons).Sum(), candy.TakeLast(spoons).Sum(), "icons/candy-machine"),
            _ => Win(Goods.Carrots, settings.raidCarrots.Min(), settings.raidCarrots.Max(), "icons/rabbit-hat"),
        };

        Payout Win(Goods goods, int least, int most, string? game = null) => new(prize, 0, goods.Icon, least * bet, most * bet, game);
    }
}

namespace Hopreel.Game.Slot.Rules;

/// <summary>A win as the pay table shows it to the player: a number of equal symbols, and what they pay.</summary>
/// <param name="Icon">Icon of what is won. Null for free spins, which the <see cref="AmountText"/> names.</param>
/// <param name="MiniGameIcon">Icon of the mini-game in which the amount is won, or null.</param>
public sealed record Payout(Symbols Symbol, int Count, string? Icon, int MinAmount, int MaxAmount, string? MiniGameIcon = null)
{
    public string AmountText =>
        Icon == null ? Language.GetPluralized("Slot.WinFreeSpins", MinAmount)
        : MaxAmount > MinAmount ? $"{Language.FormatNumber(MinAmount)}–{Language.FormatNumber(MaxAmount)}"
        : Language.FormatNumber(MinAmount);

    /// <summary>
    /// Returns everything that a machine pays for a bet: first the wins for a number of equal symbols at
    /// any position, then the wins on paylines. If a win brings several things, only one of them is listed.
    /// </summary>
    /// <param name="selectedLines">How many paylines the player bets on.</param>
    /// <param name="lineBet">Carrots bet on each line.</param>
    public static IEnumerable<Payout> GetAll(SlotMachineSettings settings, int selectedLines = int.MaxValue, int lineBet = 1)
    {
        int lineCount = Math.Max(1, settings.CreateLines().Length),
            totalBet = Math.Min(selectedLines, lineCount) * lineBet;
        foreach (var pays in new[] { settings.goldPays, settings.bagPays, settings.scatterPays, settings.starPays })
        foreach (var row in pays.rows.Where(_ => pays.use))
            if (Fixed(pays.symbol, row.count, row.pay * totalBet / lineCount, row.freeSpins, row.freeStars * totalBet / lineCount) is { MaxAmount: > 0 } win)
                yield return win;

        foreach (var row in settings.payTable)
        {
            var symbol = row.line.FirstOrDefault(shown => shown != Symbols.Any, Symbols.End);
            int count = row.line.Count(shown => shown != Symbols.Any);
            if (LinePrize.IsFor(row.LineEvent))
                yield return OfLine(settings, row.LineEvent, lineBet) with
                {
                    Symbol = symbol,
                    Count = count,
                };
            else if (row.pay + row.freeSpins > 0)
                yield return Fixed(symbol, count, row.pay * lineBet, row.freeSpins);
        }
    }

    static Payout Fixed(Symbols symbol, int count, int coins, int freeSpins, int stars = 0) =>
        coins > 0 ? new(symbol, count, Goods.Coins.Icon, coins, coins)
        : stars > 0 ? new(symbol, count, Goods.Of(SoftCurrencyType.Stars).Icon, stars, stars)
        : new(symbol, count, null, freeSpins, freeSpins);

    static Payout OfLine(SlotMachineSettings settings, Symbols prize, int bet)
    {
        var candy = settings.attackPrices.Order().ToArray();
        return prize switch
        {
            Symbols.Star => Win(Goods.Coins, settings.starCoins, settings.starCoins),
            Symbols.Energy => Win(Goods.Carrots, settings.energyCarrots, settings.energyCarrots),
            Symbols.Attack => Win(Goods.Coins, candy.Take(LinePrize.SpoonCount).Sum(), candy.TakeLast(LinePrize.SpoonCount).Sum(), "icons/candy-machine"),
            _ => Win(Goods.Carrots, settings.raidCarrots.Min(), settings.raidCarrots.Max(), "icons/rabbit-hat"),
        };

        Payout Win(Goods goods, int least, int most, string? game = null) => new(prize, 0, goods.Icon, least * bet, most * bet, game);
    }
}

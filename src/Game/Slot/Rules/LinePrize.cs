namespace Hopreel.Game.Slot.Rules;

/// <summary>
/// What three alike on a line bring: coins or carrots, which some symbols hide in a mini-game. Where everything is hidden
/// is decided with the spin, so a game that is never played is worth a blind pick.
/// </summary>
public sealed class LinePrize
{
    /// <param name="bet">Carrots on the line: it brings as many times as much.</param>
    public LinePrize(SlotMachineSettings settings, Symbols symbol, int bet = 1)
    {
        Symbol = symbol;
        (Goods, Hidden, Picks) = symbol switch
        {
            Symbols.Star => (Goods.Coins, [settings.starCoins], 1),
            Symbols.Energy => (Goods.Carrots, [settings.energyCarrots], 1),
            Symbols.Raid or Symbols.Defense => (Goods.Carrots, Shuffled(settings.raidCarrots), 1),
            Symbols.Attack => (Goods.Coins, Shuffled(settings.attackPrices), 3),
            _ => (Goods.Coins, (int[])[], 0),
        };
        for (int i = 0; i < Hidden.Length; i++) Hidden[i] *= bet;
    }

    public Symbols Symbol { get; }
    public Goods Goods { get; }

    /// <summary>The amounts, each in its place.</summary>
    public int[] Hidden { get; }

    /// <summary>How many of them the player gets.</summary>
    public int Picks { get; }

    public int Amount => AmountLeft([]);

    public bool IsMiniGame => Symbol is Symbols.Raid or Symbols.Attack or Symbols.Defense;

    /// <summary>What blind picks bring after those that the player has made.</summary>
    public int AmountLeft(IReadOnlyCollection<int> picked) =>
        Enumerable.Range(0, Hidden.Length).Except(picked).Take(Picks - picked.Count).Sum(place => Hidden[place]);

    static int[] Shuffled(List<int> amounts)
    {
        int[] places = [.. amounts];
        RandFuncs.Shuffle(places);
        return places;
    }
}

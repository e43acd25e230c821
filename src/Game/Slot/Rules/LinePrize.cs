namespace Hopreel.Game.Slot.Rules;

/// <summary>
/// The reward for a line of equal symbols: coins or carrots, which some symbols pay through a mini-game. The hiding places
/// of a mini-game are drawn when the spin is decided. If the player never plays it, they get what a random pick would bring.
/// </summary>
public sealed class LinePrize
{
    /// <param name="bet">Carrots bet on the line. All amounts are multiplied by it.</param>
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

    /// <summary>The amounts to win, in the order of their places in the mini-game.</summary>
    public int[] Hidden { get; }

    /// <summary>How many of the amounts the player gets.</summary>
    public int Picks { get; }

    public int Amount => AmountLeft([]);

    public bool IsMiniGame => Symbol is Symbols.Raid or Symbols.Attack or Symbols.Defense;

    /// <summary>Returns what the remaining picks bring if they are made at random: the first places not picked yet, as the places are shuffled.</summary>
    public int AmountLeft(IReadOnlyCollection<int> picked) =>
        Enumerable.Range(0, Hidden.Length).Except(picked).Take(Picks - picked.Count).Sum(place => Hidden[place]);

    static int[] Shuffled(List<int> amounts)
    {
        int[] places = [.. amounts];
        RandFuncs.Shuffle(places);
        return places;
    }
}

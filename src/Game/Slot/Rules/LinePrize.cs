namespace Hopreel.Game.Slot.Rules;

/// <summary>
/// The reward for a line of equal symbols: coins or carrots. For some symbols, the player wins the reward in a mini-game with hidden amounts. The
/// places of these amounts are decided together with the spin. If the player does not play the mini-game, they get what random picks would bring.
/// </summary>
public sealed class LinePrize
{
    /// <summary>How many rabbits hide carrots.</summary>
    public const int RabbitCount = 3;

    /// <summary>How many candy machines hide coins.</summary>
    public const int MachineCount = 4;

    /// <summary>How many candy machines the player can smash.</summary>
    public const int SpoonCount = 3;

    /// <param name="lineBet">Carrots bet on the line. All amounts are multiplied by it.</param>
    public LinePrize(SlotMachineSettings settings, Symbols symbol, int lineBet = 1)
    {
        Symbol = symbol;
        (Goods, HiddenAmounts, PickCount) = symbol switch
        {
            Symbols.Star => (Goods.Coins, [settings.starCoins], 1),
            Symbols.Energy => (Goods.Carrots, [settings.energyCarrots], 1),
            Symbols.Raid or Symbols.Defense => (Goods.Carrots, Shuffled(settings.raidCarrots), 1),
            Symbols.Attack => (Goods.Coins, Shuffled(settings.attackPrices), SpoonCount),
            _ => (Goods.Coins, (int[])[], 0),
        };
        for (int i = 0; i < HiddenAmounts.Length; i++)
            HiddenAmounts[i] *= lineBet;
    }

    public Symbols Symbol { get; }
    public Goods Goods { get; }

    /// <summary>
    /// The amounts to win, in the order of their places in the mini-game. If there are more amounts than places, the last ones cannot be won.
    /// </summary>
    public int[] HiddenAmounts { get; }

    /// <summary>How many of the <see cref="HiddenAmounts"/> the player gets.</summary>
    public int PickCount { get; }

    public int Amount => GetAmountOfRemainingPicks([]);

    public bool IsMiniGame => Symbol is Symbols.Raid or Symbols.Attack or Symbols.Defense;

    /// <summary>Whether there is a reward for a line of this symbol.</summary>
    public static bool IsFor(Symbols symbol) => symbol is >= Symbols.Star and < Symbols.End;

    /// <summary>
    /// Returns what the remaining picks bring if they are made at random. Adds up the
    /// first places that are not picked yet, because the places are already shuffled.
    /// </summary>
    public int GetAmountOfRemainingPicks(IReadOnlyCollection<int> picked) =>
        Enumerable.Range(0, HiddenAmounts.Length).Except(picked).Take(PickCount - picked.Count).Sum(place => HiddenAmounts[place]);

    static int[] Shuffled(List<int> amounts)
    {
        int[] places = [.. amounts];
        RandFuncs.Shuffle(places);
        return places;
    }
}

namespace Hopreel.Game.Slot;

/// <summary>What is on the reels and what it pays: content/settings/SlotMachineSettings.json, where each value is explained.</summary>
public sealed class SlotMachineSettings
{
    public const int VisibleRows = 3;

    public Symbols[][] strips = [.. Enumerable.Repeat<Symbols[]>(
        [Symbols.Defense, Symbols.Gold, Symbols.Attack, Symbols.Star, Symbols.Bag, Symbols.Energy, Symbols.Gold, Symbols.Raid, Symbols.Bag], 3)];

    /// <summary>The rows whose symbols count for wins; 0 is the lowest.</summary>
    public int[] countedRows = [1];

    /// <summary>For each line the row that it crosses on each reel.</summary>
    public int[][] paylines = [[1, 1, 1]];

    public List<PayLine> payTable = [.. Enumerable.Range(0, (int)Symbols.End).Select(symbol =>
        new PayLine { line = [(Symbols)symbol, (Symbols)symbol, (Symbols)symbol], LineEvent = (Symbols)symbol })];

    public CountPays goldPays = new()
    {
        symbol = Symbols.Gold,
        rows = [new() { count = 1, pay = 50 }, new() { count = 2, pay = 150 }, new() { count = 3, pay = 500 }],
    };

    public CountPays bagPays = new()
    {
        symbol = Symbols.Bag,
        rows = [new() { count = 1, pay = 100 }, new() { count = 2, pay = 300 }, new() { count = 3, pay = 1000 }],
    };

    public CountPays starPays = new() { use = false, symbol = Symbols.Star };
    public CountPays scatterPays = new() { use = false, symbol = Symbols.End };

    public int starCoins = 800;
    public int energyCarrots = 10;
    public List<int> raidCarrots = [5, 10, 20];
    public List<int> attackPrices = [0, 0, 100, 200, 300, 400, 600, 800];

    /// <summary>Carrots of a rabbit picked blindly.</summary>
    public int DrawRaid() => Draw(raidCarrots, 1);

    /// <summary>Coins of three candy machines picked blindly.</summary>
    public int DrawAttack() => Draw(attackPrices, 3);

    public ReelData[] CreateReels() => [.. strips.Select(strip => new ReelData(strip))];

    static int Draw(List<int> hidden, int picks)
    {
        int[] order = [.. hidden];
        RandFuncs.Shuffle(order);
        return order.Take(picks).Sum();
    }
}

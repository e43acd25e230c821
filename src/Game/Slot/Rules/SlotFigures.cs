namespace Hopreel.Game.Slot.Rules;

/// <summary>Measures what a slot machine pays on average, by simulating many spins without any interface.</summary>
public sealed class SlotFigures
{
    readonly int[] lines = new int[(int)Symbols.End];
    readonly long[] counted = new long[(int)Symbols.End + 1];
    int spins, stake, paying, winning;
    long coins, carrots, freeSpins;

    public double PayingShare => (double)paying / spins;
    public double WinningShare => (double)winning / spins;
    public double CoinsPerCarrot => coins / Staked;
    public double CarrotsPerCarrot => carrots / Staked;

    // Carrots paid for the spins. The free spins that were won are subtracted, because they cost nothing.
    double Staked => (double)(spins - freeSpins) * stake;

    /// <summary>How many line rewards of a symbol are won per spin.</summary>
    public double ShareOfThree(Symbols symbol) => (double)lines[(int)symbol] / spins;

    /// <summary>How much of a symbol quests and similar features count per carrot bet. <see cref="Symbols.End"/> stands for wins.</summary>
    public double CountedPerCarrot(Symbols symbol) => counted[(int)symbol] / Staked;

    /// <param name="lines">How many lines are played, counted from the first.</param>
    public static SlotFigures Play(SlotMachineSettings settings, int spins, int lines = int.MaxValue)
    {
        var figures = new SlotFigures { spins = spins, stake = Math.Min(lines, settings.CreateLines().Length) };
        var reels = settings.CreateReels();
        var outcomes = new DdaController(reels, settings.plansSpins, settings.wildShare);
        var wins = new WinController(settings, reels);
        for (int i = 0; i < spins; i++)
        {
            wins.SearchWinSymbols(outcomes.ManulUpdateRNGAction(), lines, wild: outcomes.WildReel);
            figures.Count(settings, wins);
        }
        return figures;
    }

    void Count(SlotMachineSettings settings, WinController wins)
    {
        int won = wins.GetWinCoins();
        if (won > 0) paying++;
        if (wins.HasAnyWinn()) winning++;
        coins += won;
        for (var symbol = Symbols.Gold; symbol <= Symbols.End; symbol++) counted[(int)symbol] += wins.Count(symbol);
        freeSpins += wins.Wins.Sum(win => win.FreeSpins);
        foreach (var line in wins.linesController.Lines)
        {
            if (line.win is not { WinEvent: < Symbols.End and var reward }) continue;
            lines[(int)reward]++;
            var prize = new LinePrize(settings, reward);
            if (prize.Goods == Goods.Coins) coins += prize.Amount;
            else carrots += prize.Amount;
        }
    }
}

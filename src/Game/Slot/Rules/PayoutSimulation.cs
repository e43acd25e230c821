namespace Hopreel.Game.Slot.Rules;

/// <summary>Measures what a slot machine pays on average, by simulating many spins without any interface.</summary>
public sealed class PayoutSimulation
{
    readonly int[] lineRewards = new int[(int)Symbols.End];
    readonly long[] countedSymbols = new long[(int)Symbols.End + 1];
    int spins,
        totalBet,
        paying,
        winning;
    long coins,
        carrots,
        freeSpins;

    public double PayingShare => (double)paying / spins;
    public double WinningShare => (double)winning / spins;
    public double CoinsPerCarrot => coins / CarrotsPaid;
    public double CarrotsPerCarrot => carrots / CarrotsPaid;

    // The carrots that the simulated spins cost. Free spins are subtracted, because they cost nothing.
    double CarrotsPaid => (double)(spins - freeSpins) * totalBet;

    /// <summary>How many line rewards of a symbol are won per spin.</summary>
    public double LineRewardsPerSpin(Symbols symbol) => (double)lineRewards[(int)symbol] / spins;

    /// <summary>
    /// How many of these symbols count for quests and similar features, per carrot bet. For <see cref="Symbols.End"/>, wins count instead of symbols.
    /// </summary>
    public double CountedPerCarrot(Symbols symbol) => countedSymbols[(int)symbol] / CarrotsPaid;

    /// <param name="selectedLines">How many lines the player bets on, counted from the first.</param>
    public static PayoutSimulation Simulate(SlotMachineSettings settings, int spins, int selectedLines = int.MaxValue)
    {
        var simulation = new PayoutSimulation { spins = spins, totalBet = Math.Min(selectedLines, settings.CreateLines().Length) };
        var reels = settings.CreateReels();
        var outcomes = new DdaController(reels, settings.plansSpins, settings.wildShare);
        var wins = new WinController(settings, reels);
        for (int i = 0; i < spins; i++)
        {
            wins.SearchWinSymbols(outcomes.ManulUpdateRNGAction(), selectedLines, wildReel: outcomes.WildReel);
            simulation.AddSpin(settings, wins);
        }
        return simulation;
    }

    void AddSpin(SlotMachineSettings settings, WinController wins)
    {
        int won = wins.GetWinCoins();
        if (won > 0)
            paying++;
        if (wins.HasAnyWinn())
            winning++;
        coins += won;
        for (var symbol = Symbols.Gold; symbol <= Symbols.End; symbol++)
            countedSymbols[(int)symbol] += wins.CountCollected(symbol);
        freeSpins += wins.Wins.Sum(win => win.FreeSpins);
        foreach (var line in wins.linesController.Lines)
        {
            if (line.win is not { WinEvent: < Symbols.End and var reward })
                continue;
            lineRewards[(int)reward]++;
            var prize = new LinePrize(settings, reward);
            if (prize.Goods == Goods.Coins)
                coins += prize.Amount;
            else
                carrots += prize.Amount;
        }
    }
}

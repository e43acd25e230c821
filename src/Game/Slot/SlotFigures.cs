/*
 * Simulates spins to measure how often and how much the machine pays. Play takes stops from
 * DdaController, lets one WinController evaluate them and has Count add each result to the totals,
 * which the public shares divide by the number of spins. Print does this with the shipped settings
 * and writes a table.
 */
using System.Diagnostics;

namespace Hopreel.Game.Slot;

/// <summary>What really comes out of the machine: many spins without reels, windows or a player.</summary>
public sealed class SlotFigures
{
    readonly int[] lines = new int[(int)Symbols.End];
    int spins, paying, winning;
    long coins, carrots;

    public double PayingShare => (double)paying / spins;
    public double WinningShare => (double)winning / spins;
    /// <summary>
    /// Spins stand for carrots here, which holds while a spin costs one carrot: line bet 1 on a
    /// single payline. Zero spins give NaN.
    /// </summary>
    public double CoinsPerCarrot => (double)coins / spins;
    public double CarrotsPerCarrot => (double)carrots / spins;

    public static SlotFigures Play(SlotMachineSettings settings, int spins)
    {
        var figures = new SlotFigures { spins = spins };
        var reels = settings.CreateReels();
        var outcomes = new DdaController(reels);
        var wins = new WinController(settings, reels);
        for (int i = 0; i < spins; i++)
        {
            // Each search clears the wins of the one before, so they must be counted before the
            // next.
            wins.SearchWinSymbols(outcomes.ManulUpdateRNGAction());
            figures.Count(settings, wins);
        }
        return figures;
    }

    /// <summary>Plays a million times and prints the odds.</summary>
    public static void Print()
    {
        using var host = new Host();
        var watch = Stopwatch.StartNew();
        var figures = Play(SlotMachineSettings.Shipped, 1_000_000);
        Console.WriteLine($"a million spins                       {watch.Elapsed.TotalSeconds:0.00} s       (at most 5 s)");
        Console.WriteLine($"  pay gold or bag coins               {figures.PayingShare:0.0 %}");
        Console.WriteLine($"  win anything                        {figures.WinningShare:0.0 %}");
        Console.WriteLine($"  return for a carrot                 {figures.CoinsPerCarrot:0} coins and {figures.CarrotsPerCarrot:0.00} carrots");
        for (var symbol = Symbols.Gold; symbol < Symbols.End; symbol++)
            Console.WriteLine($"  {"three of " + symbol,-36}{(double)figures.lines[(int)symbol] / figures.spins:0.00 %}");
    }

    void Count(SlotMachineSettings settings, WinController wins)
    {
        // Line rewards are not in this sum. With the default settings three stars give 0 here, so
        // the spin counts as winning but not as paying, and their 800 coins are added below.
        int won = wins.GetWinCoins();
        if (won > 0) paying++;
        if (wins.HasAnyWinn()) winning++;
        coins += won;
        foreach (var line in wins.linesController.Lines)
        {
            // Skips lines without a win or with End. Gold and Bag are only tallied, as their coins
            // are already in the sum above.
            if (line.win is not { WinEvent: < Symbols.End and var reward }) continue;
            lines[(int)reward]++;
            if (reward == Symbols.Star) coins += settings.starCoins;
            if (reward == Symbols.Energy) carrots += settings.energyCarrots;
            if (reward is Symbols.Raid or Symbols.Defense) carrots += settings.DrawRaid();
            // Three of the eight default prices, which sum to 2400, average 900 coins.
            if (reward == Symbols.Attack) coins += settings.DrawAttack();
        }
    }
}

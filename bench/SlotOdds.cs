/*
 * Simulates a million spins of each machine in SlotMachines.Current and writes the time taken and
 * the odds to the console. One Host lives through the whole loop and is disposed after the last
 * machine.
 */
using System.Diagnostics;
using Hopreel.Common.Core.Content;
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Bench;

/// <summary>Plays each slot machine a million times and prints its odds.</summary>
static class SlotOdds
{
    public static void Print()
    {
        using var host = new Host();
        foreach (string machine in SlotMachines.Current.Keys)
            Print(machine);
    }

    static void Print(string machine)
    {
        // Starts before the settings are fetched, so the printed time includes that as well as the
        // spins.
        var watch = Stopwatch.StartNew();
        var figures = PayoutSimulation.Simulate(ResourceManager.GetSettings<SlotMachineSettings>(machine), 1_000_000);
        Console.WriteLine($"{machine}\ntime of a million spins               {watch.Elapsed.TotalSeconds:0.00} s       (at most 5 s)");
        Console.WriteLine($"  spins that pay gold or bag coins    {figures.PayingShare:0.0 %}");
        Console.WriteLine($"  spins that win anything             {figures.WinningShare:0.0 %}");
        Console.WriteLine($"  average win for a carrot            {figures.CoinsPerCarrot:0} coins and {figures.CarrotsPerCarrot:0.00} carrots");
        // Symbols.End passes this filter too and is printed as "wins", whereas the loop below
        // stops before it.
        var counted = Enum.GetValues<Symbols>()
            .Where(symbol => symbol >= Symbols.Gold)
            .Select(symbol => $"{(symbol == Symbols.End ? "wins" : symbol)} {figures.CountedPerCarrot(symbol):0.00}");
        Console.WriteLine($"  symbols counted for a carrot        {string.Join(", ", counted)}");
        // Symbols without such a reward get no row. The padding to 36 characters aligns the
        // percentages with the rows above.
        for (var symbol = Symbols.Gold; symbol < Symbols.End; symbol++)
            if (figures.LineRewardsPerSpin(symbol) > 0)
                Console.WriteLine($"  {"three of " + symbol, -36}{figures.LineRewardsPerSpin(symbol):0.00 %}");
    }
}

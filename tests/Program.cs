using System.Collections.Concurrent;
using System.Diagnostics;
using Hopreel.Game;
using Hopreel.Tests.Server;
using Hopreel.Tests.Taps;

// Long runs of what the tests do for a moment: dotnet run --project tests -- taps SEED TAPS
if (args is ["damage", var from, var files]) return await DamageTests.Print(int.Parse(from), int.Parse(files));
if (args is not ["taps", var first, var count])
{
    Console.WriteLine("""
        taps SEED TAPS      lives at the fair, one after another, until so much was touched
        damage SEED FILES   records of the game server, so many times hurt and opened
        """);
    return 2;
}
const int tapsOfLife = 2000;
int seed = int.Parse(first) - 1, left = int.Parse(count), starts = 0;
var windows = new ConcurrentDictionary<string, int>();
var problems = new ConcurrentDictionary<int, string>();
long begin = Stopwatch.GetTimestamp();
Parallel.For(0, (left + tapsOfLife - 1) / tapsOfLife, new() { MaxDegreeOfParallelism = 4 }, _ =>
{
    int own = Interlocked.Increment(ref seed);
    using var life = new TapsTests();
    string end = "well";
    try { life.Live(own, Math.Min(tapsOfLife, left)); }
    catch (Exception e)
    {
        end = $"{e}";
        problems[own] = e.Message.Split('\n')[0];
    }
    Interlocked.Add(ref starts, life.Starts);
    foreach (var (window, times) in life.Windows) windows.AddOrUpdate(window, times, (_, before) => before + times);
    Console.WriteLine($"{Stopwatch.GetElapsedTime(begin):hh\\:mm\\:ss} life {own}, {life.Taps} taps: {end}");
});
foreach (var (life, problem) in problems) Console.WriteLine($"life {life}: {problem}");
Console.WriteLine($"\n{starts} starts. Windows: {string.Join(", ", windows.OrderByDescending(window => window.Value).Select(window => $"{window.Key} {window.Value}"))}");
Console.WriteLine($"Never opened: {string.Join(", ", HopreelGame.Features.SelectMany(feature => feature.Windows).Select(window => window.Name).Except(windows.Keys))}");
return problems.IsEmpty ? 0 : 1;

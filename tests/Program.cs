/*
 * Runs the random tests at length from the command line, where the first argument picks the kind
 * of test and the other two give the first seed and an amount. Each kind but "damage" hands Live
 * an action that creates a fresh test object and lets it live with one seed. Live spreads these
 * runs over several threads, prints how each one ended, and collects the failures in problems.
 * They are listed again at the end and decide the exit code: 0 without problems, 1 with some, and
 * 2 if the arguments fit no command. "damage" returns the result of DamageTests.Print instead.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using Hopreel.Game;
using Hopreel.Tests.Game.Net;
using Hopreel.Tests.Server;
using Hopreel.Tests.Taps;

// Long runs of the random tests, which the test suite runs only briefly. "dotnet run --project tests" lists them.
if (args is ["damage", var from, var files])
    return await DamageTests.Print(int.Parse(from), int.Parse(files));
const int tapsOfPlayer = 2000;
var problems = new ConcurrentDictionary<int, string>();
if (args is ["homes", var firstSeed, var players])
{
    Live(int.Parse(firstSeed), int.Parse(players), static seed =>
    {
        using var life = new TwoHomesTests();
        life.Live(seed);
    });
}
else if (args is ["household", var firstHousehold, var households])
{
    Live(int.Parse(firstHousehold), int.Parse(households), static seed =>
    {
        using var life = new HouseholdTests();
        life.Live(seed);
    });
}
else if (args is ["clans", var firstClans, var lives])
{
    Live(int.Parse(firstClans), int.Parse(lives), static seed =>
    {
        using var life = new ClanLifeTests();
        life.Live(seed).GetAwaiter().GetResult();
    });
}
else if (args is ["taps", var first, var count])
{
    int begin = int.Parse(first),
        all = int.Parse(count),
        starts = 0,
        taps = 0;
    var windows = new ConcurrentDictionary<string, int>();
    // Rounds up, so that the last player makes the taps that are left over. For 4500 taps, (4500 +
    // 1999) / 2000 gives 3 players, and the third one makes min(2000, 4500 - 2 * 2000) = 500 taps.
    Live(begin, (all + tapsOfPlayer - 1) / tapsOfPlayer, seed =>
    {
        using var life = new TapsTests();
        try
        {
            life.Live(seed, Math.Min(tapsOfPlayer, all - (seed - begin) * tapsOfPlayer));
        }
        finally
        {
            // Up to four runs add to these totals at once, hence the atomic additions. In the
            // finally block, they also count what a failed run did before its error.
            Interlocked.Add(ref starts, life.Starts);
            Interlocked.Add(ref taps, life.Taps);
            foreach (var (window, times) in life.Windows)
                windows.AddOrUpdate(window, times, (_, before) => before + times);
        }
    });
    var opened = windows.OrderByDescending(window => window.Value).Select(window => $"{window.Key} {window.Value}");
    var neverOpened = HopreelGame.Features.SelectMany(feature => feature.Windows).Select(window => window.Name).Except(windows.Keys);
    Console.WriteLine($"\n{taps} taps, {starts} starts. Windows: {string.Join(", ", opened)}");
    Console.WriteLine($"Never opened: {string.Join(", ", neverOpened)}");
}
else
{
    Console.WriteLine(
        """
        taps SEED TAPS      simulates players who tap at random, up to 2000 times each and TAPS times in all
        homes SEED PLAYERS  simulates PLAYERS who each use two computers and two game servers
        household SEED HOUSEHOLDS
                            simulates HOUSEHOLDS of friends who share computers
        clans SEED LIVES    simulates players in clans on one game server, LIVES times
        damage SEED FILES   damages and opens the database of the game server FILES times
        SEED is the random seed of the first run. Each further run uses the next number.
        """
    );
    return 2;
}
foreach (var (seed, problem) in problems)
    Console.WriteLine($"seed {seed}: {problem}");
return problems.IsEmpty ? 0 : 1;

void Live(int seed, int count, Action<int> live)
{
    long begin = Stopwatch.GetTimestamp();
    // Each run increments before it uses the number, so the first one gets the seed that was asked
    // for.
    seed--;
    Parallel.For(0, count, new() { MaxDegreeOfParallelism = 4 }, _ =>
    {
        // A shared counter replaces the loop's own index, which Parallel.For may hand out in
        // blocks. So the seeds start in ascending order, though they may end in another.
        int own = Interlocked.Increment(ref seed);
        string end = "ok";
        try
        {
            live(own);
        }
        catch (Exception e)
        {
            end = $"{e}";
            // The full exception is printed with the run. The summary at the end needs only the
            // first line of its message.
            problems[own] = e.Message.Split('\n')[0];
        }
        Console.WriteLine($"{Stopwatch.GetElapsedTime(begin):hh\\:mm\\:ss} seed {own}: {end}");
    });
}

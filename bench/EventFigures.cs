/*
 * Records 10,000 coin-spending events one after another while the map runs, times each call on its
 * own and reports the median in microseconds.
 */
using System.Diagnostics;
using Hopreel.Game;
using Hopreel.Game.Analytics;

namespace Hopreel.Bench;

/// <summary>Measures how long the game thread takes to record an analytics event.</summary>
static class EventFigures
{
    const int Events = 10_000;

    public static IEnumerable<Figure> Measure()
    {
        using var host = new Host(HopreelGame.StartOnMap);
        host.Step(1);
        var times = new double[Events];
        for (int i = 0; i < Events; i++)
        {
            long start = Stopwatch.GetTimestamp();
            AnalyticsController.Track(new CoinsSpent(i, "shop", "Shop.Carrots"));
            times[i] = Stopwatch.GetElapsedTime(start).TotalMicroseconds;
        }
        // The median keeps a few slow calls, such as the first, from deciding the result.
        yield return new("recording an analytics event so that it survives a crash", Figure.Median(times), "µs", 20);
    }
}

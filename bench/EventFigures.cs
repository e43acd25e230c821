using System.Diagnostics;
using Hopreel.Game;
using Hopreel.Game.Analytics;

namespace Hopreel.Bench;

/// <summary>What it costs the game thread to tell what happened.</summary>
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
        yield return new("telling an event, until it is safe from a kill", Figure.Median(times), "µs", 20);
    }
}

using System.Diagnostics;

namespace Hopreel.Server.Requests;

/// <summary>
/// Logs after each hour how busy the server was, so that operators notice when it gets slow. Logs nothing about an hour in which nobody was online. The server
/// inside the game never logs anything here, because its only player does not wait for news from others. Both methods must be called in a transaction, so that
/// only one of them runs at a time.
/// </summary>
sealed class HourlyReport(Store store, Action<string> log)
{
    /// <summary>How many kinds of work are named, those that took longest first.</summary>
    const int MaxNames = 3;

    /// <summary>The longest time that each kind of work took at once in this hour.</summary>
    readonly Dictionary<string, TimeSpan> longest = [];

    /// <summary>The value of <see cref="Store.BusyTime"/> at the start of this hour.</summary>
    TimeSpan busyBefore;

    /// <summary>Does some work, and measures how long it takes. All requests have to wait meanwhile.</summary>
    public T Measure<T>(string name, Func<T> work)
    {
        long begin = Stopwatch.GetTimestamp();
        var result = work();
        var duration = Stopwatch.GetElapsedTime(begin);
        if (duration > longest.GetValueOrDefault(name))
            longest[name] = duration;
        return result;
    }

    /// <summary>Logs a line about the hour that has ended.</summary>
    public void LogHour(DateTimeOffset begin)
    {
        int online = store.Notifier.TakeMaxOnline();
        if (online > 0)
        {
            var slowest = longest
                .OrderByDescending(static work => work.Value)
                .Take(MaxNames)
                .Select(static work => $"{work.Key} {work.Value.TotalMilliseconds:N0} ms");
            log(
                $"Players online from {begin.ToLocalTime():HH:mm} to {begin.AddHours(1).ToLocalTime():HH:mm}: {online:N0} at most. "
                    + $"Busy: {(store.BusyTime - busyBefore).TotalHours:0%} of the time. Slowest: {string.Join(", ", slowest)}"
            );
        }
        longest.Clear();
        busyBefore = store.BusyTime;
    }
}

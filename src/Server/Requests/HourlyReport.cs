using System.Diagnostics;

namespace Hopreel.Server.Requests;

/// <summary>
/// Logs at each full hour how busy the server was, so that operators notice when it gets slow. Logs nothing about an hour in which nobody was online. The
/// server inside the game never logs anything here, because its only player does not wait for news from others.
/// </summary>
sealed class HourlyReport : IDisposable
{
    readonly Notifier notifier;
    readonly TimeProvider clock;
    readonly Action<string> log;
    readonly PeriodicTimer timer = new(TimeSpan.FromSeconds(1));
    readonly Task work;
    readonly Lock gate = new();
    int maxOnline,
        requestCount;
    (TimeSpan Duration, string Path) slowest;
    long hour;

    public HourlyReport(Notifier notifier, TimeProvider clock, Action<string> log)
    {
        (this.notifier, this.clock, this.log) = (notifier, clock, log);
        hour = ReadHour();
        work = Task.Run(RunEverySecond);
    }

    /// <summary>How long the server has worked on the simulated players since its start. All requests have to wait meanwhile.</summary>
    public TimeSpan HourlyWork { get; set; }

    /// <summary>Answers a request, and measures how long that takes.</summary>
    public async Task<Reply> Measure(string path, Func<Task<Reply>> answer)
    {
        long begin = Stopwatch.GetTimestamp();
        var workBefore = HourlyWork;
        try
        {
            return await answer();
        }
        finally
        {
            var duration = Stopwatch.GetElapsedTime(begin);
            lock (gate)
            {
                requestCount++;
                if (duration > slowest.Duration)
                    slowest = (duration, HourlyWork - workBefore > duration / 2 ? "hourly work" : path);
            }
        }
    }

    public void Dispose()
    {
        timer.Dispose();
        work.Wait();
    }

    async Task RunEverySecond()
    {
        while (await timer.WaitForNextTickAsync())
        {
            maxOnline = Math.Max(maxOnline, notifier.OnlineCount);
            long lastHour = hour;
            hour = ReadHour();
            if (hour != lastHour)
                Report();
        }
    }

    // Local time, because the log uses it, too.
    long ReadHour() => clock.GetLocalNow().Ticks / TimeSpan.TicksPerHour;

    void Report()
    {
        lock (gate)
        {
            if (maxOnline > 0)
                log(
                    $"Players online in the last hour: {maxOnline:N0} at most. Requests: {requestCount:N0}. "
                        + $"Slowest answer: {slowest.Duration.TotalSeconds:0.00} s ({slowest.Path})"
                );
            (maxOnline, requestCount, slowest) = (0, 0, default);
        }
    }
}

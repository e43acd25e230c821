using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Taps;

/// <summary>
/// An unreliable connection to the game server. Besides the failures of <see cref="FaultyConnection"/>, responses come late, and now and then the
/// server reports that there is a newer build. The random seed decides in which frame a late response arrives.
/// </summary>
sealed class UnreliableConnection(int seed, Func<string> server) : DelegatingHandler(new FaultyConnection(seed, requestsPerError: 300))
{
    readonly Random random = new(seed);
    readonly List<(double Due, TaskCompletionSource Arrives)> late = [];
    double now;

    /// <summary>Whether every request fails.</summary>
    public volatile bool IsDown;

    /// <summary>Delivers the late responses that are due by now.</summary>
    /// <param name="now">Game time in seconds.</param>
    public void MoveTo(double now)
    {
        lock (late)
        {
            this.now = now;
            foreach (var response in late.FindAll(response => response.Due <= now))
                response.Arrives.SetResult();
            late.RemoveAll(response => response.Due <= now);
        }
    }

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        int chance;
        lock (late)
            chance = random.Next(100);
        if (IsDown)
            throw new HttpRequestException("the network is down");
        if (chance < 10 && request.RequestUri!.AbsolutePath.EndsWith("versions"))
            return new() { Content = new StringContent("""{ "data": { "android": 1000 } }""") };
        // The server may have been restarted at another address since the game was given the old one.
        request.RequestUri = new(new Uri(server()), request.RequestUri!.PathAndQuery);
        var response = await base.SendAsync(request, cancellation);
        if (chance >= 85)
            await MonitoredConnection.HoldBack(request, Delay());
        return response;
    }

    Task Delay()
    {
        lock (late)
        {
            var arrives = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
            late.Add((now + random.NextDouble() * random.Next(1, 20), arrives));
            return arrives.Task;
        }
    }
}

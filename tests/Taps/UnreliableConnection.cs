using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Taps;

/// <summary>
/// An unreliable connection to the game server. Besides the failures of <see cref="FaultyConnection"/>, responses come late, and now and then the
/// server reports that there is a newer build.
/// </summary>
sealed class UnreliableConnection(int seed, Func<string> server) : DelegatingHandler(new FaultyConnection(seed, requestsPerError: 300))
{
    readonly Random random = new(seed);

    /// <summary>Whether every request fails.</summary>
    public volatile bool IsDown;

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        int chance;
        double seconds;
        lock (random)
            (chance, seconds) = (random.Next(100), random.NextDouble() * random.Next(1, 20));
        if (IsDown)
            throw new HttpRequestException("the network is down");
        if (chance < 10 && request.RequestUri!.AbsolutePath.EndsWith("versions"))
            return new() { Content = new StringContent("""{ "data": { "android": 1000 } }""") };
        // The server may have been restarted at another address since the game was given the old one.
        request.RequestUri = new(new Uri(server()), request.RequestUri!.PathAndQuery);
        var response = await base.SendAsync(request, cancellation);
        if (chance >= 85)
            await MonitoredConnection.Delay(request, seconds);
        return response;
    }
}

using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Taps;

/// <summary>
/// An unreliable connection to the game server. Besides the failures of <see cref="FaultyConnection"/>, responses come late, and now and then the
/// server reports that there is a newer build. The game waits while the server works on a request, so the random seed decides when a response
/// arrives, not the speed of the computer.
/// </summary>
sealed class UnreliableConnection(int seed, Func<string> server) : DelegatingHandler(new FaultyConnection(seed, requestsPerError: 300))
{
    /// <summary>Milliseconds that the game waits for the server's work at most.</summary>
    const int MaxWorkMilliseconds = 5000;

    readonly Random random = new(seed);
    readonly List<(double Due, TaskCompletionSource Arrives)> late = [];
    double now;
    int openRequests;

    /// <summary>Whether every request fails.</summary>
    public volatile bool IsDown;

    /// <summary>Delivers the late responses that are due by now, and waits until the server has handled all requests.</summary>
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
        for (long start = Environment.TickCount64; Volatile.Read(ref openRequests) > 0 && Environment.TickCount64 - start < MaxWorkMilliseconds; )
            Thread.Sleep(0);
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
        HttpResponseMessage response;
        Interlocked.Increment(ref openRequests);
        try
        {
            // The server may have been restarted at another address since the game was given the old one.
            request.RequestUri = new(new Uri(server()), request.RequestUri!.PathAndQuery);
            response = await base.SendAsync(request, cancellation);
            await response.Content.LoadIntoBufferAsync(cancellation);
        }
        finally
        {
            Interlocked.Decrement(ref openRequests);
        }
        if (chance >= 85)
            await Delay();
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

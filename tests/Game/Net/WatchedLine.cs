namespace Hopreel.Tests.Game.Net;

/// <summary>Knows whether the game waits for an answer. For news it waits all the time, so that does not count.</summary>
sealed class WatchedLine(HttpMessageHandler line) : DelegatingHandler(line)
{
    const string News = "state.wait";

    static readonly PerRun<WatchedLine?> own = new(() => null);

    int open;

    /// <summary>The one to this run's server.</summary>
    public static WatchedLine? Own
    {
        get => own.Value;
        set => own.Value = value;
    }

    public bool IsOpen => Volatile.Read(ref open) > 0;

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        if (request.RequestUri!.AbsolutePath.EndsWith(News)) return await base.SendAsync(request, cancellation);
        Interlocked.Increment(ref open);
        try { return await base.SendAsync(request, cancellation); }
        finally { Interlocked.Decrement(ref open); }
    }
}

namespace Hopreel.Tests.Game.Net;

/// <summary>Tells whether the game is waiting for a response. The request for notifications does not count, because it is always open.</summary>
sealed class MonitoredConnection(HttpMessageHandler connection) : DelegatingHandler(connection)
{
    const string Notifications = "state.wait";

    static readonly PerRun<MonitoredConnection?> own = new(() => null);

    int open;

    /// <summary>The connection that the current run of the game uses. Null if it has none.</summary>
    public static MonitoredConnection? Own
    {
        get => own.Value;
        set => own.Value = value;
    }

    /// <summary>Whether a request is waiting for its response.</summary>
    public bool IsOpen => Volatile.Read(ref open) > 0;

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        if (request.RequestUri!.AbsolutePath.EndsWith(Notifications))
            return await base.SendAsync(request, cancellation);
        Interlocked.Increment(ref open);
        try
        {
            return await base.SendAsync(request, cancellation);
        }
        finally
        {
            Interlocked.Decrement(ref open);
        }
    }
}

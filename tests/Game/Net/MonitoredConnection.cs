using System.Runtime.CompilerServices;

namespace Hopreel.Tests.Game.Net;

/// <summary>Tells whether the game is waiting for a response. The request for notifications does not count, because it is always open.</summary>
sealed class MonitoredConnection(HttpMessageHandler connection) : DelegatingHandler(connection)
{
    const string Notifications = "state.wait";

    static readonly PerRun<MonitoredConnection?> own = new(() => null);

    /// <summary>Number of open requests for notifications, also by earlier connections of the same run.</summary>
    static readonly PerRun<StrongBox<int>> waiting = new(() => new());

    readonly StrongBox<int> notifications = waiting.Value;

    int sentCount;

    /// <summary>The connection that the current run of the game uses. Null if it has none.</summary>
    public static MonitoredConnection? Own
    {
        get => own.Value;
        set => own.Value = value;
    }

    /// <summary>Whether the game waits for a response or for other work on another thread. Once it does not, the next frame processes the result.</summary>
    public bool IsOpen => App.Current.BackgroundTasks > Volatile.Read(ref notifications.Value);

    /// <summary>Number of requests so far.</summary>
    public int SentCount => Volatile.Read(ref sentCount);

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        if (!request.RequestUri!.AbsolutePath.EndsWith(Notifications))
        {
            Interlocked.Increment(ref sentCount);
            return await base.SendAsync(request, cancellation);
        }
        Interlocked.Increment(ref notifications.Value);
        try
        {
            return await base.SendAsync(request, cancellation);
        }
        finally
        {
            Interlocked.Decrement(ref notifications.Value);
        }
    }
}

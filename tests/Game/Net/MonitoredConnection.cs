namespace Hopreel.Tests.Game.Net;

/// <summary>
/// The connection between game and server in tests. Before each frame, the game waits for the responses to all earlier requests. So a test takes the same
/// course on any computer, however busy it is. Responses come later only if the connection in the test uses <see cref="HoldBack"/>.
/// </summary>
sealed class MonitoredConnection(HttpMessageHandler connection) : DelegatingHandler(connection)
{
    /// <summary>The server answers this request only when something has happened.</summary>
    const string Notifications = "state.wait";

    /// <summary>Longer than a busy computer needs for any response.</summary>
    static readonly TimeSpan maxWait = TimeSpan.FromMinutes(5);

    static readonly PerRun<MonitoredConnection?> own = new(() => null);

    /// <summary>What the requests wait for that are held back, also those of earlier connections of the same run.</summary>
    static readonly PerRun<List<Task>> heldBack = new(() => []);

    static readonly HttpRequestOptionsKey<List<Task>> heldBackKey = new(nameof(heldBack));

    readonly List<Task> releases = heldBack.Value;

    int sentCount;

    /// <summary>The connection that the current run of the game uses. Null if it has none.</summary>
    public static MonitoredConnection? Own
    {
        get => own.Value;
        set => own.Value = value;
    }

    /// <summary>Number of requests so far, without those for notifications.</summary>
    public int SentCount => Volatile.Read(ref sentCount);

    /// <summary>Waits until other threads have finished what the current run has asked of them, such as its requests, except for those that are held back.</summary>
    public static void WaitForBackgroundWork()
    {
        var (app, releases) = (App.Current, heldBack.Value);
        if (!SpinWait.SpinUntil(() => app.BackgroundTasks <= CountHeldBack(releases), maxWait))
            throw new TimeoutException($"a request has no response yet. A connection that delays responses must use {nameof(HoldBack)}");
    }

    /// <summary>Lets a request or its response wait for a task. Meanwhile, the game continues.</summary>
    public static async Task HoldBack(HttpRequestMessage request, Task release)
    {
        if (request.Options.TryGetValue(heldBackKey, out var releases))
            lock (releases)
                releases.Add(release);
        await release;
    }

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        request.Options.Set(heldBackKey, releases);
        var response = base.SendAsync(request, cancellation);
        if (request.RequestUri!.AbsolutePath.EndsWith(Notifications))
            await HoldBack(request, response);
        else
            Interlocked.Increment(ref sentCount);
        return await response;
    }

    static int CountHeldBack(List<Task> releases)
    {
        lock (releases)
        {
            releases.RemoveAll(static release => release.IsCompleted);
            return releases.Count;
        }
    }
}

namespace Hopreel.Tests.Game.Net;

/// <summary>
/// The connection between game and server in tests. Before and after each frame, the game waits for the responses to all its requests, so that a busy computer
/// does not make them late. They come later only if the connection in the test uses <see cref="HoldBack"/> or <see cref="Delay"/>.
/// </summary>
sealed class MonitoredConnection(HttpMessageHandler connection) : DelegatingHandler(connection)
{
    /// <summary>The server answers this request only when something has happened.</summary>
    const string Notifications = "state.wait";

    /// <summary>Longer than a busy computer needs for any response.</summary>
    static readonly TimeSpan maxWait = TimeSpan.FromMinutes(5);

    static readonly PerRun<MonitoredConnection?> own = new(() => null);
    static readonly PerRun<HeldBackRequests> heldBack = new(() => new());
    static readonly HttpRequestOptionsKey<HeldBackRequests> heldBackKey = new(nameof(heldBack));

    readonly HeldBackRequests ownHeldBack = heldBack.Value;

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
        var (app, requests) = (App.Current, heldBack.Value);
        requests.ReleaseDue();
        if (!SpinWait.SpinUntil(() => app.BackgroundTasks <= requests.Count(), maxWait))
            throw new TimeoutException($"a request has no response yet. A connection that delays responses must use {nameof(HoldBack)} or {nameof(Delay)}");
    }

    /// <summary>Lets a request or its response wait for a task. Meanwhile, the game continues.</summary>
    public static Task HoldBack(HttpRequestMessage request, Task release) => HeldBackWith(request).Add(request, release);

    /// <summary>Delays a request or its response by some seconds of game time.</summary>
    public static Task Delay(HttpRequestMessage request, double seconds) => HeldBackWith(request).Add(request, now => now + seconds);

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        request.Options.Set(heldBackKey, ownHeldBack);
        bool isForNotifications = request.RequestUri!.AbsolutePath.EndsWith(Notifications);
        if (!isForNotifications)
            Interlocked.Increment(ref sentCount);
        var response = base.SendAsync(request, cancellation);
        if (isForNotifications)
        {
            await HoldBack(request, response);
            // Notifications may arrive a frame earlier or later. The game gets them at full seconds, so that a random test can be repeated.
            await ownHeldBack.Add(request, static now => Math.Floor(now) + 1);
        }
        return await response;
    }

    static HeldBackRequests HeldBackWith(HttpRequestMessage request) =>
        request.Options.TryGetValue(heldBackKey, out var requests)
            ? requests
            : throw new InvalidOperationException($"the request was not sent through a {nameof(MonitoredConnection)}");

    /// <summary>The requests of a run that are held back, and what each of them waits for. All connections of the run share it.</summary>
    sealed class HeldBackRequests
    {
        readonly List<(HttpRequestMessage Request, Task Release)> releases = [];
        readonly List<(double Due, TaskCompletionSource Release)> delayed = [];

        // Kept here because other threads use it, and App.Clock works only on the game's thread.
        readonly Clock clock = App.Clock;

        public Task Add(HttpRequestMessage request, Task release)
        {
            lock (releases)
                releases.Add((request, release));
            return release;
        }

        public Task Add(HttpRequestMessage request, Func<double, double> due)
        {
            var release = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
            lock (releases)
                delayed.Add((due(clock.RealNow), release));
            return Add(request, release.Task);
        }

        /// <summary>Releases the delayed requests that are due by now.</summary>
        public void ReleaseDue()
        {
            double now = clock.RealNow;
            lock (releases)
            {
                foreach (var request in delayed.Where(request => request.Due <= now))
                    request.Release.SetResult();
                delayed.RemoveAll(request => request.Due <= now);
            }
        }

        public int Count()
        {
            lock (releases)
            {
                releases.RemoveAll(static held => held.Release.IsCompleted);
                // A request can wait for several things, such as one for notifications whose response is also late.
                return releases.DistinctBy(static held => held.Request).Count();
            }
        }
    }
}

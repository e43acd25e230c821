using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Taps;

/// <summary>
/// The way to the game server on a bad day: beside all other troubles answers come late, and now and then there is a newer build. The game
/// waits for what the server works at, so chance decides how long an answer takes, and not the computer.
/// </summary>
sealed class BadLine(int seed, Func<string> server) : DelegatingHandler(new TroubledLine(seed, calls: 300))
{
    const int LongestWork = 5000;

    readonly Random random = new(seed);
    readonly List<(double Due, TaskCompletionSource Arrives)> late = [];
    double now;
    int atWork;

    /// <summary>Nothing arrives.</summary>
    public volatile bool IsDown;

    /// <summary>Lets what is late arrive, and gives the server the time that it needs.</summary>
    /// <param name="now">Seconds of the game.</param>
    public void MoveTo(double now)
    {
        lock (late)
        {
            this.now = now;
            foreach (var answer in late.FindAll(answer => answer.Due <= now)) answer.Arrives.SetResult();
            late.RemoveAll(answer => answer.Due <= now);
        }
        for (long start = Environment.TickCount64; Volatile.Read(ref atWork) > 0 && Environment.TickCount64 - start < LongestWork;) Thread.Sleep(0);
    }

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage question, CancellationToken cancelled)
    {
        int chance;
        lock (late) chance = random.Next(100);
        if (IsDown) throw new HttpRequestException("the network is gone");
        if (chance < 10 && question.RequestUri!.AbsolutePath.EndsWith("versions"))
            return new() { Content = new StringContent("""{ "data": { "android": 1000 } }""") };
        HttpResponseMessage answer;
        Interlocked.Increment(ref atWork);
        try
        {
            // It may have been started again since the game was told where it is.
            question.RequestUri = new(new Uri(server()), question.RequestUri!.PathAndQuery);
            answer = await base.SendAsync(question, cancelled);
            await answer.Content.LoadIntoBufferAsync(cancelled);
        }
        finally { Interlocked.Decrement(ref atWork); }
        if (chance >= 85) await Delay();
        return answer;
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

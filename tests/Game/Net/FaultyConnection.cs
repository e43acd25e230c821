using System.Collections.Concurrent;
using System.Net;

namespace Hopreel.Tests.Game.Net;

/// <summary>A connection to the game server with random errors: lost, repeated and late requests, and lost or wrong responses.</summary>
/// <param name="requestsPerError">Each kind of error happens on average once in this many requests.</param>
sealed class FaultyConnection(int seed = 0, int requestsPerError = 40) : DelegatingHandler(new SocketsHttpHandler())
{
    /// <summary>For each path, the random numbers that decide its errors. Requests that are sent in the same frame arrive here in any order.</summary>
    readonly ConcurrentDictionary<string, Random> randoms = [];

    /// <summary>Whether no more errors happen.</summary>
    public bool IsWell { get; set; }

    /// <summary>Whether no request reaches the server.</summary>
    public bool IsDead { get; init; }

    public int Calls { get; private set; }

    protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
    {
        Calls++;
        int trouble;
        double seconds;
        // Computes a hash of its own, because that of GetHashCode differs from run to run.
        var random = randoms.GetOrAdd(request.RequestUri!.AbsolutePath, path => new(path.Aggregate(seed, static (hash, letter) => hash * 31 + letter)));
        lock (random)
            (trouble, seconds) = (IsWell ? 0 : random.Next(requestsPerError), random.NextDouble());
        if (trouble == 1 || IsDead)
            throw new HttpRequestException("the server cannot be reached");
        if (trouble == 2)
            await MonitoredConnection.Delay(request, seconds);

        var answer = await base.SendAsync(request, cancellation);
        if (trouble == 3)
            throw new TaskCanceledException("the response did not arrive in time");
        if (trouble == 4)
            answer = await base.SendAsync(await Copy(request), cancellation);
        string text = await answer.Content.ReadAsStringAsync(cancellation);
        return trouble switch
        {
            5 => Say(text[..(text.Length / 2)]),
            6 => Say("""{"status":"ok"}"""),
            7 => Say("""{"status":"ok","data":{"state":7,"date":null,"session":[]}}"""),
            8 => Say("""{"status":"tokenexpire"}"""),
            9 => Say("<html>Welcome to the café's network</html>"),
            10 => new(HttpStatusCode.BadGateway),
            _ => answer,
        };
    }

    static HttpResponseMessage Say(string text) => new() { Content = new StringContent(text) };

    static async Task<HttpRequestMessage> Copy(HttpRequestMessage request)
    {
        var copy = new HttpRequestMessage(request.Method, request.RequestUri);
        if (request.Content != null)
            copy.Content = new ByteArrayContent(await request.Content.ReadAsByteArrayAsync());
        foreach (var header in request.Headers)
            copy.Headers.TryAddWithoutValidation(header.Key, header.Value);
        return copy;
    }
}

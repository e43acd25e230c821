using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Hopreel.Server.Access;
using Hopreel.Server.Simulation;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Requests;

// The way of a request:
//
//     Answer         calls the next two, and sends the response. Turns every exception into one
//     HandleInTurn   finds the player, reads the body, and waits until the player's earlier requests are answered
//     Handle         checks the signature. If a new hour has begun, first brings the simulated players up to date. Then, in one transaction:
//                    checks the login, calls the path's handler (Endpoints.cs), and adds the gifts that the player has not received yet

/// <summary>Handles incoming requests.</summary>
sealed class RequestHandler(Store store, RateLimits limits, TimeProvider clock, Action<string> log, string paymentSecret, Uri? shop, int maxPlayersWithEvents)
{
    /// <summary>
    /// Bodies up to this length count as short. Anybody may send short bodies, even several at once. Only players may send longer ones, such as saves, and
    /// only one after the other.
    /// </summary>
    const int MaxShortBodyBytes = 1 << 16;

    /// <summary>
    /// How long a long body may take to arrive. Shorter than the clients' timeout of 30 seconds, because the player's next save has to wait meanwhile.
    /// </summary>
    static readonly TimeSpan longBodyTimeout = TimeSpan.FromSeconds(20);

    static readonly byte[] emptyBody = "{}"u8.ToArray();

    /// <summary>How many malformed requests are logged per hour, so that nobody can fill the disk with log lines.</summary>
    const int MaxMalformedLogged = 100;

    /// <summary>How many sessions and tokens are remembered in <see cref="callers"/>. That takes about 30 MB.</summary>
    const int MaxCallers = 100_000;

    readonly RequestQueue queue = new();
    readonly HourlyReport report = new(store, log);

    /// <summary>
    /// The players of the sessions and tokens that were used last, by "Authorization" header. Only for the <see cref="queue"/>: a session in here may
    /// have ended.
    /// </summary>
    readonly ConcurrentDictionary<string, string> callers = [];
    readonly SharedLists lists = new();

    long simulatedHour;
    int malformedCount;

    /// <summary>When the simulated world needs another step to reach the current hour, as a timestamp of <see cref="Stopwatch"/>.</summary>
    long nextWorldStep;

    public async Task Answer(HttpContext context, Endpoint endpoint)
    {
        Reply reply;
        try
        {
            reply = await HandleInTurn(endpoint, context);
        }
        catch (Refusal refusal)
        {
            reply = Reply.FromRefusal(refusal);
        }
        // Clients that have disconnected get no response. Their requests are not logged, because nobody could fix anything, and anybody could fill the disk.
        catch (Exception e) when (!context.RequestAborted.IsCancellationRequested && e is not ConnectionResetException)
        {
            // Some malformed requests are recognised only by the source of the exception. For example, half a surrogate pair in a JSON string is found only
            // when the string is read, and is reported as another type of exception.
            bool isMalformed =
                e is JsonException or BadHttpRequestException or UriFormatException or OperationCanceledException
                || e.Source?.StartsWith("System.Text.Json", StringComparison.Ordinal) == true;
            string problem = isMalformed ? "malformed request" : "internal error",
                details = isMalformed ? $"{e.GetType().Name}: {e.Message.ReplaceLineEndings(" ")}" : e.ToString();
            if (!isMalformed || Interlocked.Increment(ref malformedCount) <= MaxMalformedLogged)
                log($"{endpoint.Path}: {problem}: {details}");
            reply = new(null) { Status = "error", GameErrorMessage = problem };
        }
        // The status is always 200, because clients ignore the body of any other response.
        context.Response.ContentType = "application/json";
        byte[] json = ReplyJson.ToJson(reply);
        context.Response.ContentLength = json.Length;
        await context.Response.Body.WriteAsync(json, context.RequestAborted);
    }

    async Task<Reply> HandleInTurn(Endpoint endpoint, HttpContext context)
    {
        // Only browsers send an Origin header. Without this check, a web page that is open on this computer could create players on its server.
        if (context.Request.Headers.Origin.Count > 0)
            throw new Refusal("requests from web pages are not accepted");
        // Finds the player first, because each player's requests are handled one after another. Handle checks the login again, because the session may have
        // ended by then.
        string player = endpoint.Needs > Needs.Signature ? await FindCaller(endpoint, context.Request) : "",
            addressHash = limits.HashOf(context.Connection.RemoteIpAddress);
        // A long body takes up memory until the request is answered. So each player can send only one at a time. All players from one remote address together
        // can send at most 32, because players whose tags end with the same character take turns.
        bool isLong = player != "" && !(context.Request.ContentLength <= MaxShortBodyBytes);
        string sender = isLong ? $"{(addressHash == "" ? player : $"{addressHash} {player[^1]}")} sends" : "";
        Reply reply;
        using (await queue.WaitForTurn(sender))
        {
            var body = await ReadBody(context, player, isLong);
            // Handles only one request at a time per player, and also per address. So somebody with many players gets no larger share of the server.
            using (await queue.WaitForTurn(player))
            using (await queue.WaitForTurn(addressHash))
            {
                // Skips requests whose client has disconnected. Otherwise, they could pile up.
                context.RequestAborted.ThrowIfCancellationRequested();
                reply = await Handle(endpoint, body, context.Request);
            }
        }
        // If the handler waits for something, it returns a task. This is awaited here, where it blocks neither the database nor the player's other requests.
        return reply.Data is Task<object> later ? reply with { Data = await later } : reply;
    }

    async Task<string> FindCaller(Endpoint endpoint, HttpRequest request)
    {
        string authorization = request.Headers.Authorization.ToString();
        if (callers.TryGetValue(authorization, out string? known))
            return known;
        string player = await store.InTransaction(() => FindPlayer(endpoint, request, clock.GetUtcNow()));
        if (callers.Count >= MaxCallers)
            callers.Clear();
        return callers[authorization] = player;
    }

    async Task<Reply> Handle(Endpoint endpoint, ReadOnlyMemory<byte> body, HttpRequest request)
    {
        if (endpoint.Needs >= Needs.Signature)
            CheckSignature(body.Span, request.Headers["X-Signature"]);
        using var json = JsonDocument.Parse(body);
        if (json.RootElement.ValueKind != JsonValueKind.Object)
            throw new Refusal("the body must be a JSON object");
        var now = clock.GetUtcNow();
        await BringWorldUpToDate(now);
        string player = "";
        long? lastGrant = endpoint.ListsGrants && long.TryParse(request.Headers["LastGrant"], out long taken) ? taken : null;
        Reply? reply = null;
        try
        {
            await store.InTransaction(() =>
            {
                if (endpoint.Needs > Needs.Signature)
                    player = FindPlayer(endpoint, request, now);
                var connection = request.HttpContext.Connection;
                var address = connection.RemoteIpAddress;
                var call = new Call(store, new($"{request.Scheme}://{request.Host}/"), now, player, json.RootElement)
                {
                    AddressHash = limits.HashOf(address),
                    Lists = lists,
                    AllowNewPlayers = players => limits.AllowNewPlayers(players, address),
                    AllowIdentityAttempt = isKnown => limits.AllowIdentityAttempt(isKnown, address),
                    AllowEvent = () => limits.AllowEvent(address),
                    MaxPlayersWithEvents = maxPlayersWithEvents,
                    PaymentSecret = paymentSecret,
                    ShopAddress = shop,
                    LocalAddress = new($"http://{new IPEndPoint(RateLimits.WithoutIPv6Mapping(connection.LocalIpAddress!), connection.LocalPort)}/"),
                    Log = log,
                };
                if (lastGrant is { } known)
                    DataLoss.MarkReceived(
                        call,
                        known,
                        long.TryParse(request.Headers["LastLetter"], out long letter) ? letter : known,
                        $"{request.Headers["WaitingResults"]}"
                    );
                object? answer = report.Measure(endpoint.Path, () => endpoint.Handler(call));
                reply = (answer as Reply ?? new(answer)) with { Grants = endpoint.ListsGrants ? PendingGrants() : null };
            });
            return reply!;
        }
        catch (SqliteException e) when (Store.IsDiskFull(e) && endpoint.WorksOnFullDisk && reply != null)
        {
            // The disk is full. The response is complete, so it is sent. The changes of the request, such as when the player was last seen, are lost.
            return reply;
        }
        catch (Refusal refusal) when (endpoint.ListsGrants && player != "")
        {
            // Lists the open grants although the request is refused, because the same request may have succeeded before, and only its response got lost.
            return Reply.FromRefusal(refusal) with { Grants = await store.InTransaction(PendingGrants) };
        }

        List<Grant> PendingGrants() => Grants.ListPending(store, player, lastGrant);
    }

    string FindPlayer(Endpoint endpoint, HttpRequest request, DateTimeOffset now) =>
        Accounts.Authenticate(store, endpoint.Needs, request.Headers.Authorization.ToString(), now);

    // Brings the simulated players up to date before the first request of each hour. So nothing is simulated while nobody sends requests.
    async Task BringWorldUpToDate(DateTimeOffset now)
    {
        long thisHour = now.ToUnixTimeSeconds() / 3600;
        if (simulatedHour == thisHour && Stopwatch.GetTimestamp() < nextWorldStep)
            return;
        try
        {
            await store.InTransaction(() =>
            {
                // After hours without requests, everything is done at once, because hardly anybody has to wait. Otherwise, what the neighbours (simulated
                // players) have collected in these hours would count in the next tournament for those who enter it meanwhile.
                bool wasIdle = thisHour > simulatedHour + 1;
                // Several requests may wait here at the start of an hour. The first of them does the work for all.
                if (simulatedHour != thisHour)
                {
                    report.LogHour(DateTimeOffset.FromUnixTimeSeconds(simulatedHour * 3600));
                    (simulatedHour, malformedCount, nextWorldStep) = (thisHour, 0, 0);
                }
                long begin = Stopwatch.GetTimestamp();
                if (begin < nextWorldStep)
                    return;
                // If the disk is full, the next hour tries again.
                nextWorldStep = long.MaxValue;
                // A new month may have begun in the rankings.
                if (report.Measure("hourly work", () => SimulatedWorld.AdvanceTo(store, now, inSteps: !wasIdle)))
                    lists.Clear();
                // Leaves most of the time to the requests.
                else
                    nextWorldStep = begin + 5 * (Stopwatch.GetTimestamp() - begin);
            });
        }
        // The disk is full. The simulated players do nothing until the next hour, but requests that only read still work.
        catch (SqliteException e) when (Store.IsDiskFull(e)) { }
    }

    void CheckSignature(ReadOnlySpan<byte> body, string? signature)
    {
        // Accepts an empty object without a signature, because clients send that for requests without content.
        if (string.IsNullOrEmpty(signature) && body.SequenceEqual(emptyBody))
            return;
        if (!CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(Signature.Of(body)), Encoding.UTF8.GetBytes(signature ?? "")))
            throw new Refusal("the signature does not match the body");
    }

    /// <summary>
    /// Reads the body. Refuses long bodies from anybody but players. Gives up if a long body takes longer than <see cref="longBodyTimeout"/>.
    /// </summary>
    static async Task<ReadOnlyMemory<byte>> ReadBody(HttpContext context, string player, bool isLong)
    {
        if (player == "")
            context.Features.GetRequiredFeature<IHttpMaxRequestBodySizeFeature>().MaxRequestBodySize = MaxShortBodyBytes;
        using var timeout = CancellationTokenSource.CreateLinkedTokenSource(context.RequestAborted);
        if (isLong)
            timeout.CancelAfter(longBodyTimeout);
        var body = new MemoryStream((int)Math.Min(context.Request.ContentLength ?? 0, isLong ? RunningServer.MaxBodyBytes : MaxShortBodyBytes));
        await context.Request.Body.CopyToAsync(body, timeout.Token);
        return body.Length == 0 ? emptyBody : body.GetBuffer().AsMemory(0, (int)body.Length);
    }
}

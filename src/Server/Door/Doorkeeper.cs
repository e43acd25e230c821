using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Hopreel.Server.World;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Door;

/// <summary>
/// Handles incoming requests: checks signature and login, lets each request wait for its turn, calls the path's handler, and turns every exception into a
/// response.
/// </summary>
sealed class Doorkeeper(Store store, Gate gate, TimeProvider clock, Action<string> log, string paymentSecret, Uri? shop)
{
    /// <summary>
    /// Bytes. Up to this length, anybody may send several bodies at once. Only players may send longer ones, such as saves, and one after the other.
    /// </summary>
    const int ShortBody = 1 << 16;

    /// <summary>How long a long body may take to arrive. Shorter than the games' timeout of 30 seconds, as the player's next save waits for it.</summary>
    static readonly TimeSpan longestRead = TimeSpan.FromSeconds(20);

    static readonly byte[] emptyBody = "{}"u8.ToArray();

    /// <summary>How many malformed requests are logged per hour, so that nobody can fill the disk with log lines.</summary>
    const int MostMalformed = 100;

    readonly Turns turns = new();

    long hour;
    int malformed;

    public async Task Answer(HttpContext context, ServerPath path)
    {
        Reply reply;
        try
        {
            reply = await TakeTurn(path, context);
        }
        catch (Refusal refusal)
        {
            reply = Reply.To(refusal);
        }
        catch (Exception e) when (!context.RequestAborted.IsCancellationRequested)
        {
            // Malformed text in a JSON string, such as half a surrogate pair, is found only when the string is read, and reported as another type of
            // exception.
            bool isMalformed = e is JsonException or BadHttpRequestException or UriFormatException or OperationCanceledException || e.Source?.StartsWith("System.Text.Json", StringComparison.Ordinal) == true;
            string problem = isMalformed ? "malformed request" : "internal error";
            if (!isMalformed || Interlocked.Increment(ref malformed) <= MostMalformed) log($"{path.Name}: {problem}: {e.GetType().Name}: {e.Message.ReplaceLineEndings(" ")}");
            reply = new(null) { Status = "error", GameErrorMessage = problem };
        }
        // The status is always 200, as games ignore the body of any other response.
        context.Response.ContentType = "application/json";
        byte[] json = Answers.ToJson(reply);
        context.Response.ContentLength = json.Length;
        await context.Response.Body.WriteAsync(json, context.RequestAborted);
    }

    async Task<Reply> TakeTurn(ServerPath path, HttpContext context)
    {
        // Only browsers send an Origin header. Without this check, a web page that is open on this computer could create players on its server.
        if (context.Request.Headers.Origin.Count > 0) throw new Refusal("requests from web pages are not accepted");
        // The player must be known now, as the turns depend on it. Handle checks the login again, since it may have ended by then.
        string player = "";
        if (path.Needs > Needs.Signature)
            player = await store.InOneGo(() => FindPlayer(path, context.Request, clock.GetUtcNow()));
        string household = gate.HouseholdOf(context.Connection.RemoteIpAddress);
        bool isLong = player != "" && !(context.Request.ContentLength <= ShortBody);
        // A long body takes up memory until it is answered. So each player sends only one at a time, and all players of one address only a few: players whose
        // tags end with the same character take turns.
        var reply = await (isLong ? turns.Take($"{(household == "" ? player : $"{household} {player[^1]}")} sends", Receive) : Receive());
        // A handler that waits for something returns a task. While it waits here, neither the database nor the player's turn is taken.
        return reply.Data is Task<object> later ? reply with { Data = await later } : reply;

        async Task<Reply> Receive()
        {
            var body = await ReadBody(context, player, isLong);
            // One request at a time per player, and then per address: somebody who plays as many players gets no larger share of the server.
            Func<Task<Reply>> turn = household == "" ? Begin : () => turns.Take(household, Begin);
            return await (player == "" ? turn() : turns.Take(player, turn));

            Task<Reply> Begin()
            {
                // Skips requests whose caller has hung up, which could pile up otherwise.
                context.RequestAborted.ThrowIfCancellationRequested();
                return Handle(path, body, context.Request);
            }
        }
    }

    async Task<Reply> Handle(ServerPath path, ReadOnlyMemory<byte> body, HttpRequest request)
    {
        if (path.Needs >= Needs.Signature) CheckSignature(body.Span, request.Headers["X-Signature"]);
        using var json = JsonDocument.Parse(body);
        if (json.RootElement.ValueKind != JsonValueKind.Object) throw new Refusal("the body must be a JSON object");
        var now = clock.GetUtcNow();
        await BringWorldUpToDate(now);
        string player = "";
        long? lastGrant = path.Gives && long.TryParse(request.Headers["LastGrant"], out long taken) ? taken : null;
        Reply? reply = null;
        try
        {
            await store.InOneGo(() =>
            {
                if (path.Needs > Needs.Signature) player = FindPlayer(path, request, now);
                var line = request.HttpContext.Connection;
                var from = line.RemoteIpAddress;
                var call = new Call(store, new($"{request.Scheme}://{request.Host}/"), now, player, json.RootElement)
                {
                    Household = gate.HouseholdOf(from),
                    MayBringNewPlayer = () => gate.Admits(from),
                    MayTryName = () => gate.HearsName(from),
                    MayReport = events => gate.Keeps(events, from),
                    PaymentSecret = paymentSecret,
                    Shop = shop,
                    Address = new($"http://{new IPEndPoint(Gate.AsWritten(line.LocalIpAddress!), line.LocalPort)}/"),
                    Log = log,
                };
                if (lastGrant is { } known) LostTime.MakeUpFor(call, known, long.TryParse(request.Headers["LastLetter"], out long letter) ? letter : known);
                object? answer = path.Handler(call);
                reply = (answer as Reply ?? new(answer)) with { Grants = path.Gives ? OpenGrants() : null };
            });
            return reply!;
        }
        catch (SqliteException e) when (Store.IsFull(e) && path.Looks && reply != null)
        {
            // The disk is full. The response is complete, and what the request would have stored, such as when the player was last seen, may get lost.
            return reply;
        }
        catch (Refusal refusal) when (path.Gives && player != "")
        {
            // The same request may have succeeded before, and only its response got lost. So a refusal lists the open grants, too.
            return Reply.To(refusal) with { Grants = await store.InOneGo(OpenGrants) };
        }

        List<Grant> OpenGrants() => Grants.Open(store, player, lastGrant);
    }

    string FindPlayer(ServerPath path, HttpRequest request, DateTimeOffset now) => Accounts.Find(store, path.Needs, request.Headers.Authorization.ToString(), now);

    // Runs before the first request of each hour. While nobody sends requests, nothing has to run.
    async Task BringWorldUpToDate(DateTimeOffset now)
    {
        long thisHour = now.ToUnixTimeSeconds() / 3600;
        if (hour == thisHour) return;
        try
        {
            await store.InOneGo(() =>
            {
                // Several requests may have waited here for the new hour: the first of them has done the work.
                if (hour == thisHour) return;
                (hour, malformed) = (thisHour, 0);
                Chronicle.BringUpTo(store, now);
            });
        }
        catch (SqliteException e) when (Store.IsFull(e)) { } // full disk: neighbours do nothing until the next hour, but reading works
    }

    void CheckSignature(ReadOnlySpan<byte> body, string? signature)
    {
        // Requests without content send an empty object and no signature.
        if (string.IsNullOrEmpty(signature) && body.SequenceEqual(emptyBody)) return;
        if (!CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(Signature.Of(body)), Encoding.UTF8.GetBytes(signature ?? "")))
            throw new Refusal("the signature does not match the body");
    }

    /// <summary>
    /// Reads the body. Refuses a long one from anybody but players, and gives up if a long one takes longer than <see cref="longestRead"/>.
    /// </summary>
    static async Task<ReadOnlyMemory<byte>> ReadBody(HttpContext context, string player, bool isLong)
    {
        if (player == "") context.Features.GetRequiredFeature<IHttpMaxRequestBodySizeFeature>().MaxRequestBodySize = ShortBody;
        using var patience = CancellationTokenSource.CreateLinkedTokenSource(context.RequestAborted);
        if (isLong) patience.CancelAfter(longestRead);
        var body = new MemoryStream((int)Math.Min(context.Request.ContentLength ?? 0, isLong ? RunningServer.LargestBody : ShortBody));
        await context.Request.Body.CopyToAsync(body, patience.Token);
        return body.Length == 0 ? emptyBody : body.GetBuffer().AsMemory(0, (int)body.Length);
    }
}

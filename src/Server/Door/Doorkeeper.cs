using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Hopreel.Server.World;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.Features;
using Microsoft.Data.Sqlite;

namespace Hopreel.Server.Door;

/// <summary>Where requests come in: checks what they must show, lets the path's handler answer, and turns every fault into an answer.</summary>
sealed class Doorkeeper(Store store, Gate gate, TimeProvider clock, Action<string> log, string paymentSecret, Uri? shop)
{
    /// <summary>So much anybody may say, and several things at once. Saves are longer, and only players have any.</summary>
    const int ShortBody = 1 << 16;

    /// <summary>A little less than the games' patience with an answer. A player's next long save waits until half of one is given up.</summary>
    static readonly TimeSpan longestRead = TimeSpan.FromSeconds(20);

    static readonly byte[] emptyBody = "{}"u8.ToArray();

    /// <summary>Of calls that are not understood so many are told an hour: whoever sends nothing else fills no disk with them.</summary>
    const int MostNonsense = 100;

    readonly Turns turns = new();

    long hour;
    int nonsense;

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
            // JSON can spell half a character, which is found only when the text is read.
            bool isTheirs = e is JsonException or BadHttpRequestException or UriFormatException or OperationCanceledException || e.Source?.StartsWith("System.Text.Json", StringComparison.Ordinal) == true;
            string whose = isTheirs ? "not understood" : "a fault of the server";
            if (!isTheirs || Interlocked.Increment(ref nonsense) <= MostNonsense) log($"{path.Name}: {whose}: {e.GetType().Name}: {e.Message.ReplaceLineEndings(" ")}");
            reply = new(null) { Status = "error", GameErrorMessage = whose };
        }
        // The game reads no answer of another status than 200.
        context.Response.ContentType = "application/json";
        byte[] json = Answers.ToJson(reply);
        context.Response.ContentLength = json.Length;
        await context.Response.Body.WriteAsync(json, context.RequestAborted);
    }

    async Task<Reply> TakeTurn(ServerPath path, HttpContext context)
    {
        // Games come from no page. One that somebody looks at on this computer could otherwise fill his fair with players.
        if (context.Request.Headers.Origin.Count > 0) throw new Refusal("only games are answered");
        // Who it is comes first. Whether he still may come in is asked again when it is his turn.
        string player = "";
        if (path.Needs > Needs.Signature)
            player = await store.InOneGo(() => FindPlayer(path, context.Request, clock.GetUtcNow()));
        string household = gate.HouseholdOf(context.Connection.RemoteIpAddress);
        bool isLong = player != "" && !(context.Request.ContentLength <= ShortBody);
        // A long body keeps its room until it is answered, so a player sends one after the other, and all from one address only a few at once.
        var reply = await (isLong ? turns.Take($"{(household == "" ? player : $"{household} {player[^1]}")} sends", Hear) : Hear());
        // The records are free for others while it waits, and so is he for other calls.
        return reply.Data is Task<object> later ? reply with { Data = await later } : reply;

        async Task<Reply> Hear()
        {
            var body = await ReadBody(context, player, isLong);
            // First among the player's own calls, then among those from where he is: whoever has many players gets no more than others.
            Func<Task<Reply>> turn = household == "" ? Begin : () => turns.Take(household, Begin);
            return await (player == "" ? turn() : turns.Take(player, turn));

            Task<Reply> Begin()
            {
                // Otherwise calls that nobody waits for could pile up.
                context.RequestAborted.ThrowIfCancellationRequested();
                return Handle(path, body, context.Request);
            }
        }
    }

    async Task<Reply> Handle(ServerPath path, ReadOnlyMemory<byte> body, HttpRequest request)
    {
        if (path.Needs >= Needs.Signature) CheckSignature(body.Span, request.Headers["X-Signature"]);
        using var json = JsonDocument.Parse(body);
        if (json.RootElement.ValueKind != JsonValueKind.Object) throw new Refusal("the body must be an object");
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
                };
                if (lastGrant is { } known) LostTime.MakeUpFor(call, known, long.TryParse(request.Headers["LastLetter"], out long letter) ? letter : known);
                object? answer = path.Handler(call);
                reply = (answer as Reply ?? new(answer)) with { Grants = path.Gives ? OpenGrants() : null };
            });
            return reply!;
        }
        catch (SqliteException e) when (Store.IsFull(e) && path.Looks && reply != null)
        {
            // That he has looked need not be kept.
            return reply;
        }
        catch (Refusal refusal) when (path.Gives && player != "")
        {
            // Perhaps it had been granted, and only the answer was lost.
            return Reply.To(refusal) with { Grants = await store.InOneGo(OpenGrants) };
        }

        List<Grant> OpenGrants() => Grants.Open(store, player, lastGrant);
    }

    string FindPlayer(ServerPath path, HttpRequest request, DateTimeOffset now) => Accounts.Find(store, path.Needs, request.Headers.Authorization.ToString(), now);

    // Before the first call of each hour. A year in which nobody calls costs nothing.
    async Task BringWorldUpToDate(DateTimeOffset now)
    {
        long thisHour = now.ToUnixTimeSeconds() / 3600;
        if (hour == thisHour) return;
        try
        {
            await store.InOneGo(() =>
            {
                // All who come at the full hour wait here, and the first has done it.
                if (hour == thisHour) return;
                (hour, nonsense) = (thisHour, 0);
                Chronicle.BringUpTo(store, now);
            });
        }
        catch (SqliteException e) when (Store.IsFull(e)) { } // it stands still until the next hour, and can be looked at
    }

    void CheckSignature(ReadOnlySpan<byte> body, string? signature)
    {
        // Calls that have nothing to say send an empty object, unsigned.
        if (string.IsNullOrEmpty(signature) && body.SequenceEqual(emptyBody)) return;
        if (!CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(Signature.Of(body)), Encoding.UTF8.GetBytes(signature ?? "")))
            throw new Refusal("the signature is not that of the body");
    }

    /// <summary>Long ones are only read of players, and half of one is given up after a while.</summary>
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

using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using Hopreel.Server.World;
using Microsoft.AspNetCore.Http;

namespace Hopreel.Server.Door;

/// <summary>Where requests come in: checks what they must show, lets the path's handler answer, and turns every fault into an answer.</summary>
sealed class Doorkeeper(Store store, Gate gate, TimeProvider clock, Action<string> log)
{
    static readonly byte[] emptyBody = "{}"u8.ToArray();

    long hour;

    public async Task Answer(HttpContext context, ServerPath path)
    {
        Reply reply;
        try
        {
            reply = await Answer(path, await ReadBody(context.Request), context.Request);
        }
        catch (Refusal refusal)
        {
            reply = Reply.To(refusal);
        }
        catch (Exception e) when (!context.RequestAborted.IsCancellationRequested)
        {
            // JSON can spell half a character, which is found only when the text is read.
            bool isTheirs = e is JsonException or BadHttpRequestException || e.Source?.StartsWith("System.Text.Json", StringComparison.Ordinal) == true;
            string whose = isTheirs ? "not understood" : "a fault of the server";
            log($"{path.Name}: {whose}: {e.GetType().Name}: {e.Message.ReplaceLineEndings(" ")}");
            reply = new(null) { Status = "error", GameErrorMessage = whose };
        }
        // The game reads no answer of another status than 200.
        context.Response.ContentType = "application/json";
        byte[] json = Answers.ToJson(reply);
        context.Response.ContentLength = json.Length;
        await context.Response.Body.WriteAsync(json, context.RequestAborted);
    }

    async Task<Reply> Answer(ServerPath path, ReadOnlyMemory<byte> body, HttpRequest request)
    {
        if (path.Needs >= Needs.Signature) CheckSignature(body.Span, request.Headers["X-Signature"]);
        using var json = JsonDocument.Parse(body);
        if (json.RootElement.ValueKind != JsonValueKind.Object) throw new Refusal("the body must be an object");
        var now = clock.GetUtcNow();
        await BringWorldUpToDate(now);
        string player = "";
        try
        {
            var reply = await store.InOneGo(() =>
            {
                if (path.Needs > Needs.Signature) player = Accounts.Find(store, path.Needs, request.Headers.Authorization.ToString(), now);
                var from = request.HttpContext.Connection.RemoteIpAddress;
                object? answer = path.Handler(new(store, new($"{request.Scheme}://{request.Host}/"), now, player, json.RootElement)
                {
                    Household = gate.HouseholdOf(from),
                    MayBringNewPlayer = () => gate.Admits(from),
                });
                return (answer as Reply ?? new(answer)) with { Grants = path.Gives ? OpenGrants() : null };
            });
            // The records are free for others while it waits.
            return reply.Data is Task<object> later ? reply with { Data = await later } : reply;
        }
        catch (Refusal refusal) when (path.Gives && player != "")
        {
            // Perhaps it had been granted, and only the answer was lost.
            return Reply.To(refusal) with { Grants = await store.InOneGo(OpenGrants) };
        }

        List<Grant> OpenGrants() => Grants.Open(store, player, long.TryParse(request.Headers["LastGrant"], out long taken) ? taken : null);
    }

    // Before the first call of each hour. A year in which nobody calls costs nothing.
    async Task BringWorldUpToDate(DateTimeOffset now)
    {
        long thisHour = now.ToUnixTimeSeconds() / 3600;
        if (hour == thisHour) return;
        await store.InOneGo(() => Chronicle.BringUpTo(store, now));
        hour = thisHour;
    }

    void CheckSignature(ReadOnlySpan<byte> body, string? signature)
    {
        // Calls that have nothing to say send an empty object, unsigned.
        if (string.IsNullOrEmpty(signature) && body.SequenceEqual(emptyBody)) return;
        if (!CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(Signature.Of(body)), Encoding.UTF8.GetBytes(signature ?? "")))
            throw new Refusal("the signature is not that of the body");
    }

    static async Task<ReadOnlyMemory<byte>> ReadBody(HttpRequest request)
    {
        var body = new MemoryStream((int)Math.Min(request.ContentLength ?? 0, 1 << 16));
        await request.Body.CopyToAsync(body, request.HttpContext.RequestAborted);
        return body.Length == 0 ? emptyBody : body.GetBuffer().AsMemory(0, (int)body.Length);
    }
}

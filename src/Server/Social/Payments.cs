using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Hopreel.Server.Social;

/// <summary>
/// What is paid for on the social network's page, by those who play there. The network signs each payment with a secret that only the owner of the game
/// knows besides: so it does not matter who brings it. The player's game hears of it until his save has the goods.
/// </summary>
static class Payments
{
    const int LongestPayment = 1 << 14;

    /// <summary>Takes one as the network sends it: a signature and what it signs, both in base64url.</summary>
    public static object Take(Call call)
    {
        if (call.Text("signed_request", LongestPayment).Split('.') is not [var signature, var signed] || !IsSignature(signature, signed, call.PaymentSecret))
            throw new Refusal("the network has not signed this");
        byte[] content = Base64Url.DecodeFromChars(signed);
        using var json = JsonDocument.Parse(content);
        var payment = call with { Body = json.RootElement };
        string id = payment.Text("id"), player = payment.Text("request_id");
        // It tells also of those that have only begun, or came to nothing.
        if (payment.Text("status") != "completed" || id == "") return new { id };
        // The page of a product says what it costs, and anybody can have one that is called like it, or call a cheaper one so.
        if (!payment.Objects("items").All(item => Uri.TryCreate(item.Text("product"), UriKind.Absolute, out var page) && IsAt(page, call.Shop ?? call.Address)))
            throw new Refusal("that is not sold here");
        if (call.Store.Value<long>($"SELECT count(*) FROM player WHERE tag = {player}") == 0) throw new Refusal("nobody here has ordered that");
        call.Store.Run($"INSERT OR IGNORE INTO payment (id, player, content) VALUES ({id}, {player}, {content})");
        return new { id };
    }

    /// <summary>Whether what the player's game orders is sold here: it names pages at the address by which it knows the server.</summary>
    public static bool AreTaken(Call call) => call.PaymentSecret != "" && (call.Shop != null || IsAt(call.Base, call.Address));

    /// <summary>Those whose goods the player's save lacks.</summary>
    public static List<RawJson> Open(Call call) =>
        call.Store.All($"SELECT content FROM payment WHERE player = {call.Player} AND taken = 0 ORDER BY id", static row => new RawJson((byte[])row[0]));

    /// <summary>A save comes, and says what it has. An older one that takes the place of a newer may lack some.</summary>
    public static void Settle(Call call) => call.Store.Run($"""
        UPDATE payment SET taken = NOT taken
        WHERE player = {call.Player} AND taken <> (id IN (SELECT value FROM json_each({call.Field("payments")?.GetRawText() ?? "[]"})))
        """);

    // This computer has several names.
    static bool IsAt(Uri page, Uri shop) =>
        page is { Query: "", Fragment: "" } && page.Port == shop.Port && (page.Host == shop.Host || (page.IsLoopback && shop.IsLoopback));

    static bool IsSignature(string signature, string signed, string secret) => secret != "" && CryptographicOperations.FixedTimeEquals(
        Encoding.UTF8.GetBytes(signature), Base64Url.EncodeToUtf8(HMACSHA256.HashData(Encoding.UTF8.GetBytes(secret), Encoding.UTF8.GetBytes(signed))));
}

using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;

namespace Hopreel.Server.Social;

/// <summary>
/// Payments in the social network. The network signs each payment with a secret that nobody else knows but the game's owner, so it does not matter who sends
/// the payment to the server. The server reports the payment to the player's client until the player's save contains the goods.
/// </summary>
static class Payments
{
    const int MaxPaymentLength = 1 << 14;

    /// <summary>Accepts a payment as the network sends it: a signature and the signed content, both in base64url, with a dot between them.</summary>
    public static object Accept(Call call)
    {
        if (
            call.Text("signed_request", MaxPaymentLength).Split('.') is not [var signature, var signed]
            || !IsValidSignature(signature, signed, call.PaymentSecret)
        )
            throw new Refusal("the signature is not that of the social network");
        byte[] content = Base64Url.DecodeFromChars(signed);
        using var json = JsonDocument.Parse(content);
        var payment = call with { Body = json.RootElement };
        string id = payment.Text("id"),
            player = payment.Text("request_id");
        // The network also reports payments that have only been started, or that have failed.
        if (payment.Text("status") != "completed" || id == "")
            return new { id };
        // Accepts only product pages at the shop's address, or on this server if there is no shop, because the network takes the price from the page.
        // Otherwise, somebody could write a page of their own with a lower price.
        if (
            !payment
                .Objects("items")
                .All(item => Uri.TryCreate(item.Text("product"), UriKind.Absolute, out var page) && IsOnServer(page, call.ShopAddress ?? call.LocalAddress))
        )
            throw new Refusal("the product's page is not on this server or its shop");
        if (call.Store.Value<long>($"SELECT count(*) FROM player WHERE tag = {player}") == 0)
            throw new Refusal("the player who has ordered this does not exist");
        call.Store.Run($"INSERT OR IGNORE INTO payment (id, player, content) VALUES ({id}, {player}, {content})");
        return new { id };
    }

    /// <summary>
    /// Whether the player can pay. Without a shop address, the client looks for the product pages at the address by which it knows this server. This must then
    /// be the server's own address, because payments for other pages are refused.
    /// </summary>
    public static bool CanPay(Call call) => call.PaymentSecret != "" && (call.ShopAddress != null || IsOnServer(call.BaseAddress, call.LocalAddress));

    /// <summary>Payments whose goods are not in the player's save yet.</summary>
    public static List<RawJson> ListPending(Call call) =>
        call.Store.All($"SELECT CAST(content AS BLOB) FROM payment WHERE player = {call.Player} AND taken = 0 ORDER BY id", static row => new RawJson(
            (byte[])row[0]
        ));

    /// <summary>
    /// Records which payments the player's new save contains. If an older save replaces a newer one, it may lack some payments, which are then open again.
    /// </summary>
    public static void MarkReceived(Call call) =>
        call.Store.Run(
            $"""
            UPDATE payment SET taken = NOT taken
            WHERE player = {call.Player} AND taken <> (id IN (SELECT value FROM json_each({call.Field("payments")?.GetRawText() ?? "[]"})))
            """
        );

    // Different addresses of this computer count as the same, such as "localhost" and "127.0.0.1".
    static bool IsOnServer(Uri page, Uri shop) =>
        page is { Query: "", Fragment: "" } && page.Port == shop.Port && (page.Host == shop.Host || (page.IsLoopback && shop.IsLoopback));

    static bool IsValidSignature(string signature, string signed, string secret) =>
        secret != ""
        && CryptographicOperations.FixedTimeEquals(
            Encoding.UTF8.GetBytes(signature),
            Base64Url.EncodeToUtf8(HMACSHA256.HashData(Encoding.UTF8.GetBytes(secret), Encoding.UTF8.GetBytes(signed)))
        );
}

/*
 * Checks which reports of payments the server believes, and how long it goes on telling the game
 * about them. SignPayment makes a report as the network would, DeliverPayment posts it, and
 * CountOpenPayments asks state.check what the game would still be told. A payment stays open until
 * a save of the paying player lists its number. The secret, and the shop's address if it has one,
 * are set inside Restart, so that the next server starts with them.
 */
using System.Text.Json.Nodes;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Tests.Server;

/// <summary>Payments in the social network, which the network signs and reports to the server.</summary>
public sealed class PaymentTests : ServerTest
{
    const string Secret = "known to the network and the owner";

    /// <summary>
    /// Only the first row, which keeps the defaults, leaves a payment open. The others change the
    /// status, the signature, the product page or the host name. "Completed" with a capital letter
    /// does not count, nor does a page whose query merely ends like the path of another product.
    /// </summary>
    [Theory]
    [InlineData(1)]
    [InlineData(0, Secret, "Completed")]
    [InlineData(0, Secret, "failed")]
    [InlineData(0, "guessed")]
    [InlineData(0, Secret, "completed", "http://cheap.example/fb/coins_train.html")]
    [InlineData(0, Secret, "completed", "http://cheap.example/fb/coins_train.html", Secret, "cheap.example")]
    [InlineData(0, Secret, "completed", "fb/coins_sack.html?/coins_train.html")]
    [InlineData(0, "", "completed", null, "")]
    public async Task Only_a_payment_that_the_network_has_signed_counts_and_only_once(
        int openPayments,
        string signedWith = Secret,
        string status = "completed",
        string? product = null,
        string serverSecret = Secret,
        string? hostName = null
    )
    {
        Restart(() => paymentSecret = serverSecret);
        // The host name in a request does not make product pages at that name valid.
        UseHostName(hostName);
        // A relative product is resolved against the server's address, while a complete one
        // replaces it. The port is then set to the server's own, so that a foreign page differs
        // from a genuine one only by its host.
        var page = new UriBuilder(new Uri(new(address), product ?? "fb/coins_sack.html")) { Port = Port }.Uri;
        var (eve, ann) = (await LogIn("phone"), await LogIn("tablet"));
        string request = SignPayment(eve, $"{page}", status, signedWith);
        // It does not matter who delivers the payment, or how often.
        foreach (var player in (Login[])[ann, eve])
            await DeliverPayment(request, player);
        // The payer is the player named in the signed request, so Ann gets nothing by delivering
        // it, and two deliveries count once.
        Assert.Equal((openPayments, 0), (await CountOpenPayments(eve), await CountOpenPayments(ann)));

        // The signature of one payment is not valid for another.
        string other = SocialNetworkStore.Sign(
            new()
            {
                ["id"] = "2",
                ["status"] = "completed",
                ["request_id"] = ann.Tag,
                ["items"] = new JsonArray(),
            },
            "guessed"
        );
        // Joins the signature of Eve's payment to the content of the one for Ann. Each half is
        // well formed, but they do not belong together.
        await DeliverPayment($"{request.Split('.')[0]}.{other.Split('.')[1]}", ann);
        Assert.Equal(0, await CountOpenPayments(ann));
    }

    [Theory]
    [InlineData(null, true)]
    [InlineData("fair.example", false)]
    public async Task The_payment_page_opens_only_if_the_game_knows_the_server_by_its_own_address(string? hostName, bool isOpen)
    {
        Restart(() => paymentSecret = Secret);
        UseHostName(hostName);
        var player = await LogIn("phone");
        // The game gets the payment page only if the Host header matches the server's address.
        // Otherwise the product pages that it would name are not valid for the server.
        Assert.Equal(isOpen, (bool)(await Post("state.check", login: player.Session))["data"]!["paypage"]!);
    }

    [Fact]
    public async Task A_server_with_a_separate_address_for_its_shop_accepts_payments_for_products_there()
    {
        Restart(() => (paymentSecret, shop) = (Secret, new("https://fair.example")));
        var player = await LogIn("phone");
        Assert.True((bool)(await Post("state.check", login: player.Session))["data"]!["paypage"]!);
        // With a shop address set, product pages at the server's own address no longer count. Both
        // payments have the number 1, so the refused one must not use up that number for the valid
        // one.
        foreach (var (page, open) in ((string, int)[])[($"{address}fb/coins_sack.html", 0), ("https://fair.example/fb/coins_sack.html", 1)])
        {
            await DeliverPayment(SignPayment(player, page), player);
            Assert.Equal(open, await CountOpenPayments(player));
        }
    }

    [Fact]
    public async Task A_payment_is_reported_until_a_save_contains_it_and_again_if_an_older_save_replaces_that_one()
    {
        Restart(() => paymentSecret = Secret);
        var player = await LogIn("phone");
        string request = SocialNetworkStore.Sign(
            new()
            {
                ["id"] = "1",
                ["status"] = "completed",
                ["request_id"] = player.Tag,
                ["items"] = new JsonArray(),
            },
            Secret
        );
        await DeliverPayment(request, player);
        // Each round passes on the date from the last answer, so that its save replaces the one
        // before.
        string date = "0";
        // The payment has the number 1. It is open after a save without it, closed by one that
        // lists it, open again when the next lists only 0, and closed once more at the end.
        foreach (var (inSave, open) in ((string, int)[])[("[]", 1), ("""["0","1"]""", 0), ("""["0"]""", 1), ("""["1"]""", 0)])
        {
            // After a restart, the state of the payment can only come from the stored records.
            Restart();
            var answer = await Post("state.save", $$"""{"state":{},"payments":{{inSave}},"previous":{{date}}}""", player.Session);
            date = (string)answer["data"]!["date"]!;
            await DeliverPayment(request, player);
            // Other players' saves, which lack this payment, change nothing.
            await Post("state.save", """{"state":{},"payments":[],"previous":0}""", (await LogIn($"tablet {date}")).Session);
            Assert.Equal(open, await CountOpenPayments(player));
        }
        // A new player does not get the payments of a deleted one.
        await Post("data.remove", login: player.Session);
        // The report still names the deleted player. The same phone then logs in as a new one, who
        // must not inherit it.
        await DeliverPayment(request, player);
        Assert.Equal(0, await CountOpenPayments(await LogIn("phone")));
    }

    int Port => new Uri(address).Port;

    // Sends requests as if the game knew the server by this name. Null: by its address.
    void UseHostName(string? name) => client.DefaultRequestHeaders.Host = name == null ? null : $"{name}:{Port}";

    /// <summary>
    /// The number is always 1, so two calls for the same player describe the same payment, even
    /// with different pages.
    /// </summary>
    static string SignPayment(Login player, string page, string status = "completed", string secret = Secret) =>
        SocialNetworkStore.Sign(
            new()
            {
                ["id"] = "1",
                ["status"] = status,
                ["request_id"] = player.Tag,
                ["items"] = new JsonArray(new JsonObject { ["product"] = page }),
            },
            secret
        );

    /// <summary>
    /// The session is that of whoever delivers the request, who need not be the payer.
    /// </summary>
    Task DeliverPayment(string request, Login player) => Post("facebook.payment", $$"""{"signed_request":"{{request}}"}""", player.Session);

    async Task<int> CountOpenPayments(Login player) => (await Post("state.check", login: player.Session))["data"]!["payments"]!.AsArray().Count;
}

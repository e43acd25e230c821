using System.Text.Json.Nodes;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Tests.Server;

/// <summary>What the social network tells of payments on its page.</summary>
public sealed class PaymentTests : ServerTest
{
    const string Secret = "known to the network and the owner";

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
        int payments, string signedWith = Secret, string status = "completed", string? product = null, string knownHere = Secret, string? calls = null)
    {
        Restart(() => paymentSecret = knownHere);
        // What somebody calls the server does not make it so.
        CallServer(calls);
        var page = new UriBuilder(new Uri(new(address), product ?? "fb/coins_sack.html")) { Port = Port }.Uri;
        var (eve, ann) = (await LogIn("phone"), await LogIn("tablet"));
        string request = NetworkStore.Sign(
            new() { ["id"] = "1", ["status"] = status, ["request_id"] = eve.Tag, ["items"] = new JsonArray(new JsonObject { ["product"] = $"{page}" }) },
            signedWith);
        // Whoever brings it, and however often.
        foreach (var player in (Login[])[ann, eve]) await Bring(request, player);
        Assert.Equal((payments, 0), (await CountOpen(eve), await CountOpen(ann)));

        // A signature is good for nothing else.
        string other = NetworkStore.Sign(new() { ["id"] = "2", ["status"] = "completed", ["request_id"] = ann.Tag, ["items"] = new JsonArray() }, "guessed");
        await Bring($"{request.Split('.')[0]}.{other.Split('.')[1]}", ann);
        Assert.Equal(0, await CountOpen(ann));
    }

    [Theory]
    [InlineData(null, true)]
    [InlineData("fair.example", false)]
    public async Task The_page_is_open_only_where_it_hands_over_what_is_paid_for(string? knownAs, bool isOpen)
    {
        Restart(() => paymentSecret = Secret);
        CallServer(knownAs);
        var player = await LogIn("phone");
        Assert.Equal(isOpen, (bool)(await Post("state.check", login: player.Session))["data"]!["paypage"]!);
    }

    [Fact]
    public async Task A_payment_is_told_until_a_save_has_it_and_again_when_an_older_save_takes_its_place()
    {
        Restart(() => paymentSecret = Secret);
        var player = await LogIn("phone");
        string request = NetworkStore.Sign(new() { ["id"] = "1", ["status"] = "completed", ["request_id"] = player.Tag, ["items"] = new JsonArray() }, Secret);
        await Bring(request, player);
        string date = "0";
        foreach (var (had, open) in ((string, int)[])[("[]", 1), ("""["0","1"]""", 0), ("""["0"]""", 1), ("""["1"]""", 0)])
        {
            Restart();
            var answer = await Post("state.save", $$"""{"state":{},"payments":{{had}},"previous":{{date}}}""", player.Session);
            date = (string)answer["data"]!["date"]!;
            await Bring(request, player);
            Assert.Equal(open, await CountOpen(player));
        }
        // Whoever begins anew has not paid again.
        await Post("data.remove", login: player.Session);
        await Bring(request, player);
        Assert.Equal(0, await CountOpen(await LogIn("phone")));
    }

    int Port => new Uri(address).Port;

    // By another name, if there is one.
    void CallServer(string? name) => client.DefaultRequestHeaders.Host = name == null ? null : $"{name}:{Port}";

    Task Bring(string request, Login player) => Post("facebook.payment", $$"""{"signed_request":"{{request}}"}""", player.Session);

    async Task<int> CountOpen(Login player) => (await Post("state.check", login: player.Session))["data"]!["payments"]!.AsArray().Count;
}

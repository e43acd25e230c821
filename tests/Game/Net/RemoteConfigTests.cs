/*
 * Checks that settings from the server's remote config reach the game although the first request
 * fails, that they outlast the run, and that a later config can reverse them. The runs of a test
 * share a folder, which carries the settings from one to the next. The last test reads the test
 * server's own config without starting a game.
 */
using System.Text.Json.Nodes;
using Hopreel.Game.Shop;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Tests.Game.Net;

public sealed class RemoteConfigTests : OnlineGameTest
{
    [Fact]
    public void Remote_config_from_the_server_still_applies_in_a_later_offline_run()
    {
        // 9999999999 is too large for an int, so the test expects 1 there, while the 60 beside it
        // applies and the unknown name does no harm.
        const string sent = """{ "RT_IAP_ON": -1, "RT_SALES_INR_SEC": 60, "RT_SPECIALOFFER_ON": 9999999999, "RT_OF_A_NEWER_GAME": {} }""";
        using (var game = GameHost.StartOnMap(folder, prepare: () => UseServer(new RemoteConfigConnection(sent))))
            game.WaitFor(() => !ShopFeature.SellsForMoney, frame: 1);
        using (GameHost.StartOnMap(folder))
        {
            var config = RemoteConfig.Current;
            Assert.Equal((false, 60, 1), (ShopFeature.SellsForMoney, config.RT_SALES_INR_SEC, config.RT_SPECIALOFFER_ON));
        }
    }

    [Fact]
    public void A_shop_closed_by_remote_config_sells_again_once_it_is_reopened()
    {
        // The order matters: -1 closes the shop first, and the run with 0 then starts from the
        // same folder and has to open it again.
        foreach (int isOn in (int[])[-1, 0])
        {
            using var game = GameHost.StartOnMap(folder, prepare: () => UseServer(new RemoteConfigConnection($$"""{ "RT_IAP_ON": {{isOn}} }""")));
            game.WaitFor(() => isOn < 0 ? !ShopFeature.SellsForMoney : IapController.Instance.IsInitialized, frame: 1);
        }
    }

    [Fact]
    public async Task The_shipped_remote_config_contains_only_known_names()
    {
        using var client = new HttpClient();
        var answer = JsonNode.Parse(await client.GetStringAsync(address + "v2/remote.config"))!;
        FieldJson.ReadWhatFits<RemoteConfig>(answer["data"]!.ToJsonString(), Assert.Fail, rejectUnknownFields: true);
    }

    /// <summary>Answers requests for the remote config with this one, except the first, which fails. Passes all others on to the server.</summary>
    sealed class RemoteConfigConnection(string config) : DelegatingHandler(new SocketsHttpHandler())
    {
        bool hasFailed;

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation)
        {
            if (request.RequestUri!.AbsolutePath != "/v2/remote.config")
                return base.SendAsync(request, cancellation);
            if (!hasFailed)
            {
                // From now on requests succeed, so the game gets the config only if it asks again.
                hasFailed = true;
                throw new HttpRequestException("the connection broke");
            }
            return Task.FromResult(new HttpResponseMessage { Content = new StringContent($$"""{"status":"ok","data":{{config}}}""") });
        }
    }
}

using System.Text.Json.Nodes;
using Hopreel.Game.Social.Mail;

namespace Hopreel.Tests.Game.Net;

/// <summary>The player has another computer, with a newer build of the game.</summary>
public sealed class NewerSaveTests : OnlineGameTest
{
    const string Kind = "EventData+Fireworks";

    /// <summary>Records in which the newer build notes something more.</summary>
    static readonly string[][] places =
    [
        [], ["progressData"], ["progressData", "Currencys", "0"], ["slotsDataLT", "slotMachine"], ["iapData", "IAPHistory"],
        ["tournamentData", "star"], ["requestData", "requests", "0"], ["vintoPassData", "PassToday"],
    ];

    static readonly JsonNode more = JsonNode.Parse("""{"day":1907000000,"names":["é \"x\"",null],"share":2.50,"none":{}}""")!;

    string Data => Path.Combine(folder, "player");

    [Fact]
    public void What_only_the_newer_build_knows_stays_in_the_save_here_and_at_the_game_server()
    {
        string session;
        using (var game = StartOnline(Data))
        {
            RequestsManager.Instance!.AddRequest("UpdateApp");
            GameHost.Game.AddRewardCoins(1);
            game.WaitFor(() => CoinsOnServer() == 1001);
            session = LogInHere().Session;
        }
        var copy = Load(session);
        foreach (string[] place in places) At(copy["state"]!, place)["later"] = more.DeepClone();
        (At(copy["state"]!, ["eventData"])["items"] ??= new JsonArray()).AsArray().Add(JsonNode.Parse($$$"""{"typeInfo":{"fullName":"{{{Kind}}}"},"JSONnodeData":"{\"rockets\":3}"}"""));
        Save(copy, session);

        foreach (string file in Directory.GetFiles(Data, "data.json*")) File.Delete(file);
        using (var game = StartToPlay(Data))
        {
            GameHost.Game.AddRewardCoins(1);
            game.WaitFor(() => CoinsOnServer() == 1002);
            Assert.Empty(game.Errors);
        }
        Check(Load(session)["state"]!);
        using var offline = GameHost.StartOnMap(Data);
        Check(JsonNode.Parse($"{StorageController.Instance!.data}")!);
    }

    // Some other server has sent it.
    [Theory]
    [InlineData("\"a\\ud800\"")]
    [InlineData("{\"a\\ud800\":1}")]
    [InlineData("[\"MUCH\",1]")]
    public void What_could_not_be_written_or_sent_again_is_left_out_alone(string value)
    {
        using var game = GameHost.StartOnMap();
        string text = $"{StorageController.Instance!.data}"[..^1], much = new('x', 100_000);
        value = value.Replace("MUCH", much + much);
        var save = FieldJson.Read<SaveUserData>($$"""{{text}},"good":1,"bad":{{value}},"half":"{{much}}","mailData":{"rest":"{{much}}","good":2} }""");
        var written = JsonNode.Parse($"{save}")!;
        Assert.Equal((1, null, 100_000), ((int)written["good"]!, written["bad"], ((string)written["half"]!).Length));
        Assert.Equal((null, 2), (written["mailData"]!["rest"], (int)written["mailData"]!["good"]!));
    }

    JsonNode Load(string session) => Post("state.load", login: session).Result["data"]!;

    void Save(JsonNode copy, string session) =>
        Post("state.save", $$"""{"state":{{copy["state"]!.ToJsonString()}},"previous":{{copy["date"]}}}""", session).Wait();

    // Features may be taken out of this build. Then the newer one brings their parts of the save, and these stay, too.
    static JsonNode At(JsonNode save, string[] place) =>
        place.Aggregate(save, static (node, name) => int.TryParse(name, out int number) ? node[number]! : node[name] ??= new JsonObject());

    static void Check(JsonNode save)
    {
        foreach (string[] place in places) Assert.Equal((string.Join('.', place), more.ToJsonString()), (string.Join('.', place), At(save, place)["later"]?.ToJsonString()));
        Assert.Contains(save["eventData"]!["items"]!.AsArray(), item => (string)item!["typeInfo"]!["fullName"]! == Kind && (string)item["JSONnodeData"]! == """{"rockets":3}""");
    }
}

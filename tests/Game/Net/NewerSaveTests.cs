/*
 * Checks that save fields unknown to this build survive being read and written again. The first
 * test lets a run create a save on the server, adds fields to that copy, lets a second run load
 * and upload it, and then inspects the server's copy and the local one. The second test passes
 * unknown fields straight to FieldJson.
 */
using System.Text.Json.Nodes;
using Hopreel.Game.Social.Mail;

namespace Hopreel.Tests.Game.Net;

/// <summary>Saves that a newer build of the game has written, on another computer of the player.</summary>
public sealed class NewerSaveTests : OnlineGameTest
{
    const string Kind = "EventData+Fireworks";

    /// <summary>Paths to the records of the save in which the newer build has another field.</summary>
    static readonly string[][] recordPaths =
    [
        [],
        ["progressData"],
        ["progressData", "Currencys", "0"],
        ["slotsDataLT", "slotMachine"],
        ["iapData", "IAPHistory"],
        ["tournamentData", "star"],
        ["requestData", "requests", "0"],
        ["vintoPassData", "PassToday"],
    ];

    /// <summary>
    /// Kept fields are compared as JSON text, so even 2.50 coming back as 2.5 would fail.
    /// </summary>
    static readonly JsonNode newField = JsonNode.Parse("""{"day":1907000000,"names":["é \"x\"",null],"share":2.50,"none":{}}""")!;

    string Data => Path.Combine(folder, "player");

    [Fact]
    public void Fields_that_only_a_newer_build_knows_are_kept_locally_and_on_the_server()
    {
        string session;
        using (var game = StartOnline(Data))
        {
            // One of the recordPaths ends in requests.0, and At creates missing objects but no
            // array elements, so the list needs an entry.
            RequestsManager.Instance.AddRequest("UpdateApp");
            GameHost.Game.AddRewardCoins(1);
            game.WaitFor(() => CoinsOnServer() == 1001);
            session = LogInHere().Session;
        }
        var copy = Load(session);
        foreach (string[] path in recordPaths)
            At(copy["state"]!, path)["later"] = newField.DeepClone();
        (At(copy["state"]!, ["eventData"])["items"] ??= new JsonArray())
            .AsArray()
            .Add(JsonNode.Parse($$$"""{"typeInfo":{"fullName":"{{{Kind}}}"},"JSONnodeData":"{\"rockets\":3}"}"""));
        Save(copy, session);

        // Without a local save, the next run has to take the altered copy from the server.
        foreach (string file in Directory.GetFiles(Data, "data.json*"))
            File.Delete(file);
        using (var game = StartToPlay(Data))
        {
            // Once the server has 1001 + 1 coins, the game has uploaded its own version of the
            // save. Otherwise, the check below could pass on the copy that the test itself
            // uploaded.
            GameHost.Game.AddRewardCoins(1);
            game.WaitFor(() => CoinsOnServer() == 1002);
            Assert.Empty(game.Errors);
        }
        AssertNewFieldsKept(Load(session)["state"]!);
        using var offline = GameHost.StartOnMap(Data);
        AssertNewFieldsKept(JsonNode.Parse($"{StorageController.Instance.data}")!);
    }

    // Values that another game server may have sent.
    [Theory]
    [InlineData("\"a\\ud800\"")]
    [InlineData("{\"a\\ud800\":1}")]
    [InlineData("[\"MUCH\",1]")]
    public void Only_unknown_fields_that_are_invalid_or_too_large_are_dropped_from_a_save(string value)
    {
        using var game = GameHost.StartOnMap();
        string text = $"{StorageController.Instance.data}"[..^1],
            much = new('x', 100_000);
        // Only the third case contains MUCH, which grows to 200,000 characters. The other two hold
        // half of a surrogate pair, which is not valid text.
        value = value.Replace("MUCH", much + much);
        // The test expects "half" to stay, but "rest", equally long and placed after it, to be
        // dropped without taking its short neighbour "good" along.
        var save = FieldJson.Read<SaveUserData>($$"""{{text}},"good":1,"bad":{{value}},"half":"{{much}}","mailData":{"rest":"{{much}}","good":2} }""");
        var written = JsonNode.Parse($"{save}")!;
        Assert.Equal((1, null, 100_000), ((int)written["good"]!, written["bad"], ((string)written["half"]!).Length));
        Assert.Equal((null, 2), (written["mailData"]!["rest"], (int)written["mailData"]!["good"]!));
    }

    JsonNode Load(string session) => Post("state.load", login: session).Result["data"]!;

    void Save(JsonNode copy, string session) =>
        Post("state.save", $$"""{"state":{{copy["state"]!.ToJsonString()}},"previous":{{copy["date"]}}}""", session).Wait();

    // A feature may have been removed from this build. Its part of the save is then created here, as if by the newer build, and must be kept too.
    static JsonNode At(JsonNode save, string[] path) =>
        path.Aggregate(save, static (node, name) => int.TryParse(name, out int number) ? node[number]! : node[name] ??= new JsonObject());

    /// <summary>
    /// At creates missing objects here too, so a lost record shows up as a null field, and the path
    /// in the tuple names it.
    /// </summary>
    static void AssertNewFieldsKept(JsonNode save)
    {
        foreach (string[] path in recordPaths)
            Assert.Equal((string.Join('.', path), newField.ToJsonString()), (string.Join('.', path), At(save, path)["later"]?.ToJsonString()));
        Assert.Contains(save["eventData"]!["items"]!.AsArray(), item =>
            (string)item!["typeInfo"]!["fullName"]! == Kind && (string)item["JSONnodeData"]! == """{"rockets":3}"""
        );
    }
}

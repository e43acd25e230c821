using System.Text.Json;
using System.Text.Json.Nodes;
using Hopreel.Game.Net;

namespace Hopreel.Game.Analytics;

/// <summary>
/// Is told how the game is played, and tells the game server when it can:
/// <c>AnalyticsController.Track(new CoinsSpent(price, "shop", item.name));</c>
/// Nobody waits for it, and what was told is safe from a kill at once.
/// </summary>
public sealed class AnalyticsController : SceneSingleton<AnalyticsController>
{
    const float SecondsBetweenUploads = 30;

    static readonly PerRun<Journal> journal = new(() => new("events"));

    public static void Track(AnalyticsEvent happened)
    {
        bool isRemoved = StorageController.HasInstance && StorageController.Instance!.DataRemove;
        if (!isRemoved && !ResourceManager.GetSettings<AnalyticsSettings>().Disable) journal.Value.Add(happened.ToJson());
    }

    protected override void OnStart()
    {
        GameController.Instance!.DataRemoved += journal.Value.Delete;
        Run(Upload());
    }

    // A page at a time, so everything arrives in order.
    static IEnumerator<Wait> Upload()
    {
        while (true)
        {
            yield return Wait.RealSeconds(SecondsBetweenUploads);
            while (GameServer.Instance is { IsOnline: true } server && journal.Value.Read() is { } lines)
            {
                var sending = server.Ask<object>("analytics.upload", new JsonObject { ["events"] = new JsonArray([.. lines.Select(Parse).OfType<JsonNode>()]) });
                yield return Wait.For(sending);
                if (sending.Answer!.Status != GameServerResponseStatus.Ok) break;
                journal.Value.Remove();
            }
        }
    }

    // A power cut can leave anything in a file.
    static JsonNode? Parse(byte[] line)
    {
        try { return JsonNode.Parse(line); }
        catch (JsonException) { return null; }
    }
}

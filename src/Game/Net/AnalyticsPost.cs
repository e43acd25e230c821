using System.Text.Json;
using System.Text.Json.Nodes;

namespace Hopreel.Game.Net;

/// <summary>Takes what <see cref="AnalyticsController"/> was told to the game server when it can. Nobody waits for it.</summary>
public sealed class AnalyticsPost : SceneSingleton<AnalyticsPost>
{
    const float SecondsBetweenUploads = 30;

    GameServerRequest<object>? sending;
    double nextUpload = SecondsBetweenUploads;

    static Journal Journal => AnalyticsController.Journal;

    // There is no frame until he is back, and he may never be. Should the answer be lost, it comes once more, and counts once.
    protected override void OnStart()
    {
        App.FocusChanged += hasFocus => { if (!hasFocus) Upload(); };
        App.Quitting += Upload;
    }

    protected override void OnUpdate()
    {
        if (sending is { Answer: { } answer })
        {
            sending = null;
            if (answer.Status == GameServerResponseStatus.Ok)
            {
                Journal.Remove();
                // After a time offline there is more than a page.
                if (Journal.HasLines) nextUpload = 0;
            }
        }
        if (App.Clock.RealNow >= nextUpload) Upload();
    }

    // A page at a time, so that everything arrives in order, and nothing before the player has agreed.
    void Upload()
    {
        if (sending != null || !Journal.HasLines || !Terms.AreAccepted || !GameServer.Instance!.IsOnline) return;
        nextUpload = App.Clock.RealNow + SecondsBetweenUploads;
        if (Journal.Read() is not { } lines) return;
        sending = GameServer.Instance.Ask<object>("analytics.upload", new JsonObject { ["events"] = new JsonArray([.. lines.Select(Parse).OfType<JsonNode>()]) });
    }

    // A power cut can leave anything in a file.
    static JsonNode? Parse(byte[] line)
    {
        try { return JsonNode.Parse(line); }
        catch (JsonException) { return null; }
    }
}

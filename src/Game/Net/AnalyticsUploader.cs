using System.Text.Json.Nodes;

namespace Hopreel.Game.Net;

/// <summary>Sends the events recorded by <see cref="AnalyticsController"/> to the game server, in the background.</summary>
public sealed class AnalyticsUploader : SceneSingleton<AnalyticsUploader>
{
    const float SecondsBetweenUploads = 30;

    GameServerRequest<object>? sending;
    double nextUpload = SecondsBetweenUploads;

    static Journal Journal => AnalyticsController.Journal;

    // Sends the events when the game is minimised or quits, because no frames run then and the player may never return. If the answer is lost, they are sent
    // again. The server counts each event once.
    protected override void OnStart()
    {
        App.VisibilityChanged += isVisible =>
        {
            if (!isVisible)
                Upload();
        };
        App.Quitting += Upload;
    }

    protected override void OnUpdate()
    {
        if (sending is { Answer: { } answer })
        {
            sending = null;
            if (answer.Status == GameServerResponseStatus.Ok)
            {
                Journal.RemoveReadLines();
                // Sends the next page at once, because several pages may be waiting after a time offline.
                if (Journal.HasLines)
                    nextUpload = 0;
            }
        }
        if (App.Clock.RealNow >= nextUpload)
            Upload();
    }

    // Sends one page of events at a time, so that they arrive in order. Nothing is sent before the player has accepted the terms.
    void Upload()
    {
        if (sending != null || !Journal.HasLines || !Terms.AreAccepted || !GameServer.Instance.IsOnline)
            return;
        nextUpload = App.Clock.RealNow + SecondsBetweenUploads;
        if (Journal.ReadOldestPage() is not { } lines)
            return;
        sending = GameServer.Instance.Ask<object>(
            "analytics.upload",
            new JsonObject { ["events"] = new JsonArray([.. lines.Select(AnalyticsEvent.Decode).OfType<JsonObject>()]) }
        );
    }
}

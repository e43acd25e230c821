using System.Text.Json.Nodes;

namespace Hopreel.Game.Net;

/// <summary>Sends the events recorded by <see cref="AnalyticsController"/> to the game server in the background, each in a request of its own.</summary>
public sealed class AnalyticsUploader : SceneSingleton<AnalyticsUploader>
{
    const int MaxInARow = 5;
    const float PauseSeconds = 5,
        PauseAfterFailure = 300;

    /// <summary>The events on the oldest page of the journal that the server has not received yet.</summary>
    Queue<JsonObject> page = [];

    static Journal Journal => AnalyticsController.Journal;

    protected override void OnStart()
    {
        App.VisibilityChanged += isVisible =>
        {
            if (!isVisible)
                SendLatest();
        };
        App.Quitting += SendLatest;
        Run(SendInOrder());
    }

    IEnumerator<Wait> SendInOrder()
    {
        while (true)
        {
            yield return Wait.RealSeconds(PauseSeconds);
            for (int i = 0; i < MaxInARow && HasNext(); i++)
            {
                var request = Send(page.Peek());
                yield return Wait.For(request);
                if (request.Answer!.Status != GameServerResponseStatus.Ok)
                {
                    // Waits long, because a server of an earlier build refuses all events.
                    yield return Wait.RealSeconds(PauseAfterFailure);
                    break;
                }
                page.Dequeue();
                if (page.Count == 0)
                    Journal.RemoveReadLines();
            }
        }
    }

    // Sends the rest of the page and the newest events at once when the player minimises or ends the game, because no frames run then and the player may never
    // return. Nobody waits for the answers, so these events are sent again later. The server counts each event once.
    void SendLatest()
    {
        if (HasNext())
            foreach (var happened in page.Concat(Decode(Journal.ReadNewestPage())))
                Send(happened);
    }

    // Nothing is sent before the player has accepted the terms.
    bool HasNext()
    {
        if (!Journal.HasLines || !Terms.AreAccepted || !GameServer.Instance.IsOnline)
            return false;
        if (page.Count == 0 && Journal.ReadOldestPage() is { } lines)
        {
            page = new(Decode(lines));
            if (page.Count == 0)
                Journal.RemoveReadLines();
        }
        return page.Count > 0;
    }

    static IEnumerable<JsonObject> Decode(List<byte[]> lines) => lines.Select(AnalyticsEvent.Decode).OfType<JsonObject>();

    static GameServerRequest<object> Send(JsonObject happened) => GameServer.Instance.Ask<object>("analytics.upload", happened);
}

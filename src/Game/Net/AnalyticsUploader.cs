using System.Net;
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

    /// <summary>
    /// Whether the server recognises an event that it receives again, and counts it only once. It then answers with the event's ID. Null until the server has
    /// received an event in this run.
    /// </summary>
    bool? recognisesRepeats;

    /// <summary>The requests that were sent when the player minimised the game, by the IDs of their events.</summary>
    readonly Dictionary<string, GameServerRequest<object>> sentAhead = [];

    static Journal Journal => AnalyticsController.Journal;

    protected override void OnStart()
    {
        App.VisibilityChanged += isVisible =>
        {
            if (!isVisible)
                SendLatest();
        };
        App.Quitting += SendLatest;
        App.Quitting += KeepUnsent;
        Run(SendInOrder());
    }

    IEnumerator<Wait> SendInOrder()
    {
        while (true)
        {
            yield return Wait.RealSeconds(PauseSeconds);
            // Null if there was nothing to send.
            bool? hasProgressed = null;
            for (int i = 0; i < MaxInARow && HasNext(); i++)
            {
                var happened = page.Peek();
                var request = sentAhead.Remove(IdOf(happened), out var earlier) ? earlier : Send(happened);
                yield return Wait.For(request);
                bool isReceived = request.Answer!.Status == GameServerResponseStatus.Ok,
                    isRefused = IsRefusal(request.Answer);
                if (isReceived)
                    recognisesRepeats = $"{request.Result}" == IdOf(happened);
                // Another kind of server, which has accepted other events, does not know this one, and never will. The event is dropped, because such events
                // would pile up and delay all others.
                bool isDone = isReceived || (isRefused && recognisesRepeats == false);
                hasProgressed = isDone || hasProgressed == true;
                // Without an answer, the same event is sent again later.
                if (!isDone && !isRefused)
                    break;
                // Any other refused event goes to the end, so that it does not hold up others.
                if (!isDone)
                    AnalyticsController.Record(happened.ToJsonString());
                page.Dequeue();
                if (page.Count == 0)
                    Journal.RemoveReadLines();
            }
            // Waits long, because a server of an earlier build refuses all events.
            if (hasProgressed == false)
                yield return Wait.RealSeconds(PauseAfterFailure);
        }
    }

    // Sends the rest of the page and the newest events at once when the player minimises or ends the game, because no frames run then and the player may never
    // return. If the game has ended, nobody receives the answers, so the next run sends these events again. A server that would count them twice gets them only
    // then.
    void SendLatest()
    {
        if (recognisesRepeats == true && HasNext())
            foreach (var happened in page.Concat(Decode(Journal.ReadNewestPage())).Where(happened => !sentAhead.ContainsKey(IdOf(happened))))
                sentAhead[IdOf(happened)] = Send(happened);
    }

    // When the game ends, moves the page's unsent events to the end of the journal, because the next run would send the whole page again. This is not needed if
    // the server recognises repeated events. It then gets them in their order.
    void KeepUnsent()
    {
        if (recognisesRepeats != false || page.Count == 0)
            return;
        foreach (var happened in page)
            AnalyticsController.Record(happened.ToJsonString());
        // If the disk is full, these events are stored nowhere else.
        if (!Journal.HasUnwrittenLines)
            Journal.RemoveReadLines();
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

    // Some servers refuse an event without a message, or with an HTTP error such as 400. Errors above 500 come from a gateway that cannot reach the server.
    static bool IsRefusal(GameServerResponse<object> answer) =>
        answer.gameErrorMessage != "" || answer.status == "error" || answer.code is > 0 and <= (int)HttpStatusCode.InternalServerError;

    static string IdOf(JsonObject happened) => $"{happened["id"]}";

    static IEnumerable<JsonObject> Decode(List<byte[]> lines) => lines.Select(AnalyticsEvent.Decode).OfType<JsonObject>();

    static GameServerRequest<object> Send(JsonObject happened) => GameServer.Instance.Ask<object>("analytics.upload", happened);
}

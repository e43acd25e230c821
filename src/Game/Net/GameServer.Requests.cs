using System.Text.Json.Nodes;
using static System.FormattableString;

namespace Hopreel.Game.Net;

// Sends requests for all features. Those that need the player wait for the login, but only for a few seconds. Most features declare their own requests beside
// their code, in a class whose name ends with "ServerRequests".
partial class GameServer
{
    /// <summary>Maximum number of seconds that a request waits for the login.</summary>
    const float LoginTimeout = 8;

    /// <summary>The server's status for a session that it does not know, for example because it has lost its data.</summary>
    const string UnknownSessionStatus = "tokenexpire";

    /// <summary>Asks the server to delete the player's data.</summary>
    const string RemovalPath = "data.remove";

    /// <summary>
    /// Whether the server may have deleted the player's data: from the moment it is asked to until it refuses or does not answer. The game does not log in
    /// meanwhile, because the server would create the player again, and get their save and their events.
    /// </summary>
    bool isRemoved;

    /// <summary>Sends a request for the logged-in player. If the player is not logged in, starts a login at once and waits for it.</summary>
    public GameServerRequest<T> Ask<T>(string path, object? body = null)
        where T : class
    {
        var request = new GameServerRequest<T>();
        Run(SendAfterLogin(request, path, body));
        return request;
    }

    /// <summary>Asks the server to delete the player's data. Null if there is no server.</summary>
    public GameServerRequest<object>? RemoveData() =>
        HasServer ? Ask<object>(RemovalPath, new JsonObject { ["deviceid"] = AppUtils.GetDeviceId(), ["facebookid"] = SignedInUser?.Id ?? "" }) : null;

    /// <summary>Reports a payment to the server, without waiting for the answer.</summary>
    public static void SaveMoney(string id, decimal money, string code, float usd)
    {
        if (!HasAddress)
            return;
        GameServerAPI.Post<object>(
            "log",
            new JsonObject
            {
                ["action"] = "payment",
                ["data"] = new JsonObject
                {
                    ["productId"] = id,
                    ["localizedPrice"] = Invariant($"{money}"),
                    ["currencyCode"] = code,
                    ["inUsd"] = Invariant($"{usd}"),
                },
            }
        );
    }

    IEnumerator<Wait> SendAfterLogin<T>(GameServerRequest<T> request, string path, object? body, bool isRepeated = false)
        where T : class
    {
        if (session == "")
            yield return Wait.For(Run(WaitForLogin()));
        if (session == "")
        {
            request.Finish(GameServerRequest<T>.CreateFailure("the player is not logged in"));
            yield break;
        }
        // If the game is offline, it also tries to log in again, because the server may be reachable by now.
        isLoginWanted |= !IsOnline;
        string usedSession = session;
        isRemoved |= path == RemovalPath;
        var sent = SendNow<T>(path, body);
        yield return Wait.For(sent);
        if (path == RemovalPath)
            isRemoved = sent.Answer!.Status == GameServerResponseStatus.Ok;
        // After a failure, the game soon checks for news: the server may have processed the request, and only the answer with its gifts may be lost. The check
        // brings them.
        if (sent.Answer!.Status != GameServerResponseStatus.Ok)
            nextCheck = 0;
        if (sent.Answer.status == UnknownSessionStatus && !isRepeated)
        {
            if (session == usedSession)
                (session, IsOnline) = ("", false);
            yield return Wait.For(Run(SendAfterLogin(request, path, body, isRepeated: true)));
        }
        else
            request.Finish(sent.Answer);
    }

    IEnumerator<Wait> WaitForLogin()
    {
        yield return Wait.Frame;
        if (!HasServer)
            yield break;
        isLoginWanted = true;
        double latest = App.Clock.RealNow + LoginTimeout;
        // If a login is already running and fails, also waits for the next one, because the server may have become reachable in between.
        int before = loginsBegun;
        yield return Wait.Until(() => session != "" || loginsEnded > before || App.Clock.RealNow > latest);
    }

    // Sends a request at once, with or without a login. What the answer says about the save and its gifts applies to the save that was in use when the request
    // was sent. It is ignored if the player has switched to another save meanwhile.
    GameServerRequest<T> SendNow<T>(string path, object? body = null)
        where T : class
    {
        var (player, known) = (AppUtils.GetUserTag(), StorageController.Progress.LastGrant);
        return GameServerAPI.Post<T>(path, body, session, answer =>
        {
            if (player != AppUtils.GetUserTag() || known > StorageController.Progress.LastGrant)
                return;
            // Must come before the gifts, because IsContinuedElsewhere depends on it.
            if (answer.data is CheckData news)
                serverSaveDate = news.saved;
            // Does not take the gifts if the player has continued on another computer, because they may have received them on that one.
            if (!IsContinuedElsewhere)
                Grants.Instance.Take(answer.grants);
        });
    }
}

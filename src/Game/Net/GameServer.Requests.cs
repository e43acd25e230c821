namespace Hopreel.Game.Net;

// Requests in the player's name. They wait for the login, but only for a few seconds.
partial class GameServer
{
    /// <summary>Seconds that a request waits for the login.</summary>
    const float LoginTimeout = 8;

    /// <summary>The server's status for a session that it does not know, for example because it has lost its data.</summary>
    const string UnknownSessionStatus = "tokenexpire";

    bool isLoginWanted;

    /// <summary>Number of logins that have begun and ended. A login ends when it has failed, or when it is clear which save the player continues with.</summary>
    int loginsBegun,
        loginsEnded;

    /// <summary>Sends a request in the player's name. If the player is not logged in, it starts a login at once and waits for it.</summary>
    public GameServerRequest<T> Ask<T>(string path, object? body = null)
        where T : class
    {
        var request = new GameServerRequest<T>();
        Run(SendAfterLogin(request, path, body));
        return request;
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
        // The server may be reachable again without the game having noticed yet.
        isLoginWanted |= !IsOnline;
        string usedSession = session;
        var sent = SendNow<T>(path, body);
        yield return Wait.For(sent);
        // Perhaps the server did its part, and only the answer with its gifts was lost. The next check brings them.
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
        // A login that is already running may fail because it began before the server was reachable. Only the next one tells whether the server is there.
        int before = loginsBegun;
        yield return Wait.Until(() => session != "" || loginsEnded > before || App.Clock.RealNow > latest);
    }

    // Sends a request at once, with or without a login. The gifts in the answer belong to the save that
    // was in use when it was sent; the player may have switched to another one meanwhile.
    GameServerRequest<T> SendNow<T>(string path, object? body = null)
        where T : class
    {
        var (player, known) = (AppUtils.GetUserTag(), StorageController.Progress.LastGrant);
        return GameServerAPI.Post<T>(path, body, session, answer =>
        {
            if (answer.data is CheckData news)
                serverSaveDate = news.saved;
            // If the player has continued on another computer, they may have received the gifts there.
            if (!IsContinuedElsewhere && player == AppUtils.GetUserTag() && known <= StorageController.Progress.LastGrant)
                Grants.Instance!.Take(answer.grants);
        });
    }
}

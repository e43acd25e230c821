namespace Hopreel.Game.Net;

// Questions in the player's name. They wait until the server knows him, but nobody waits long.
partial class GameServer
{
    /// <summary>Seconds that a question waits for the login.</summary>
    const float Patience = 8;

    /// <summary>What a server says that does not know the session, as it has lost its records.</summary>
    const string SessionEnded = "tokenexpire";

    bool isAwaited;

    /// <summary>How many logins there were. One ends when it is clear with which save the player goes on, or as it fails.</summary>
    int begun, ended;

    /// <summary>Asks the server something in the player's name. Before the login it begins one at once, and waits for it.</summary>
    public GameServerRequest<T> Ask<T>(string path, object? body = null) where T : class
    {
        var question = new GameServerRequest<T>();
        Run(Carry(question, path, body));
        return question;
    }

    IEnumerator<Wait> Carry<T>(GameServerRequest<T> question, string path, object? body, bool isRepeated = false) where T : class
    {
        if (session == "") yield return Wait.For(Run(WaitForLogin()));
        if (session == "")
        {
            question.Finish(GameServerRequest<T>.Refuse("the player is not logged in"));
            yield break;
        }
        // The server may be back, and nobody has noticed yet.
        isAwaited |= !IsOnline;
        string proof = session;
        var sent = Say<T>(path, body);
        yield return Wait.For(sent);
        // Perhaps only the answer was lost, and with it what it gave.
        if (sent.Answer!.Status != GameServerResponseStatus.Ok) nextCheck = 0;
        if (sent.Answer.status == SessionEnded && !isRepeated)
        {
            if (session == proof) (session, IsOnline) = ("", false);
            yield return Wait.For(Run(Carry(question, path, body, isRepeated: true)));
        }
        else question.Finish(sent.Answer);
    }

    IEnumerator<Wait> WaitForLogin()
    {
        yield return Wait.Frame;
        if (!HasServer) yield break;
        isAwaited = true;
        double latest = App.Clock.RealNow + Patience;
        // One that runs already may fail as it has begun before the server was there. Only the next can tell.
        int before = begun;
        yield return Wait.Until(() => session != "" || ended > before || App.Clock.RealNow > latest);
    }

    // At once, whoever is logged in. What the answer gives is for the save that asked: meanwhile another may have taken its place.
    GameServerRequest<T> Say<T>(string path, object? body = null) where T : class
    {
        var (player, known) = (AppUtils.GetUserTag(), StorageController.Progress.LastGrant);
        return GameServerAPI.Post<T>(path, body, session, answer =>
        {
            if (answer.data is CheckData news) newestSave = news.saved;
            // He may have had it where he went on.
            if (!IsBehind && player == AppUtils.GetUserTag() && known <= StorageController.Progress.LastGrant) Grants.Instance!.Take(answer.grants);
        });
    }
}

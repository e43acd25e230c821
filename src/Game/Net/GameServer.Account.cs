using System.Text.Json.Nodes;
using Hopreel.Phone;

namespace Hopreel.Game.Net;

// Who the player is for the server: by his computer, and by his name in the social network.
partial class GameServer
{
    string session = "";
    SocialUser? user;

    /// <summary>What somebody sees who has just signed in, while he waits for his game.</summary>
    IPending? greeting;

    /// <summary>Who the player is in the social network. Also null for who has signed in at other game servers only: this one must not hear of it.</summary>
    public static SocialUser? Guest => Device.SocialNetwork.User is { } user && LocalStorage.Instance.HasSigned(user.Id) ? user : null;

    /// <summary>Somebody has signed in to the social network, or out of it, since the login.</summary>
    bool IsAnotherUser => user != Guest;

    public static void SignIn(SocialUser guest)
    {
        Device.SocialNetwork.LogIn(guest);
        LocalStorage.Instance.NoteSigned(guest.Id);
    }

    /// <summary>
    /// Lets the player wait, who has just signed in, until it is clear to which game his name leads. So he is asked at once, whatever
    /// is open; later he may be in the middle of something, and the question waits for its turn.
    /// </summary>
    /// <param name="shown">What he is to see before.</param>
    public Routine FindGame(IPending shown) => Run(LetWait(shown));

    IEnumerator<Wait> LetWait(IPending shown)
    {
        if (!HasServer) yield break;
        greeting = shown;
        isAwaited = true;
        yield return Wait.For(shown);
        var wait = UIMainController.Open<UIWaitBackground>();
        yield return Wait.Until(() => greeting == null || !wait.IsWindowVisible() || (!IsAnotherUser && ended == begun));
        greeting = null;
        wait.CloseWindow();
    }

    IEnumerator<Wait> LogIn()
    {
        IsOnline = false;
        user = Guest;
        string secret = LocalStorage.Instance.GetComputerSecret();
        var login = GameServerAPI.Post<LoginData>("link.login.v3", Introduction(user));
        yield return Wait.For(login);
        if (login.Answer is not { Status: GameServerResponseStatus.Ok, data: { IsWhole: true } account }) yield break;
        string known = AppUtils.GetUserTag();
        // Who comes back from another server has the same game.
        bool isOwn = IsSaveNew || known == "" || known == account.usertag || StorageController.Progress.GrantsElsewhere.ContainsKey(account.usertag);
        if (account.reason == "facebook" && !isOwn)
        {
            yield return Wait.For(Run(ChooseAccount(account)));
            yield break;
        }
        Take(account);
        if (secret != LocalStorage.Instance.GetComputerSecret())
        {
            // That of earlier builds has led to him. Only now the server hears the one by which it finds him from now on.
            yield return Wait.For(Run(LogIn()));
            yield break;
        }
        IsOnline = true;
        if (user != null) Say<object>("facebook.myinfo", new JsonObject { ["facebookid"] = user.Id, ["first_name"] = user.Name });
        AnalyticsController.Track(new FunnelEvent("OnLogin"));
    }

    void Take(LoginData account)
    {
        Grants.GoOnAs(account.usertag, account.taken);
        LocalStorage.Instance.SaveUserTag(account.usertag);
        LocalStorage.Instance.SaveGameToken(account.token);
        session = $"Session {account.session}";
    }

    // Whoever has signed in has played elsewhere as somebody else: he goes on with one of his two games, and chooses if he would miss either. The other
    // stays on the server.
    IEnumerator<Wait> ChooseAccount(LoginData other)
    {
        string owner = $"Session {other.session}";
        var load = GameServerAPI.Post<SaveData>("state.load", authorization: owner);
        yield return Wait.For(load);
        if (load.Answer is not { Status: GameServerResponseStatus.Ok, data: { ts: > 0 } copy }) yield break;
        GameServerTimer.UpdateServerTS(copy.ts);
        yield return Wait.Until(() => greeting is null or { IsDone: true });
        ResolveResult? choice = SavesConflictResolver.ChooseBegun(StorageController.Instance!.data, copy.state);
        if (choice == null) yield return Wait.For(Run(AskPlayer(owner, copy, (answer, newest) => (choice, copy) = (answer, newest))));
        if (choice == null) yield break;

        // From his choice on, nothing can be won that neither game would have.
        var wait = choice == ResolveResult.GetServerSaves ? UIMainController.Open<UIWaitBackground>() : null;
        // Until then he is who he was without his name. Where nobody knows him, as that server is another one or has lost its records, he is new.
        var login = GameServerAPI.Post<LoginData>("link.login.v3", Introduction(user: null));
        yield return Wait.For(login);
        if (login.Answer is not { Status: GameServerResponseStatus.Ok, data: { IsWhole: true } before })
        {
            wait?.CloseWindow();
            yield break;
        }
        Take(before);
        if (wait != null)
        {
            List<string>? paid = null;
            yield return Wait.For(Run(LeaveGame(other, safe => paid = wait.IsWindowVisible() ? safe : null)));
            wait.CloseWindow();
            if (paid == null) yield break;
            GameLeft.Raise(paid);
            Adopt(copy.state!);
            Take(other);
        }
        else
        {
            var link = GameServerAPI.Post<object>("link.service", new JsonObject { ["service"] = "facebook", ["token"] = user!.Token }, $"Bearer {before.token}");
            yield return Wait.For(link);
            if (link.Answer!.Status != GameServerResponseStatus.Ok) yield break;
        }
        // From now on the network's name and this computer lead to the same game.
        yield return Wait.For(Run(LogIn()));
    }

    static JsonObject Introduction(SocialUser? user)
    {
        var (settings, storage) = (ResourceManager.GetGeneralSettings(), LocalStorage.Instance);
        var introduction = new JsonObject
        {
            ["usertag"] = AppUtils.GetUserTag(),
            ["deviceid"] = AppUtils.GetDeviceId(),
            ["devicesecret"] = storage.GetComputerSecret(),
            ["platform"] = AppUtils.GetPlatformType(),
            ["chn"] = AppUtils.GetCHN(),
            ["pkg"] = AppUtils.GetpkgName(),
            ["mobileosversion"] = AppUtils.GetMobileOSVersion(),
            ["devicemodel"] = AppUtils.GetDeviceModel(),
            ["adid"] = AppUtils.GetAdvertisingID(),
            ["locale"] = Language.CurrentLanguage().ToString().ToLowerInvariant(),
            ["cmp"] = $"{InstallReferrer.Index()}",
            ["gvreg"] = StorageController.User.appRegVer,
            ["gv"] = AppUtils.GetAppVersion(),
            ["points"] = GameController.LevelPoints.Value(),
            ["clienttime"] = DateTimeUtils.GetCurrentTimeInMs(),
            ["resolution"] = AppUtils.GetScreenResolutionString(),
            ["buildversion"] = settings.GetBuildNumber(),
            ["af_client_id"] = AppUtils.GetDeviceId(),
            // No store tells where a player came from.
            ["referrer"] = "",
            ["utmstr"] = "",
        };
        if (StorageController.User.Country is not ISOCountryCode.XX and var country) introduction["country"] = (int)country;
        if (storage.GetGameToken() is { Length: > 0 } token) introduction["token"] = token;
        if (user != null) (introduction["facebookid"], introduction["facebooktoken"]) = (user.Id, user.Token);
        return introduction;
    }
}

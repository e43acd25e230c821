using System.Text.Json.Nodes;
using Hopreel.Phone;

namespace Hopreel.Game.Net;

// The login at the game server, which needs nothing from the player. The server knows them by their computer, and by their identity in the social network if
// they have signed in.
partial class GameServer
{
    /// <summary>
    /// Identifies the player in requests, as the "Authorization" header. Empty until the first login, and if the server no longer knows the session.
    /// </summary>
    string session = "";

    /// <summary>The session alone, without the word before it in the header.</summary>
    internal string SessionId => session.Split(' ')[^1];

    /// <summary>The player's identity in the social network with which the game last tried to log in. Null if they had not signed in.</summary>
    SocialUser? userAtLogin;

    /// <summary>
    /// Whether the server may have learned a player's name from this data folder. If not, and somebody has signed in with a copy of the folder, the server
    /// creates a new player for this one.
    /// </summary>
    bool hasToldName = LocalStorage.Instance.HasSignedIn;

    /// <summary>
    /// Why the game could not log in last. Empty if it could. Logged only if it has changed, because the game tries again and again.
    /// </summary>
    string loginProblem = "";

    /// <summary>Makes the next login begin at once, without the usual wait.</summary>
    bool isLoginWanted;

    /// <summary>Number of logins that have begun. Equal to <see cref="loginsEnded"/> if none is running.</summary>
    int loginsBegun;

    /// <summary>Number of logins that have ended. A login ends when it has failed, or when it is clear which save the player continues with.</summary>
    int loginsEnded;

    /// <summary>Whether the server may know the player: they have signed in, or logged in from this computer before.</summary>
    static bool HasAccount => SignedInUser != null || LocalStorage.Instance.GetGameToken() is { Length: > 0 };

    /// <summary>Whether the player has signed in to the social network since the last login.</summary>
    bool HasUserChanged => userAtLogin != SignedInUser;

    IEnumerator<Wait> LogIn()
    {
        IsOnline = false;
        var user = userAtLogin = SignedInUser;
        var login = GameServerAPI.Post<LoginData>("link.login.v3", CreateLoginBody(user));
        yield return Wait.For(login);
        if (login.Answer is not { Status: GameServerResponseStatus.Ok, data: { IsComplete: true } account })
        {
            string problem = login.Answer is { gameErrorMessage: { Length: > 0 } refusal } ? refusal : login.Answer!.status;
            if (problem != loginProblem)
                App.Log.Warn($"cannot log in to the game server: {problem}");
            loginProblem = problem;
            yield break;
        }
        loginProblem = "";
        Grants.SwitchAccount(account.usertag, account.taken);
        LocalStorage.Instance.SaveUserTag(account.usertag);
        LocalStorage.Instance.SaveGameToken(account.token);
        (session, IsOnline) = ($"Session {account.session}", true);
        hasToldName |= user != null;
        if (user != null)
            SendNow<object>("facebook.myinfo", CreateUserInfo(user));
        AnalyticsController.Track(new FunnelEvent("OnLogin"));
    }

    static JsonObject CreateUserInfo(SocialUser user) =>
        new()
        {
            ["facebookid"] = user.Id,
            ["first_name"] = user.Name.Replace(' ', '_'),
            // Empty, because the guest book has no pictures.
            ["url_picture"] = "",
            ["ingame_friends"] = Device.SocialNetwork.Friends.Count,
            ["num_friends"] = Device.SocialNetwork.Friends.Count,
            ["social_type_id"] = 1,
        };

    JsonObject CreateLoginBody(SocialUser? user)
    {
        var (settings, storage) = (ResourceManager.GetGeneralSettings(), LocalStorage.Instance);
        var body = new JsonObject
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
            ["cmp"] = $"{InstallReferrer.GetSourceNumber()}",
            ["gvreg"] = StorageController.User.appRegVer,
            ["gv"] = AppUtils.GetAppVersion(),
            ["points"] = GameController.TotalLevelPoints.Value(),
            ["clienttime"] = DateTimeUtils.GetCurrentTimeInMs(),
            ["resolution"] = AppUtils.GetScreenResolutionString(),
            ["buildversion"] = settings.GetBuildNumber(),
            ["af_client_id"] = AppUtils.GetDeviceId(),
            // Empty, because no store tells the game this text.
            ["referrer"] = "",
            ["utmstr"] = InstallReferrer.Text,
            ["nameless"] = !hasToldName,
        };
        if (StorageController.User.Country is not ISOCountryCode.XX and var country)
            body["country"] = (int)country;
        if (storage.GetGameToken() is { Length: > 0 } token)
            body["token"] = token;
        if (user != null)
            (body["facebookid"], body["facebooktoken"]) = (user.Id, user.Token);
        return body;
    }
}

using System.Text.Json.Nodes;
using Hopreel.Phone;

namespace Hopreel.Game.Net;

// The player's account on the server. The server knows players by their computer and by their identity in the social network.
partial class GameServer
{
    string session = "";
    SocialUser? user;

    /// <summary>
    /// Whether nobody had ever signed in here when the game started, and the server has learned no name since. If somebody has signed in on a copy of this game
    /// meanwhile, the server creates a player for this one.
    /// </summary>
    bool wasNameless = !LocalStorage.Instance.HasSignedIn;

    /// <summary>
    /// Why the game could not log in last. Empty if it could. Logged only if it has changed, because the game tries again and again.
    /// </summary>
    string loginProblem = "";

    /// <summary>
    /// The animation that a player who has just signed in sees while the game finds out whether the server has a save of theirs. Null if no player is waiting
    /// for that.
    /// </summary>
    IPending? signInAnimation;

    /// <summary>
    /// The player's identity in the social network. Null if they have not signed in. Also null if the game server is on another computer and they have not
    /// signed in there, because its operator must not learn the identity then.
    /// </summary>
    public static SocialUser? SignedInUser => Device.SocialNetwork.User is { } user && LocalStorage.Instance.MayShareIdentity(user.Id) ? user : null;

    /// <summary>Whether the player has signed in to the social network since the last login.</summary>
    bool HasUserChanged => user != SignedInUser;

    /// <summary>Signs the player in. The game that is open is theirs from then on.</summary>
    public static void SignIn(SocialUser user)
    {
        Device.SocialNetwork.LogIn(user);
        LocalStorage.Instance.RecordSignIn(user.Id);
        // Must be on the disk before the server learns the name. If a power loss took it from the game, the server would take the game for a copy.
        ProtectedStore.Flush();
    }

    /// <summary>
    /// Returns an action that lets a player who begins a new game in the next run keep the present language and sound. They need not accept the terms again.
    /// </summary>
    public static Action CopySettings() => Preferences.Copy([Terms.AcceptedKey, Language.LastLanguageKey, .. AudioManager.SwitchKeys]);

    /// <summary>
    /// Whether the open game can be stored. If the disk is full, tells the player, who can neither leave the game nor give it their name then, because what has
    /// no space on the disk would be lost. A save that could not be read is never stored anyway, so it stops nobody.
    /// </summary>
    public static bool CanStore()
    {
        StorageController.Instance.SaveAll();
        if (LocalStorage.Instance.Flush() || LocalStorage.Instance.IsUnreadable)
            return true;
        UILostConnectionPopup.Tell(PopupMessage.DiskFullTooltip);
        return false;
    }

    /// <summary>Begins again in the player's own folder on this computer, where they are signed in.</summary>
    /// <param name="player">Null for the game without a name.</param>
    public static void ChangePlayer(SocialUser? player)
    {
        if (!CanStore())
            return;
        var keepSettings = CopySettings();
        PlayerFolders.Open(player, () =>
        {
            // Players who have played here before have settings of their own. A folder alone does not tell: a crash may have left an empty one.
            if (!Terms.AreAccepted)
                keepSettings();
            if (player != null)
                SignIn(player);
        });
    }

    /// <summary>Signs the player out if they confirm it, because only their magic word (password) opens their game again.</summary>
    public static void AskToSignOut()
    {
        var question = new AlertPopupParameters
        {
            TitleText = Language.Get("accsettings.logout.title"),
            TemplateType = 1,
            ButtonAcceptText = Language.Get("GuestBook.LogOut"),
            DescriptionText = Language.Get("accsettings.logout.desc", SignedInUser!.Name),
        };
        UIAlertWindowPopup.Ask(question, static answer =>
        {
            if (answer.CallbackType != PopupCallbackType.Accepted)
                return;
            AnalyticsController.Track(new DisconnectFacebook());
            ChangePlayer(null);
        });
    }

    /// <summary>Makes an identity lead to the game that is open, in place of the one to which it has led until now.</summary>
    public GameServerRequest<object> TakeIdentity(SocialUser user) =>
        GameServerAPI.Post<object>(
            "link.service",
            new JsonObject
            {
                ["service"] = "facebook",
                ["token"] = user.Token,
                ["nameless"] = wasNameless,
            },
            $"Bearer {LocalStorage.Instance.GetGameToken()}"
        );

    /// <summary>
    /// Keeps a player who has just signed in waiting until the game has loaded the save that the server has of them, or until they close the waiting window.
    /// </summary>
    /// <param name="animation">The animation that the player sees before the waiting window.</param>
    public Routine FindSaveAfterSignIn(IPending animation) => Run(WaitForSave(animation));

    IEnumerator<Wait> WaitForSave(IPending animation)
    {
        if (!HasServer)
            yield break;
        signInAnimation = animation;
        isLoginWanted = true;
        yield return Wait.For(animation);
        var wait = UIMainController.Open<UIWaitBackground>();
        yield return Wait.Until(() => signInAnimation == null || !wait.IsWindowVisible() || (!HasUserChanged && loginsEnded == loginsBegun));
        signInAnimation = null;
        wait.CloseWindow();
    }

    IEnumerator<Wait> LogIn()
    {
        IsOnline = false;
        user = SignedInUser;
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
        (session, IsOnline, wasNameless) = ($"Session {account.session}", true, wasNameless && user == null);
        if (user != null)
            SendNow<object>("facebook.myinfo", new JsonObject { ["facebookid"] = user.Id, ["first_name"] = user.Name });
        AnalyticsController.Track(new FunnelEvent("OnLogin"));
    }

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
        };
        if (StorageController.User.Country is not ISOCountryCode.XX and var country)
            body["country"] = (int)country;
        if (storage.GetGameToken() is { Length: > 0 } token)
            body["token"] = token;
        if (user != null)
            (body["facebookid"], body["facebooktoken"]) = (user.Id, user.Token);
        body["nameless"] = wasNameless;
        return body;
    }
}

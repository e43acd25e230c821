using System.Text.Json.Nodes;
using Hopreel.Phone;

namespace Hopreel.Game.Net;

// The player's account on the server. The server knows players by their computer and by their identity in the social network.
partial class GameServer
{
    string session = "";
    SocialUser? user;

    /// <inheritdoc cref="LoginData.taken"/>
    long taken;

    /// <summary>Whether the next login must continue with this computer's game without a name.</summary>
    bool isNamelessGameWanted;

    /// <summary>
    /// The animation that a player who has just signed in sees while the game finds out which save their identity leads to. Null if no player is waiting for
    /// that.
    /// </summary>
    IPending? signInAnimation;

    /// <summary>The routine that asks the player, after they have signed in, which of two games to continue with. Null if it has never run.</summary>
    Routine? accountQuestion;

    /// <summary>
    /// The player's identity in the social network. Null if they have not signed in. Also null if the game server is on another computer and they have not
    /// signed in there, because its operator must not learn the identity then.
    /// </summary>
    public static SocialUser? SignedInUser => Device.SocialNetwork.User is { } user && LocalStorage.Instance.MayShareIdentity(user.Id) ? user : null;

    /// <summary>Whether the player's identity leads to another game, and they have yet to choose between that game and the local one.</summary>
    public bool IsChoosingAccount => accountQuestion is { IsDone: false };

    /// <summary>
    /// The name of a player whose name in the guest book leads to the game on this computer, if they are not signed in here. Otherwise empty. Known since the last
    /// login.
    /// </summary>
    public string OtherName { get; private set; } = "";

    /// <summary>Whether the player has signed in to the social network, or out of it, since the last login, or wants to continue without a name.</summary>
    bool HasUserChanged => user != SignedInUser || isNamelessGameWanted;

    /// <param name="ownsGame">See <see cref="LocalStorage.OwnsGame"/>.</param>
    public static void SignIn(SocialUser user, bool? ownsGame = null)
    {
        Device.SocialNetwork.LogIn(user);
        LocalStorage.Instance.RecordSignIn(user.Id, ownsGame);
    }

    /// <summary>Continues with this computer's game without a name, after a player has signed out.</summary>
    public void ContinueWithoutName()
    {
        isNamelessGameWanted = true;
        FindSaveAfterSignIn(Run(Enumerable.Empty<Wait>().GetEnumerator()));
    }

    /// <summary>
    /// Keeps a player who has just signed in waiting until it is clear which save their identity leads to, or until they close the waiting window. If they are
    /// on the map and must choose between two saves, they are asked at once, even if another window is open. Later, they might be busy, and the question would
    /// have to wait.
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
        // After a power loss, the save may be that of another player than the stored tag, because they are in different files.
        if (StorageController.Progress.GrantedTo is not "" and var owner)
            LocalStorage.Instance.SaveUserTag(owner);
        (user, bool wantsNamelessGame, isNamelessGameWanted) = (SignedInUser, isNamelessGameWanted, false);
        var login = GameServerAPI.Post<LoginData>("link.login.v3", CreateLoginBody(user));
        yield return Wait.For(login);
        if (login.Answer is not { Status: GameServerResponseStatus.Ok, data: { IsComplete: true } account })
            yield break;
        string known = AppUtils.GetUserTag();
        // Whether the local save belongs to this account, or to none yet. If the player is back from another server, the save was used with the account's tag
        // before.
        bool isOwn = IsSaveNew || known == "" || known == account.usertag || StorageController.Progress.GrantsElsewhere.ContainsKey(account.usertag);
        if (account.reason == "facebook" && !isOwn)
        {
            yield return WaitForMap();
            if (!HasUserChanged)
                yield return Wait.For(Run(ChooseAccount(account)));
            yield break;
        }
        var storage = LocalStorage.Instance;
        // The server may have lost the game of a player who has signed out. It then recognises this computer's game without a name, or nobody.
        if (user == null && account.othername == "" && storage.Owner != "" && storage.WaitingGame is { Tag: not "" } lost)
        {
            yield return Wait.For(Run(ContinueNamelessGame(lost)));
            yield break;
        }
        UseAccount(account);
        bool hasName = user != null || OtherName != "";
        // The player may have signed out before the game learned that the sign-in had worked. Earlier builds did not record the owner at all.
        if (user == null && hasName && storage.Owner == "")
            storage.Owner = storage.LastSignIn ?? account.usertag;
        if (user == null && wantsNamelessGame && storage.WaitingGame is { } waiting)
        {
            yield return Wait.For(Run(ContinueNamelessGame(waiting)));
            yield break;
        }
        // The game without a name has one now.
        if (hasName && storage.NamelessGame?.Tag == account.usertag)
            storage.NamelessGame = null;
        IsOnline = true;
        if (user != null)
        {
            // The game here may have been one without a name. Its earlier versions must not come back as a second game.
            if (storage.Owner == "" && storage.WaitingGame == null)
                storage.ReadAside().ForEach(static version => version.File.Delete());
            storage.Owner = user.Id;
            SendNow<object>("facebook.myinfo", new JsonObject { ["facebookid"] = user.Id, ["first_name"] = user.Name });
        }
        AnalyticsController.Track(new FunnelEvent("OnLogin"));
    }

    // Waits until the player has left the slot machine, or closed the guest book on the title screen. Otherwise, another save would replace theirs in the middle of
    // a raid, or the guest book would close while they type.
    Wait WaitForMap() =>
        Wait.Until(() => signInAnimation != null || HasUserChanged || (IsPlayerOnMap ? UIMainController.Instance.IsHomeInFront : !IsGuestBookOpen));

    void UseAccount(LoginData account)
    {
        Grants.SwitchAccount(account.usertag, account.taken);
        LocalStorage.Instance.SaveUserTag(account.usertag);
        LocalStorage.Instance.SaveGameToken(account.token);
        (session, OtherName, taken) = ($"Session {account.session}", account.othername, account.taken);
    }

    IEnumerator<Wait> ContinueNamelessGame(NamelessGame game)
    {
        yield return WaitForMap();
        if (HasUserChanged)
            yield break;
        var body = CreateLoginBody(user: null);
        (body["usertag"], body["token"], body["ownsgame"], body["points"]) = (game.Tag, game.Token, false, 0);
        var login = GameServerAPI.Post<LoginData>("link.login.v3", body);
        yield return Wait.For(login);
        if (login.Answer is not { Status: GameServerResponseStatus.Ok, data: { IsComplete: true } account })
            yield break;
        if (account.othername == "")
        {
            LocalStorage.Instance.NamelessGame = new(account.usertag, account.token);
            yield return Wait.For(Run(ChooseAccount(account)));
        }
        else
        {
            // The game has a name now, or the server has lost it. A new one begins, which gets what this computer has kept. Earlier servers cannot do that: there, the
            // game that is open continues.
            isNamelessGameWanted = game != NamelessGame.New;
            LocalStorage.Instance.NamelessGame = isNamelessGameWanted ? NamelessGame.New : null;
        }
    }

    // Switches to the game of another account, which is usually the game of the player who has just signed in. Asks them first if the local game has no name yet,
    // because it may be theirs, too.
    IEnumerator<Wait> ChooseAccount(LoginData other)
    {
        var storage = LocalStorage.Instance;
        string owner = $"Session {other.session}";
        var load = GameServerAPI.Post<SaveData>("state.load", authorization: owner);
        yield return Wait.For(load);
        if (load.Answer is not { Status: GameServerResponseStatus.Ok, data: { ts: > 0 } copy })
            yield break;
        GameServerTimer.UpdateServerTS(copy.ts, load.SentAt);
        yield return Wait.Until(() => signInAnimation is null or { IsDone: true });
        ResolveResult? choice;
        if (
            other.keepsBoth
            || user == null
            || (storage.NamelessGame?.Tag == AppUtils.GetUserTag() && copy.state != null && SavesConflictResolver.WouldBeMissed(copy.state))
        )
        {
            choice = ResolveResult.GetServerSaves;
            // Begins a new game if the player is new in the guest book.
            copy.state ??= SaveUserData.CreateInitial();
        }
        else
        {
            choice = SavesConflictResolver.ChooseAfterSignIn(StorageController.Instance.data, copy.state);
            if (choice == null)
                yield return Wait.For(accountQuestion = Run(AskPlayer(owner, copy, (answer, newest) => (choice, copy) = (answer, newest))));
        }
        if (choice == null)
            yield break;

        // If the player continues with the other game, a window blocks this one from now on, because anything won here would be in neither of the two.
        var wait = choice == ResolveResult.GetServerSaves ? UIMainController.Open<UIWaitBackground>() : null;
        // Until the choice takes effect, the player keeps the account they had before signing in. If the server
        // does not know it, because it is another server or has lost its data, they get a new account.
        var login = GameServerAPI.Post<LoginData>("link.login.v3", CreateLoginBody(user: null));
        yield return Wait.For(login);
        if (login.Answer is not { Status: GameServerResponseStatus.Ok, data: { IsComplete: true } before })
        {
            wait?.CloseWindow();
            yield break;
        }
        UseAccount(before);
        if (wait != null)
        {
            List<string>? paid = null;
            yield return Wait.For(Run(UploadGameBeforeSwitch(other, purchases => paid = wait.IsWindowVisible() ? purchases : null)));
            wait.CloseWindow();
            if (paid == null)
                yield break;
            AccountSwitching.Raise(paid);
            if (SavesConflictResolver.WouldBeMissed(StorageController.Instance.data))
            {
                storage.SetAside(StorageController.Instance.data);
                if (OtherName == "" && storage.WaitingGame == null)
                    storage.NamelessGame = new(before.usertag, before.token);
            }
            storage.Owner = user?.Id ?? "";
            // A save that names no account would be taken for one that was used with the account that the player leaves.
            if (copy.state!.progressData.GrantedTo == "")
                copy.state.progressData.GrantedTo = other.usertag;
            SwitchToSave(copy.state);
            UseAccount(other);
        }
        else
        {
            var link = GameServerAPI.Post<object>(
                "link.service",
                new JsonObject { ["service"] = "facebook", ["token"] = user!.Token },
                $"Bearer {before.token}"
            );
            yield return Wait.For(link);
            if (link.Answer!.Status != GameServerResponseStatus.Ok)
                yield break;
        }
        // The identity and this computer now lead to the same game. Log in to it.
        yield return Wait.For(Run(LogIn()));
    }

    static JsonObject CreateLoginBody(SocialUser? user)
    {
        var (settings, storage) = (ResourceManager.GetGeneralSettings(), LocalStorage.Instance);
        var body = new JsonObject
        {
            ["usertag"] = AppUtils.GetUserTag(),
            ["deviceid"] = AppUtils.GetDeviceId(),
            ["devicesecret"] = storage.GetComputerSecret(),
            // The accounts with which this game was used before, on this server or others.
            ["played"] = string.Join(' ', StorageController.Progress.GrantsElsewhere.Keys),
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
            (body["facebookid"], body["facebooktoken"], body["first_name"], body["ownsgame"]) = (user.Id, user.Token, user.Name, storage.OwnsGame);
        return body;
    }
}

using System.Text.Json.Nodes;
using Hopreel.Game.Startup;
using Hopreel.Phone;
using static System.FormattableString;

namespace Hopreel.Game.Net;

/// <summary>
/// Keeps the player's account, and on the game server a copy of his save. One routine does it all, one question after the
/// other, so no two logins, uploads or comparisons ever cross. Whatever goes wrong, it starts again with the login, each time a
/// little later. The game goes on meanwhile.
/// </summary>
public sealed partial class GameServer : SceneSingleton<GameServer>
{
    const int MostFailures = 10, AnotherSaveCameBetween = 100;
    const float SecondsBetweenSaves = 1, SecondsBetweenChecks = 300;

    static readonly PerRun<Func<string>?> startOwnServer = new(() => null);

    string session = "";
    bool hasCompared, hasNews;
    int failures;
    double nextCheck;
    VersionData? toldVersions;
    SocialUser? user;
    string keptInsteadOf = "";

    /// <summary>Starts the game server inside the program, if it brings one, and returns its address.</summary>
    public static Func<string>? StartOwnServer
    {
        get => startOwnServer.Value;
        set => startOwnServer.Value = value;
    }

    /// <summary>The server knows the player, and took what it was sent last.</summary>
    public bool IsOnline { get; private set; }

    /// <summary>Calls for help and gifts that wait for the player on the server.</summary>
    public int MessagesCount { get; private set; }

    /// <summary>Only then can he be asked something.</summary>
    public bool IsPlayerOnMap { get; set; }

    /// <summary>The player was here before, but his save is gone: the server may still have it.</summary>
    public bool MayBringSave => IsSaveNew && LocalStorage.Instance.GetGameToken() is { Length: > 0 }
        && (HasAddress || (StartOwnServer != null && failures == 0));

    bool IsSaveNew => LocalStorage.Instance.isInitialSave && !hasCompared;

    /// <summary>Somebody has signed in to the social network, or out of it, since the login.</summary>
    bool IsAnotherUser => user != Device.SocialNetwork.User;

    static bool HasAddress => ResourceManager.GetGeneralSettings().GetBaseURL() != "";

    /// <summary>Asks the server something in the player's name. As long as he is not logged in, it refuses.</summary>
    public GameServerRequest<T> Ask<T>(string path, object? body = null) where T : class => GameServerAPI.Post<T>(path, body, session);

    /// <summary>Has the server forget the player. Null when there is no server; one that has yet to start refuses.</summary>
    public GameServerRequest<object>? RemoveData() => !HasAddress && StartOwnServer == null ? null : Ask<object>("data.remove",
        new JsonObject { ["deviceid"] = AppUtils.GetDeviceId(), ["facebookid"] = user?.Id ?? "" });

    /// <summary>Tells the server what was paid. Nobody waits for its answer.</summary>
    public static void SaveMoney(string id, decimal money, string code, float usd)
    {
        if (!HasAddress) return;
        GameServerAPI.Post<object>("log", new JsonObject
        {
            ["action"] = "payment",
            ["data"] = new JsonObject { ["productId"] = id, ["localizedPrice"] = Invariant($"{money}"), ["currencyCode"] = code, ["inUsd"] = Invariant($"{usd}") },
        });
    }

    protected override void OnStart()
    {
        StorageController.Instance!.Saved += () => hasNews = true;
        Run(StayInTouch());
    }

    static JsonObject Introduction(SocialUser? user)
    {
        var (settings, storage) = (ResourceManager.GetGeneralSettings(), LocalStorage.Instance);
        var introduction = new JsonObject
        {
            ["usertag"] = AppUtils.GetUserTag(),
            ["deviceid"] = AppUtils.GetDeviceId(),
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
            ["clienttime"] = DateTimeUtils.GetCurrentTimeInMs(),
            ["resolution"] = AppUtils.GetScreenResolutionString(),
            ["buildversion"] = settings.GetBuildNumber(),
            ["af_client_id"] = AppUtils.GetDeviceId(),
            // No store tells where a player came from.
            ["referrer"] = "",
            ["utmstr"] = "",
        };
        if (storage.GetGameToken() is { Length: > 0 } token) introduction["token"] = token;
        if (user != null) (introduction["facebookid"], introduction["facebooktoken"]) = (user.Id, user.Token);
        return introduction;
    }

    IEnumerator<Wait> StayInTouch()
    {
        if (!HasAddress && StartOwnServer == null) yield break;
        // Nobody else writes to the program's own server, so unless the save is gone it can wait until the player has come in.
        yield return Wait.Until(() => HasAddress || MayBringSave || IsPlayerOnMap);
        while (true)
        {
            if (!HasAddress) yield return Wait.For(Run(StartServer(StartOwnServer!)));
            Run(CheckVersion());
            if (StorageController.User.country == "") Run(AskWhereabouts());
            yield return Wait.For(Run(LogIn()));
            if (IsOnline) yield return Wait.For(Run(CompareSaves()));
            nextCheck = 0;
            while (IsOnline && !IsAnotherUser) yield return Wait.For(Run(TellNews()));
            if (IsOnline) continue;
            GameServerTimer.UpdateServerTS(0);
            failures = Math.Min(failures + 1, MostFailures);
            yield return Wait.RealSeconds(failures * failures);
        }
    }

    static IEnumerator<Wait> StartServer(Func<string> start)
    {
        var starting = Task.Run(start);
        yield return Wait.Until(() => starting.IsCompleted);
        if (starting.Exception is { } problem)
        {
            App.Log.Error("the game server does not start", problem.InnerException!);
            yield break;
        }
        ResourceManager.GetGeneralSettings().ownServer = starting.Result;
    }

    // Again with every login, as the game may run for days, but nobody is told twice.
    IEnumerator<Wait> CheckVersion()
    {
        var versions = GameServerAPI.Get<VersionData>("versions");
        yield return Wait.For(versions);
        int build = ResourceManager.GetGeneralSettings().GetBuildNumber();
        if (build == 0 || versions.Answer!.data is not { } known || known == toldVersions) yield break;
        toldVersions = known;
        if (build < known.androidLeast) UIUpdatePopup.Tell(UIUpdatePopup.UpdateType.HardUpdate);
        else if (build < known.android)
        {
            yield return Wait.Until(() => IsPlayerOnMap);
            UIUpdatePopup.Tell(UIUpdatePopup.UpdateType.SoftUpdate);
        }
    }

    static IEnumerator<Wait> AskWhereabouts()
    {
        var ip = GameServerAPI.Post<object>("ip", new JsonObject { ["ip"] = AppUtils.IPManager.GetLocalIPAddress() });
        yield return Wait.For(ip);
        if (ip.Answer is { Status: GameServerResponseStatus.Ok, country: not "" } place)
            (StorageController.User.city, StorageController.User.country) = (place.city, place.country);
    }

    IEnumerator<Wait> LogIn()
    {
        IsOnline = false;
        user = Device.SocialNetwork.User;
        var login = GameServerAPI.Post<LoginData>("link.login.v3", Introduction(user));
        yield return Wait.For(login);
        if (login.Answer is not { Status: GameServerResponseStatus.Ok, data: { usertag: not "", token: not "", session: not "" } account }) yield break;
        string known = AppUtils.GetUserTag();
        if (account.reason == "facebook" && known != "" && known != account.usertag && !IsSaveNew)
        {
            yield return Wait.For(Run(ChooseAccount(account)));
            yield break;
        }
        Take(account);
        if (user != null) Ask<object>("facebook.myinfo", new JsonObject { ["facebookid"] = user.Id, ["first_name"] = user.Name });
        AnalyticsController.Track(new FunnelEvent("OnLogin"));
    }

    void Take(LoginData account)
    {
        LocalStorage.Instance.SaveUserTag(account.usertag);
        LocalStorage.Instance.SaveGameToken(account.token);
        session = $"Session {account.session}";
        IsOnline = true;
    }

    // Whoever has signed in has played elsewhere as somebody else: he goes on with one of his two games. The other stays on the server.
    IEnumerator<Wait> ChooseAccount(LoginData other)
    {
        var load = GameServerAPI.Post<SaveData>("state.load", authorization: $"Session {other.session}");
        yield return Wait.For(load);
        if (load.Answer is not { Status: GameServerResponseStatus.Ok, data: { } copy }) yield break;
        var choice = ResolveResult.KeepLocalSaves;
        if (copy.state != null && other.usertag != keptInsteadOf) yield return Wait.For(Run(AskPlayer(copy.state, answer => choice = answer)));

        if (choice == ResolveResult.GetServerSaves)
        {
            yield return Wait.For(Run(SaveAsBefore()));
            Adopt(copy.state!);
            StorageController.Progress.LastSaveDate = copy.Date;
            Take(other);
        }
        else
        {
            keptInsteadOf = other.usertag;
            var link = GameServerAPI.Post<object>("link.service",
                new JsonObject { ["service"] = "facebook", ["token"] = user!.Token }, $"Bearer {LocalStorage.Instance.GetGameToken()}");
            yield return Wait.For(link);
            if (link.Answer!.Status != GameServerResponseStatus.Ok) yield break;
        }
        // From now on the network's name and this computer lead to the same game.
        yield return Wait.For(Run(LogIn()));
    }

    // What was played here under the other name may not have been sent yet.
    static IEnumerator<Wait> SaveAsBefore()
    {
        var login = GameServerAPI.Post<LoginData>("link.login.v3", Introduction(user: null));
        yield return Wait.For(login);
        if (login.Answer!.data is { } before) yield return Wait.For(GameServerAPI.Post<SaveData>("state.save", new SaveRequest(), $"Session {before.session}"));
    }

    IEnumerator<Wait> AskPlayer(SaveUserData copy, Action<ResolveResult> answer)
    {
        bool hasAnswered = false;
        yield return Wait.Until(() => IsPlayerOnMap);
        UISavesResolver.Ask(copy.progressData, chosen =>
        {
            answer(chosen);
            hasAnswered = true;
        });
        yield return Wait.Until(() => hasAnswered);
    }

    // The copy may be from another computer, or from before the save here was lost.
    IEnumerator<Wait> CompareSaves()
    {
        var load = Ask<SaveData>("state.load");
        yield return Wait.For(load);
        IsOnline = load.Answer is { Status: GameServerResponseStatus.Ok, data: not null };
        if (!IsOnline) yield break;

        var (copy, settings) = (load.Answer!.data!, ResourceManager.GetGeneralSettings());
        GameServerTimer.UpdateServerTS(copy.ts);
        (settings.serverDebugMode, settings.serverGodFingerMode, settings.serverLevelDesignMode) = (copy.debug, copy.qa, copy.ld);
        if (copy.state != null)
        {
            var choice = IsSaveNew ? ResolveResult.GetServerSaves : SavesConflictResolver.Decide(StorageController.Progress, copy.state.progressData, copy.Date);
            // Once the map stands, nothing changes behind the player's back.
            if (choice == null || (choice == ResolveResult.GetServerSaves && App.Scenes.Active == SceneNames.Map))
                yield return Wait.For(Run(AskPlayer(copy.state, answer => choice = answer)));
            if (choice == ResolveResult.GetServerSaves) Adopt(copy.state);
            StorageController.Progress.LastSaveDate = copy.Date;
        }
        StorageController.Progress.UpdateSyncValue();
        StorageController.Instance!.SaveAll();
        hasCompared = hasNews = true;
    }

    IEnumerator<Wait> TellNews()
    {
        yield return Wait.RealSeconds(SecondsBetweenSaves);
        yield return Wait.Until(() => hasNews || IsCheckDue() || IsAnotherUser);
        if (IsAnotherUser) yield break;
        if (IsCheckDue()) yield return Wait.For(Run(Check()));
        if (IsOnline && hasNews) yield return Wait.For(Run(SendSave()));

        bool IsCheckDue() => App.Clock.RealNow >= nextCheck || GameServerTimer.Status == GameServerTimerStatus.NotReliable;
    }

    IEnumerator<Wait> SendSave()
    {
        // By then all that belongs together has happened.
        yield return Wait.EndOfFrame;
        hasNews = false;
        var sending = Ask<SaveData>("state.save", new SaveRequest());
        yield return Wait.For(sending);

        var answer = sending.Answer!;
        if (answer is { Status: GameServerResponseStatus.Ok, data.Date: > 0 and var date })
        {
            failures = 0;
            GameServerTimer.UpdateServerTS(answer.data.ts);
            StorageController.Progress.LastSaveDate = date;
            yield break;
        }
        hasNews = true;
        if (answer.code == AnotherSaveCameBetween) yield return Wait.For(Run(CompareSaves()));
        else IsOnline = false;
    }

    IEnumerator<Wait> Check()
    {
        nextCheck = App.Clock.RealNow + SecondsBetweenChecks;
        var check = Ask<CheckData>("state.check");
        yield return Wait.For(check);
        IsOnline = check.Answer is { Status: GameServerResponseStatus.Ok, data: not null };
        if (!IsOnline) yield break;
        var news = check.Answer!.data!;
        GameServerTimer.UpdateServerTS(news.ts);
        MessagesCount = news.requests + news.gifts;
    }

    static void Adopt(SaveUserData save)
    {
        var storage = LocalStorage.Instance;
        storage.SaveUserProgress(save);
        // What was lost is back.
        storage.Loss = Loss.Nothing;
        StorageController.Instance!.ReadAll();
        GameController.Instance!.SoftReset();
        if (App.Scenes.Active == SceneNames.Map) SceneLoader.Instance!.Load(SceneNames.Map);
    }
}

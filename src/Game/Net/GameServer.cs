using System.Text.Json.Nodes;
using static System.FormattableString;

namespace Hopreel.Game.Net;

/// <summary>
/// Keeps the player's account, and on the game server a copy of his save. One routine does it all, one question after the
/// other, so no two logins, uploads or comparisons ever cross. Whatever goes wrong, it starts again with the login, each time a
/// little later. The game goes on meanwhile.
/// </summary>
public sealed partial class GameServer : SceneSingleton<GameServer>
{
    const int MostFailures = 10;
    const float SecondsBetweenSaves = 1, SecondsBetweenChecks = 300, SecondsBetweenTries = 5;

    static readonly PerRun<Func<string>?> startOwnServer = new(() => null);

    int failures;
    double nextCheck;
    VersionData? toldVersions;

    /// <summary>Starts the game server inside the program, if it brings one, and returns its address.</summary>
    public static Func<string>? StartOwnServer
    {
        get => startOwnServer.Value;
        set => startOwnServer.Value = value;
    }

    /// <summary>Raised after each login, once it is clear with which save the player goes on.</summary>
    public event Action? LoggedIn;

    /// <summary>The server has told what has come for the player in the meantime.</summary>
    public event Action<CheckData>? Checked;

    /// <summary>The server knows the player, and took what it was sent last.</summary>
    public bool IsOnline { get; private set; }

    /// <summary>How many calls for help and gifts wait for the player on the server, and which came last.</summary>
    public (int Count, int Newest) Messages { get; private set; }

    /// <summary>What is new in the talk of his clan since he last looked.</summary>
    public int ClanNews { get; set; }

    /// <summary>How often the server has called since its start, as others had something for the player.</summary>
    public int Rings { get; private set; }

    /// <summary>Only then can he be asked something.</summary>
    public bool IsPlayerOnMap { get; set; }

    /// <summary>The player was here before, but his save is gone: the server may still have it.</summary>
    public bool MayBringSave => IsSaveNew && LocalStorage.Instance.GetGameToken() is { Length: > 0 }
        && (HasAddress || (StartOwnServer != null && failures == 0));

    /// <summary>Another computer may have brought the player further, and the server has yet to say so.</summary>
    public bool MayKnowMore => !hasLooked && failures == 0 && ResourceManager.GetGeneralSettings().IsServerShared && LocalStorage.Instance.GetGameToken() is { Length: > 0 };

    static bool HasAddress => ResourceManager.GetGeneralSettings().GetBaseURL() != "";

    static bool HasServer => HasAddress || StartOwnServer != null;

    /// <summary>Has the server forget the player. Null when there is none.</summary>
    public GameServerRequest<object>? RemoveData() =>
        HasServer ? Ask<object>("data.remove", new JsonObject { ["deviceid"] = AppUtils.GetDeviceId(), ["facebookid"] = user?.Id ?? "" }) : null;

    /// <summary>Asks what is new in so many seconds, if not before.</summary>
    public void DelayedCheck(float seconds) => nextCheck = Math.Min(nextCheck, App.Clock.RealNow + seconds);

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
        App.Touches.Began += _ => NotePlayer();
        App.Keyboard.Used += NotePlayer;
        Run(StayInTouch());
        Run(Listen());
    }

    IEnumerator<Wait> StayInTouch()
    {
        if (!HasServer) yield break;
        // What proves this computer is kept before a server hears of it.
        LocalStorage.Instance.GetComputerSecret();
        yield return Wait.Frame;
        // Nobody else writes to the program's own server, so it can wait until the player has come in: unless the save is gone, or a newcomer
        // reads what he agrees to, in a language that may come from there.
        yield return Wait.Until(() => HasAddress || MayBringSave || IsPlayerOnMap || isAwaited || !Terms.AreAccepted);
        while (true)
        {
            isAwaited = false;
            if (!HasAddress) yield return Wait.For(Run(StartServer(StartOwnServer!)));
            // Who was here before has agreed then. Of others the server hears nothing yet.
            yield return Wait.Until(() => Terms.AreAccepted || MayBringSave);
            Run(CheckVersion());
            if (StorageController.User.country == "") Run(AskWhereabouts());
            begun++;
            yield return Wait.For(Run(LogIn()));
            if (IsOnline) yield return Wait.For(Run(CompareSaves()));
            ended++;
            if (IsOnline) LoggedIn.Raise();
            while (IsOnline && !IsAnotherUser) yield return Wait.For(Run(TellNews()));
            if (IsOnline) continue;
            GameServerTimer.UpdateServerTS(0);
            failures = Math.Min(failures + 1, MostFailures);
            double next = App.Clock.RealNow + failures * failures;
            yield return Wait.Until(() => isAwaited || App.Clock.RealNow >= next);
        }
    }

    // Between two checks, what others send comes at once. Nobody else reaches the program's own server.
    IEnumerator<Wait> Listen()
    {
        while (true)
        {
            yield return Wait.Until(() => IsOnline && ResourceManager.GetGeneralSettings().IsServerShared);
            var waiting = Say<BellData>("state.wait", new JsonObject { ["heard"] = Rings });
            yield return Wait.For(waiting);
            if (waiting.Result is not { } bell) yield return Wait.RealSeconds(SecondsBetweenTries);
            else if (bell.rings != Rings) (Rings, nextCheck) = (bell.rings, 0);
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

    IEnumerator<Wait> TellNews()
    {
        yield return Wait.RealSeconds(SecondsBetweenSaves);
        yield return Wait.Until(() => hasNews || IsCheckDue() || IsAnotherUser || !IsOnline);
        if (IsAnotherUser || !IsOnline) yield break;
        if (IsCheckDue()) yield return Wait.For(Run(Check()));
        if (IsOnline && hasNews) yield return Wait.For(Run(SendSave()));

        bool IsCheckDue() => App.Clock.RealNow >= nextCheck || GameServerTimer.Status == GameServerTimerStatus.NotReliable;
    }

    IEnumerator<Wait> Check()
    {
        double asked = App.Clock.RealNow;
        nextCheck = asked + SecondsBetweenChecks;
        var check = Say<CheckData>("state.check");
        yield return Wait.For(check);
        IsOnline = check.Answer is { Status: GameServerResponseStatus.Ok, data: not null };
        if (!IsOnline) yield break;
        var news = check.Answer!.data!;
        GameServerTimer.UpdateServerTS(news.ts);
        (Messages, ClanNews) = ((news.requests + news.gifts, news.newest), news.clan);
        if (!IsBehind) Checked.Raise(news);
        else if (asked - touched < Absence) yield return Wait.For(Run(CompareSaves()));
    }
}

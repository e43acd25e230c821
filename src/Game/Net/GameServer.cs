using System.Net;
using System.Text.Json.Nodes;

namespace Hopreel.Game.Net;

// The routine StayConnected goes through these states, one at a time, so logins, uploads and comparisons of saves never overlap:
//
//     State        What the game does                                              Next state
//     waiting      starts the built-in server when it is needed, and waits until   logging in
//                  the player has accepted the terms
//     logging in   LogIn: gets a session for the player                            comparing
//     comparing    CompareSaves: finds out whether the player continues with       connected
//                  the local save or the server's copy, and asks them if unclear
//     connected    Synchronise: uploads changes, and checks for news               comparing, if another computer has uploaded a save
//                                                                                  logging in, if the player has signed in
//     offline      waits 1 to 100 seconds, or until something needs the server     logging in
//
// LogIn sets IsOnline to true, so it is true while comparing and connected. A step that fails sets it to false. The next state is then "offline".
//
// Logging in is not signing in: the player signs in, with a name in the social network. The game logs in to the game server by itself, also without a name.
//
//     GameServer.cs                 the states, and the checks for news
//     GameServer.Login.cs           logging in
//     GameServer.SignIn.cs          signing in and out: whose game is open on this computer
//     GameServer.Saves.cs           uploads, and the comparison of the two saves
//     GameServer.OtherComputer.cs   what happens if the player continues on another computer while this game is left running
//     GameServer.Requests.cs        requests of the features

/// <summary>Keeps the player logged in at the game server, and keeps a copy of their save there. The player can also play without a connection.</summary>
public sealed partial class GameServer : SceneSingleton<GameServer>
{
    const int MaxCountedFailures = 10;
    const float SecondsBetweenSaves = 1,
        SecondsBetweenChecks = 300,
        SecondsBetweenTries = 5;

    static readonly PerRun<Func<string>?> startOwnServer = new(() => null);

    /// <summary>How often the connection has failed since the last accepted upload. The next login waits longer after each failure.</summary>
    int failures;

    /// <summary>When the next check for news is due, as in <see cref="Clock.RealNow"/>. 0 means at once.</summary>
    double nextCheck;

    VersionData? announcedVersions;

    /// <summary>Starts the game server that is built into the program, and returns its address. Null if the program has none.</summary>
    public static Func<string>? StartOwnServer
    {
        get => startOwnServer.Value;
        set => startOwnServer.Value = value;
    }

    /// <summary>Raised after each login, once it is clear which save the player continues with.</summary>
    public event Action? LoggedIn;

    /// <summary>Raised when a check has shown what is new for the player on the server, unless they have continued on another computer.</summary>
    public event Action<CheckData>? NewsReceived;

    /// <summary>Whether the player is logged in, and nothing has failed since. Also true while it is not clear yet which save they continue with.</summary>
    public bool IsOnline { get; private set; }

    /// <summary>Number of requests for help and gifts that wait for the player on the server, and the id of the newest.</summary>
    public (int Count, int Newest) Messages { get; private set; }

    /// <summary>Number of messages in the clan chat that concern the player and that they have not seen yet.</summary>
    public int NewClanMessageCount { get; set; }

    /// <summary>How many times the server has notified the player about something from others, since the server was started.</summary>
    public int NotificationCount { get; private set; }

    /// <summary>Whether the player has entered the map. Before that, the game cannot ask them anything.</summary>
    public bool IsPlayerOnMap { get; set; }

    /// <summary>Whether the server's address is known. The built-in server has one once it has started.</summary>
    static bool HasAddress => ResourceManager.GetGeneralSettings().GetBaseURL() != "";

    static bool HasServer => HasAddress || StartOwnServer != null;

    /// <summary>Makes the next check for news happen within this many seconds.</summary>
    public void DelayedCheck(float seconds) => nextCheck = Math.Min(nextCheck, App.Clock.RealNow + seconds);

    protected override void OnStart()
    {
        StorageController.Instance.Saved += () => hasUnsentChanges = true;
        App.Touches.Began += _ => RecordInput();
        App.Keyboard.InputReceived += RecordInput;
        App.VisibilityChanged += isVisible =>
        {
            if (isVisible)
            {
                RecordInput();
                // Does not wait for the next attempt, because the server may be reachable again.
                isLoginWanted |= !IsOnline;
            }
            else
                SendLastChanges();
        };
        App.Quitting += SendLastChanges;
        Run(StayConnected());
        Run(WaitForNotifications());
    }

    IEnumerator<Wait> StayConnected()
    {
        if (!HasServer)
            yield break;
        // The secret that identifies this computer must be stored before a server learns it.
        LocalStorage.Instance.GetComputerSecret();
        yield return Wait.Frame;
        // No other computer writes to the built-in server, so the connection can wait until the player is on the map. It is needed
        // earlier if the save is gone, or if a new player reads the terms, perhaps in a language that comes from the server.
        yield return Wait.Until(() => HasAddress || CanRestoreSave || IsPlayerOnMap || isLoginWanted || !Terms.AreAccepted);
        while (true)
        {
            isLoginWanted = false;
            if (!HasAddress)
                yield return Wait.For(Run(StartServer(StartOwnServer!)));
            // A player whose save is gone has accepted the terms before. For all others, the server learns nothing until they accept.
            yield return Wait.Until(() => (Terms.AreAccepted || CanRestoreSave) && !isRemoved);
            Run(CheckVersion());
            if (StorageController.User.country == "")
                Run(AskLocation());
            loginsBegun++;
            yield return Wait.For(Run(LogIn()));
            if (IsOnline)
                yield return Wait.For(Run(CompareSaves()));
            loginsEnded++;
            if (IsOnline)
                LoggedIn.Raise();
            while (IsOnline && !HasUserChanged)
                yield return Wait.For(Run(Synchronise()));
            // The player has signed in, so the game logs in again at once, with their name.
            if (IsOnline)
                continue;
            GameServerTimer.UpdateServerTS(0);
            failures = Math.Min(failures + 1, MaxCountedFailures);
            double next = App.Clock.RealNow + failures * failures;
            yield return Wait.Until(() => isLoginWanted || App.Clock.RealNow >= next);
        }
    }

    IEnumerator<Wait> Synchronise()
    {
        yield return Wait.RealSeconds(SecondsBetweenSaves);
        yield return Wait.Until(() => hasUnsentChanges || IsCheckDue() || HasUserChanged || !IsOnline);
        if (HasUserChanged || !IsOnline)
            yield break;
        if (IsCheckDue())
            yield return Wait.For(Run(Check()));
        if (IsOnline && hasUnsentChanges)
            yield return Wait.For(Run(SendSave()));

        bool IsCheckDue() => App.Clock.RealNow >= nextCheck || GameServerTimer.Status == GameServerTimerStatus.NotReliable;
    }

    IEnumerator<Wait> Check()
    {
        int asked = App.Clock.UtcSeconds;
        nextCheck = App.Clock.RealNow + SecondsBetweenChecks;
        var check = SendNow<CheckData>("state.check");
        yield return Wait.For(check);
        IsOnline = check.Answer is { Status: GameServerResponseStatus.Ok, data: not null };
        if (!IsOnline)
            yield break;
        var news = check.Answer!.data!;
        GameServerTimer.UpdateServerTS(news.ts, check.SentAt);
        (Messages, NewClanMessageCount) = ((news.requests + news.gifts, news.newest), news.clan);
        // The server has lost its latest copy of the save, for example because its operator has restored a backup. It gets the copy back even if nobody plays on
        // here: otherwise, what the player has collected in a tournament since then would not count.
        hasUnsentChanges |= news.saved < StorageController.Progress.LastSaveDate;
        if (!IsContinuedElsewhere)
            NewsReceived.Raise(news);
        // If the player is away, the newer save can wait until they return to this computer.
        else if (asked - lastInput < AbsenceSeconds)
            yield return Wait.For(Run(CompareSaves()));
    }

    // Waits for notifications, so that the player sees at once what others send, not only after the next check. This is not needed with the built-in server,
    // which has no other real players.
    IEnumerator<Wait> WaitForNotifications()
    {
        while (true)
        {
            yield return Wait.Until(() => IsOnline && ResourceManager.GetGeneralSettings().IsServerShared);
            var waiting = SendNow<NotificationData>("state.wait", new JsonObject { ["heard"] = NotificationCount });
            yield return Wait.For(waiting);
            // Not every server sends notifications. There, the checks for news must do.
            if (waiting.Answer is { code: (int)HttpStatusCode.NotFound })
                yield return Wait.RealSeconds(SecondsBetweenChecks);
            else if (waiting.Result is not { } notification)
                yield return Wait.RealSeconds(SecondsBetweenTries);
            else if (notification.rings != NotificationCount || IsNewerSaveWhileAway(notification.saved))
                (NotificationCount, nextCheck) = (notification.rings, 0);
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
        ResourceManager.GetGeneralSettings().ownServerAddress = starting.Result;
    }

    // Checks for a newer build with every login, because the game may run for days. The player is told about each version only once per run.
    IEnumerator<Wait> CheckVersion()
    {
        var versions = GameServerAPI.Get<VersionData>("versions");
        yield return Wait.For(versions);
        int build = ResourceManager.GetGeneralSettings().GetBuildNumber();
        if (build == 0 || versions.Answer!.data is not { } known || known == announcedVersions)
            yield break;
        announcedVersions = known;
        if (build < known.androidLeast)
            UIUpdatePopup.Tell(UIUpdatePopup.UpdateType.HardUpdate);
        else if (build < known.android)
        {
            yield return Wait.Until(() => IsPlayerOnMap);
            UIUpdatePopup.Tell(UIUpdatePopup.UpdateType.SoftUpdate);
        }
    }

    static IEnumerator<Wait> AskLocation()
    {
        var ip = GameServerAPI.Post<object>("ip", new JsonObject { ["ip"] = AppUtils.IPManager.GetLocalIPAddress() });
        yield return Wait.For(ip);
        if (ip.Answer is { Status: GameServerResponseStatus.Ok, country: not "" } place)
            (StorageController.User.city, StorageController.User.country) = (place.city, place.country);
    }
}

namespace Hopreel.Common.Core.Foundation;

public enum GameServerTimerStatus { NotConnected, Reliable, NotReliable }

/// <summary>
/// The time that days are counted by. It is the game server's, which nobody here can turn. Without one it is this computer's, put right by
/// as much as it was wrong the last time. It never goes back behind a moment that was counted already: it then stands still, until the
/// clock is there again or has come to its own next day, which shows that it means it.
/// </summary>
public static class GameServerTimer
{
    /// <summary>Seconds by which clocks may differ, and by which this one may move on its own.</summary>
    const int MAX_SERVER_TIME_SPAN = 40;

    const string AheadKey = "Userconf.ServerAhead";

    /// <summary>What this computer's clock said at the begin of the run, as seen when the server last told the time.</summary>
    static readonly PerRun<double?> begin = new(() => null);

    static readonly PerRun<bool> hasAnswered = new(() => false);

    /// <summary>Not reliable: this computer's clock was turned, or it slept. The server should be asked again.</summary>
    public static GameServerTimerStatus Status =>
        begin.Value == null ? GameServerTimerStatus.NotConnected : Turned == 0 ? GameServerTimerStatus.Reliable : GameServerTimerStatus.NotReliable;

    /// <summary>The server has told its time, or there is none to wait for. Until then no day begins.</summary>
    public static bool IsKnown => hasAnswered.Value || !ResourceManager.GetGeneralSettings().IsServerShared;

    static double Begin => App.Clock.UtcMilliseconds / 1000.0 - App.Clock.RealNow;

    static int Turned => Begin - begin.Value is { } seconds && Math.Abs(seconds) > MAX_SERVER_TIME_SPAN ? (int)seconds : 0;

    static int Now => DateTimeUtils.GetCurrentTime() + Preferences.GetInt(AheadKey) - Turned;

    public static int GetServerTime()
    {
        int latest = StorageController.HasSave ? StorageController.Progress.LatestTime : 0;
        return IsKnown || latest == 0 ? Math.Max(Now, latest) : latest;
    }

    /// <summary>The server has told its time, or nothing, which is 0. Times that cannot be counted with are nothing, too.</summary>
    public static void UpdateServerTS(long milliseconds)
    {
        long time = milliseconds / 1000;
        // Time zones and the next midnight need a day's room.
        bool isTime = time is > DateTimeUtils.SECONDS_IN_DAY and < int.MaxValue - DateTimeUtils.SECONDS_IN_DAY;
        hasAnswered.Value = true;
        begin.Value = isTime ? Begin : null;
        if (!isTime) return;
        int ahead = (int)time - DateTimeUtils.GetCurrentTime();
        if (Math.Abs(ahead) <= MAX_SERVER_TIME_SPAN) ahead = 0;
        if (Math.Abs(ahead - Preferences.GetInt(AheadKey)) > 1) Preferences.SetInt(AheadKey, ahead);
    }

    /// <summary>Notes in the save how far time has come.</summary>
    internal static void Keep(ProgressData progress)
    {
        if (!IsKnown) return;
        int now = Now, day = now / DateTimeUtils.SECONDS_IN_DAY;
        bool isBehind = now < progress.LatestTime && (progress.DayBehind == 0 || day <= progress.DayBehind);
        if (isBehind) progress.DayBehind = day;
        else (progress.LatestTime, progress.DayBehind) = (now, 0);
    }
}

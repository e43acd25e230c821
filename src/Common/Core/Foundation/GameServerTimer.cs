namespace Hopreel.Common.Core.Foundation;

public enum GameServerTimerStatus
{
    NotConnected,
    Reliable,
    NotReliable,
}

/// <summary>
/// Provides the time that decides when a new day begins. This is the game server's time, because a player can change this computer's clock. If the server's
/// time is not known, this computer's time is used, corrected by the last known difference between the two clocks.
/// <para>If this computer's clock is set back while the server's time is not known, the provided time stands still. It follows the clock again when the clock
/// has caught up, or from the clock's next midnight (UTC) on, because a clock that has run until midnight is taken to be right.</para>
/// </summary>
public static class GameServerTimer
{
    /// <summary>
    /// The largest difference between this computer's clock and the server's that the game ignores, in seconds. The game also ignores changes of this
    /// computer's clock up to this size.
    /// </summary>
    const int MAX_SERVER_TIME_SPAN = 40;

    const string AheadKey = "Userconf.ServerAhead";

    /// <summary>
    /// The value of <see cref="RunStart"/> when the server last sent its time. If <see cref="RunStart"/> is different now, this computer's clock was changed
    /// or the computer slept. Null if the server's time is not known.
    /// </summary>
    static readonly PerRun<double?> runStartAtSync = new(() => null);

    /// <summary>Whether the server has been asked for its time in this run, with or without success.</summary>
    static readonly PerRun<bool> hasAskedServer = new(() => false);

    /// <summary>
    /// Whether the server's time is known. It is not reliable if this computer's clock was changed, or the computer slept, since the server last sent its
    /// time. The caller must then ask the server again.
    /// </summary>
    public static GameServerTimerStatus Status =>
        runStartAtSync.Value == null ? GameServerTimerStatus.NotConnected
        : ClockChangeSeconds == 0 ? GameServerTimerStatus.Reliable
        : GameServerTimerStatus.NotReliable;

    /// <summary>
    /// Whether a new day may begin. If the game uses a server outside this program, the game must first have asked that server for its time, with or without
    /// success.
    /// </summary>
    public static bool CanStartNewDay => hasAskedServer.Value || !ResourceManager.GetGeneralSettings().IsServerShared;

    /// <summary>The Unix time at which this run began, calculated from this computer's present clock. So it changes when the clock is changed.</summary>
    static double RunStart => App.Clock.UtcMilliseconds / 1000.0 - App.Clock.RealNow;

    /// <summary>
    /// By how many seconds this computer's clock was changed since the server last sent its time. 0 for a small change, or if the server's time is not known.
    /// </summary>
    static int ClockChangeSeconds => RunStart - runStartAtSync.Value is { } seconds && Math.Abs(seconds) > MAX_SERVER_TIME_SPAN ? (int)seconds : 0;

    static int Now => DateTimeUtils.GetCurrentTime() + Preferences.GetInt(AheadKey) - ClockChangeSeconds;

    public static int GetServerTime()
    {
        int latest = StorageController.HasSave ? StorageController.Progress.LatestTime : 0;
        return CanStartNewDay || latest == 0 ? Math.Max(Now, latest) : latest;
    }

    /// <summary>
    /// Stores the server's time, which is a Unix time in milliseconds. Pass 0 if the server could not be asked. Impossible times are treated like 0.
    /// </summary>
    /// <param name="askedAt">
    /// When the server was asked, as Unix time in milliseconds by this computer's clock. If that is long ago, the answer has waited while the game was minimised
    /// or the computer slept. Its time is then ignored, because it is outdated.
    /// </param>
    public static void UpdateServerTS(long milliseconds, long? askedAt = null)
    {
        if (askedAt is { } asked && Math.Abs(App.Clock.UtcMilliseconds - asked) > MAX_SERVER_TIME_SPAN * 1000)
            return;
        long time = milliseconds / 1000;
        // Leaves a margin of one day, so that adding a UTC offset or a day cannot overflow.
        bool isTime = time is > DateTimeUtils.SECONDS_IN_DAY and < int.MaxValue - DateTimeUtils.SECONDS_IN_DAY;
        hasAskedServer.Value = true;
        runStartAtSync.Value = isTime ? RunStart : null;
        if (!isTime)
            return;
        int ahead = (int)time - DateTimeUtils.GetCurrentTime();
        if (Math.Abs(ahead) <= MAX_SERVER_TIME_SPAN)
            ahead = 0;
        if (Math.Abs(ahead - Preferences.GetInt(AheadKey)) > 1)
            Preferences.SetInt(AheadKey, ahead);
    }

    /// <summary>Records the present time in the save, so that <see cref="GetServerTime"/> does not go back if the clock is set back.</summary>
    internal static void RecordLatestTime(ProgressData progress)
    {
        if (!CanStartNewDay)
            return;
        int now = Now,
            day = now / DateTimeUtils.SECONDS_IN_DAY;
        bool isBehind = now < progress.LatestTime && (progress.DayBehind == 0 || day <= progress.DayBehind);
        if (isBehind)
            progress.DayBehind = day;
        else
            (progress.LatestTime, progress.DayBehind) = (now, 0);
    }
}

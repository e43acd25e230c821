namespace Hopreel.Common.Core.Foundation;

public enum GameServerTimerStatus
{
    NotConnected,
    Reliable,
    NotReliable,
}

/// <summary>
/// The time by which days are counted. It is the game server's time, because a player can change this computer's clock. If the server's time is not
/// known, it is this computer's time, corrected by its last known difference from the server's.
/// <para>If the clock goes back, the counted time stands still instead. It follows the clock again when the clock has caught up, or when the clock has
/// reached its own next day (UTC): a clock that has run until then is taken to be right.</para>
/// </summary>
public static class GameServerTimer
{
    /// <summary>In seconds. Smaller differences between the two clocks, and smaller changes of this computer's clock, are ignored.</summary>
    const int MAX_SERVER_TIME_SPAN = 40;

    const string AheadKey = "Userconf.ServerAhead";

    /// <summary>
    /// <see cref="RunStart"/> as it was when the server last told its time. A different value now means that this computer's clock was changed, or that the
    /// computer slept. Null if the server's time is not known.
    /// </summary>
    static readonly PerRun<double?> runStartAtSync = new(() => null);

    /// <summary>Whether the server has been asked for its time in this run, with or without success.</summary>
    static readonly PerRun<bool> hasAskedServer = new(() => false);

    /// <summary>Not reliable if this computer's clock was changed, or the computer slept, since the server last told its time: ask the server again.</summary>
    public static GameServerTimerStatus Status =>
        runStartAtSync.Value == null ? GameServerTimerStatus.NotConnected
        : ClockChangeSeconds == 0 ? GameServerTimerStatus.Reliable
        : GameServerTimerStatus.NotReliable;

    /// <summary>
    /// Whether days may be counted: the server has been asked for its time, or the game uses no server that other computers can reach. Until then no new
    /// day begins.
    /// </summary>
    public static bool CanCountDays => hasAskedServer.Value || !ResourceManager.GetGeneralSettings().IsServerShared;

    /// <summary>When this run began, in seconds since 1970, calculated from this computer's present clock.</summary>
    static double RunStart => App.Clock.UtcMilliseconds / 1000.0 - App.Clock.RealNow;

    /// <summary>By how many seconds this computer's clock was changed since the server last told its time. 0 for a small change.</summary>
    static int ClockChangeSeconds => RunStart - runStartAtSync.Value is { } seconds && Math.Abs(seconds) > MAX_SERVER_TIME_SPAN ? (int)seconds : 0;

    static int Now => DateTimeUtils.GetCurrentTime() + Preferences.GetInt(AheadKey) - ClockChangeSeconds;

    public static int GetServerTime()
    {
        int latest = StorageController.HasSave ? StorageController.Progress.LatestTime : 0;
        return CanCountDays || latest == 0 ? Math.Max(Now, latest) : latest;
    }

    /// <summary>
    /// Takes over the server's time, in milliseconds since 1970. Pass 0 if the server could not be asked. Impossible times are treated like 0.
    /// </summary>
    public static void UpdateServerTS(long milliseconds)
    {
        long time = milliseconds / 1000;
        // A margin of one day, so that adding a time zone or a day cannot overflow.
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

    /// <summary>Records the latest counted time in the save, so that the time cannot go back.</summary>
    internal static void RecordLatestTime(ProgressData progress)
    {
        if (!CanCountDays)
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

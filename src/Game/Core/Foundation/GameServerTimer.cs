namespace Hopreel.Game.Core.Foundation;

public enum GameServerTimerStatus { NotConnected, Reliable, NotReliable }

/// <summary>
/// The time by the game server's clock, which nobody here can turn: days are counted by it. Until the server has told it, this
/// computer's clock counts, put right by as much as it was wrong the last time.
/// </summary>
public static class GameServerTimer
{
    /// <summary>Seconds by which clocks may differ, and by which this one may move on its own.</summary>
    const int MAX_SERVER_TIME_SPAN = 40;

    const string AheadKey = "Userconf.ServerAhead";

    /// <summary>What this computer's clock said at the begin of the run, as seen when the server last told the time.</summary>
    static readonly PerRun<double?> begin = new(() => null);

    /// <summary>Not reliable: this computer's clock was turned, or it slept. The server should be asked again.</summary>
    public static GameServerTimerStatus Status =>
        begin.Value == null ? GameServerTimerStatus.NotConnected : Turned == 0 ? GameServerTimerStatus.Reliable : GameServerTimerStatus.NotReliable;

    static double Begin => App.Clock.UtcMilliseconds / 1000.0 - App.Clock.RealNow;

    static int Turned => Begin - begin.Value is { } seconds && Math.Abs(seconds) > MAX_SERVER_TIME_SPAN ? (int)seconds : 0;

    public static int GetServerTime() => DateTimeUtils.GetCurrentTime() + Preferences.GetInt(AheadKey) - Turned;

    /// <summary>The server has told its time, or nothing, which is 0. Times that cannot be counted with are nothing, too.</summary>
    public static void UpdateServerTS(long milliseconds)
    {
        long time = milliseconds / 1000;
        // Time zones and the next midnight need a day's room.
        bool isKnown = time is > DateTimeUtils.SECONDS_IN_DAY and < int.MaxValue - DateTimeUtils.SECONDS_IN_DAY;
        begin.Value = isKnown ? Begin : null;
        if (!isKnown) return;
        int ahead = (int)time - DateTimeUtils.GetCurrentTime();
        if (Math.Abs(ahead) <= MAX_SERVER_TIME_SPAN) ahead = 0;
        if (Math.Abs(ahead - Preferences.GetInt(AheadKey)) > 1) Preferences.SetInt(AheadKey, ahead);
    }
}

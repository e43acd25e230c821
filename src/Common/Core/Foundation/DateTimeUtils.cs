namespace Hopreel.Common.Core.Foundation;

/// <summary>
/// Unix times, in whole seconds unless a name says otherwise, and the first and last moments of days, weeks and months. Today's date follows the game
/// server's clock if its time is known (<see cref="GameServerTimer"/>). Durations, such as that of a timed effect, follow this computer's clock.
/// Members with "Local" in their name return local time: the Unix time plus the player's offset from UTC.
/// </summary>
public static class DateTimeUtils
{
    public const int SECONDS_IN_DAY = 86400;

    const int SECONDS_IN_WEEK = 7 * SECONDS_IN_DAY,
        SECONDS_IN_MONTH = 31 * SECONDS_IN_DAY,
        SECONDS_IN_MINUTE = 60;

    public static int GetCurrentTime() => App.Clock.UtcSeconds;

    public static long GetCurrentTimeInMs() => App.Clock.UtcMilliseconds;

    public static int GetCurrentDate0HourTimeUtc() => StartOfDay(GameServerTimer.GetServerTime());

    /// <summary>The next midnight, UTC.</summary>
    public static int GetCurrentDate24HourTimeUtc() => GetCurrentDate0HourTimeUtc() + SECONDS_IN_DAY;

    public static int GetCurrentLocalTime() => GameServerTimer.GetServerTime() + (int)App.Clock.WallClock.Offset.TotalSeconds;

    public static int GetCurrentLocalDate0HourTimeUtc() => StartOfDay(GetCurrentLocalTime());

    public static int GetCurrentLocalDate24HourTimeUtc() => GetCurrentLocalDate0HourTimeUtc() + SECONDS_IN_DAY;

    /// <summary>
    /// If a new day has begun in the player's local time, stores that day in <paramref name="day"/>, saves the game and returns true. The save is written
    /// at the start of the next frame, so it includes everything that the caller changes in this frame.
    /// </summary>
    public static bool TryStartNewDay(ref int day) => TryStartNewPeriod(ref day, GetCurrentLocalDate0HourTimeUtc(), SECONDS_IN_DAY);

    /// <summary>Like <see cref="TryStartNewDay(ref int)"/>, but for weeks in UTC. <paramref name="end"/> is the stored end of the week.</summary>
    public static bool TryStartNewWeek(ref int end) => TryStartNewPeriod(ref end, GetCurrentWeekEndingTime(), SECONDS_IN_WEEK);

    /// <summary>Like <see cref="TryStartNewDay(ref int)"/>, but for months in UTC. <paramref name="end"/> is the stored end of the month.</summary>
    public static bool TryStartNewMonth(ref int end) => TryStartNewPeriod(ref end, GetNextMonthStartingTime(), SECONDS_IN_MONTH);

    /// <summary>
    /// Whether a stored day is today, in the player's local time. Also true for tomorrow, because the day may have been stored in a time zone further east.
    /// </summary>
    public static bool IsToday(int day) => IsCurrent(day, GetCurrentLocalDate0HourTimeUtc(), SECONDS_IN_DAY);

    /// <summary>The next Sunday, 00:00 UTC. If today is a Sunday, the one a week later.</summary>
    public static int GetCurrentWeekEndingTime() => GetCurrentDate24HourTimeUtc() + (6 - (int)Today.DayOfWeek) * SECONDS_IN_DAY;

    /// <summary>The first day of this month, 00:00 UTC.</summary>
    public static int GetCurrentMonthStartingTime() => GetCurrentDate24HourTimeUtc() - Today.Day * SECONDS_IN_DAY;

    /// <summary>The last day of this month, 00:00 UTC.</summary>
    public static int GetCurrentMonthEndingTime() => LastDayOfMonth(GameServerTimer.GetServerTime());

    /// <summary>The first day of the next month, 00:00 UTC.</summary>
    public static int GetNextMonthStartingTime() => GetCurrentMonthEndingTime() + SECONDS_IN_DAY;

    public static DateTime UnixTimeToDateTime(int time) => DateTime.UnixEpoch.AddSeconds(time);

    public static int DateTimeToUnixTime(DateTime time) => (int)(time.Ticks / TimeSpan.TicksPerSecond - DateTime.UnixEpoch.Ticks / TimeSpan.TicksPerSecond);

    /// <summary>Whether a Unix time in milliseconds is in this month or a later one.</summary>
    public static bool IsValidThisMonthMills(long milliseconds) => LastDayOfMonth((int)(milliseconds / 1000)) >= GetCurrentMonthEndingTime();

    /// <summary>The time of day by the player's local clock, for greetings.</summary>
    public static TimeOfDay GetTimeOfDay() =>
        App.Clock.LocalTime.Hour switch
        {
            < 6 => TimeOfDay.Night,
            < 12 => TimeOfDay.Morning,
            < 18 => TimeOfDay.Day,
            _ => TimeOfDay.Evening,
        };

    /// <summary>Formats a countdown: in days, rounded up, or as "hh:mm:ss" if less than a day is left.</summary>
    public static string GetTimeFormatDayHourMinute(int seconds)
    {
        // Rounds up to whole days, but ignores less than a minute beyond a whole day, because this clock may be slightly behind the server's.
        int days = (seconds - SECONDS_IN_MINUTE) / SECONDS_IN_DAY + 1;
        return seconds >= SECONDS_IN_DAY ? Language.GetPluralized("Countdown.days", days) : TimeSpan.FromSeconds(Math.Max(seconds, 0)).ToString(@"hh\:mm\:ss");
    }

    static DateTime Today => UnixTimeToDateTime(GameServerTimer.GetServerTime());

    static bool TryStartNewPeriod(ref int time, int now, int length)
    {
        if (IsCurrent(time, now, length))
            return false;
        time = now;
        if (StorageController.HasSave)
            StorageController.Instance.SaveAll();
        return true;
    }

    // Accepts a stored time that is up to one period ahead, because it may come from a time zone further east or from a clock that ran slightly ahead.
    static bool IsCurrent(int time, int now, int length) => time >= now && time <= now + length;

    static int StartOfDay(int time) => time / SECONDS_IN_DAY * SECONDS_IN_DAY;

    static int LastDayOfMonth(int time)
    {
        var date = UnixTimeToDateTime(time);
        return StartOfDay(time) + (DateTime.DaysInMonth(date.Year, date.Month) - date.Day) * SECONDS_IN_DAY;
    }
}

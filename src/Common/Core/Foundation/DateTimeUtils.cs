namespace Hopreel.Common.Core.Foundation;

/// <summary>
/// Times as whole seconds since 1970, UTC, and the bounds of days, weeks and months in them. Days go by the game server's clock,
/// as far as it is known, and what lasts for a time by this computer's.
/// What has Local in its name counts the player's wall clock as if it were UTC.
/// </summary>
public static class DateTimeUtils
{
    public const int SECONDS_IN_DAY = 86400;

    const int SECONDS_IN_WEEK = 7 * SECONDS_IN_DAY, SECONDS_IN_MONTH = 31 * SECONDS_IN_DAY, SECONDS_IN_MINUTE = 60;

    public static int GetCurrentTime() => App.Clock.UtcSeconds;

    public static long GetCurrentTimeInMs() => App.Clock.UtcMilliseconds;

    public static int GetCurrentDate0HourTimeUtc() => StartOfDay(GameServerTimer.GetServerTime());

    /// <summary>The next midnight, UTC.</summary>
    public static int GetCurrentDate24HourTimeUtc() => GetCurrentDate0HourTimeUtc() + SECONDS_IN_DAY;

    public static int GetCurrentLocalTime() => GameServerTimer.GetServerTime() + (int)App.Clock.WallClock.Offset.TotalSeconds;

    public static int GetCurrentLocalDate0HourTimeUtc() => StartOfDay(GetCurrentLocalTime());

    public static int GetCurrentLocalDate24HourTimeUtc() => GetCurrentLocalDate0HourTimeUtc() + SECONDS_IN_DAY;

    /// <summary>
    /// Moves a day of the player's calendar on to today, and says whether another one has come. That is saved, with all that the caller does in
    /// the same frame.
    /// </summary>
    public static bool MoveOn(ref int day) => MoveOn(ref day, GetCurrentLocalDate0HourTimeUtc(), SECONDS_IN_DAY);

    /// <summary>The same with the end of a week.</summary>
    public static bool MoveOnWeek(ref int end) => MoveOn(ref end, GetCurrentWeekEndingTime(), SECONDS_IN_WEEK);

    /// <summary>The same with the end of a month.</summary>
    public static bool MoveOnMonth(ref int end) => MoveOn(ref end, GetNextMonthStartingTime(), SECONDS_IN_MONTH);

    /// <summary>Whether a day of the player's calendar has not ended yet.</summary>
    public static bool IsToday(int day) => IsNow(day, GetCurrentLocalDate0HourTimeUtc(), SECONDS_IN_DAY);

    /// <summary>The coming Sunday, 00:00 UTC; on a Sunday the one after.</summary>
    public static int GetCurrentWeekEndingTime() => GetCurrentDate24HourTimeUtc() + (6 - (int)Today.DayOfWeek) * SECONDS_IN_DAY;

    /// <summary>00:00 UTC of the first day.</summary>
    public static int GetCurrentMonthStartingTime() => GetCurrentDate24HourTimeUtc() - Today.Day * SECONDS_IN_DAY;

    /// <summary>00:00 UTC of the last day.</summary>
    public static int GetCurrentMonthEndingTime() => LastDayOfMonth(GameServerTimer.GetServerTime());

    /// <summary>00:00 UTC of the next month's first day.</summary>
    public static int GetNextMonthStartingTime() => GetCurrentMonthEndingTime() + SECONDS_IN_DAY;

    public static DateTime UnixTimeToDateTime(int time) => DateTime.UnixEpoch.AddSeconds(time);

    public static int DateTimeToUnixTime(DateTime time) => (int)(time.Ticks / TimeSpan.TicksPerSecond - DateTime.UnixEpoch.Ticks / TimeSpan.TicksPerSecond);

    /// <summary>Whether a time in milliseconds falls into this month or a later one.</summary>
    public static bool IsValidThisMonthMills(long milliseconds) => LastDayOfMonth((int)(milliseconds / 1000)) >= GetCurrentMonthEndingTime();

    /// <summary>What a polite person would say by the player's clock.</summary>
    public static TimeOfDay GetTimeOfDay() => App.Clock.Local.Hour switch { < 6 => TimeOfDay.Night, < 12 => TimeOfDay.Morning, < 18 => TimeOfDay.Day, _ => TimeOfDay.Evening };

    /// <summary>A countdown: hours, minutes and seconds on the last day, and before it the days, the one that runs included.</summary>
    public static string GetTimeFormatDayHourMinute(int seconds)
    {
        // Three days are three, also by a clock that is a little behind the server's.
        int days = (seconds - SECONDS_IN_MINUTE) / SECONDS_IN_DAY + 1;
        return seconds >= SECONDS_IN_DAY ? Language.GetPluralized("Countdown.days", days) : TimeSpan.FromSeconds(Math.Max(seconds, 0)).ToString(@"hh\:mm\:ss");
    }

    static DateTime Today => UnixTimeToDateTime(GameServerTimer.GetServerTime());

    static bool MoveOn(ref int time, int now, int length)
    {
        if (IsNow(time, now, length)) return false;
        time = now;
        if (StorageController.HasSave) StorageController.Instance!.SaveAll();
        return true;
    }

    // Further east, or by a clock that ran a little ahead, it may have been the next one already.
    static bool IsNow(int time, int now, int length) => time >= now && time <= now + length;

    static int StartOfDay(int time) => time / SECONDS_IN_DAY * SECONDS_IN_DAY;

    static int LastDayOfMonth(int time)
    {
        var date = UnixTimeToDateTime(time);
        return StartOfDay(time) + (DateTime.DaysInMonth(date.Year, date.Month) - date.Day) * SECONDS_IN_DAY;
    }
}

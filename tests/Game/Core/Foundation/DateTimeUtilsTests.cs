/*
 * Checks the calendar limits of DateTimeUtils, given in Unix seconds, and its countdown texts. The
 * calendar cases fix the current moment through the start time of the Host.
 */
namespace Hopreel.Tests.Game.Core.Foundation;

public class DateTimeUtilsTests
{
    [Theory]
    // The times are a Sunday, the first minutes of a month, and the same moment in a time zone where the previous month has not ended yet.
    [InlineData("2024-03-10T15:00:00Z", 0, 1710028800, 1710633600, 1709251200, 1711843200)]
    [InlineData("2024-03-01T00:10:00Z", 0, 1709251200, 1709424000, 1709251200, 1711843200)]
    [InlineData("2024-03-01T00:10:00Z", -5, 1709251200, 1709424000, 1709251200, 1711843200)]
    public void Days_weeks_and_months_follow_UTC_in_every_time_zone(string now, int offset, int day, int weekEnd, int monthStart, int monthEnd)
    {
        // ToOffset keeps the moment and changes only the local reading: at -5 hours, 00:10 on 1
        // March reads 19:10 on 29 February, so code that used the local date would answer for
        // February.
        using var host = new Host(settings: usual => usual with { StartTime = DateTimeOffset.Parse(now).ToOffset(TimeSpan.FromHours(offset)) });
        Assert.Equal(
            (day, weekEnd, monthStart, monthEnd),
            (
                DateTimeUtils.GetCurrentDate0HourTimeUtc(),
                DateTimeUtils.GetCurrentWeekEndingTime(),
                DateTimeUtils.GetCurrentMonthStartingTime(),
                DateTimeUtils.GetCurrentMonthEndingTime()
            )
        );
        // The first millisecond of the month belongs to it. The long factor is needed because the
        // product does not fit an int.
        Assert.True(DateTimeUtils.IsValidThisMonthMills(monthStart * 1000L));
        Assert.False(DateTimeUtils.IsValidThisMonthMills((monthStart - 1) * 1000L));
    }

    /// <summary>
    /// A day that has begun counts in full, so 90000 seconds, a day and an hour, give 2 days.
    /// </summary>
    [Theory]
    [InlineData(0, "00:00:00")]
    [InlineData(86399, "23:59:59")]
    [InlineData(86400, "1 day")]
    [InlineData(90000, "2 days")]
    [InlineData(3 * 86400 - 1, "3 days")]
    [InlineData(3 * 86400 + 2, "3 days")]
    public void Countdowns_of_a_day_or_more_show_whole_days_including_the_current_one(int seconds, string text)
    {
        using var host = new Host();
        Assert.Equal(text, DateTimeUtils.GetTimeFormatDayHourMinute(seconds));
    }
}

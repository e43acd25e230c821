namespace Hopreel.Tests.Game.Core.Foundation;

public class DateTimeUtilsTests
{
    [Theory]
    // A Sunday; the first minutes of a month; and the same while the player's own calendar is still in the month before.
    [InlineData("2024-03-10T15:00:00Z", 0, 1710028800, 1710633600, 1709251200, 1711843200)]
    [InlineData("2024-03-01T00:10:00Z", 0, 1709251200, 1709424000, 1709251200, 1711843200)]
    [InlineData("2024-03-01T00:10:00Z", -5, 1709251200, 1709424000, 1709251200, 1711843200)]
    public void Weeks_and_months_are_those_of_UTC_wherever_the_player_is(
        string now, int offset, int day, int weekEnd, int monthStart, int monthEnd)
    {
        using var host = new Host(settings: usual => usual with { Start = DateTimeOffset.Parse(now).ToOffset(TimeSpan.FromHours(offset)) });
        Assert.Equal((day, weekEnd, monthStart, monthEnd), (
            DateTimeUtils.GetCurrentDate0HourTimeUtc(),
            DateTimeUtils.GetCurrentWeekEndingTime(),
            DateTimeUtils.GetCurrentMonthStartingTime(),
            DateTimeUtils.GetCurrentMonthEndingTime()));
        Assert.True(DateTimeUtils.IsValidThisMonthMills(monthStart * 1000L));
        Assert.False(DateTimeUtils.IsValidThisMonthMills((monthStart - 1) * 1000L));
    }

    [Theory]
    [InlineData(0, "00:00:00")]
    [InlineData(86399, "23:59:59")]
    [InlineData(86400, "1 day")]
    [InlineData(90000, "2 days")]
    [InlineData(3 * 86400 - 1, "3 days")]
    [InlineData(3 * 86400 + 2, "3 days")]
    public void A_countdown_shows_the_running_day_as_a_whole_one(int seconds, string text)
    {
        using var host = new Host();
        Assert.Equal(text, DateTimeUtils.GetTimeFormatDayHourMinute(seconds));
    }
}

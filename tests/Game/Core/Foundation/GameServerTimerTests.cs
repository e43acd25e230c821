namespace Hopreel.Tests.Game.Core.Foundation;

public class GameServerTimerTests : FolderTest
{
    const int Day = DateTimeUtils.SECONDS_IN_DAY;

    // All in seconds: how far the server's clock is ahead, and how far the player then turns his own.
    [Theory]
    [InlineData(0, 0)]
    [InlineData(0, Day)]
    [InlineData(3 * Day, 0)]
    [InlineData(-3 * Day, Day)]
    [InlineData(Day, -2 * Day)]
    public void Days_go_by_the_servers_clock_whatever_the_players_says(int ahead, int turned)
    {
        int right;
        using (var host = new Host(dataFolder: folder))
        {
            right = App.Clock.UtcSeconds + ahead;
            GameServerTimer.UpdateServerTS(right * 1000L);
            host.Step(100);
            host.Skip(TimeSpan.FromSeconds(turned));
            Assert.InRange(GameServerTimer.GetServerTime() - right, 99, 101);
            Assert.Equal(turned == 0 ? GameServerTimerStatus.Reliable : GameServerTimerStatus.NotReliable, GameServerTimer.Status);
        }
        // A clock that is always wrong by as much is right also before the server answers.
        using (var host = new Host(dataFolder: folder)) Assert.InRange(GameServerTimer.GetServerTime() - right, -1, 1);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(int.MaxValue * 1000L)]
    [InlineData(long.MaxValue)]
    public void A_server_that_does_not_know_the_time_changes_none(long told)
    {
        using var host = new Host();
        GameServerTimer.UpdateServerTS(told);
        Assert.Equal((App.Clock.UtcSeconds, GameServerTimerStatus.NotConnected), (GameServerTimer.GetServerTime(), GameServerTimer.Status));
    }
}

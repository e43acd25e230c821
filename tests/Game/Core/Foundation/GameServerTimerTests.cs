namespace Hopreel.Tests.Game.Core.Foundation;

public class GameServerTimerTests : FolderTest
{
    const int Day = DateTimeUtils.SECONDS_IN_DAY;

    // In seconds: how far the server's clock is ahead of the player's, and how far the player's clock is then turned.
    [Theory]
    [InlineData(0, 0)]
    [InlineData(0, Day)]
    [InlineData(3 * Day, 0)]
    [InlineData(-3 * Day, Day)]
    [InlineData(Day, -2 * Day)]
    public void Game_time_follows_the_servers_clock_even_if_the_players_clock_is_wrong(int ahead, int turned)
    {
        int serverTime;
        using (var host = new Host(dataFolder: folder))
        {
            serverTime = App.Clock.UtcSeconds + ahead;
            GameServerTimer.UpdateServerTS(serverTime * 1000L);
            host.Step(100);
            host.Skip(TimeSpan.FromSeconds(turned));
            Assert.InRange(GameServerTimer.GetServerTime() - serverTime, 99, 101);
            Assert.Equal(turned == 0 ? GameServerTimerStatus.Reliable : GameServerTimerStatus.NotReliable, GameServerTimer.Status);
        }
        // After a restart, the last known difference between the two clocks applies until the server answers.
        using (var host = new Host(dataFolder: folder))
            Assert.InRange(GameServerTimer.GetServerTime() - serverTime, -1, 1);
    }

    // A day that comes again would bring its gifts again.
    [Fact]
    public void Without_a_server_no_day_comes_again_however_often_the_clock_is_set_back()
    {
        using var game = GameHost.StartOnMap();
        int latest = 0;
        foreach (int days in (int[])[5, -5, 6, -2])
        {
            game.Skip(TimeSpan.FromDays(days));
            StorageController.Instance.SaveAll();
            int now = GameServerTimer.GetServerTime();
            Assert.True(now >= latest, $"the time went back after a change by {days} days");
            latest = now;
        }
    }

    [Theory]
    [InlineData(1)]
    [InlineData(int.MaxValue * 1000L)]
    [InlineData(long.MaxValue)]
    public void An_impossible_time_from_the_server_is_ignored(long milliseconds)
    {
        using var host = new Host();
        GameServerTimer.UpdateServerTS(milliseconds);
        Assert.Equal((App.Clock.UtcSeconds, GameServerTimerStatus.NotConnected), (GameServerTimer.GetServerTime(), GameServerTimer.Status));
    }
}

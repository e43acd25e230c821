/*
 * Checks that neither moving the clock during a game nor starting with a wrong one brings a second
 * daily box while the server supplies the time. The games start from the real present time,
 * shifted on purpose in one test, because their clock is compared with the server's.
 */
using Hopreel.Game.Daily.Bonus;
using Hopreel.Game.Net;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Daily;

/// <summary>While the game server can be reached, daily gifts depend on its clock, not on the player's.</summary>
public sealed class TurnedClockTests : OnlineGameTest
{
    [Fact]
    public void Setting_the_clock_forward_does_not_bring_tomorrows_gift()
    {
        using var game = GameHost.StartOnMap(folder, settings => settings with { StartTime = DateTimeOffset.UtcNow }, () => UseServer());
        game.WaitFor(() => GameServerTimer.Status == GameServerTimerStatus.Reliable);
        DailyBonusController.Instance.ApplyReward();
        for (int day = 1; day <= 3; day++)
        {
            game.Skip(TimeSpan.FromDays(day));
            // Checked twice: right after the jump, when the server's time may not be confirmed
            // again yet, and once it is. The jumps add up to 6 days.
            Assert.False(DailyBonusController.Instance.IsBoxReady);
            game.WaitFor(() => GameServerTimer.Status == GameServerTimerStatus.Reliable);
            Assert.False(DailyBonusController.Instance.IsBoxReady);
        }
        // If the server cannot be reached, the player's own clock counts.
        address = "http://localhost:1/";
        UseServer();
        game.Skip(TimeSpan.FromDays(1));
        game.WaitFor(() => DailyBonusController.Instance.IsBoxReady);
    }

    [Theory]
    [InlineData(2)]
    [InlineData(-2)]
    public void Starting_with_a_wrong_clock_brings_no_second_gift_as_the_servers_time_counts(int days)
    {
        using (var game = Start(0))
        {
            game.WaitFor(() => CoinsOnServer() == 1000);
            DailyBonusController.Instance.ApplyReward();
        }
        foreach (int wrong in (int[])[days, 0])
        {
            using var game = Start(wrong);
            // Runs for at least 200 steps and on until the game is online, so the box must stay
            // shut before the server answers as well as after.
            for (int i = 0; i < 200 || !GameServer.Instance.IsOnline; i++)
            {
                Assert.False(DailyBonusController.Instance.IsBoxReady);
                game.Step();
            }
        }

        GameHost Start(int wrong) =>
            GameHost.StartOnMap(folder, settings => settings with { StartTime = DateTimeOffset.UtcNow.AddDays(wrong) }, () => UseServer());
    }
}

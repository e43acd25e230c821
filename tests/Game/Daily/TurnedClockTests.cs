using Hopreel.Game.Daily.Bonus;
using Hopreel.Game.Net;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Game.Daily;

/// <summary>Days go by the clock of the game server, whatever the player's own says.</summary>
public sealed class TurnedClockTests : OnlineGameTest
{
    [Fact]
    public void A_clock_turned_on_brings_no_gift_of_tomorrow()
    {
        using var game = GameHost.StartOnMap(folder, settings => settings with { Start = DateTimeOffset.UtcNow }, () => UseServer());
        game.WaitFor(() => GameServerTimer.Status == GameServerTimerStatus.Reliable);
        DailyBonusController.Instance!.ApplyReward();
        for (int day = 1; day <= 3; day++)
        {
            game.Skip(TimeSpan.FromDays(day));
            Assert.False(DailyBonusController.Instance.Waits);
            game.WaitFor(() => GameServerTimer.Status == GameServerTimerStatus.Reliable);
            Assert.False(DailyBonusController.Instance.Waits);
        }
        // The server is gone: nobody waits for it.
        address = "http://localhost:1/";
        UseServer();
        game.Skip(TimeSpan.FromDays(1));
        game.WaitFor(() => DailyBonusController.Instance.Waits);
    }

    [Theory]
    [InlineData(2)]
    [InlineData(-2)]
    public void A_start_with_a_wrong_clock_brings_nothing_as_the_server_knows_better(int days)
    {
        using (var game = Start(0))
        {
            game.WaitFor(() => CoinsOnServer() == 1000);
            DailyBonusController.Instance!.ApplyReward();
        }
        foreach (int wrong in (int[])[days, 0])
        {
            using var game = Start(wrong);
            for (int i = 0; i < 200 || !GameServer.Instance!.IsOnline; i++)
            {
                Assert.False(DailyBonusController.Instance!.Waits);
                game.StepWithOthers();
            }
        }

        GameHost Start(int wrong) => GameHost.StartOnMap(folder, settings => settings with { Start = DateTimeOffset.UtcNow.AddDays(wrong) }, () => UseServer());
    }
}

/*
 * Drives FramePacer with invented times in seconds, without a window or real waiting. The first
 * call of UpdatesDue sets the start, and each later one returns how many updates are due since
 * then.
 */
using Hopreel.Engine.Window;

namespace Hopreel.Tests.Engine.Window;

public class FramePacerTests
{
    [Theory]
    [InlineData(10)]
    [InlineData(30)]
    [InlineData(50)]
    [InlineData(59.94)]
    [InlineData(60)]
    [InlineData(75)]
    [InlineData(144)]
    public void The_game_is_updated_sixty_times_a_second_on_any_monitor(double refreshRate)
    {
        var pace = new FramePacer();
        int updates = 0;
        double now = 1000;
        pace.UpdatesDue(now);
        // The 1e-6 below keeps rounding from finding the refresh just reached a second time.
        while (now < 1010)
        {
            int due = pace.UpdatesDue(now);
            updates += due;
            // An updated frame is shown at the monitor's next refresh. If no update is due, the program sleeps until one is.
            now = due > 0 ? (Math.Floor(now * refreshRate + 1e-6) + 1) / refreshRate : now + pace.SecondsToNext(now) + 1e-5;
        }
        // Ten seconds at 60 updates make 600, with about one percent of tolerance.
        Assert.InRange(updates, 593, 606);
    }

    [Fact]
    public void After_a_long_pause_the_game_does_not_catch_up_on_every_missed_update()
    {
        var pace = new FramePacer();
        pace.UpdatesDue(1000);
        // The 60 seconds would make 3600 updates. At most ten are given and the others are
        // dropped, not postponed.
        Assert.InRange(pace.UpdatesDue(1060), 1, 10);
        Assert.Equal(0, pace.UpdatesDue(1060));
    }
}

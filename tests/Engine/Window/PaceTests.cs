/*
 * Checks Pace against a simulated monitor: the loop plays the program's part, asking how many
 * updates are due and then moving its own clock to the next beat, or just past the rest that Pace
 * advises.
 */
using Hopreel.Engine.Window;

namespace Hopreel.Tests.Engine.Window;

public class PaceTests
{
    [Theory]
    [InlineData(10)]
    [InlineData(30)]
    [InlineData(50)]
    [InlineData(59.94)]
    [InlineData(60)]
    [InlineData(75)]
    [InlineData(144)]
    public void Sixty_updates_pass_in_a_second_on_any_monitor(double picturesASecond)
    {
        var pace = new Pace();
        int updates = 0;
        double now = 1000;
        pace.Due(now);
        while (now < 1010)
        {
            int due = pace.Due(now);
            updates += due;
            // A picture is shown at the monitor's next beat; without one, the program rests.
            now = due > 0 ? (Math.Floor(now * picturesASecond + 1e-6) + 1) / picturesASecond : now + pace.Rest(now) + 1e-5;
        }
        // Ten simulated seconds of 60 updates make 600, so about one percent either way is
        // accepted.
        Assert.InRange(updates, 593, 606);
    }

    [Fact]
    public void After_a_long_stop_the_game_does_not_race()
    {
        var pace = new Pace();
        pace.Due(1000);
        Assert.InRange(pace.Due(1060), 1, 10);
        Assert.Equal(0, pace.Due(1060));
    }
}

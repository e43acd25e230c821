/*
 * These tests add a GoalSign to a Host, feed it through SetData or the delegate that returns the
 * seconds left, and read the scene back. xUnit builds a new instance for each test, so the Host is
 * new each time and Dispose ends it.
 */
namespace Hopreel.Tests.Game.Ui.Kit;

public sealed class GoalSignTests : IDisposable
{
    readonly Host host = new();

    public void Dispose() => host.Dispose();

    [Fact]
    public void The_reward_is_lit_only_while_the_goal_is_reached_even_if_only_the_goal_changes()
    {
        var sign = App.Root.Add(new GoalSign("icons/stars", () => null));
        foreach (var (goal, isLit) in new[] { (12, false), (6, true), (12, false), (6, true) })
        {
            // Progress stays at 6, so the goal alone decides: 6 of 12 is not enough, 6 of 6 is.
            sign.Bar.SetData(goal, 6);
            Assert.Equal(isLit, host.Find("Rays") != null);
        }
    }

    [Fact]
    public void New_progress_replaces_older_progress_to_which_the_bar_is_still_growing()
    {
        var bar = App.Root.Add(new GoalSign("icons/stars", () => null)).Bar;
        bar.SetData(10, 10, needAnimation: true);
        host.Step(.2f);
        // The growth towards 10 must not win over the later value.
        bar.SetData(10, 3);
        host.Step(1);
        Assert.Equal(3, bar.Value);
    }

    [Fact]
    public void The_time_left_disappears_when_there_is_no_time_limit_any_more()
    {
        // The delegate captures this variable, so setting it to null reaches the sign at its next
        // step.
        int? left = 65;
        var sign = App.Root.Add(new GoalSign("icons/stars", () => left));
        host.Step();
        Assert.Equal("01:05", sign.Plate.Words.Text);
        left = null;
        host.Step();
        Assert.Equal("", sign.Plate.Words.Text);
    }
}

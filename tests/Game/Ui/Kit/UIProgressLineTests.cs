/*
 * Checks the state of each step, written as one digit: 2 for done, 1 for current, 0 for to come.
 */
namespace Hopreel.Tests.Game.Ui.Kit;

public class UIProgressLineTests
{
    [Theory]
    [InlineData(5, 2, "22100")]
    [InlineData(3, 3, "222")]
    [InlineData(1, 0, "1")]
    public void Steps_are_marked_as_done_current_or_to_come_even_if_there_are_fewer_than_before(int steps, int done, string states)
    {
        using var host = new Host();
        var line = App.Root.Add(new UIProgressLine(new(-300, 0), new(300, 0)));
        // Starts with more steps than any case has, so surplus ones must go.
        line.SetData(7, 1);
        line.SetData(steps, done);
        Assert.Equal(states, string.Concat(line.Children.Select(step => ((UIStateElement)step).State)));
        Assert.Equal(300, line.Children[^1].X);
    }
}

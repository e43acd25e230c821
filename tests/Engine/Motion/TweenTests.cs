namespace Hopreel.Tests.Engine.Motion;

public class TweenTests
{
    [Fact]
    public void A_tween_waits_reads_its_start_late_and_ends_exactly()
    {
        using var host = new Host();
        var box = App.Root.Add(new SceneObject());
        var lines = new List<string>();
        var tween = box.MoveTo(100, 50, .5f).Ease(Ease.Linear).Delay(.5f).OnStart(() => lines.Add("start")).OnComplete(() => lines.Add("end"));
        Assert.Equal(1, tween.Duration);
        host.Step(.4f);
        box.X = 60;
        Assert.Empty(lines);
        host.Step(.35f);
        Assert.Equal(80, box.X, 1);
        host.Step(.25f);
        Assert.Equal(new Vector2(100, 50), box.Position);
        Assert.Equal(["start", "end"], lines);
        Assert.True(tween.IsDone);
    }

    [Theory]
    [InlineData(1, false, .5f, 100)]
    [InlineData(3, false, 1.25f, 50)]
    [InlineData(2, true, .75f, 50)]
    [InlineData(2, true, 1.5f, 0)]
    [InlineData(0, true, 2.5f, 100)]
    public void Loops_begin_again_or_turn_round(int loops, bool backAndForth, float after, float x)
    {
        using var host = new Host();
        var box = App.Root.Add(new SceneObject());
        box.MoveXTo(100, .5f).Ease(Ease.Linear).Loop(loops, backAndForth);
        host.Step(after);
        Assert.Equal(x, box.X, 1);
    }

    [Fact]
    public void A_tween_whose_target_is_gone_ends_without_a_word()
    {
        using var host = new Host();
        var box = App.Root.Add(new SceneObject());
        bool said = false;
        var tween = box.FadeTo(0, 1).OnComplete(() => said = true);
        host.Step(.2f);
        box.Destroy();
        host.Step(1);
        Assert.True(tween.IsDone && !said);
        Assert.Empty(host.Errors);
    }

    [Fact]
    public void A_sequence_keeps_the_order_of_its_parts()
    {
        using var host = new Host();
        var box = App.Root.Add(new SceneObject());
        var lines = new List<string>();
        var sequence = new Sequence(box)
            .Append(box.MoveXTo(10, .2f).OnComplete(() => lines.Add("moved")))
            .Join(box.ScaleTo(2, .1f))
            .Call(() => lines.Add($"at {box.X:0}"))
            .Wait(.2f)
            .Append(box.MoveXTo(30, 0))
            .Call(() => lines.Add($"at {box.X:0}"));
        Assert.Equal(.4f, sequence.Duration, 3);
        host.Step(.3f);
        Assert.Equal(["moved", "at 10"], lines);
        Assert.Equal(2, box.Scale);
        host.Step(.2f);
        Assert.Equal("at 30", lines[^1]);
        Assert.True(sequence.IsDone);
    }

    [Fact]
    public void It_can_be_completed_killed_played_again_and_backwards()
    {
        using var host = new Host();
        var box = App.Root.Add(new SceneObject());
        int ends = 0;
        var tween = box.MoveXTo(100, 1).Ease(Ease.Linear).OnComplete(() => ends++);
        tween.Complete();
        Assert.Equal((100, 1), (box.X, ends));
        tween.PlayBackwards();
        host.Step(.5f);
        Assert.Equal(50, box.X, 0);
        tween.Kill();
        host.Step(.5f);
        Assert.Equal(50, box.X, 0);
        box.X = 0;
        tween.Restart();
        host.Step(1);
        Assert.Equal((100, 2), (box.X, ends));
    }

    [Fact]
    public void Game_speed_counts_unless_it_is_told_not_to()
    {
        using var host = new Host();
        var (slow, real) = (App.Root.Add(new SceneObject()), App.Root.Add(new SceneObject()));
        App.Clock.Scale = .5f;
        slow.MoveXTo(100, 1).Ease(Ease.Linear);
        real.MoveXTo(100, 1).Ease(Ease.Linear).Unscaled();
        host.Step(1);
        Assert.Equal(50, slow.X, 0);
        Assert.Equal(100, real.X, 0);
    }
}

/*
 * Checks tweens, sequences and the helpers built on them by moving time on with host.Step and
 * comparing values and callbacks. Tweens run by themselves once created, unless they are handed to
 * a sequence, which then decides when they start. Most tests use linear easing where they look at
 * a value midway, so that the expected number can be worked out from the elapsed time. Completing
 * a tween applies its end value and runs its callback, whereas killing it or destroying its target
 * does neither.
 */
namespace Hopreel.Tests.Engine.Motion;

public class TweenTests
{
    [Fact]
    public void A_delayed_tween_starts_from_the_value_after_the_delay_and_ends_exactly_at_its_target()
    {
        using var host = new Host();
        var box = App.Root.Add(new SceneObject());
        var lines = new List<string>();
        var tween = box.MoveTo(100, 50, .5f).Ease(Ease.Linear).Delay(.5f).OnComplete(() => lines.Add("end"));
        Assert.Equal(1, tween.Duration);
        host.Step(.4f);
        // The start value is read when the delay is over. At .75 s the tween is half done, so x is
        // midway between 60 and 100.
        box.X = 60;
        Assert.Empty(lines);
        host.Step(.35f);
        Assert.Equal(80, box.X, 1);
        host.Step(.25f);
        Assert.Equal(new Vector2(100, 50), box.Position);
        Assert.Equal(["end"], lines);
        Assert.True(tween.IsDone);
    }

    /// <summary>
    /// One loop takes .5 s. Three loops after 1.25 s are halfway through the last one, and two back
    /// and forth end where they began. A count of 0 never ends: 2.5 s is the end of the fifth loop,
    /// which runs forward.
    /// </summary>
    [Theory]
    [InlineData(1, false, .5f, 100)]
    [InlineData(3, false, 1.25f, 50)]
    [InlineData(2, true, .75f, 50)]
    [InlineData(2, true, 1.5f, 0)]
    [InlineData(0, true, 2.5f, 100)]
    public void Loops_restart_or_run_back_and_forth(int loops, bool backAndForth, float after, float x)
    {
        using var host = new Host();
        var box = App.Root.Add(new SceneObject());
        box.MoveXTo(100, .5f).Ease(Ease.Linear).Loop(loops, backAndForth);
        host.Step(after);
        Assert.Equal(x, box.X, 1);
    }

    [Fact]
    public void A_tween_whose_target_is_destroyed_ends_without_its_callback_or_an_error()
    {
        using var host = new Host();
        var box = App.Root.Add(new SceneObject());
        bool hasCompleted = false;
        var tween = box.FadeTo(0, 1).OnComplete(() => hasCompleted = true);
        // An endless tween never completes by itself, so only the loss of its target can end it.
        var endless = box.MoveXTo(10, .1f).Loop();
        host.Step(.2f);
        box.Destroy();
        host.Step(1);
        Assert.True(tween.IsDone && endless.IsDone && !hasCompleted);
        Assert.Empty(host.Errors);
    }

    [Fact]
    public void A_sequence_runs_its_parts_in_order()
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
    public void An_endless_tween_plays_only_once_in_a_sequence()
    {
        using var host = new Host();
        var box = App.Root.Add(new SceneObject());
        // If the first part kept looping, the second would never get its turn.
        var sequence = new Sequence(box).Append(box.MoveXTo(10, .1f).Loop()).Append(box.MoveYTo(10, .1f));
        host.Step(.2f);
        Assert.True(sequence.IsDone);
        Assert.Equal(new Vector2(10, 10), box.Position);
    }

    [Fact]
    public void A_callback_may_complete_its_own_tween_or_start_the_next_one()
    {
        using var host = new Host();
        var box = App.Root.Add(new SceneObject());
        int ends = 0;
        Repeat();
        host.Step();
        Assert.Equal(1, ends);
        host.Step();
        Assert.Equal(2, ends);

        void Repeat() =>
            box.MoveXTo(10, 0)
                .OnComplete(() =>
                {
                    // Stops the recursion if completing a tween from its own callback were to run
                    // that callback again, so that the test fails instead of hanging.
                    if (++ends > 5)
                        return;
                    box.KillTweens(complete: true);
                    // The new tween also lasts 0 s but waits for the next step, hence one end per
                    // step.
                    Repeat();
                });
    }

    [Fact]
    public void A_running_tween_can_be_completed_or_killed()
    {
        using var host = new Host();
        var box = App.Root.Add(new SceneObject());
        int ends = 0;
        box.MoveXTo(100, 1).OnComplete(() => ends++).Complete();
        Assert.Equal((100, 1), (box.X, ends));
        var back = box.MoveXTo(0, 1).Ease(Ease.Linear).OnComplete(() => ends++);
        host.Step(.5f);
        // Kill leaves x at 50 and skips the callback, so ends stays at 1.
        back.Kill();
        host.Step(1);
        Assert.Equal(50, box.X, 0);
        Assert.Equal(1, ends);
    }

    [Fact]
    public void A_routine_that_waits_as_long_as_a_tween_lasts_finds_the_tween_finished()
    {
        using var host = new Host();
        var box = App.Root.Add(new SceneObject());
        float seen = 0;
        IEnumerator<Wait> Steps()
        {
            box.MoveXTo(100, .5f);
            yield return Wait.Seconds(.5f);
            seen = box.X;
        }
        box.Run(Steps());
        // Tween and wait end in the same step, and the tween has to be finished before the routine
        // goes on.
        host.Step(.5f);
        Assert.Equal(100, seen);
    }

    [Theory]
    [InlineData(false, "a moved b c a moved b c")]
    [InlineData(true, "a moved b c")]
    public void A_looping_sequence_skips_no_callback_where_one_loop_ends_and_the_next_begins(bool backAndForth, string expected)
    {
        using var host = new Host();
        var called = new List<string>();
        var box = App.Root.Add(new SceneObject());
        new Sequence(box)
            .Call(() => called.Add("a"))
            .Append(box.MoveXTo(10, .11f).OnComplete(() => called.Add("moved")))
            .Call(() => called.Add("b"))
            .Append(box.MoveXTo(20, .11f))
            .Call(() => called.Add("c"))
            .Loop(2, backAndForth);
        // Steps of .05 s do not land on the loop's end at .22 s, so a single step has to call "c"
        // and then the "a" of the next loop. On the way back no callback is called, which leaves
        // one set for back and forth.
        for (int i = 0; i < 10; i++)
            host.App.Step(.05f);
        Assert.Equal(expected, string.Join(' ', called));
        Assert.Equal(backAndForth ? 0 : 20, box.X);
    }

    [Fact]
    public void A_failing_callback_does_not_stop_its_sequence()
    {
        using var host = new Host();
        var box = App.Root.Add(new SceneObject());
        int calls = 0;
        // The exception is recorded in host.Errors, and the parts after it still run.
        new Sequence().Call(() => throw new InvalidOperationException("on purpose")).Call(() => calls++).Append(box.MoveXTo(10, .1f));
        host.Step(.2f);
        Assert.Equal((1, 10f, 1), (calls, box.X, host.Errors.Count));
    }

    [Fact]
    public void Tweens_can_be_killed_by_target_and_id_even_within_sequences()
    {
        using var host = new Host();
        var (box, other) = (App.Root.Add(new SceneObject()), App.Root.Add(new SceneObject()));
        box.MoveYTo(10, .2f).Id("rise");
        box.FadeTo(0, .2f).Id("fade");
        bool hasTurned = false;
        new Sequence().Append(box.MoveXTo(10, .2f)).Append(other.MoveXTo(10, .2f)).Join(box.RotateTo(90, .1f).OnComplete(() => hasTurned = true));
        // Only the tween with this id jumps to its end; the fade goes on.
        box.KillTweens("rise", complete: true);
        Assert.Equal(10, box.Y);
        host.Step(.1f);
        // This also takes the box's parts out of the sequence, including the turn that has not
        // started yet. The part that moves the other object keeps its place and finishes at .4 s.
        box.KillTweens();
        var (x, opacity) = (box.X, box.Opacity);
        host.Step(.4f);
        Assert.Equal((x, opacity, 10f), (box.X, box.Opacity, other.X));
        Assert.False(hasTurned);
        // Shows that the fade was stopped midway, neither before it began nor by completing it.
        Assert.InRange(opacity, .1f, .9f);
    }

    [Fact]
    public void An_object_thrown_along_a_curve_turns_its_right_side_in_the_direction_of_flight()
    {
        using var host = new Host();
        var arrow = App.Root.Add(new SceneObject());
        // From (0, 0) the curve is x = 2t, y = 4t(1 - t). Its slope is 1 at t = .25, which is 45
        // degrees, and -2 at the end, about -63 degrees.
        arrow.CurveTo([new(1, 2), new(2, 0)], 1, faceDirection: true);
        host.Step(.25f);
        Assert.Equal(45, arrow.Rotation, 0);
        host.Step(.25f);
        Assert.Equal(1, arrow.WorldPosition.X, 3);
        Assert.Equal(1, arrow.WorldPosition.Y, 3);
        host.Step(.5f);
        Assert.Equal(new Vector2(2, 0), arrow.WorldPosition);
        Assert.Equal(-63, arrow.Rotation, 0);
    }

    [Fact]
    public void Animation_frames_are_shown_equally_long_and_the_last_one_stays()
    {
        using var host = new Host();
        var bird = App.Root.Add(new Image());
        var shown = new List<string>();
        var tween = bird.ShowFrames(5, "up", "middle", "down");
        for (int i = 0; i < 4; i++)
        {
            // Each frame lasts .2 s, so starting with .1 s looks at the middle of each one and, at
            // .7 s, past the end.
            host.Step(i == 0 ? .1f : .2f);
            shown.Add(bird.Picture!.Name);
        }
        Assert.Equal(["up", "middle", "down", "down"], shown);
        Assert.True(tween.IsDone);
    }

    [Fact]
    public void Overlapping_shakes_return_the_object_to_its_position()
    {
        using var host = new Host();
        var box = App.Root.Add(new SceneObject { X = 40 });
        box.Shake(30, .4f);
        host.Step(.1f);
        // The second shake starts while the first has displaced the box, and must not take that
        // place for its resting position.
        box.Shake(20, .2f);
        host.Step(.05f);
        Assert.NotEqual(40, box.X, 1);
        host.Step(.5f);
        Assert.Equal(40, box.X, 2);
        Assert.Equal(0, box.Y, 2);
    }

    [Fact]
    public void Counting_reports_each_whole_number_once_and_ends_exactly_at_its_target()
    {
        using var host = new Host();
        var shown = new List<long>();
        // At this size a float cannot tell neighbouring whole numbers apart, so the counting has
        // to keep the full precision of a long.
        Tweens.Count(9_007_199_254_740_000, 9_007_199_254_740_003, .5f, shown.Add);
        host.Step(.5f);
        Assert.Equal([0, 1, 2, 3], shown.Select(number => number - 9_007_199_254_740_000));
    }

    [Fact]
    public void Tweens_follow_the_game_speed_unless_they_are_unscaled()
    {
        using var host = new Host();
        var (slow, real) = (App.Root.Add(new SceneObject()), App.Root.Add(new SceneObject()));
        // At half speed one real second is half a second for the first tween, while the unscaled
        // one finishes.
        App.Clock.Scale = .5f;
        slow.MoveXTo(100, 1).Ease(Ease.Linear);
        real.MoveXTo(100, 1).Ease(Ease.Linear).Unscaled();
        host.Step(1);
        Assert.Equal(50, slow.X, 0);
        Assert.Equal(100, real.X, 0);
    }
}

/*
 * Checks when routines, delayed calls, posted calls and background work run within the frames of
 * an app. A Host makes an app whose time moves only when the test calls Step, either by one frame
 * or by a number of seconds at 60 frames a second. The routines and callbacks add words to a
 * shared list, and its order is then compared with the expected one.
 */
namespace Hopreel.Tests.Engine.Time;

public class RoutineTests
{
    /// <summary>
    /// xUnit creates a new instance for each test, so the list starts empty every time.
    /// </summary>
    readonly List<string> lines = [];

    [Fact]
    public void A_routine_starts_within_the_call_and_waits_already_fulfilled_take_no_frame()
    {
        using var host = new Host();
        IEnumerator<Wait> Inner()
        {
            lines.Add("inner");
            yield break;
        }
        IEnumerator<Wait> Steps()
        {
            lines.Add("begin");
            yield return Wait.Until(() => true);
            yield return Wait.For(App.Root.Run(Inner()));
            lines.Add("same frame");
            yield return Wait.Frame;
            lines.Add("next frame");
            yield return Wait.Seconds(.5f);
            lines.Add("later");
        }
        var routine = App.Root.Run(Steps());
        // No step has been made yet, so all of this ran inside the call of Run, up to the first
        // wait that was not yet fulfilled.
        Assert.Equal(["begin", "inner", "same frame"], lines);
        host.Step();
        Assert.Equal("next frame", lines[^1]);
        // Half a second is 30 frames. After 29 the routine must still wait, and the single step
        // that follows is the 30th.
        host.Step(29 / 60f);
        Assert.False(routine.IsDone);
        host.Step();
        Assert.True(routine.IsDone);
        Assert.Equal("later", lines[^1]);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(4)]
    public void A_wait_in_real_time_takes_as_long_at_any_game_speed(float speed)
    {
        using var host = new Host();
        static IEnumerator<Wait> Steps()
        {
            yield return Wait.RealSeconds(1);
        }
        App.Clock.Scale = speed;
        // Drives the two clocks apart before the wait begins: after 10 real seconds, game time has
        // moved by 0 or 40. A wait that started on one clock and ended on the other would be wrong
        // by far.
        host.Step(10);
        var routine = App.Root.Run(Steps());
        host.Step(.9f);
        Assert.False(routine.IsDone);
        host.Step(.1f);
        Assert.True(routine.IsDone);
    }

    [Fact]
    public void A_routine_started_by_a_touch_that_waits_a_frame_continues_in_the_next_frame()
    {
        using var host = new Host();
        IEnumerator<Wait> Steps()
        {
            lines.Add($"pressed in {App.Clock.Frame}");
            yield return Wait.Frame;
            lines.Add($"went on in {App.Clock.Frame}");
        }
        // The touch is handled during the first step, when the routine starts. Were the new
        // routine continued later in that same frame, both lines would name frame 1.
        App.Touches.Began += _ => App.Root.Run(Steps());
        host.Down(Vector2.Zero).Step().Step();
        Assert.Equal(["pressed in 1", "went on in 2"], lines);
    }

    [Fact]
    public void A_routine_that_stops_itself_still_runs_to_its_next_wait()
    {
        using var host = new Host();
        IEnumerator<Wait> Steps()
        {
            yield return Wait.Frame;
            // Stopping does not cut off code that is already running. It takes effect at the next
            // yield, so the last line is not reached in the six frames that follow.
            App.Root.StopRoutines();
            lines.Add("after the stop");
            yield return Wait.Frame;
            lines.Add("never");
        }
        App.Root.Run(Steps());
        host.Step(.1f);
        Assert.Equal(["after the stop"], lines);
    }

    [Fact]
    public void Routines_end_when_their_owner_is_deactivated_and_do_not_start_while_it_is_inactive()
    {
        using var host = new Host();
        var owner = App.Root.Add(new SceneObject());
        IEnumerator<Wait> Steps()
        {
            yield return Wait.Frame;
            lines.Add("ran");
        }
        var stopped = owner.Run(Steps());
        owner.Active = false;
        // Run still returns a routine here, one that is already done, so callers can wait for it
        // without a special case.
        var refused = owner.Run(Steps());
        // Activating the owner again before the step shows that an ended routine is not resumed.
        owner.Active = true;
        host.Step(.1f);
        Assert.True(stopped.IsDone && refused.IsDone);
        Assert.Empty(lines);
    }

    [Fact]
    public void Delayed_calls_run_in_order_of_due_time_and_never_inside_the_scheduling_call()
    {
        using var host = new Host();
        // The later call is scheduled first, so the expected order can only come from the due
        // times.
        App.After(.2f, () => lines.Add("third"));
        App.After(.1f, () => lines.Add("second"));
        App.After(0, () =>
        {
            lines.Add("first");
            // A delay of 0 set from within a delayed call waits for the next frame, so calls that
            // schedule themselves again cannot keep one frame from ending.
            App.After(0, () => lines.Add("a frame later"));
        });
        Assert.Empty(lines);
        host.Step();
        Assert.Equal(["first"], lines);
        host.Step(.3f);
        Assert.Equal(["first", "a frame later", "second", "third"], lines);
    }

    [Fact]
    public void A_frame_runs_its_parts_in_order()
    {
        using var host = new Host();
        IEnumerator<Wait> Steps()
        {
            yield return Wait.EndOfFrame;
            lines.Add("end of frame");
        }
        IEnumerator<Wait> NextFrame()
        {
            yield return Wait.Frame;
            lines.Add("routine");
        }
        // The parts are registered in another order than the expected one, so the result shows the
        // order of the frame itself.
        App.Root.AddComponent(new Recorder(lines));
        App.Root.Run(Steps());
        App.Root.Run(NextFrame());
        host.App.Post(() => lines.Add("posted"));
        App.After(0, () => lines.Add("delayed"));
        host.Step();
        Assert.Equal(["posted", "routine", "delayed", "update", "late update", "end of frame"], lines);
    }

    [Fact]
    public void Background_work_started_while_quitting_is_finished_before_the_app_ends()
    {
        using var host = new Host();
        using var hasBegun = new ManualResetEventSlim();
        bool isSent = false;
        App.Quitting += () =>
        {
            App.RunInBackground(SendLastRequest, _ => { });
            // Waits here, because on a busy computer another thread may begin late.
            hasBegun.Wait();
        };
        host.Close();
        // Close must have waited for the work, which sets this only 20 milliseconds after it
        // began.
        Assert.True(isSent);

        bool SendLastRequest()
        {
            hasBegun.Set();
            // Much shorter than the app waits at most.
            Thread.Sleep(20);
            return isSent = true;
        }
    }

    [Fact]
    public void RaiseOnce_clears_the_event_before_it_calls_the_handlers()
    {
        using var host = new Host();
        Action? done = null;
        void Again()
        {
            lines.Add("called");
            // The handler adds itself again while it runs. If the event were cleared after the
            // calls, this would be lost and done would be null.
            done += Again;
        }
        done += Again;
        Events.RaiseOnce(ref done);
        Assert.Single(lines);
        Assert.NotNull(done);
    }

    sealed class Recorder(List<string> lines) : Component
    {
        protected override void OnUpdate() => lines.Add("update");

        protected override void OnLateUpdate() => lines.Add("late update");
    }
}

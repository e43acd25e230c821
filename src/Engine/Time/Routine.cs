namespace Hopreel.Engine.Time;

/// <summary>
/// A coroutine: work spread over several frames, written as an iterator that yields a <see cref="Wait"/> whenever it has to wait.
/// A routine belongs to a component and ends when the component stops running.
/// </summary>
public sealed class Routine : IPending
{
    readonly IEnumerator<Wait> steps;
    Wait wait;
    double due;
    int waitStartFrame;
    bool stepping;

    internal Routine(Component owner, IEnumerator<Wait> steps)
    {
        Owner = owner;
        this.steps = steps;
    }

    public Component Owner { get; }

    public bool IsDone { get; private set; }

    internal bool WaitsForEndOfFrame => !IsDone && wait.What == Wait.Kind.EndOfFrame;

    /// <summary>Ends the routine. If the routine itself calls this, it still runs up to its next wait.</summary>
    public void Stop()
    {
        if (IsDone)
            return;
        IsDone = true;
        if (!stepping)
            Leave();
    }

    internal void Step()
    {
        stepping = true;
        try
        {
            do
            {
                if (!steps.MoveNext())
                    IsDone = true;
                else
                    Begin(steps.Current);
            } while (!IsDone && wait.What >= Wait.Kind.Until && IsReady());
        }
        catch (Exception e)
        {
            IsDone = true;
            App.Log.Error($"routine of {Owner}", e);
        }
        stepping = false;
        if (IsDone)
            Leave();
    }

    internal bool IsReady()
    {
        // A wait for a frame or a time lasts until the next frame at least. Without this check, a routine that a touch has started
        // could continue in the same frame, because all waiting routines are checked later in that frame.
        if (wait.What < Wait.Kind.EndOfFrame && App.Clock.Frame == waitStartFrame)
            return false;
        try
        {
            return wait.What switch
            {
                // Half a millisecond of tolerance: thirty frames may add up to slightly less than half a second.
                Wait.Kind.Seconds => App.Clock.Now >= due - 0.0005,
                Wait.Kind.RealSeconds => App.Clock.RealNow >= due - 0.0005,
                Wait.Kind.Until => ((Func<bool>)wait.Subject!)(),
                Wait.Kind.Pending => ((IPending)wait.Subject!).IsDone,
                _ => true,
            };
        }
        catch (Exception e)
        {
            App.Log.Error($"wait of {Owner}", e);
            Stop();
            return false;
        }
    }

    void Begin(Wait next)
    {
        wait = next;
        waitStartFrame = App.Clock.Frame;
        if (next.What == Wait.Kind.Seconds)
            due = App.Clock.Now + next.Time;
        if (next.What == Wait.Kind.RealSeconds)
            due = App.Clock.RealNow + next.Time;
    }

    // Disposing the iterator runs its finally blocks.
    void Leave()
    {
        try
        {
            steps.Dispose();
        }
        catch (Exception e)
        {
            App.Log.Error($"end of a routine of {Owner}", e);
        }
    }
}

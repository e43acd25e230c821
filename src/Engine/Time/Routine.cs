namespace Hopreel.Engine.Time;

/// <summary>
/// Work spread over frames: an iterator that yields its waits. It belongs to a component and ends with it.
/// </summary>
public sealed class Routine : IPending
{
    readonly IEnumerator<Wait> steps;
    Wait wait;
    double due;
    int begun;
    bool stepping;

    internal Routine(Component owner, IEnumerator<Wait> steps)
    {
        Owner = owner;
        this.steps = steps;
    }

    public Component Owner { get; }

    public bool IsDone { get; private set; }

    internal bool WaitsForEndOfFrame => !IsDone && wait.What == Wait.Kind.EndOfFrame;

    /// <summary>Ends it. Called from inside, the current step still runs to its next wait.</summary>
    public void Stop()
    {
        if (IsDone) return;
        IsDone = true;
        if (!stepping) Leave();
    }

    internal void Step()
    {
        stepping = true;
        try
        {
            do
            {
                if (!steps.MoveNext()) IsDone = true;
                else Begin(steps.Current);
            }
            while (!IsDone && wait.What >= Wait.Kind.Until && IsReady());
        }
        catch (Exception e)
        {
            IsDone = true;
            App.Log.Error($"routine of {Owner}", e);
        }
        stepping = false;
        if (IsDone) Leave();
    }

    internal bool IsReady()
    {
        // Begun in answer to a touch, it is looked at again in the same frame.
        if (wait.What < Wait.Kind.EndOfFrame && App.Clock.Frame == begun) return false;
        try
        {
            return wait.What switch
            {
                // Half a millisecond of grace, so that thirty frames make half a second.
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
        begun = App.Clock.Frame;
        if (next.What == Wait.Kind.Seconds) due = App.Clock.Now + next.Time;
        if (next.What == Wait.Kind.RealSeconds) due = App.Clock.RealNow + next.Time;
    }

    // Runs what the iterator has put into finally blocks.
    void Leave()
    {
        try { steps.Dispose(); }
        catch (Exception e) { App.Log.Error($"end of a routine of {Owner}", e); }
    }
}

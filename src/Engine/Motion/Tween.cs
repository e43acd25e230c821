namespace Hopreel.Engine.Motion;

/// <summary>
/// Changes a value over time. A tween plays by itself, unless it is added to a <see cref="Sequence"/>. It reads its start value
/// when it begins, after its delay. If its target is destroyed, it ends without calling the <see cref="OnComplete"/> callbacks.
/// </summary>
public abstract class Tween : IPending
{
    const int Endless = int.MaxValue;

    readonly Component? target;
    readonly float seconds;
    Ease ease = Motion.Ease.Default;
    Action? completed;
    string? id;
    float delay;
    double time;
    int loops = 1,
        loop;
    bool backAndForth,
        unscaled,
        hasStart,
        isKilled,
        isInSequence;

    protected Tween(Component? target, float seconds)
    {
        this.target = target;
        this.seconds = Math.Max(seconds, 0);
        App.Current.Tweens.Add(this);
    }

    /// <summary>Total length in seconds, including the delay and all loops.</summary>
    public float Duration => delay + (loops == Endless ? float.PositiveInfinity : Length * loops);

    /// <summary>Whether the tween has ended or was killed, or its target was destroyed.</summary>
    public bool IsDone { get; private set; }

    /// <summary>Whether the tween schedule no longer updates the tween, because it is done or because a sequence updates it.</summary>
    internal bool CanBeRemoved => IsDone || isInSequence;

    /// <summary>Length of one loop in seconds.</summary>
    protected virtual float Length => seconds;

    bool TargetExists => target == null || target.Exists();

    public Tween Ease(Ease by)
    {
        ease = by;
        return this;
    }

    public Tween Delay(float wait)
    {
        delay = Math.Max(wait, 0);
        return this;
    }

    /// <summary>Repeats the tween, without end if no count is given.</summary>
    /// <param name="backAndForth">Whether every second loop runs backwards.</param>
    public Tween Loop(int count = 0, bool backAndForth = false)
    {
        (loops, this.backAndForth) = (count > 0 ? count : Endless, backAndForth);
        return this;
    }

    /// <summary>Makes the tween run in real time, whatever the game's speed.</summary>
    public Tween Unscaled()
    {
        unscaled = true;
        return this;
    }

    /// <summary>Sets a name by which <see cref="Tweens.KillTweens"/> can select the tween.</summary>
    public Tween Id(string name)
    {
        id = name;
        return this;
    }

    /// <summary>Adds a callback for the end of the tween. It is not called if the tween is killed without being completed.</summary>
    public Tween OnComplete(Action call)
    {
        completed += call;
        return this;
    }

    /// <summary>Stops the tween where it is.</summary>
    /// <param name="complete">Whether to call <see cref="Complete"/> first.</param>
    public void Kill(bool complete = false)
    {
        if (complete)
            Complete();
        IsDone = isKilled = true;
    }

    /// <summary>Jumps to the end, even if the tween has not begun, and calls the <see cref="OnComplete"/> callbacks. An endless tween just stops.</summary>
    public void Complete()
    {
        if (IsDone)
            return;
        if (loops == Endless)
            IsDone = true;
        else
        {
            ShowAt(Duration);
            Finish();
        }
    }

    /// <summary>Kills the tween if it belongs to this target and has this name. Null stands for any name.</summary>
    internal virtual void Kill(Component changed, string? name, bool complete)
    {
        if (target == changed && (name == null || name == id))
            Kill(complete);
    }

    internal void Step(float scaled, float real)
    {
        if (!TargetExists)
            IsDone = true;
        if (CanBeRemoved)
            return;
        time += unscaled ? real : scaled;
        ShowAt(time);
        // Half a millisecond of tolerance: thirty frames may add up to slightly less than half a second.
        if (time >= Duration - .0005)
            Finish();
    }

    /// <summary>
    /// Called when a sequence takes over the tween. Makes an endless tween play only once (or back and forth once), because the
    /// sequence would otherwise never get past it.
    /// </summary>
    internal void JoinSequence()
    {
        isInSequence = true;
        if (loops == Endless)
            loops = backAndForth ? 2 : 1;
    }

    /// <summary>Marks the tween as not done, so that it can complete again in the next loop of its sequence. A killed tween stays done.</summary>
    internal void MarkNotDone() => IsDone = isKilled;

    /// <summary>Applies the state at a time in seconds since the start, delay included. Changes nothing until the delay has passed once.</summary>
    internal void ShowAt(double moment)
    {
        double since = moment - delay;
        if (isKilled || !TargetExists || since < 0 && !hasStart)
            return;
        if (!hasStart)
        {
            hasStart = true;
            Begin();
        }

        float length = Length;
        int before = loop;
        loop = length <= 0 ? loops - 1 : (int)Math.Clamp(since / length, 0, loops - 1);
        float part =
            length > 0 ? (float)Math.Clamp(since / length - loop, 0, 1)
            : since < 0 ? 0
            : 1;
        // Rounds up a share close to 1, because a rounding error would otherwise leave the value just short of its end.
        if (part > .9999f)
            part = 1;
        if (loop > before)
            EndLoop(before);
        Show(RunsBackwards(loop) ? 1 - part : part);
    }

    internal void Finish()
    {
        if (IsDone)
            return;
        IsDone = true;
        if (TargetExists)
            CallSafely(completed);
    }

    /// <summary>Reads the start value.</summary>
    protected virtual void Begin() { }

    /// <param name="part">The share of the change to apply: 0 is the start, 1 the end. Already eased, so it may overshoot.</param>
    protected abstract void Set(float part);

    /// <summary>Returns to the start before the next loop.</summary>
    protected virtual void Rewind() => Show(0);

    protected static void CallSafely(Action? call)
    {
        if (call == null)
            return;
        try
        {
            call();
        }
        catch (Exception e)
        {
            App.Log.Error("tween", e);
        }
    }

    bool RunsBackwards(int run) => backAndForth && run % 2 == 1;

    void EndLoop(int ended)
    {
        Show(RunsBackwards(ended) ? 0 : 1);
        if (!RunsBackwards(ended + 1))
            Rewind();
    }

    void Show(float part)
    {
        try
        {
            Set(ease.At(part));
        }
        catch (Exception e)
        {
            App.Log.Error("tween", e);
        }
    }
}

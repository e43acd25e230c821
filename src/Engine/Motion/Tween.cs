namespace Hopreel.Engine.Motion;

/// <summary>
/// A change over time. It plays by itself from the next frame on, unless it is put into a <see cref="Sequence"/>; it reads
/// its start values when it first begins, after its delay; and it ends quietly when its target is gone.
/// </summary>
public abstract class Tween : IPending
{
    const int Endless = int.MaxValue;

    readonly Component? target;
    readonly float seconds;
    Ease ease = Motion.Ease.Usual;
    Action? completed;
    string? id;
    float delay;
    double time;
    int loops = 1, loop;
    bool backAndForth, unscaled, hasStart, isKilled, isInSequence;

    protected Tween(Component? target, float seconds)
    {
        this.target = target;
        this.seconds = Math.Max(seconds, 0);
        App.Current.Tweens.Add(this);
    }

    /// <summary>Seconds from its start to its end, with its delay and all its loops.</summary>
    public float Duration => delay + (loops == Endless ? float.PositiveInfinity : Length * loops);

    /// <summary>Ended, killed, or without its target.</summary>
    public bool IsDone { get; private set; }

    /// <summary>The schedule has no more to do with it.</summary>
    internal bool HasLeft => IsDone || isInSequence;

    /// <summary>Seconds of one loop.</summary>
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

    /// <summary>Without a count it never ends.</summary>
    public Tween Loop(int count = 0, bool backAndForth = false)
    {
        (loops, this.backAndForth) = (count > 0 ? count : Endless, backAndForth);
        return this;
    }

    /// <summary>Follows real time, whatever the game's speed.</summary>
    public Tween Unscaled()
    {
        unscaled = true;
        return this;
    }

    /// <summary>A name by which <see cref="Tweens.KillTweens"/> finds it.</summary>
    public Tween Id(string name)
    {
        id = name;
        return this;
    }

    /// <summary>Called at its end, not when it is killed.</summary>
    public Tween OnComplete(Action call)
    {
        completed += call;
        return this;
    }

    /// <summary>Stops where it is, or jumps to its end first.</summary>
    public void Kill(bool complete = false)
    {
        if (complete) Complete();
        IsDone = isKilled = true;
    }

    /// <summary>Jumps to its end, also when it has not begun, and says that it has completed. An endless one just stops.</summary>
    public void Complete()
    {
        if (IsDone) return;
        if (loops == Endless) IsDone = true;
        else
        {
            ShowAt(Duration);
            Finish();
        }
    }

    /// <summary>Kills what changes that target, by that name or by any.</summary>
    internal virtual void Kill(Component changed, string? name, bool complete)
    {
        if (target == changed && (name == null || name == id)) Kill(complete);
    }

    internal void Step(float scaled, float real)
    {
        if (!TargetExists) IsDone = true;
        if (HasLeft) return;
        time += unscaled ? real : scaled;
        ShowAt(time);
        // Half a millisecond of grace, so that thirty frames make half a second.
        if (time >= Duration - .0005) Finish();
    }

    /// <summary>Leaves the time to a sequence. What never ends plays once there, or nothing could follow it.</summary>
    internal void JoinSequence()
    {
        isInSequence = true;
        if (loops == Endless) loops = backAndForth ? 2 : 1;
    }

    /// <summary>Lets it say its end anew.</summary>
    internal void Renew() => IsDone = false;

    /// <summary>Shows the state at a time since its start, delay included; before the delay is over it touches nothing.</summary>
    internal void ShowAt(double moment)
    {
        double since = moment - delay;
        if (isKilled || !TargetExists || since < 0 && !hasStart) return;
        if (!hasStart)
        {
            hasStart = true;
            Begin();
        }

        float length = Length;
        int before = loop;
        loop = length <= 0 ? loops - 1 : (int)Math.Clamp(since / length, 0, loops - 1);
        float part = length <= 0 ? since < 0 ? 0 : 1 : (float)Math.Clamp(since / length - loop, 0, 1);
        // Rounding must not keep it from its very end.
        if (part > .9999f) part = 1;
        if (loop > before) EndLoop(before);
        Show(Returns(loop) ? 1 - part : part);
    }

    internal void Finish()
    {
        if (IsDone) return;
        IsDone = true;
        if (TargetExists) Guard(completed);
    }

    /// <summary>Reads what it starts from.</summary>
    protected virtual void Begin() { }

    /// <param name="part">How far it is from its start (0) to its end (1), eased.</param>
    protected abstract void Set(float part);

    /// <summary>Goes back to its start, to run anew from there.</summary>
    protected virtual void Rewind() => Show(0);

    protected static void Guard(Action? call)
    {
        if (call == null) return;
        try { call(); }
        catch (Exception e) { App.Log.Error("tween", e); }
    }

    bool Returns(int run) => backAndForth && run % 2 == 1;

    void EndLoop(int ended)
    {
        Show(Returns(ended) ? 0 : 1);
        if (!Returns(ended + 1)) Rewind();
    }

    void Show(float part)
    {
        try { Set(ease.At(part)); }
        catch (Exception e) { App.Log.Error("tween", e); }
    }
}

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
    Action? started, updated, completed;
    string? id;
    float delay;
    double time;
    int loops = 1, loop;
    bool backAndForth, unscaled, backwards, paused, hasStart, hasSaidStart, isKilled, isScheduled, isInSequence;

    protected Tween(Component? target, float seconds)
    {
        this.target = target;
        this.seconds = Math.Max(seconds, 0);
        Schedule();
    }

    /// <summary>Seconds from its start to its end, with its delay and all its loops.</summary>
    public float Duration => delay + (loops == Endless ? float.PositiveInfinity : Length * loops);

    public bool IsPlaying => !IsDone && !paused;

    /// <summary>Ended, killed, or without its target.</summary>
    public bool IsDone { get; private set; }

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

    /// <summary>Called when its delay is over, never from inside the call that plays it.</summary>
    public Tween OnStart(Action call)
    {
        started += call;
        return this;
    }

    public Tween OnUpdate(Action call)
    {
        updated += call;
        return this;
    }

    /// <summary>Called at its end, not when it is killed or comes back to its beginning.</summary>
    public Tween OnComplete(Action call)
    {
        completed += call;
        return this;
    }

    public void Pause() => paused = true;

    public void Resume() => paused = false;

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

    /// <summary>Goes back to where it first began and plays again, delay included.</summary>
    public void Restart()
    {
        if (hasStart) Rewind();
        Play(0, back: false);
    }

    /// <summary>Plays from where it is, or from its end when it does not play, to its beginning.</summary>
    public void PlayBackwards() => Play(hasStart && !IsDone || loops == Endless ? time : Duration, back: true);

    /// <summary>Kills what changes that target, by that name or by any.</summary>
    internal virtual void Kill(Component changed, string? name, bool complete)
    {
        if (target == changed && (name == null || name == id)) Kill(complete);
    }

    internal void Step(float scaled, float real)
    {
        if (!TargetExists) IsDone = true;
        if (IsDone || paused || isInSequence) return;
        float step = unscaled ? real : scaled;
        time += backwards ? -step : step;
        ShowAt(time);
        // Half a millisecond of grace, so that thirty frames make half a second.
        if (backwards) IsDone |= time <= delay;
        else if (time >= Duration - .0005) Finish();
    }

    /// <summary>Taken out of the schedule, with the answer whether it may be.</summary>
    internal bool Leaves()
    {
        if (IsDone || isInSequence) isScheduled = false;
        return !isScheduled;
    }

    /// <summary>Leaves the time to a sequence. What never ends plays once there, or nothing could follow it.</summary>
    internal void JoinSequence()
    {
        isInSequence = true;
        if (loops == Endless) loops = backAndForth ? 2 : 1;
    }

    /// <summary>Lets it say its start and its end anew.</summary>
    internal void Renew() => hasSaidStart = IsDone = false;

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
        if (since >= 0 && !hasSaidStart)
        {
            hasSaidStart = true;
            Guard(started);
        }

        float length = Length;
        int before = loop;
        loop = length <= 0 ? loops - 1 : (int)Math.Clamp(since / length, 0, loops - 1);
        float part = length <= 0 ? since < 0 ? 0 : 1 : (float)Math.Clamp(since / length - loop, 0, 1);
        // Rounding must not keep it from its very end.
        if (part > .9999f) part = 1;
        if (loop > before) EndLoop(before);
        Show(Returns(loop) ? 1 - part : part);
        Guard(updated);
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

    void Play(double from, bool back)
    {
        (time, loop, backwards) = (from, 0, back);
        paused = isKilled = false;
        Renew();
        Schedule();
    }

    void Schedule()
    {
        if (isScheduled) return;
        isScheduled = true;
        App.Current.Tweens.Add(this);
    }
}

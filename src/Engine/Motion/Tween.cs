namespace Hopreel.Engine.Motion;

/// <summary>
/// A change over time. It plays by itself from the next frame on, unless it is put into a <see cref="Sequence"/>; it reads
/// its start values when it begins, after its delay; and it ends quietly when its target is gone.
/// </summary>
public abstract class Tween : IPending
{
    const int Endless = int.MaxValue;

    readonly Component? target;
    readonly float seconds;
    Ease ease = Motion.Ease.Usual;
    Action? started, updated, completed;
    float delay, time;
    int loops = 1;
    bool backAndForth, unscaled, backwards, begun, paused;

    protected Tween(Component? target, float seconds)
    {
        this.target = target;
        this.seconds = Math.Max(seconds, 0);
        App.Current.Tweens.Add(this);
    }

    /// <summary>Seconds from its start to its end, with its delay and all its loops.</summary>
    public float Duration => delay + (loops == Endless ? float.PositiveInfinity : Length * loops);

    public bool IsPlaying => !IsDone && !paused;

    /// <summary>Ended, killed, or without its target.</summary>
    public bool IsDone { get; private set; }

    internal string? Name { get; private set; }

    internal bool InSequence { get; set; }

    /// <summary>Seconds of one loop.</summary>
    protected virtual float Length => seconds;

    protected bool TargetExists => target == null || target.Exists();

    public Tween Ease(Ease by)
    {
        ease = by;
        return this;
    }

    public Tween Delay(float wait)
    {
        delay = wait;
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

    /// <summary>A name by which <see cref="Tweens"/> finds it.</summary>
    public Tween Id(string name)
    {
        Name = name;
        return this;
    }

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
        IsDone = true;
    }

    /// <summary>Jumps to its end and says that it has completed. An endless one just stops.</summary>
    public void Complete()
    {
        if (IsDone) return;
        if (loops != Endless) ShowAt(Duration);
        End();
    }

    /// <summary>Plays from the beginning, delay included.</summary>
    public void Restart() => Replay(0, false);

    /// <summary>Plays from its end, or from where it is, to its beginning.</summary>
    public void PlayBackwards() => Replay(begun && !IsDone ? time : Duration, true);

    internal void Step(float scaled, float real)
    {
        if (IsDone || paused) return;
        if (!TargetExists)
        {
            IsDone = true;
            return;
        }
        float step = unscaled ? real : scaled;
        time += backwards ? -step : step;
        ShowAt(time);
        if (backwards ? time <= 0 : time >= Duration - .0005f) End();
    }

    /// <summary>Shows the state at a time since its start, delay included; before the delay is over it touches nothing.</summary>
    internal void ShowAt(float moment)
    {
        float since = moment - delay;
        if (!TargetExists || since < 0 && !begun) return;
        if (!begun)
        {
            begun = true;
            Guard(Begin);
            Guard(started);
        }
        float length = Length;
        int loop = length <= 0 ? loops - 1 : (int)Math.Clamp(since / length, 0, loops - 1);
        float part = length <= 0 ? 1 : Math.Clamp(since / length - loop, 0, 1);
        // Rounding must not keep it from its very end.
        if (part > .9999f) part = 1;
        if (backAndForth && loop % 2 == 1) part = 1 - part;
        try { Set(part, ease.At(part)); }
        catch (Exception e) { App.Log.Error("tween", e); }
        Guard(updated);
    }

    internal void SayCompleted() => Guard(completed);

    protected abstract void Begin();

    /// <param name="part">How much of the loop has passed.</param>
    /// <param name="eased">The same through the ease.</param>
    protected abstract void Set(float part, float eased);

    void End()
    {
        IsDone = true;
        SayCompleted();
    }

    void Replay(float from, bool back)
    {
        (time, backwards, paused) = (from, back, false);
        if (!back) begun = false;
        if (!IsDone && !InSequence) return;
        IsDone = false;
        App.Current.Tweens.Add(this);
    }

    static void Guard(Action? call)
    {
        if (call == null) return;
        try { call(); }
        catch (Exception e) { App.Log.Error("tween", e); }
    }
}

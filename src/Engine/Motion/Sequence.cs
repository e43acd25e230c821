namespace Hopreel.Engine.Motion;

/// <summary>Tweens, waits and calls one after another or together. It is a tween itself and can lie in another sequence.</summary>
public sealed class Sequence : Tween
{
    readonly List<Entry> entries = [];
    float length, last, shown = -1;

    /// <param name="target">When it goes, the sequence ends; without one, it goes on without those of its tweens whose target has gone.</param>
    public Sequence(Component? target = null) : base(target, 0) => Ease(Motion.Ease.Linear);

    protected override float Length => length;

    /// <summary>After everything so far.</summary>
    public Sequence Append(Tween tween) => Insert(length, tween);

    /// <summary>Together with what was added last.</summary>
    public Sequence Join(Tween tween) => Insert(last, tween);

    public Sequence Insert(float at, Tween tween)
    {
        tween.InSequence = true;
        App.Current.Tweens.Remove(tween);
        entries.Add(new(at, tween, null));
        last = at;
        length = Math.Max(length, at + tween.Duration);
        return this;
    }

    public Sequence Wait(float seconds)
    {
        last = length += seconds;
        return this;
    }

    public Sequence Call(Action call) => Call(length, call);

    public Sequence Call(float at, Action call)
    {
        entries.Add(new(at, null, call));
        length = Math.Max(length, at);
        return this;
    }

    protected override void Begin() => shown = -1;

    protected override void Set(float part, float eased)
    {
        float now = eased * length;
        // Another loop has begun.
        if (now < shown && part < .5f) shown = -1;
        foreach (var (at, tween, call) in entries)
        {
            if (now < at)
            {
                if (shown >= at) tween?.ShowAt(0);
                continue;
            }
            if (call != null)
            {
                if (shown < at) call();
                continue;
            }
            float end = at + tween!.Duration;
            if (shown >= end && now >= end) continue;
            tween.ShowAt(Math.Min(now - at, tween.Duration));
            if (now >= end) tween.SayCompleted();
        }
        shown = now;
    }

    readonly record struct Entry(float At, Tween? Tween, Action? Call);
}

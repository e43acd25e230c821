namespace Hopreel.Engine.Motion;

/// <summary>Tweens, waits and calls one after another or together. It is a tween itself and can lie in another sequence.</summary>
public sealed class Sequence : Tween
{
    const float BeforeAll = -1;

    // By time, so that the last to change a value has the last word, however long a frame is.
    readonly List<Entry> entries = [];
    float length, last, shown = BeforeAll;

    /// <param name="target">When it goes, the sequence ends; without one, it goes on without those of its tweens whose target has gone.</param>
    public Sequence(Component? target = null) : base(target, 0) => Ease(Motion.Ease.Linear);

    protected override float Length => length;

    /// <summary>After everything so far.</summary>
    public Sequence Append(Tween tween) => Insert(length, tween);

    /// <summary>Together with what was added last.</summary>
    public Sequence Join(Tween tween) => Insert(last, tween);

    public Sequence Insert(float at, Tween tween)
    {
        tween.JoinSequence();
        last = at;
        return Add(new(at, at + tween.Duration, tween, null));
    }

    public Sequence Wait(float seconds)
    {
        last = length += seconds;
        return this;
    }

    public Sequence Call(Action call) => Call(length, call);

    /// <summary>Calls at a time, each time the sequence passes it forwards.</summary>
    public Sequence Call(float at, Action call) => Add(new(at, at, null, call));

    internal override void Kill(Component changed, string? name, bool complete)
    {
        base.Kill(changed, name, complete);
        if (IsDone) return;
        foreach (var entry in entries) entry.Tween?.Kill(changed, name, complete);
    }

    protected override void Set(float part)
    {
        float now = part * length;
        if (now < shown) GoBack(now);
        else GoOn(now);
        shown = now;
    }

    protected override void Rewind()
    {
        GoBack(0);
        shown = BeforeAll;
    }

    Sequence Add(Entry entry)
    {
        int index = entries.Count;
        while (index > 0 && entries[index - 1].Start > entry.Start) index--;
        entries.Insert(index, entry);
        length = Math.Max(length, entry.End);
        return this;
    }

    void GoOn(float now)
    {
        float before = shown;
        // A call may end the sequence, or add to it.
        for (int i = 0; i < entries.Count && !IsDone; i++)
        {
            var (start, end, tween, call) = entries[i];
            if (start > now) break;
            if (start > before)
            {
                Guard(call);
                tween?.Renew();
            }
            if (tween == null || end <= before) continue;
            tween.ShowAt(Math.Min(now, end) - start);
            if (now >= end) tween.Finish();
        }
    }

    void GoBack(float now)
    {
        for (int i = entries.Count - 1; i >= 0; i--)
        {
            var (start, end, tween, _) = entries[i];
            if (start <= shown && end > now) tween?.ShowAt(now - start);
        }
    }

    readonly record struct Entry(float Start, float End, Tween? Tween, Action? Call);
}

namespace Hopreel.Engine.Motion;

/// <summary>Plays tweens, waits and callbacks one after another or together. A sequence is a tween itself, so it can be part of another one.</summary>
public sealed class Sequence : Tween
{
    const float BeforeAll = -1;

    // Sorted by start time. If a long frame covers several tweens of the same value, the one that starts last is applied last.
    readonly List<Entry> entries = [];
    float length,
        last,
        shown = BeforeAll;

    /// <param name="target">
    /// The sequence ends when this component is destroyed. Null: the sequence plays to its end. Tweens whose own target is destroyed are skipped.
    /// </param>
    public Sequence(Component? target = null)
        : base(target, 0) => Ease(Motion.Ease.Linear);

    protected override float Length => length;

    /// <summary>Adds a tween that starts after everything added so far.</summary>
    public Sequence Append(Tween tween) => Insert(length, tween);

    /// <summary>Adds a tween that starts together with the tween added before it, or at the end of a wait that was added in between.</summary>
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

    /// <summary>
    /// Adds a callback at a time in seconds since the start of the sequence. The callback is called in every loop, except in loops that run backwards.
    /// </summary>
    public Sequence Call(float at, Action call) => Add(new(at, at, null, call));

    internal override void Kill(Component changed, string? name, bool complete)
    {
        base.Kill(changed, name, complete);
        if (IsDone)
            return;
        foreach (var entry in entries)
            entry.Tween?.Kill(changed, name, complete);
    }

    protected override void Set(float part)
    {
        float now = part * length;
        if (now < shown)
            GoBack(now);
        else
            GoOn(now);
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
        while (index > 0 && entries[index - 1].Start > entry.Start)
            index--;
        entries.Insert(index, entry);
        length = Math.Max(length, entry.End);
        return this;
    }

    void GoOn(float now)
    {
        float before = shown;
        // Checks the number of entries and IsDone in every step, because a callback may add entries or end the sequence.
        for (int i = 0; i < entries.Count && !IsDone; i++)
        {
            var (start, end, tween, call) = entries[i];
            if (start > now)
                break;
            if (start > before)
            {
                CallSafely(call);
                tween?.MarkNotDone();
            }
            if (tween == null || end <= before)
                continue;
            tween.ShowAt(Math.Min(now, end) - start);
            if (now >= end)
                tween.Finish();
        }
    }

    void GoBack(float now)
    {
        for (int i = entries.Count - 1; i >= 0; i--)
        {
            var (start, end, tween, _) = entries[i];
            if (start <= shown && end > now)
                tween?.ShowAt(now - start);
        }
    }

    readonly record struct Entry(float Start, float End, Tween? Tween, Action? Call);
}

namespace Hopreel.Engine.Motion.Skeletons;

/// <summary>The clip that a skeleton is playing, and the queue of clips after it.</summary>
sealed class SkeletonTrack
{
    readonly List<Entry> queue = [];
    bool ended,
        nextIsDue;
    float delay;
    int nextEvent,
        changes;

    public readonly record struct Entry(string Name, RigClip Clip, string? Skin, bool Loop, float Delay);

    /// <summary>Called when a clip starts.</summary>
    public required Action<Entry> Started { get; init; }

    /// <summary>Called with the clip's name when a clip reaches its end, in each loop.</summary>
    public required Action<string> Completed { get; init; }

    /// <summary>Called with the event's name when a clip passes an event.</summary>
    public required Action<string> EventFired { get; init; }

    public Entry? Playing { get; private set; }

    public float Time { get; private set; }

    public void Clear()
    {
        queue.Clear();
        Playing = null;
        changes++;
        nextIsDue = false;
        Time = 0;
    }

    /// <summary>Adds a clip to the queue. It starts when the clip before it has ended or finished a loop, and the delay has passed after that.</summary>
    public void Add(Entry entry)
    {
        queue.Add(entry);
        if (queue.Count > 1)
            return;
        delay = entry.Delay;
        nextIsDue = Playing == null || ended;
        if (Playing == null && delay <= 0)
            StartNext();
    }

    /// <summary>Moves the track forward. Reads the track's state again after each callback, because callbacks may change it.</summary>
    public void Advance(float seconds)
    {
        while (true)
        {
            float toEnd = Playing is { } playing && !ended ? playing.Clip.Length - Time : float.PositiveInfinity;
            float toNext = nextIsDue ? delay : float.PositiveInfinity;
            float step = Math.Min(seconds, Math.Min(toEnd, toNext));
            seconds -= step;
            delay -= nextIsDue ? step : 0;
            if (!ended)
                Time += step;

            if (step >= toNext)
                StartNext();
            else if (step >= toEnd)
                End();
            else
            {
                PassEvents();
                return;
            }
        }
    }

    void StartNext()
    {
        var entry = queue[0];
        queue.RemoveAt(0);
        Playing = entry;
        changes++;
        Time = 0;
        nextEvent = 0;
        ended = false;
        nextIsDue = false;
        if (queue.Count > 0)
            delay = queue[0].Delay;
        Started(entry);
    }

    void End()
    {
        var entry = Playing!.Value;
        Time = entry.Clip.Length;
        if (!PassEvents())
            return;
        if (entry.Loop)
            (Time, nextEvent) = (0, 0);
        else
            ended = true;
        nextIsDue = queue.Count > 0;
        Completed(entry.Name);
    }

    // Raises the events up to the current time. Returns false if a callback has replaced the clip or started it again.
    bool PassEvents()
    {
        int before = changes;
        while (Playing is { } playing && nextEvent < playing.Clip.Events.Length && playing.Clip.Events[nextEvent].Time <= Time)
        {
            EventFired(playing.Clip.Events[nextEvent++].Name);
            if (changes != before)
                return false;
        }
        return true;
    }
}

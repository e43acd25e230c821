namespace Hopreel.Game.Core.State;

/// <summary>
/// An effect that runs until its finish time, such as infinite lives. The times live in the save's arrays;
/// starting it again while it runs adds to the time left. Running out raises no event, so views look at the time.
/// </summary>
public sealed class TimedEffect(Func<(long[] Start, long[] Finish)?> times, int slot)
{
    bool running;

    public event Action<bool>? Changed;

    /// <summary>Setting it raises the change; the frame loop follows the finish time without a word.</summary>
    public bool IsRunning
    {
        get => running;
        set
        {
            if (running == value) return;
            running = value;
            Changed.Raise(value);
        }
    }

    public int SecondsLeft => times() is { } saved ? (int)Math.Max(0, saved.Finish[slot] - DateTimeUtils.GetCurrentTime()) : 0;

    public void Use(int seconds)
    {
        if (times() is not { } saved) return;
        if (running)
        {
            Changed.Raise(true);
            saved.Finish[slot] += seconds;
            return;
        }
        long now = DateTimeUtils.GetCurrentTime();
        saved.Start[slot] = now;
        saved.Finish[slot] = now + seconds;
        IsRunning = true;
    }

    public void Follow() => running = times() is { } saved && saved.Finish[slot] >= DateTimeUtils.GetCurrentTime();

    public void Clear()
    {
        if (times() is { } saved) saved.Start[slot] = saved.Finish[slot] = 0;
    }
}

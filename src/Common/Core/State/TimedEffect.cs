namespace Hopreel.Common.Core.State;

/// <summary>Returns a reference to a time in the save.</summary>
public delegate ref long SavedTime(ProgressData save);

/// <summary>An effect that runs until its finish time, such as infinite lives. Starting it again while it runs adds to the time left.</summary>
public sealed class TimedEffect(SavedTime start, SavedTime finish)
{
    bool running;

    /// <summary>Raised when the effect starts or is extended (true), and when it ends (false).</summary>
    public event Action<bool>? Changed;

    public bool IsRunning
    {
        get => running;
        set
        {
            if (running == value)
                return;
            running = value;
            Changed.Raise(value);
        }
    }

    public int SecondsLeft
    {
        get
        {
            long now = DateTimeUtils.GetCurrentTime();
            return GameController.Progress is { } save ? (int)(Math.Clamp(finish(save), now, now + int.MaxValue) - now) : 0;
        }
    }

    public void AddTime(int seconds)
    {
        if (GameController.Progress is not { } save)
            return;
        // Corrects the existing times first, because the clock may have been changed since the last frame. A later correction would also move the new time.
        save.CorrectForClockChange();
        long now = DateTimeUtils.GetCurrentTime();
        if (finish(save) < now)
            start(save) = finish(save) = now;
        finish(save) += seconds;
        running = true;
        Changed.Raise(true);
    }

    /// <summary>Called every frame. Starts or ends the effect according to the times in the save.</summary>
    public void Update(ProgressData save) => IsRunning = finish(save) >= DateTimeUtils.GetCurrentTime();
}

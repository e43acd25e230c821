namespace Hopreel.Engine.Window;

/// <summary>Tells how many updates are due, so that sixty run in a second on any monitor, however long drawing takes. Times are in seconds.</summary>
public sealed class FramePacer
{
    const double Frame = App.FrameLength;

    /// <summary>
    /// How many missed updates may run one after another before the next drawing. Further ones are dropped, so that the game does not run too fast
    /// after a long pause. On a slow computer, the game still has its normal speed if it draws at least eight frames a second.
    /// </summary>
    const int MaxUpdatesAtOnce = 8;

    // When an update is slightly late, the next one is planned later by this share of the delay. So on a monitor with about sixty frames a second,
    // the updates slowly come into step with the monitor, and no frame is shown twice.
    const double Slip = .05;

    // Only delays shorter than this many seconds change the plan for the next update.
    const double MaxShiftingDelay = Frame / 8;

    double next;

    /// <summary>Returns how long it is from the given time to the next update.</summary>
    public double SecondsToNext(double now) => Math.Max(0, next - now);

    public int UpdatesDue(double now)
    {
        if (next == 0)
            next = now;
        double late = now - next;
        if (late < 0)
            return 0;
        int steps = 1 + (int)(late / Frame);
        if (steps > MaxUpdatesAtOnce)
        {
            next = now + Frame;
            return MaxUpdatesAtOnce;
        }
        next += steps * Frame;
        if (late < MaxShiftingDelay)
            next += late * Slip;
        return steps;
    }
}

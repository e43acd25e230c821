namespace Hopreel.Engine.Window;

/// <summary>Tells how many updates are due, so that sixty run in a second on any monitor, however long drawing takes. Times are in seconds.</summary>
public sealed class FramePacer
{
    const double Frame = App.FrameLength;

    /// <summary>
    /// How many updates may run at once. Further missed ones are dropped, so that the game does not race after a long pause.
    /// On a slow computer, the game keeps its speed down to about eight drawn frames a second.
    /// </summary>
    const int MaxUpdatesAtOnce = 8;

    // If the monitor refreshes at nearly the same rate, the updates slowly shift until they are in step with it. So no frame is shown twice.
    const double Slip = .05,
        SlipBelow = Frame / 8;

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
        if (late < SlipBelow)
            next += late * Slip;
        return steps;
    }
}

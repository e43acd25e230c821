namespace Hopreel.Engine.Window;

/// <summary>Says how many updates are due, so that sixty pass in a second whatever the monitor and the drawing take.</summary>
public sealed class Pace
{
    const double Frame = App.FrameLength;

    /// <summary>
    /// What is missed beyond this is dropped: after a long stop the game goes on, it does not race.
    /// On a slow machine it keeps its speed down to eight pictures a second.
    /// </summary>
    const int MostAtOnce = 8;

    // Lets the beat slide onto that of the monitor where both are nearly the same, so that no picture is ever doubled.
    const double Slip = .05, SlipBelow = Frame / 8;

    double next;

    /// <summary>Seconds until the next update, from the given time.</summary>
    public double Rest(double now) => Math.Max(0, next - now);

    public int Due(double now)
    {
        if (next == 0) next = now;
        double late = now - next;
        if (late < 0) return 0;
        int steps = 1 + (int)(late / Frame);
        if (steps > MostAtOnce)
        {
            next = now + Frame;
            return MostAtOnce;
        }
        next += steps * Frame;
        if (late < SlipBelow) next += late * Slip;
        return steps;
    }
}

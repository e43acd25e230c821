namespace Hopreel.Engine.Time;

/// <summary>
/// The one source of time. It stands still within a frame and moves only when whoever drives the app moves it,
/// so a test can step it by hand.
/// </summary>
public sealed class Clock
{
    /// <summary>Length of this frame in seconds, scaled.</summary>
    public float Delta { get; private set; }

    /// <summary>Length of this frame in seconds, as it really was.</summary>
    public float RealDelta { get; private set; }

    /// <summary>Scaled seconds since the start.</summary>
    public double Now { get; private set; }

    /// <summary>Real seconds since the start.</summary>
    public double RealNow { get; private set; }

    /// <summary>Speed of game time: 1 as usual, 0 stands still.</summary>
    public float Scale { get; set; } = 1;

    public int Frame { get; private set; }

    /// <summary>The time of day where the player is, and its distance from UTC.</summary>
    public DateTimeOffset WallClock { get; internal set; }

    public DateTime Local => WallClock.DateTime;

    /// <summary>Since 1970. From 2038 on they begin anew: time goes on by a clock that is decades ahead, too, and is never less than nothing.</summary>
    public int UtcSeconds => (int)(WallClock.ToUnixTimeSeconds() & int.MaxValue);

    public long UtcMilliseconds => WallClock.ToUnixTimeMilliseconds();

    internal void Advance(float seconds)
    {
        RealDelta = seconds;
        Delta = seconds * Scale;
        RealNow += RealDelta;
        Now += Delta;
        Frame++;
    }
}

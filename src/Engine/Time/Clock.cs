namespace Hopreel.Engine.Time;

/// <summary>
/// The time of the game. It stands still within a frame, because it moves on only when <see cref="App.Step"/> starts a new one. So a test can
/// control it. While the program is minimised, there are no frames, and only <see cref="WallClock"/> moves.
/// </summary>
public sealed class Clock
{
    /// <summary>Length of this frame in seconds of game time, which runs at the speed of <see cref="Scale"/>.</summary>
    public float Delta { get; private set; }

    /// <summary>Length of this frame in seconds, whatever the <see cref="Scale"/>.</summary>
    public float RealDelta { get; private set; }

    /// <summary>Seconds of game time since the start.</summary>
    public double Now { get; private set; }

    /// <summary>Seconds since the start, whatever the <see cref="Scale"/>. Leaves out the time while the program is minimised.</summary>
    public double RealNow { get; private set; }

    /// <summary>Speed of game time: 1 is normal, 0 stops it.</summary>
    public float Scale { get; set; } = 1;

    public int Frame { get; private set; }

    /// <summary>The current date and time, in the player's time zone.</summary>
    public DateTimeOffset WallClock { get; internal set; }

    public DateTime LocalTime => WallClock.DateTime;

    /// <summary>
    /// The current Unix time in seconds. In 2038 it starts again at 0 instead of becoming negative, because with negative times some
    /// countdowns would never end. This matters on a computer whose clock is decades ahead.
    /// </summary>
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

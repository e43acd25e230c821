namespace Hopreel.Bench;

/// <summary>A clock for the game server that can be set to any time.</summary>
sealed class MovedClock : TimeProvider
{
    public DateTimeOffset Now { get; set; }

    public override DateTimeOffset GetUtcNow() => Now;
}

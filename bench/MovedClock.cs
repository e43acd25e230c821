namespace Hopreel.Bench;

/// <summary>A game server's clock, which lets weeks pass in a moment.</summary>
sealed class MovedClock : TimeProvider
{
    public DateTimeOffset Now { get; set; }

    public override DateTimeOffset GetUtcNow() => Now;
}

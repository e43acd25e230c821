namespace Hopreel.Game.Daily.Wheel;

/// <summary>The part of the save for the bonus wheel.</summary>
public sealed class WheelData : BaseData
{
    /// <summary>The player's local date that <see cref="turns"/> belongs to, stored as the Unix time of 00:00 UTC on that date.</summary>
    public int day;

    /// <summary>How many turns the player has paid for with coins on this <see cref="day"/>.</summary>
    public int turns;

    /// <summary>Whether the player has ever turned the wheel.</summary>
    public bool hasTurned;
}

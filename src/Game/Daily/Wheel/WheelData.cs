namespace Hopreel.Game.Daily.Wheel;

/// <summary>
/// The part of the save for the bonus wheel: a day, as its midnight by the player's
/// clock in seconds since 1970, and how many turns the player has paid for on that day.
/// </summary>
public sealed class WheelData : BaseData
{
    public int day,
        turns;

    /// <summary>Whether the player has ever turned the wheel.</summary>
    public bool hasTurned;
}

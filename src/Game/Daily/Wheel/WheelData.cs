namespace Hopreel.Game.Daily.Wheel;

/// <summary>How often the player has paid for a turn of the wheel today, and which day that is on his calendar.</summary>
public sealed class WheelData : BaseData
{
    public int day, turns;

    /// <summary>He has ever turned it.</summary>
    public bool hasTurned;
}

namespace Hopreel.Game.Analytics;

/// <summary>Part of the save: the milestones that the player has reached, and the values that only milestones need.</summary>
public sealed class AdjustData : BaseData
{
    public List<string> events = [];
    public int coinsSpent;

    /// <summary>The longest time that the player has kept the shop open, in seconds.</summary>
    public int windowShopping;
}

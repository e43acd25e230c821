namespace Hopreel.Game.Analytics;

/// <summary>The milestones that the player has reached, and what they need counted.</summary>
public sealed class AdjustData : BaseData
{
    public List<string> events = [];
    public int coinsSpent;

    /// <summary>Seconds that the player has looked round in the shop, the longest time.</summary>
    public int windowShopping;
}

namespace Hopreel.Game.Analytics;

/// <summary>The milestones that the player has reached, and what they need counted.</summary>
public sealed class AdjustData : BaseData
{
    public List<string> events = [];
    public int coinsSpent;
}

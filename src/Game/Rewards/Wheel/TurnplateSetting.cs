using Hopreel.Game.Rewards.Gifts;

namespace Hopreel.Game.Rewards.Wheel;

/// <summary>What the bonus wheel costs and gives: content/settings/TurnplateSetting.json.</summary>
public sealed class TurnplateSetting
{
    /// <summary>Coins for each turn.</summary>
    public int coinCostEachStop = 500;

    /// <summary>Its fields, clockwise. Their weights are their chances.</summary>
    public List<Gift> rewards = [];
}

using Hopreel.Common.Gifts;

namespace Hopreel.Game.Daily.Wheel;

/// <summary>What the bonus wheel costs and gives: content/settings/WheelSettings.json.</summary>
public sealed class WheelSettings
{
    const int MostDoublings = 10;

    /// <summary>Coins for the first turn of a day. Each further one costs twice as much as the one before.</summary>
    public int coinCostEachStop = 500;

    /// <summary>Its fields, clockwise. Their weights are their chances.</summary>
    public List<Gift> rewards = [];

    public int PriceAfter(int turns) => coinCostEachStop << Math.Min(turns, MostDoublings);
}

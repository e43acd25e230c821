using Hopreel.Common.Gifts;

namespace Hopreel.Game.Daily.Wheel;

/// <summary>Price and prizes of the bonus wheel. Read from content/settings/WheelSettings.json.</summary>
public sealed class WheelSettings
{
    const int MaxDoublings = 10;

    /// <summary>
    /// Price in coins of the first turn of a day that costs coins. Each further turn costs twice
    /// as much as the one before, but the price doubles at most <see cref="MaxDoublings"/> times.
    /// </summary>
    public int coinCostEachStop = 500;

    /// <summary>The fields of the wheel, clockwise. The weight of a field decides how likely it is.</summary>
    public List<Gift> rewards = [];

    public int PriceAfter(int turns) => coinCostEachStop << Math.Min(turns, MaxDoublings);
}

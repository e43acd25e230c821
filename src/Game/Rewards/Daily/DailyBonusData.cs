namespace Hopreel.Game.Rewards.Daily;

/// <summary>Where the player is in the cycle of daily boxes.</summary>
public sealed class DailyBonusData : BaseData
{
    public bool IsFueShown, IsFueShownStarReward, IsFueShownMapReward, IsFueShownRndLevelReward;
    public int StartourEnrollLevel;
    public int day;
    public int lastTime;
    public List<int> index = [];
}

namespace Hopreel.Game.Seasonal.Treasure;

/// <summary>How far the player is in this week's treasure hunt.</summary>
public sealed class EndlessTreasureData : BaseData
{
    public int TodayEndingTime;
    public bool IsShownToday;
    public int CurrentEndlessTreasureEndingTime;
    public int LastEndlessTreasureEndingTime;

    /// <summary>1 for each step whose reward was taken.</summary>
    public List<int> claimed = [.. new int[24]];

    public CurrentTreasureConfigure TreasureToday;

    /// <summary>Its steps and rewards come from the presets, not from the save.</summary>
    public struct CurrentTreasureConfigure
    {
        public int currentRewardIndex;
    }
}

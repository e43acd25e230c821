using System.Text.Json.Serialization;

namespace Hopreel.Game.Seasonal.Treasure;

/// <summary>How far the player is in this week's treasure hunt.</summary>
public sealed class EndlessTreasureData : BaseData
{
    /// <summary>Nobody digs deeper in a week, and a damaged save shall not dig through the earth.</summary>
    const int Deepest = 999;

    /// <summary>He has looked at it.</summary>
    public bool IsShownToday;

    public int CurrentEndlessTreasureEndingTime;

    /// <summary>1 for each step whose reward was taken. Those that come again are free to be taken again.</summary>
    public List<int> claimed = [];

    public CurrentTreasureConfigure TreasureToday;

    // Kept, but not read.
    public int TodayEndingTime;
    public int LastEndlessTreasureEndingTime;

    public override void Apply() => TreasureToday.currentRewardIndex = Math.Clamp(TreasureToday.currentRewardIndex, 0, Deepest);

    /// <summary>Its steps and rewards come from the presets, not from the save.</summary>
    public struct CurrentTreasureConfigure
    {
        /// <inheritdoc cref="SavedRecord"/>
        [JsonExtensionData] public UnknownFields? unknown;

        public int currentRewardIndex;
    }
}

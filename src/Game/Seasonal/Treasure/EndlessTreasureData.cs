using System.Text.Json.Serialization;

namespace Hopreel.Game.Seasonal.Treasure;

/// <summary>Part of the save: the player's progress in this week's treasure hunt.</summary>
public sealed class EndlessTreasureData : BaseData
{
    /// <summary>
    /// Index of a treasure that is deeper than anybody can get in a week. Without this limit, a corrupt save could make the game build endless ground.
    /// </summary>
    const int MaxRewardIndex = 999;

    /// <summary>Whether the player has seen this week's hunt.</summary>
    public bool IsShownToday;

    public int CurrentEndlessTreasureEndingTime;

    /// <summary>For each step, 1 if the player has taken its reward. A repeated step goes back to 0 when its turn comes again.</summary>
    public List<int> claimed = [];

    public CurrentTreasureConfigure TreasureToday;

    // The two fields below are stored, but never read.
    public int TodayEndingTime;
    public int LastEndlessTreasureEndingTime;

    public override void Apply() => TreasureToday.currentRewardIndex = Math.Clamp(TreasureToday.currentRewardIndex, 0, MaxRewardIndex);

    /// <summary>The progress in the current hunt. The steps and their rewards are in the settings, not in the save.</summary>
    public struct CurrentTreasureConfigure
    {
        /// <inheritdoc cref="SavedRecord"/>
        [JsonExtensionData]
        public UnknownFields? unknown;

        public int currentRewardIndex;
    }
}

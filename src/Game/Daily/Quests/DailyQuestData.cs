using System.Text.Json.Serialization;

namespace Hopreel.Game.Daily.Quests;

/// <summary>The running daily quest.</summary>
public sealed partial class DailyQuestData : BaseData
{
    public int CurrentDailyQuestEndingTime;
    public CurrentQuestConfigure QuestToday;

    /// <summary>What the machine has counted for the quest and the player has not seen yet.</summary>
    public int collected;

    public override void Apply() => QuestToday.currentStepIndex = Math.Max(0, QuestToday.currentStepIndex);

    /// <summary>Its steps and rewards come from the presets, not from the save.</summary>
    public struct CurrentQuestConfigure
    {
        /// <inheritdoc cref="SavedRecord"/>
        [JsonExtensionData] public UnknownFields? unknown;

        public bool isComplete;
        public int currentStepIndex;
        public int currentStepCollected;

        // Kept, but not read.
        public int IndexDiff;
        public int questIndex;
        public bool isInitialized;
        public bool currentStepisComplete;
        public int currentStepGoal;
    }
}

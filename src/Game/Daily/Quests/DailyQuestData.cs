using System.Text.Json.Serialization;

namespace Hopreel.Game.Daily.Quests;

/// <summary>The part of the save for quests: the current quest and the player's progress in it.</summary>
public sealed partial class DailyQuestData : BaseData
{
    public int CurrentDailyQuestEndingTime;
    public CurrentQuestConfigure QuestToday;

    /// <summary>Symbols that the slot machine has counted for the quest, but that the player has not seen arrive on the map yet.</summary>
    public int collected;

    public override void Apply() => QuestToday.currentStepIndex = Math.Max(0, QuestToday.currentStepIndex);

    /// <summary>The player's progress in the current quest. Its steps and gifts are not saved; they come from the settings.</summary>
    public struct CurrentQuestConfigure
    {
        /// <inheritdoc cref="SavedRecord"/>
        [JsonExtensionData]
        public UnknownFields? unknown;

        public bool isComplete;
        public int currentStepIndex;
        public int currentStepCollected;

        // Not used, but kept in the save for other versions of the game.
        public int IndexDiff;
        public int questIndex;
        public bool isInitialized;
        public bool currentStepisComplete;
        public int currentStepGoal;
    }
}

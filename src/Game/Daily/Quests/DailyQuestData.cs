namespace Hopreel.Game.Daily.Quests;

/// <summary>The running daily quest.</summary>
public sealed class DailyQuestData : BaseData
{
    public bool RemoveDefaultTag;
    public int LastDailyQuestEndingTime;
    public int CurrentDailyQuestEndingTime;
    public int LastWeekdayQuestIndex;
    public int LastWeekendsQuestIndex;
    public CurrentQuestConfigure QuestToday;

    /// <summary>What the machine has counted for the quest and the player has not seen yet.</summary>
    public int collected;

    public override void Apply() => QuestToday.currentStepIndex = Math.Max(0, QuestToday.currentStepIndex);

    /// <summary>Its steps and rewards come from the presets, not from the save.</summary>
    public struct CurrentQuestConfigure
    {
        public int IndexDiff;
        public int questIndex;
        public bool isInitialized;
        public bool isComplete;
        public int currentStepIndex;
        public bool currentStepisComplete;
        public int currentStepCollected;
        public int currentStepGoal;
    }
}

namespace Hopreel.Game.Daily.Quests;

/// <summary>Fields that the game does not use today. They are kept in the save for the reason given at <see cref="ProgressData"/>.</summary>
partial class DailyQuestData
{
    public bool RemoveDefaultTag;
    public int LastDailyQuestEndingTime;
    public int LastWeekdayQuestIndex;
    public int LastWeekendsQuestIndex;
}

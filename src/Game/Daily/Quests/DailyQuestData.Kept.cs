namespace Hopreel.Game.Daily.Quests;

/// <summary>What the game does not read today. It stays for the same reason as in <see cref="ProgressData"/>.</summary>
partial class DailyQuestData
{
    public bool RemoveDefaultTag;
    public int LastDailyQuestEndingTime;
    public int LastWeekdayQuestIndex;
    public int LastWeekendsQuestIndex;
}

using Hopreel.Common.Gifts;
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Daily.Quests;

/// <summary>The quests of a week: content/settings/DailyQuestPresets.json.</summary>
public sealed class DailyQuestPresets
{
    public DailyQuestPreset weekday = new(), weekend = new();
}

/// <summary>What is collected at the machine, and the steps on the way.</summary>
public sealed class DailyQuestPreset
{
    /// <summary>Counts when it lands on the middle row; "End" counts wins.</summary>
    public Symbols collects = Symbols.Gold;

    public string icon = "icons/coins", title = "DailyQuest.WeekdayTitle";
    public List<Step> steps = [];

    public sealed class Step
    {
        public int goal = 1;
        public GiftPack reward = new();
    }
}

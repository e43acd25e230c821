using Hopreel.Common.Gifts;
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Daily.Quests;

/// <summary>The two quests of a week. Read from content/settings/DailyQuestPresets.json.</summary>
public sealed class DailyQuestPresets
{
    public DailyQuestPreset weekday = new(),
        weekend = new();
}

/// <summary>A quest: the symbol that it collects at the slot machine, and its steps.</summary>
public sealed class DailyQuestPreset
{
    /// <summary>The symbol that the quest collects, in the machine's counted rows (by default the middle one). "End" collects wins instead.</summary>
    public Symbols collects = Symbols.Gold;

    public string icon = "icons/coins",
        title = "DailyQuest.WeekdayTitle";
    public List<Step> steps = [];

    public sealed class Step
    {
        public int goal = 1;
        public GiftPack reward = new();
    }
}

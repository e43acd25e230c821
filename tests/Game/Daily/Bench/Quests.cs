/*
 * Simulates the daily quests: spins add to a sum, which the end of a visit exchanges for the
 * rewards of the steps reached.
 */
using Hopreel.Common.Core.Content;
using Hopreel.Common.Core.Settings;
using Hopreel.Game.Daily.Quests;
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Bench.Economy;

sealed class Quests : Pastime
{
    static readonly DailyQuestPresets presets = ResourceManager.GetSettings<DailyQuestPresets>();

    DailyQuestPreset quest = presets.weekday;
    int step,
        collected;

    public override int OpensAbove(GameSettings settings) => settings.DailyQuestOpenMatch3Level;

    public override void BeginDay(Visitor visitor, int day)
    {
        // Day 1 of a week starts the weekday quest and day 6 the weekend one, from nothing; day 8
        // starts over.
        if (day % 7 is 1 or 6)
            (quest, step, collected) = (day % 7 == 1 ? presets.weekday : presets.weekend, 0, 0);
    }

    public override void Spin(Visitor visitor, WinController spin) => collected += spin.CountCollected(quest.collects) * visitor.Collecting;

    public override void EndVisit(Visitor visitor)
    {
        // Goals are paid from the sum: with goals 10 and 20, 35 passes both and leaves 5.
        for (; step < quest.steps.Count && collected >= quest.steps[step].goal; step++)
        {
            collected -= quest.steps[step].goal;
            visitor.Take(quest.steps[step].reward);
        }
    }
}

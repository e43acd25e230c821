using Hopreel.Common.Core.Settings;
using Hopreel.Game.Seasonal.TimedEvents;

namespace Hopreel.Bench.Economy;

/// <summary>A special event that lasts the whole simulated month. The real game has three a year, of two to three weeks each.</summary>
sealed class Festival : Pastime
{
    readonly SpecialEventItem item = SpecialEventSettings.Current.items[0];
    readonly EventData.SEvent run = new();
    int? levelBefore;
    int newDays;

    public override int OpensAbove(GameSettings settings) => item.aboveLevel;

    public override void BeginDay(Visitor visitor, int day) => newDays++;

    public override void EndVisit(Visitor visitor)
    {
        run.progress = visitor.Level - (levelBefore ??= visitor.Level) + newDays;
        while (item.GetPart<RewardPart>()?.GetNextGift(run) is { } gift)
        {
            run.rewards.Add(gift.level);
            visitor.Take(gift.pack);
        }
    }
}

using Hopreel.Common.Gifts;
using Hopreel.Game.Daily.Bonus;

namespace Hopreel.Bench.Economy;

/// <summary>The daily box, and the daily gift for betting enough carrots. Counts spins instead, because the simulated player bets one carrot a spin.</summary>
sealed class DailyBoxes : Pastime
{
    int spinsBefore;
    bool isTargetTaken;

    public override void BeginDay(Visitor visitor, int day)
    {
        visitor.Take(GiftPack.Of($"RndDailyBonusDay{(day - 1) % DailyBonusController.CircleSize + 1}"));
        (spinsBefore, isTargetTaken) = (visitor.Spins, false);
    }

    public override void EndVisit(Visitor visitor)
    {
        if (isTargetTaken || visitor.Spins - spinsBefore < DailyBonusController.TargetCarrots)
            return;
        isTargetTaken = true;
        visitor.Take(GiftPack.Of("DailyTarget"));
    }
}

using Hopreel.Common.Core.Settings;
using Hopreel.Game.Seasonal.Treasure;

namespace Hopreel.Bench.Economy;

/// <summary>The weekly treasure hunt: the simulated player takes all treasures before the first one that has to be bought.</summary>
sealed class TreasureHunt : Pastime
{
    int? dug;

    public override int OpensAbove(GameSettings settings) => settings.EndlessTreasureOpenMatchLevel;

    public override void BeginDay(Visitor visitor, int day)
    {
        // Weeks begin on Sunday. If the hunt opens to the player later in the week, it starts at once.
        if (dug == day / 7)
            return;
        dug = day / 7;
        foreach (var step in EndlessTreasurePresetSettings.Current.steps.TakeWhile(step => step.productID == ""))
            visitor.Take(step.reward);
    }
}

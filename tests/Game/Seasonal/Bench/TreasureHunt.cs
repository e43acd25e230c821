using Hopreel.Common.Core.Settings;
using Hopreel.Game.Seasonal.Treasure;

namespace Hopreel.Bench.Economy;

/// <summary>Each week the mole digs up what lies above the first thing that has to be bought.</summary>
sealed class TreasureHunt : Pastime
{
    int? dug;

    public override int OpensAbove(GameSettings settings) => settings.EndlessTreasureOpenMatchLevel;

    public override void BeginDay(Visitor visitor, int day)
    {
        // Weeks begin with Sunday. Whoever is let in meanwhile digs at once.
        if (dug == day / 7) return;
        dug = day / 7;
        foreach (var step in EndlessTreasurePresetSettings.Current.steps.TakeWhile(step => step.productID == "")) visitor.Take(step.reward);
    }
}

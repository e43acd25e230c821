using Hopreel.Game.Core.Settings;
using Hopreel.Game.Seasonal.Treasure;

namespace Hopreel.Bench.Economy;

/// <summary>Each week the mole digs up what lies above the first thing that has to be bought.</summary>
sealed class TreasureHunt : Pastime
{
    public override int OpensAbove(GameSettings settings) => settings.EndlessTreasureOpenMatchLevel;

    public override void BeginDay(Visitor visitor, int day)
    {
        if (day % 7 != 1) return;
        foreach (var step in EndlessTreasurePresetSettings.Current.steps.TakeWhile(step => step.productID == "")) visitor.Take(step.reward);
    }
}

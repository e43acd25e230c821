/*
 * Turns the tokens collected by spins into filled steps at the end of a visit. Free gifts come as
 * steps fill, paid ones only with a ticket.
 */
using Hopreel.Common.Core.Settings;
using Hopreel.Game.Seasonal.Pass;
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Bench.Economy;

/// <summary>The season pass: the simulated player fills its steps and takes their gifts.</summary>
sealed class SeasonPass : Pastime
{
    static readonly VintoPassPresetSettings pass = VintoPassPresetSettings.Current;

    int collected = pass.welcome,
        filled,
        paid,
        goldenCarrots;

    public override int CarrotsForMoney => goldenCarrots;

    public override (string, int, int, int)? Aim => ("steps of the season pass without paying", filled, 26, 31);

    public override int OpensAbove(GameSettings settings) => settings.VintoPassOpenMatchLevel;

    public override void Spin(Visitor visitor, WinController spin) => collected += spin.CountCollected(pass.tokens) * visitor.Collecting;

    public override void EndVisit(Visitor visitor)
    {
        // Each step uses up its goal: with goals of 10 and 20, 35 tokens fill two steps and leave
        // 5.
        for (; filled < pass.steps.Count && collected >= pass.steps[filled].goal; filled++)
        {
            collected -= pass.steps[filled].goal;
            visitor.Take(pass.steps[filled].free);
        }
        // A late ticket also brings the paid gifts of steps filled earlier. Only their carrots are
        // added up.
        for (int before = visitor.Carrots; visitor.HasTicket && paid < filled; before = visitor.Carrots)
        {
            visitor.Take(pass.steps[paid++].paid);
            goldenCarrots += visitor.Carrots - before;
        }
    }
}

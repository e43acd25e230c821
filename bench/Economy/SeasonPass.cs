/*
 * Counts the season tokens of each spin and, at the end of a visit, exchanges them for steps, each
 * with a free reward and, for ticket holders, a paid one.
 */
using Hopreel.Common.Core.Settings;
using Hopreel.Game.Seasonal.Pass;
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Bench.Economy;

/// <summary>The steps of a season, and what they bring.</summary>
sealed class SeasonPass : Pastime
{
    static readonly VintoPassPresetSettings pass = VintoPassPresetSettings.Current;

    int collected = pass.welcome, paid;

    /// <summary>How many he has filled.</summary>
    public int Steps { get; private set; }

    /// <summary>Carrots that the golden ticket has brought.</summary>
    public int GoldenCarrots { get; private set; }

    public override int OpensAbove(GameSettings settings) => settings.VintoPassOpenMatchLevel;

    public override void Spin(Visitor visitor, WinController spin) => collected += spin.Count(pass.tokens) * visitor.Collecting;

    public override void EndVisit(Visitor visitor)
    {
        for (; Steps < pass.steps.Count && collected >= pass.steps[Steps].goal; Steps++)
        {
            collected -= pass.steps[Steps].goal;
            visitor.Take(pass.steps[Steps].free);
        }
        // Paid rewards have their own counter, so a ticket bought after five steps brings those
        // five at once. Counting starts after the free rewards are taken, so their carrots are
        // left out.
        for (int before = visitor.Carrots; visitor.HasTicket && paid < Steps; before = visitor.Carrots)
        {
            visitor.Take(pass.steps[paid++].paid);
            GoldenCarrots += visitor.Carrots - before;
        }
    }
}

using Hopreel.Common.Core.Settings;
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Bench.Economy;

/// <summary>
/// Something that players do or get besides the spins themselves, and that brings or costs coins or carrots. A feature takes part in the simulated
/// month with a class derived from this one, which is found automatically. It gives with <c>Visitor.Take</c>, and its income and costs are printed.
/// The pastimes of removable features are kept with the feature's tests, such as tests/Game/Daily/Bench/Wheel.cs.
/// </summary>
abstract class Pastime
{
    /// <summary>The player's level must be above this, as with <c>MapIcon.OpensAbove</c>.</summary>
    public virtual int OpensAbove(GameSettings settings) => 0;

    /// <summary>Called at the beginning of the player's first visit of a day. Day 1 is a Monday.</summary>
    public virtual void BeginDay(Visitor visitor, int day) { }

    /// <summary>Called after each spin with its result.</summary>
    public virtual void Spin(Visitor visitor, WinController spin) { }

    /// <summary>Called at the end of each visit.</summary>
    public virtual void EndVisit(Visitor visitor) { }

    /// <summary>The price in coins for which a player who runs short of carrots can get some here. Null if there are none.</summary>
    public virtual int? CarrotPrice => null;

    /// <summary>Gives the player carrots. Called after the price was paid.</summary>
    public virtual void GetCarrots(Visitor visitor) { }

    /// <summary>How many carrots the player has got here for pocket money.</summary>
    public virtual int CarrotsForMoney => 0;

    /// <summary>A figure of the month that is checked: its median of all players must be from <c>Least</c> to <c>Most</c>.</summary>
    public virtual (string What, int Figure, int Least, int Most)? Aim => null;
}

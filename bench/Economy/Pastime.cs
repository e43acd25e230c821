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
    /// <summary>Returns the player level above which the pastime is open, as with <c>MapIcon.OpensAbove</c>.</summary>
    public virtual int OpensAbove(GameSettings settings) => 0;

    /// <summary>Called at the beginning of the player's first visit of a day. Day 1 is a Monday.</summary>
    public virtual void BeginDay(Visitor visitor, int day) { }

    /// <summary>Called after each spin with its result.</summary>
    public virtual void Spin(Visitor visitor, WinController spin) { }

    /// <summary>Called at the end of each visit.</summary>
    public virtual void EndVisit(Visitor visitor) { }

    /// <summary>The price in coins of the carrots that <see cref="GetCarrots"/> gives. Null if the player cannot get carrots from this pastime.</summary>
    public virtual int? CarrotPrice => null;

    /// <summary>Gives carrots to a player who runs short of them. Called after <see cref="CarrotPrice"/> was paid.</summary>
    public virtual void GetCarrots(Visitor visitor) { }

    /// <summary>How many carrots the player has got from this pastime for pocket money.</summary>
    public virtual int CarrotsForMoney => 0;

    /// <summary>A figure of the month that is checked: its median of all players must be from <c>Least</c> to <c>Most</c>.</summary>
    public virtual (string What, int Figure, int Least, int Most)? Aim => null;
}

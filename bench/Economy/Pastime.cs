using Hopreel.Common.Core.Settings;
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Bench.Economy;

/// <summary>
/// Something that players do or get at the fair beside the spins themselves. A feature joins the simulated month as one more of
/// these, which is found by itself: it gives with <c>Visitor.Take</c>, and what it brings and costs is told.
/// Those of a feature that nobody knows stand with its tests, such as tests/Game/Daily/Bench/Wheel.cs, and go with it.
/// </summary>
abstract class Pastime
{
    /// <summary>As <c>MapIcon.OpensAbove</c>.</summary>
    public virtual int OpensAbove(GameSettings settings) => 0;

    /// <summary>He comes for the first time on a day; 1 is a Monday.</summary>
    public virtual void BeginDay(Visitor visitor, int day) { }

    /// <summary>He has seen what a spin has brought.</summary>
    public virtual void Spin(Visitor visitor, WinController spin) { }

    /// <summary>He is back on the map at the end of a visit.</summary>
    public virtual void EndVisit(Visitor visitor) { }

    /// <summary>Coins for which he might get carrots here, when he runs short of them; null where there are none.</summary>
    public virtual int? CarrotPrice => null;

    /// <summary>He has paid that price.</summary>
    public virtual void GetCarrots(Visitor visitor) { }

    /// <summary>Carrots that pocket money has brought here.</summary>
    public virtual int CarrotsForMoney => 0;

    /// <summary>What a month should bring here to the player in the middle.</summary>
    public virtual (string What, int Figure, int Least, int Most)? Aim => null;
}

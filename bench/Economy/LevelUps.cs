/*
 * Turns the points of each spin into levels, and gives the reward of each level reached.
 */
using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Bench.Economy;

sealed class LevelUps : Pastime
{
    static readonly SlotMachineSettings machine = SlotMachineSettings.Default;

    float points;

    public override void Spin(Visitor visitor, WinController spin)
    {
        points += spin.HasAnyWinn() ? machine.winSpinLevelProgress : machine.loseSpinLevelProgress;
        while (points >= Need(visitor.Level))
        {
            points -= Need(visitor.Level);
            // Raises the level first, so that the reward and the next need are those of the new
            // level.
            visitor.Take(SlotLevel.RewardOf(++visitor.Level));
        }
    }

    static float Need(int level) => machine.firstLevelNeed * MathF.Pow(machine.levelGrowth, level - 1);
}

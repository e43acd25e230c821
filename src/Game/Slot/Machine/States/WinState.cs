namespace Hopreel.Game.Slot.Machine.States;

/// <summary>
/// The win is shown and the player receives it. A click ends the display early and starts the next spin. After a great win it
/// only ends the display, so that the player can read the amount. During automatic spins it ends these, too, and starts no spin.
/// </summary>
public sealed class WinState(SlotController slot) : State(slot)
{
    bool shouldSpinAgain;

    public override void EnterFrom(State? oldState)
    {
        shouldSpinAgain = false;
        Slot.WinShow(() => Slot.ChangeState(shouldSpinAgain && Slot.IsHurried && !Slot.IsGreatWin ? Slot.preSpinState : Slot.freeInputWinState));
    }

    public override void Spin_Click()
    {
        bool wasAuto = Controls.Auto;
        base.Spin_Click();
        shouldSpinAgain = Slot.IsHurried && !wasAuto;
    }
}

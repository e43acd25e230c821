namespace Hopreel.Game.Slot.Machine.States;

/// <summary>
/// The win is shown and given. A click ends this early and starts the next spin, except after a great win, so that the player can read the amount.
/// </summary>
public sealed class WinState(SlotController slot) : State(slot)
{
    bool shouldSpinAgain;

    public override void EnterFrom(State? oldState)
    {
        shouldSpinAgain = false;
        Slot.WinShow(() => Slot.ChangeState(shouldSpinAgain ? Slot.preSpinState : Slot.freeInputWinState));
    }

    public override void Spin_Click()
    {
        bool wasAuto = Controls.Auto;
        base.Spin_Click();
        shouldSpinAgain = Slot.IsHurried && !wasAuto && !Slot.IsGreatWin;
    }
}

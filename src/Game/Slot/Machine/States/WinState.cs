namespace Hopreel.Game.Slot.Machine.States;

/// <summary>
/// The win is shown and given. A click ends this early and starts the next spin, except after a great win, so that the player can read the amount.
/// </summary>
public sealed class WinState(SlotController slot) : State(slot)
{
    bool spinsOn;

    public override void EnterFrom(State? oldState)
    {
        spinsOn = false;
        Slot.WinShow(() => Slot.ChangeState(spinsOn ? Slot.preSpinState : Slot.freeInputWinState));
    }

    public override void Spin_Click()
    {
        bool wasAuto = Controls.Auto;
        base.Spin_Click();
        spinsOn = Slot.IsHurried && !wasAuto && !Slot.HasWonGreatly;
    }
}

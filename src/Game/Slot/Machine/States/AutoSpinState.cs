namespace Hopreel.Game.Slot.Machine.States;

/// <summary>A paid spin among many. A click makes it the last.</summary>
public sealed class AutoSpinState(SlotController slot) : State(slot)
{
    public override void EnterFrom(State? oldState)
    {
        Controls.ApplyBet();
        Slot.RunSlot();
    }

    public override void Spin_Click() => Controls.ResetAutoSpinsMode();
}

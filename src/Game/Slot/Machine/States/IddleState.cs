namespace Hopreel.Game.Slot.Machine.States;

/// <summary>The machine stands still until the player starts a spin.</summary>
public sealed class IddleState(SlotController slot) : State(slot)
{
    public override void Spin_Click()
    {
        Controls.ResetAutoSpinsMode();
        Slot.ChangeState(Slot.preSpinState);
    }

    public override void Spin_LongPointerDown()
    {
        if (Controls.HoldToAutoSpin)
            Controls.SetAutoSpinsMode();
        Slot.ChangeState(Slot.preSpinState);
    }
}

namespace Hopreel.Game.Slot.Machine.States;

/// <summary>A paid spin among many.</summary>
public sealed class AutoSpinState(SlotController slot) : State(slot)
{
    public override void EnterFrom(State? oldState)
    {
        Controls.ApplyBet();
        Slot.RunSlot();
    }
}

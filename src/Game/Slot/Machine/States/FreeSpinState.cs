namespace Hopreel.Game.Slot.Machine.States;

/// <summary>A free spin that was won earlier.</summary>
public sealed class FreeSpinState(SlotController slot) : State(slot)
{
    public override void EnterFrom(State? oldState)
    {
        Controls.ApplyFreeSpin();
        Slot.RunSlot(free: true);
    }
}

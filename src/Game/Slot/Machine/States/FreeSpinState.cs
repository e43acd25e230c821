namespace Hopreel.Game.Slot.Machine.States;

/// <summary>A spin that was won before.</summary>
public sealed class FreeSpinState(SlotController slot) : State(slot)
{
    public override void EnterFrom(State? oldState)
    {
        Controls.ApplyFreeSpin();
        Slot.RunSlot(free: true);
    }
}

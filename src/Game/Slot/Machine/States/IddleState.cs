namespace Hopreel.Game.Slot.Machine.States;

/// <summary>The machine stands still until the player starts a spin.</summary>
public sealed class IddleState(SlotController slot) : State(slot)
{
    public override void Spin_Click() => Slot.ChangeState(Slot.preSpinState);

    // The player had too few carrots for the short press. Holding on must not ask for another spin.
    public override void Spin_LongPointerDown() { }
}

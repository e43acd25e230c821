namespace Hopreel.Game.Slot.Machine.States;

/// <summary>The state after a spin that won nothing.</summary>
public sealed class LooseState(SlotController slot) : ResultState(slot)
{
    public override void EnterFrom(State? oldState) => Slot.LooseShow(StartNextSpinIfDue);
}

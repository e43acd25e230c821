namespace Hopreel.Game.Slot.Machine.States;

/// <summary>The state after a win has been shown and given.</summary>
public sealed class FreeInputWinState(SlotController slot) : ResultState(slot)
{
    public override void EnterFrom(State? oldState) => StartNextSpinIfDue();
}

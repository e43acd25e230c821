namespace Hopreel.Game.Slot.Machine.States;

/// <summary>A win has been given.</summary>
public sealed class FreeInputWinState(SlotController slot) : ResultState(slot)
{
    public override void EnterFrom(State? oldState)
    {
        base.EnterFrom(oldState);
        GoOn();
    }
}

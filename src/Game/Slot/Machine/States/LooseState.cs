namespace Hopreel.Game.Slot.Machine.States;

/// <summary>Nothing was won.</summary>
public sealed class LooseState(SlotController slot) : ResultState(slot)
{
    public override void EnterFrom(State? oldState)
    {
        base.EnterFrom(oldState);
        Slot.LooseShow(GoOn);
    }
}

namespace Hopreel.Game.Slot.Machine.States;

/// <summary>The win is shown and given.</summary>
public sealed class WinState(SlotController slot) : State(slot)
{
    public override void EnterFrom(State? oldState) => Slot.WinShow(() => Slot.ChangeState(Slot.freeInputWinState));
}

namespace Hopreel.Game.Slot.Machine.States;

/// <summary>A paid spin that turns until the player stops it. Its result is decided at the start, so the moment of the stop does not change it.</summary>
public sealed class EndLessSpinState(SlotController slot) : State(slot)
{
    public override void EnterFrom(State? oldState)
    {
        Controls.ApplyBet();
        Slot.RunSlotEndLess();
    }
}

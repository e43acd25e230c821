namespace Hopreel.Game.Slot.Machine.States;

/// <summary>A paid spin that lasts until the player stops it. What it shows then was decided at its start.</summary>
public sealed class EndLessSpinState(SlotController slot) : State(slot)
{
    public override void EnterFrom(State? oldState)
    {
        Controls.ApplyBet();
        Slot.RunSlotEndLess();
    }
}

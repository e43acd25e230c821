/*
 * Applies the bet, then starts the reels, while SpinState stays the current state and handles
 * button presses.
 */
namespace Hopreel.Game.Slot.Machine.States;

/// <summary>A paid automatic spin.</summary>
public sealed class AutoSpinState(SlotController slot) : State(slot)
{
    public override void EnterFrom(State? oldState)
    {
        Controls.ApplyBet();
        Slot.RunSlot();
    }
}

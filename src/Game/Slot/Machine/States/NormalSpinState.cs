namespace Hopreel.Game.Slot.Machine.States;

/// <summary>
/// A paid spin that the player has started. If they keep holding the button and the machine's settings allow it, this becomes the first automatic spin.
/// </summary>
public sealed class NormalSpinState(SlotController slot) : State(slot)
{
    public override void EnterFrom(State? oldState)
    {
        Controls.ApplyBet();
        Slot.RunSlot();
        AudioManager.PlayUISound("ui_spin_button");
    }
}

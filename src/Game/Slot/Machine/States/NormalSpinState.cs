namespace Hopreel.Game.Slot.Machine.States;

/// <summary>A paid spin. Holding the button on turns it into the first of many.</summary>
public sealed class NormalSpinState(SlotController slot) : State(slot)
{
    public override void EnterFrom(State? oldState)
    {
        Controls.ApplyBet();
        Slot.RunSlot();
        AudioManager.PlayUISound("ui_spin_button");
    }
}

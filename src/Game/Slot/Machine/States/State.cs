namespace Hopreel.Game.Slot.Machine.States;

/// <summary>A state of the slot machine. It decides what a press of the spin button does.</summary>
public abstract class State(SlotController slot)
{
    protected SlotController Slot => slot;

    protected SlotControls Controls => slot.controls;

    public virtual void EnterFrom(State? oldState) { }

    /// <summary>Ends automatic spins and speeds up the running spin.</summary>
    public virtual void Spin_Click()
    {
        Controls.StopAutoSpins();
        Slot.ForceStopSlot();
    }

    /// <summary>Called when the spin button has been held for a second. <see cref="Spin_Click"/> has already been called for the same press.</summary>
    public virtual void Spin_LongPointerDown()
    {
        if (Controls.HoldToAutoSpin)
            Controls.SetAutoSpinsMode();
    }
}

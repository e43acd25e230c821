namespace Hopreel.Game.Slot.Machine.States;

/// <summary>What the machine is doing, and what a press of the spin button means meanwhile.</summary>
public abstract class State(SlotController slot)
{
    protected SlotController Slot => slot;

    protected SlotControls Controls => slot.controls;

    public virtual void EnterFrom(State? oldState) { }

    /// <summary>Ends a row of automatic spins, and what is under way at once.</summary>
    public virtual void Spin_Click()
    {
        Controls.ResetAutoSpinsMode();
        Slot.ForceStopSlot();
    }

    /// <summary>The button is being held. A click came before it.</summary>
    public virtual void Spin_LongPointerDown()
    {
        if (Controls.HoldToAutoSpin) Controls.SetAutoSpinsMode();
    }
}

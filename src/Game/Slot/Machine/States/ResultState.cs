namespace Hopreel.Game.Slot.Machine.States;

/// <summary>The reels stand. A click spins again, or ends a row of automatic spins.</summary>
public abstract class ResultState(SlotController slot) : State(slot)
{
    // Nothing more happens by itself.
    bool isOver;

    public override void EnterFrom(State? oldState) => isOver = false;

    public override void Spin_Click()
    {
        if (Controls.Auto) Controls.ResetAutoSpinsMode();
        else Slot.ChangeState(Slot.preSpinState);
    }

    public override void Spin_LongPointerDown()
    {
        if (Controls.Auto || !Controls.HoldToAutoSpin) return;
        Controls.SetAutoSpinsMode();
        if (isOver) Slot.ChangeState(Slot.preSpinState);
    }

    /// <summary>Spins again, or leaves it to the player.</summary>
    protected void GoOn()
    {
        isOver = true;
        if (Controls.Auto && Controls.AutoSpinCount > 0 && Controls.AutoSpinsLeft <= 0) Controls.ResetAutoSpinsMode();
        if (Controls.SpinsByItself) Slot.SpinByItself();
    }
}

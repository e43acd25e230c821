namespace Hopreel.Game.Slot.States;

/// <summary>The reels stand. A click spins again, or ends a row of automatic spins.</summary>
public abstract class ResultState(SlotController slot) : State(slot)
{
    /// <summary>Nothing more happens by itself.</summary>
    protected bool IsOver { get; set; }

    public override void EnterFrom(State? oldState)
    {
        IsOver = false;
        SetInputActivity();
    }

    public override void Spin_Click()
    {
        if (!Controls.Auto)
        {
            Slot.ChangeState(Slot.preSpinState);
            return;
        }
        Controls.ResetAutoSpinsMode();
        SetInputActivity();
    }

    public override void Spin_LongPointerDown()
    {
        if (Controls.Auto || !Controls.HoldToAutoSpin) return;
        Controls.SetAutoSpinsMode();
        if (IsOver) Slot.ChangeState(Slot.preSpinState);
    }

    /// <summary>Spins again, or leaves it to the player.</summary>
    protected void GoOn()
    {
        IsOver = true;
        if (Controls.SpinsByItself) Slot.ChangeState(Slot.preSpinState);
    }

    protected virtual void SetInputActivity() => Controls.SetControlActivity(!Controls.Auto && !Controls.HasFreeSpin);
}

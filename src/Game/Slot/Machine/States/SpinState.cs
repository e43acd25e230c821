namespace Hopreel.Game.Slot.Machine.States;

/// <summary>The reels turn, in one of four ways.</summary>
public sealed class SpinState(SlotController slot) : State(slot)
{
    readonly State normalSpinState = new NormalSpinState(slot), autoSpinState = new AutoSpinState(slot),
        freeSpinState = new FreeSpinState(slot), endLessSpinState = new EndLessSpinState(slot);

    State? subState;

    public override void EnterFrom(State? oldState)
    {
        subState = Controls.HasFreeSpin ? freeSpinState
            : Controls.Auto ? autoSpinState
            : Controls.UseManualStop ? endLessSpinState
            : normalSpinState;
        subState.EnterFrom(oldState);
    }

    // The paid one that turns is the first of the automatic spins. Those end by themselves.
    public override void Spin_LongPointerDown()
    {
        if (Controls.HoldToAutoSpin) Controls.SetAutoSpinsMode(begun: subState == freeSpinState ? 0 : 1);
        if (subState == endLessSpinState) Slot.ForceStopSlot();
    }
}

namespace Hopreel.Game.Slot.Machine.States;

/// <summary>The reels turn. There are four kinds of spins, each with a state of its own.</summary>
public sealed class SpinState(SlotController slot) : State(slot)
{
    readonly State normalSpinState = new NormalSpinState(slot),
        autoSpinState = new AutoSpinState(slot),
        freeSpinState = new FreeSpinState(slot),
        endLessSpinState = new EndLessSpinState(slot);

    State? subState;

    public override void EnterFrom(State? oldState)
    {
        subState =
            Controls.HasFreeSpin ? freeSpinState
            : Controls.Auto ? autoSpinState
            : Controls.UseManualStop ? endLessSpinState
            : normalSpinState;
        subState.EnterFrom(oldState);
    }

    // A paid spin that is already turning counts as the first automatic spin. If this spin waits
    // for the player to stop it, it is stopped here, because automatic spins end by themselves.
    public override void Spin_LongPointerDown()
    {
        if (!Controls.HoldToAutoSpin)
            return;
        Controls.SetAutoSpinsMode(startedSpins: subState == freeSpinState ? 0 : 1);
        if (subState == endLessSpinState)
            Slot.ForceStopSlot();
    }
}

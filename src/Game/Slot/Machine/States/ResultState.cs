namespace Hopreel.Game.Slot.Machine.States;

/// <summary>The reels stand still and show a result. A click starts the next spin, or ends automatic spins.</summary>
public abstract class ResultState(SlotController slot) : State(slot)
{
    public override void Spin_Click()
    {
        if (Controls.Auto)
            Controls.StopAutoSpins();
        else
            Slot.ChangeState(Slot.preSpinState);
    }

    public override void Spin_LongPointerDown()
    {
        if (Controls.Auto || !Controls.HoldToAutoSpin)
            return;
        Controls.SetAutoSpinsMode();
        Slot.SpinWhenReady();
    }

    /// <summary>Starts the next automatic or free spin, or waits for the player if there is none.</summary>
    protected void StartNextSpinIfDue()
    {
        if (Controls.Auto && !Controls.HasFreeSpin && Controls.AutoSpinCount > 0 && Controls.AutoSpinsLeft == 0)
            Controls.ResetAutoSpinsMode();
        if (Controls.ShouldSpinAutomatically)
            Slot.SpinWhenReady();
    }
}

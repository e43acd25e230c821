namespace Hopreel.Game.Slot.Machine.States;

/// <summary>Finishes with the last spin and looks whether the player can pay for another. It never lasts.</summary>
public sealed class PreSpinState(SlotController slot) : State(slot)
{
    public override void EnterFrom(State? oldState)
    {
        Slot.StopRoutines();
        Slot.ResetWin();
        if (Controls.HasFreeSpin || Controls.HasCarrotsForBet)
        {
            Slot.ChangeState(Slot.spinState);
            return;
        }
        Controls.ResetAutoSpinsMode();
        Slot.ChangeState(Slot.iddleState);
        Controls.RefuseBet();
    }
}

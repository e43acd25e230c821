namespace Hopreel.Game.Slot.Machine.States;

/// <summary>Removes the result of the last spin and checks whether the player can pay for another. Changes to the next state at once.</summary>
public sealed class PreSpinState(SlotController slot) : State(slot)
{
    public override void EnterFrom(State? oldState)
    {
        Slot.StopRoutines();
        Slot.ResetWin();
        if (!Controls.HasCarrotsForBet)
            GameController.Instance.GiveFlyingRewards(Goods.Carrots);
        if (Controls.HasFreeSpin || Controls.HasCarrotsForBet)
        {
            Slot.ChangeState(Slot.spinState);
            return;
        }
        Controls.ResetAutoSpinsMode();
        Slot.ChangeState(Slot.iddleState);
        // If the last spin reached a level that rewards carrots, they are about to arrive.
        if (!Slot.IsCelebratingLevel || !Slot.MPlayer.Level.Rewards.Exists(static reward => reward.Goods == Goods.Carrots))
            Controls.HandleTooFewCarrots();
    }
}

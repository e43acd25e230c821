namespace Hopreel.Game.Slot.Machine.States;

/// <summary>The win is shown and given.</summary>
public sealed class WinState(SlotController slot) : ResultState(slot)
{
    public override void EnterFrom(State? oldState)
    {
        base.EnterFrom(oldState);
        Slot.WinShow(() => Slot.ChangeState(Slot.freeInputWinState));
    }

    // Nobody wants to skip a mini-game, nor to spin behind it.
    public override void Spin_Click()
    {
        if (Controls.Auto || !Slot.OwesMiniGame) base.Spin_Click();
    }
}

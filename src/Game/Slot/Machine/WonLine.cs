using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.Machine;

/// <summary>A line that has won a reward. The reward is pending until the player receives it.</summary>
public sealed record WonLine(LinePrize Prize)
{
    public PendingReward Reward { get; } = GameController.Instance.AddPendingReward(Prize.Goods, Prize.Amount);
}

using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.Machine;

/// <summary>Three alike on a line, and what the player is owed for them.</summary>
public sealed record WonLine(LinePrize Prize)
{
    public PendingReward Reward { get; } = GameController.Instance!.Owe(Prize.Goods, Prize.Amount);
}

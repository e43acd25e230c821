using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.Statistics;

/// <summary>The machine's statistics since the player began, his stake, and the free spins that he has left.</summary>
public sealed class SlotsDataLT : SlotsData
{
    public int freeSpins, selectedLines = int.MaxValue, lineBet = 1;

    /// <summary>What all spins together have brought towards levels; below 0 for a player from before there were any.</summary>
    public float levelPoints = -1;

    /// <summary>How often each symbol has landed on the middle row; behind them, the wins.</summary>
    public int[] collected = new int[(int)Symbols.End + 1];

    public override void Apply()
    {
        base.Apply();
        // A build with other symbols may have written it.
        Array.Resize(ref collected, (int)Symbols.End + 1);
        if (levelPoints < 0 || !float.IsFinite(levelPoints)) SlotLevel.CountEarlierSpins(this);
    }
}

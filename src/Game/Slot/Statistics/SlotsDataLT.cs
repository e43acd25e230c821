namespace Hopreel.Game.Slot.Statistics;

/// <summary>The machine's statistics since the player began, and the free spins that he has left.</summary>
public sealed class SlotsDataLT : SlotsData
{
    public int freeSpins;
}

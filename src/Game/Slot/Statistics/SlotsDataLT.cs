namespace Hopreel.Game.Slot.Statistics;

/// <summary>The machine's statistics since the player began.</summary>
public sealed class SlotsDataLT : SlotsData;

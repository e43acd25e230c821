namespace Hopreel.Game.Slot;

/// <summary>The machine's statistics since the player began.</summary>
public sealed class SlotsDataLT : SlotsData;

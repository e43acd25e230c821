namespace Hopreel.Game.Slot.Rules;

/// <summary>One win of a spin.</summary>
public sealed class WinData
{
    /// <summary>The cells whose symbols make up the win.</summary>
    public required IReadOnlyList<RayCaster> Cells { get; init; }

    public int Pay { get; init; }
    public int FreeSpins { get; init; }
    public int FreeStars { get; init; }

    /// <summary>The symbol whose line reward (<see cref="LinePrize"/>) the player gets. Gold, Bag and End mean that there is none.</summary>
    public Symbols WinEvent { get; init; } = Symbols.End;
}

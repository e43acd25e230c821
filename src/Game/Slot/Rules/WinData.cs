namespace Hopreel.Game.Slot.Rules;

/// <summary>One win of a spin.</summary>
public sealed class WinData
{
    /// <summary>Where the symbols stand that make it.</summary>
    public required IReadOnlyList<RayCaster> Cells { get; init; }

    public int Pay { get; init; }
    public int FreeSpins { get; init; }
    public int FreeStars { get; init; }

    /// <summary>Whose line reward it brings.</summary>
    public Symbols WinEvent { get; init; } = Symbols.End;
}

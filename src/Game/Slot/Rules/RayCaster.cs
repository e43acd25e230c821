namespace Hopreel.Game.Slot.Rules;

/// <summary>A cell in the window of the slot machine: the place of one row on one reel.</summary>
public sealed class RayCaster(int reel, int row)
{
    public int Reel => reel;

    /// <summary>Number of the row. 0 is the lowest.</summary>
    public int Row => row;

    /// <summary>The symbol that the last spin shows in this cell. End before the first spin.</summary>
    public Symbols ID { get; set; } = Symbols.End;

    /// <summary>Whether a wild covers the cell.</summary>
    public bool IsWild { get; set; }

    /// <summary>Whether the cell counts as this symbol on a payline. A wild counts as any symbol.</summary>
    public bool Shows(Symbols symbol) => IsWild || ID == symbol;
}

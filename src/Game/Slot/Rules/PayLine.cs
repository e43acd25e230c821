namespace Hopreel.Game.Slot.Rules;

/// <summary>A row of the pay table: the symbols that a payline must show, and what they pay.</summary>
public sealed class PayLine
{
    /// <summary>The required symbols, one for each reel from the left. A row with fewer never matches.</summary>
    public Symbols[] line = [];

    /// <summary>Coins for each carrot bet on the line.</summary>
    public int pay;

    /// <summary>Stars that only decide which row of the pay table applies if several match. The player never receives them.</summary>
    public int freeStars;

    public int freeSpins;

    /// <summary>The symbol whose line reward (<see cref="LinePrize"/>) the player gets. Gold, Bag and End mean that there is no line reward.</summary>
    public Symbols LineEvent = Symbols.End;

    public bool Matches(IReadOnlyList<RayCaster> cells)
    {
        if (line.Length < cells.Count)
            return false;
        for (int i = 0; i < cells.Count; i++)
            if (line[i] != Symbols.Any && !cells[i].Shows(line[i]))
                return false;
        return true;
    }

    /// <summary>
    /// Whether only the last reel still decides if this row matches. True if the row
    /// requires a symbol on the last reel, and all other reels show what the row requires.
    /// </summary>
    public bool DependsOnLast(IReadOnlyList<RayCaster> cells) =>
        line.Length >= cells.Count && line[cells.Count - 1] != Symbols.Any && Matches([.. cells.SkipLast(1)]);

    /// <summary>Returns the cells on which the row requires a certain symbol.</summary>
    public List<RayCaster> GetWinningCells(IReadOnlyList<RayCaster> cells) => [.. cells.Where((_, i) => line[i] != Symbols.Any)];
}

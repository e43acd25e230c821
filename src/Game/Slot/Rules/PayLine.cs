namespace Hopreel.Game.Slot.Rules;

/// <summary>A row of the pay table: what must stand on a payline, reel by reel, and what that gives.</summary>
public sealed class PayLine
{
    /// <summary>Reels beyond its end may show anything.</summary>
    public Symbols[] line = [];

    /// <summary>Coins for each carrot on the line.</summary>
    public int pay;

    /// <summary>For ranking rows that match together.</summary>
    public int freeStars;

    public int freeSpins;

    /// <summary>Whose line reward is given, if any.</summary>
    public Symbols LineEvent = Symbols.End;

    public bool Matches(IReadOnlyList<RayCaster> cells)
    {
        for (int i = 0; i < cells.Count && i < line.Length; i++)
            if (line[i] != Symbols.Any && !cells[i].Shows(line[i])) return false;
        return true;
    }

    /// <summary>The cells that the row asks about.</summary>
    public List<RayCaster> Winners(IReadOnlyList<RayCaster> cells) => [.. cells.Where((_, i) => i < line.Length && line[i] != Symbols.Any)];
}

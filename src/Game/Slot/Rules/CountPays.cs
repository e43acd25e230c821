namespace Hopreel.Game.Slot.Rules;

/// <summary>Pays for a number of one symbol, wherever it stands among the cells that count.</summary>
public sealed class CountPays
{
    public bool use = true;
    public Symbols symbol;
    public List<Row> rows = [];

    public sealed class Row
    {
        /// <summary>Exactly so many: three are not two.</summary>
        public int count;

        public int pay, freeSpins, freeStars;
    }

    /// <summary>The win among these cells, or null. Of several rows for the same number the last one counts.</summary>
    /// <param name="carrots">Staked on the spin. The rows say what a carrot on each line brings.</param>
    public WinData? FindWin(IReadOnlyList<RayCaster> cells, int carrots, int lines)
    {
        if (!use) return null;
        int count = 0;
        foreach (var cell in cells)
            if (cell.ID == symbol) count++;
        if (count == 0 || rows.FindLast(row => row.count == count) is not { } won) return null;
        var (pay, stars) = (won.pay * carrots / lines, won.freeStars * carrots / lines);
        return pay + won.freeSpins + stars == 0 ? null : new()
        {
            Cells = [.. cells.Where(cell => cell.ID == symbol)], Pay = pay, FreeSpins = won.freeSpins, FreeStars = stars,
        };
    }
}

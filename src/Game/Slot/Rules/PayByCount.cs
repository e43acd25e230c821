namespace Hopreel.Game.Slot.Rules;

/// <summary>Pay table for one symbol. What it pays depends on how many of these symbols appear in the counted rows, at any position.</summary>
public sealed class PayByCount
{
    public bool use = true;
    public Symbols symbol;
    public List<Row> rows = [];

    public sealed class Row
    {
        /// <summary>The exact number of symbols that the row applies to. A row for two symbols does not apply to three.</summary>
        public int count;

        public int pay,
            freeSpins,
            freeStars;
    }

    /// <summary>Returns the win among these cells, or null if there is none. If several rows have the same count, the last one applies.</summary>
    /// <param name="totalBet">
    /// Total bet of the spin in carrots. The coins and stars in the rows apply to a bet of one carrot on each line; free spins do not depend on the bet.
    /// </param>
    /// <param name="lineCount">Number of paylines of the machine.</param>
    public WinData? FindWin(IReadOnlyList<RayCaster> cells, int totalBet, int lineCount)
    {
        if (!use)
            return null;
        int count = 0;
        foreach (var cell in cells)
            if (cell.ID == symbol)
                count++;
        if (count == 0 || rows.FindLast(row => row.count == count) is not { } won)
            return null;
        var (pay, stars) = (won.pay * totalBet / lineCount, won.freeStars * totalBet / lineCount);
        return pay + won.freeSpins + stars == 0
            ? null
            : new()
            {
                Cells = [.. cells.Where(cell => cell.ID == symbol)],
                Pay = pay,
                FreeSpins = won.freeSpins,
                FreeStars = stars,
            };
    }
}

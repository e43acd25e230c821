namespace Hopreel.Game.Slot.Rules;

/// <summary>A payline: one cell on each reel, and what the line won in the last spin.</summary>
public sealed class LineBehavior(int number, IReadOnlyList<RayCaster> cells)
{
    /// <summary>Raised when the line must start or stop flashing. The argument is true for start.</summary>
    public event Action<bool>? LineFlashingEvent;

    /// <summary>Number of the line, counted from 1.</summary>
    public int Number => number;

    public IReadOnlyList<RayCaster> rayCasters => cells;

    public WinData? win { get; private set; }

    /// <summary>Finds the best matching row of the pay table. A later row replaces an earlier one if it has a higher pay or more stars.</summary>
    /// <param name="lineBet">Carrots bet on the line.</param>
    public void FindWin(IReadOnlyList<PayLine> payTable, int lineBet)
    {
        PayLine? best = null;
        foreach (var row in payTable)
            if (row.Matches(cells) && (best == null || row.pay > best.pay || row.freeStars > best.freeStars))
                best = row;

        win =
            best == null
                ? null
                : new()
                {
                    Cells = best.GetWinningCells(cells),
                    Pay = best.pay * lineBet,
                    FreeSpins = best.freeSpins,
                    WinEvent = best.LineEvent,
                };
    }

    public void ResetLineWinning() => win = null;

    public void LineFlashing(bool flashing) => LineFlashingEvent.Raise(flashing);
}

namespace Hopreel.Game.Slot.Rules;

/// <summary>A payline: a cell on each reel, and what it won.</summary>
public sealed class LineBehavior(int number, IReadOnlyList<RayCaster> cells)
{
    /// <summary>The line flashes from true to false.</summary>
    public event Action<bool>? LineFlashingEvent;

    /// <summary>Counted from 1.</summary>
    public int Number => number;

    public IReadOnlyList<RayCaster> rayCasters => cells;

    public WinData? win { get; private set; }

    /// <summary>Of the rows that match, a later one wins by a higher pay or by more stars.</summary>
    public void FindWin(IReadOnlyList<PayLine> payTable, int bet)
    {
        PayLine? best = null;
        foreach (var row in payTable)
            if (row.Matches(cells) && (best == null || row.pay > best.pay || row.freeStars > best.freeStars)) best = row;

        win = best == null ? null : new()
        {
            Cells = best.Winners(cells),
            Pay = best.pay * bet, FreeSpins = best.freeSpins, WinEvent = best.LineEvent,
        };
    }

    public void ResetLineWinning() => win = null;

    public void LineFlashing(bool flashing) => LineFlashingEvent.Raise(flashing);
}

/*
 * Builds the paylines from the settings once, then switches their selection and flashing.
 */
namespace Hopreel.Game.Slot;

/// <summary>The paylines, of which the player plays the first so many.</summary>
public sealed class LinesController
{
    public LinesController(SlotMachineSettings settings, IReadOnlyList<RayCaster> cells)
    {
        // The position in an entry is the reel and the value is the row: 1, 0, 2 takes row 1 of
        // reel 0, row 0 of reel 1, row 2 of reel 2.
        Lines = [.. settings.paylines.Select((rows, i) => new LineBehavior(i + 1, [.. rows.Select((row, reel) => Cell(reel, row))]))];

        // Throws if no cell matches, so the settings must fit the grid.
        RayCaster Cell(int reel, int row) => cells.First(cell => cell.Reel == reel && cell.Row == row);
    }

    public IReadOnlyList<LineBehavior> Lines { get; }

    public int LinesCount => Lines.Count;

    /// <summary>Selects the first lines and no others.</summary>
    public void ChangeSelectedLinesHandler(int count, bool burn)
    {
        foreach (var line in Lines)
        {
            // Numbers start at 1, so a count of 0 deselects all.
            if (line.Number <= count) line.Select(true, burn);
            else if (line.IsSelected) line.Select(false);
        }
    }

    public void HideAllLines()
    {
        foreach (var line in Lines) line.LineFlashing(false);
    }
}

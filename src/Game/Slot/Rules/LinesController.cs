namespace Hopreel.Game.Slot.Rules;

/// <summary>All paylines of a machine. In a spin, only the lines that the player has bet on can win.</summary>
public sealed class LinesController
{
    public LinesController(SlotMachineSettings settings, IReadOnlyList<RayCaster> cells)
    {
        Lines = [.. settings.CreateLines().Select((rows, i) => new LineBehavior(i + 1, [.. rows.Select((row, reel) => Cell(reel, row))]))];

        RayCaster Cell(int reel, int row) => cells.First(cell => cell.Reel == reel && cell.Row == row);
    }

    public IReadOnlyList<LineBehavior> Lines { get; }

    public void HideAllLines()
    {
        foreach (var line in Lines)
            line.LineFlashing(false);
    }
}

namespace Hopreel.Game.Slot.Rules;

/// <summary>Finds what a spin has won: along the paylines, and by counting symbols.</summary>
public sealed class WinController
{
    readonly SlotMachineSettings settings;
    readonly ReelData[] reels;
    readonly RayCaster[] cells,
        countedCells;

    public WinController(SlotMachineSettings settings, ReelData[] reels)
    {
        this.settings = settings;
        this.reels = reels;
        cells =
        [
            .. from reel in Enumerable.Range(0, reels.Length) from row in Enumerable.Range(0, SlotMachineSettings.VisibleRows) select new RayCaster(reel, row),
        ];
        countedCells = [.. cells.Where(cell => settings.countedRows.Contains(cell.Row))];
        linesController = new(settings, cells);
    }

    public LinesController linesController { get; }

    public WinData? scatterWin { get; private set; }
    public WinData? goldWin { get; private set; }
    public WinData? bagWin { get; private set; }
    public WinData? starWin { get; private set; }

    /// <summary>Carrots bet on each line. Wins are multiplied by it.</summary>
    public int LineBet { get; private set; } = 1;

    /// <summary>Total bet in carrots: <see cref="LineBet"/> times the number of lines bet on.</summary>
    public int TotalBet { get; private set; } = 1;

    public IEnumerable<WinData> Wins => linesController.Lines.Select(line => line.win).Concat([scatterWin, goldWin, bagWin, starWin]).OfType<WinData>();

    /// <summary>Every cell that belongs to a win, without duplicates.</summary>
    public IEnumerable<RayCaster> WinningCells => Wins.SelectMany(win => win.Cells).Distinct();

    /// <summary>Finds all wins for the given stops of the reels.</summary>
    /// <param name="selectedLines">How many lines the player has bet on, counted from the first.</param>
    /// <param name="wildReel">The reel that a wild covers, or −1.</param>
    public void SearchWinSymbols(IReadOnlyList<int> stops, int selectedLines = int.MaxValue, int lineBet = 1, int wildReel = -1)
    {
        ResetWin();
        int lineCount = Math.Max(1, linesController.Lines.Count);
        (LineBet, TotalBet) = (lineBet, lineBet * Math.Min(selectedLines, lineCount));
        foreach (var cell in cells)
            (cell.ID, cell.IsWild) = (reels[cell.Reel].SymbolAt(stops[cell.Reel], cell.Row), cell.Reel == wildReel);
        foreach (var line in linesController.Lines.Take(selectedLines))
            line.FindWin(settings.payTable, lineBet);
        scatterWin = settings.scatterPays.FindWin(countedCells, TotalBet, lineCount);
        goldWin = settings.goldPays.FindWin(countedCells, TotalBet, lineCount);
        bagWin = settings.bagPays.FindWin(countedCells, TotalBet, lineCount);
        starWin = settings.starPays.FindWin(countedCells, TotalBet, lineCount);
    }

    public bool HasAnyWinn()
    {
        if ((scatterWin ?? goldWin ?? bagWin ?? starWin) != null)
            return true;
        foreach (var line in linesController.Lines)
            if (line.win != null)
                return true;
        return false;
    }

    /// <summary>
    /// Returns the coins for counted symbols, except <see cref="starWin"/>, and for
    /// matching rows of the pay table, without line rewards (<see cref="LinePrize"/>).
    /// </summary>
    public int GetWinCoins()
    {
        int coins = (scatterWin?.Pay ?? 0) + (goldWin?.Pay ?? 0) + (bagWin?.Pay ?? 0);
        foreach (var line in linesController.Lines)
            coins += line.win?.Pay ?? 0;
        return coins;
    }

    /// <summary>
    /// Returns how much the spin adds for a feature that collects a symbol, such as a quest. This is the number of these symbols in the counted
    /// rows (by default the middle one), multiplied by the average bet on the machine's lines. For <see cref="Symbols.End"/> it is the total bet
    /// if the spin won anything, otherwise 0. So each carrot fills a quest equally fast, however much the player bets at once.
    /// </summary>
    public int CountCollected(Symbols symbol)
    {
        if (symbol == Symbols.End)
            return HasAnyWinn() ? TotalBet : 0;
        int lineCount = Math.Max(1, linesController.Lines.Count);
        var (whole, rest) = Math.DivRem(countedCells.Count(cell => cell.ID == symbol) * TotalBet, lineCount);
        // If the player has not bet on all lines, the result can be a fraction. It is rounded up or down at random, so that the average is right.
        return rest > 0 && RandFuncs.RndRange(0, lineCount) < rest ? whole + 1 : whole;
    }

    public void ResetWin()
    {
        foreach (var line in linesController.Lines)
            line.ResetLineWinning();
        scatterWin = goldWin = bagWin = starWin = null;
    }
}

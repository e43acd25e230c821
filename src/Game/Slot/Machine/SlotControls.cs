using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Slot.Machine;

/// <summary>
/// The player's settings for the next spin: number of lines, bet and automatic spins. Also takes the payment for spins and keeps the free spins.
/// </summary>
public sealed class SlotControls(SlotMachineSettings settings, SlotPlayer player)
{
    /// <summary>When the game lowers a bet, the player can then pay for this many spins, unless the bet is already down to one carrot on each line.</summary>
    const int AffordableSpins = 10;

    int autoSpinsCounter;

    /// <summary>Whether the player has stopped automatic spins, and no paid spin has started since. They then start each free spin that is left.</summary>
    bool freeSpinsWait;

    readonly int lineCount = Math.Max(1, settings.CreateLines().Length),
        maxLineBet = Math.Max(1, settings.maxLineBet);

    /// <summary>Raised when the number of lines that the player bets on has changed.</summary>
    public event Action? ChangeSelectedLinesEvent;

    /// <summary>Raised when a spin should start and the player has no carrots at all.</summary>
    public event Action? BetRefusedEvent;

    /// <summary>
    /// Raised when a spin should start and the player has too few carrots for the bet. The
    /// bet has been lowered to at most a tenth of their carrots, but not below one carrot on each line.
    /// </summary>
    public event Action? BetLoweredEvent;

    public int TotalBet => GetTotalBet(SelectedLinesCount, LineBet);

    /// <summary>How many lines the player bets on, counted from the first.</summary>
    public int SelectedLinesCount
    {
        get => Math.Clamp(Data.selectedLines, 1, lineCount);
        set
        {
            int before = SelectedLinesCount;
            if (CanChangeBet)
                Data.selectedLines = Math.Clamp(value, 1, lineCount);
            if (SelectedLinesCount != before)
                ChangeSelectedLinesEvent.Raise();
        }
    }

    /// <summary>Carrots bet on each of the selected lines.</summary>
    public int LineBet
    {
        get => Math.Clamp(Data.lineBet, 1, maxLineBet);
        set
        {
            if (CanChangeBet)
                Data.lineBet = Math.Clamp(value, 1, maxLineBet);
        }
    }

    /// <summary>The highest bet that the machine allows and the player can pay, on all lines if possible.</summary>
    public (int Lines, int LineBet) MaxBet => (Math.Clamp(player.Carrots, 1, lineCount), Math.Clamp(player.Carrots / lineCount, 1, maxLineBet));

    /// <summary>Whether the player can change the bet. False while there are free spins, because these use the bet that won them.</summary>
    public bool CanChangeBet => !HasFreeSpin;

    public int FreeSpins
    {
        get => Data.freeSpins;
        private set => Data.freeSpins = value;
    }

    /// <summary>
    /// Whether automatic spins are on. They end with a click, after <see cref="AutoSpinCount"/> paid spins and the free
    /// spins that these have won, when the carrots run out, or when the player leaves the machine or the game.
    /// </summary>
    public bool Auto { get; private set; }

    /// <summary>Number of automatic spins after which the machine stops. 0 if automatic spins go on until the player stops them.</summary>
    public int AutoSpinCount { get; private set; } = settings.autoSpinCounts.FirstOrDefault();

    /// <summary>How many of the <see cref="AutoSpinCount"/> automatic spins are still to come. 0 if there is no limit.</summary>
    public int AutoSpinsLeft => Math.Max(0, AutoSpinCount - autoSpinsCounter);

    /// <summary>Whether the player can choose anything at this machine: the lines, the bet or the number of automatic spins.</summary>
    public bool HasBetOptions => lineCount * maxLineBet > 1 || settings.autoSpinCounts.Length > 0;

    public bool HasFreeSpin => FreeSpins > 0;
    public bool HasCarrotsForBet => player.Carrots >= TotalBet;
    public bool HoldToAutoSpin => settings.holdToAutoSpin;
    public bool UseManualStop => (settings.manualStop || GameController.PlayerStopsReels) && !Auto;
    public bool ShouldSpinAutomatically => Auto || settings.autoPlayFreeSpins && HasFreeSpin && !freeSpinsWait;

    static SlotsDataLT Data => StorageController.Part<SlotsDataLT>();

    public void AddFreeSpins(int count) => FreeSpins += count;

    /// <summary>Uses up a free spin as payment for a spin.</summary>
    public void ApplyFreeSpin()
    {
        FreeSpins--;
        StorageController.Instance.SaveAll();
    }

    /// <summary>Returns the price of a spin in carrots, after limiting both numbers to what the machine allows.</summary>
    public int GetTotalBet(int selectedLines, int lineBet) => Math.Clamp(selectedLines, 1, lineCount) * Math.Clamp(lineBet, 1, maxLineBet);

    /// <summary>Called when the player opens the machine. On the first visit of a day, lowers a bet that the player could not pay ten times.</summary>
    public void LowerBetOnNewDay()
    {
        if (CanChangeBet && DateTimeUtils.TryStartNewDay(ref Data.day))
            LowerLineBet();
    }

    /// <param name="step">1 for the next higher number that the machine offers, −1 for the next lower one.</param>
    public void ChangeAutoSpinCount(int step)
    {
        int[] counts = settings.autoSpinCounts;
        if (counts.Length > 0)
            AutoSpinCount = counts[Math.Clamp(Array.IndexOf(counts, AutoSpinCount) + step, 0, counts.Length - 1)];
    }

    /// <param name="startedSpins">How many automatic spins have started already.</param>
    public void SetAutoSpinsMode(int startedSpins = 0)
    {
        if (!Auto)
            (Auto, freeSpinsWait, autoSpinsCounter) = (true, false, startedSpins);
    }

    public void ResetAutoSpinsMode() => (Auto, autoSpinsCounter) = (false, 0);

    /// <summary>Ends automatic spins because the player has tapped the button. Free spins then do not follow by themselves either.</summary>
    public void StopAutoSpins()
    {
        freeSpinsWait |= Auto;
        ResetAutoSpinsMode();
    }

    /// <summary>Takes the player's carrots for a spin. The caller must have checked that there are enough.</summary>
    public void ApplyBet()
    {
        player.AddCarrots(-TotalBet);
        freeSpinsWait = false;
        if (Auto)
            autoSpinsCounter++;
        MachineStatistics.Instance.OnBet(TotalBet, manual: !Auto);
    }

    /// <summary>Called when a spin should start and the player has too few carrots for it.</summary>
    public void HandleTooFewCarrots()
    {
        MachineStatistics.Instance.OnLackOfCarrots();
        if (player.Carrots == 0)
        {
            BetRefusedEvent.Raise();
            return;
        }
        LowerLineBet();
        // The number of lines only decreases if the player has too few carrots for one on each.
        SelectedLinesCount = Math.Min(SelectedLinesCount, player.Carrots);
        BetLoweredEvent.Raise();
    }

    // Lowers the bet to an amount that the player can pay several times, if possible. Otherwise the next spin could use up all remaining carrots.
    void LowerLineBet() => LineBet = Math.Min(LineBet, player.Carrots / (AffordableSpins * SelectedLinesCount));
}

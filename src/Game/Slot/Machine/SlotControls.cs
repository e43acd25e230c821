using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Slot.Machine;

/// <summary>What the next spin is to be: paid, free, or one of a row that runs by itself; and what is staked on it.</summary>
public sealed class SlotControls(SlotMachineSettings settings, SlotPlayer player)
{
    /// <summary>So many spins the player can pay for with a stake that he has not chosen himself.</summary>
    const int SpinsPaid = 10;

    int autoSpinsCounter;

    readonly int lines = Math.Max(1, settings.CreateLines().Length), maxLineBet = Math.Max(1, settings.maxLineBet);

    /// <summary>The player stakes on more or fewer lines.</summary>
    public event Action? ChangeSelectedLinesEvent;

    /// <summary>The player has asked for a spin, and has no carrot.</summary>
    public event Action? BetRefusedEvent;

    /// <summary>He has some, but too few for his stake: it has fallen to what he can pay for some time.</summary>
    public event Action? BetLoweredEvent;

    public int TotalBet => TotalOf(SelectedLinesCount, LineBet);

    /// <summary>How many lines are played, from the first.</summary>
    public int SelectedLinesCount
    {
        get => Math.Clamp(Data.selectedLines, 1, lines);
        set
        {
            int before = SelectedLinesCount;
            if (CanChangeBet) Data.selectedLines = Math.Clamp(value, 1, lines);
            if (SelectedLinesCount != before) ChangeSelectedLinesEvent.Raise();
        }
    }

    /// <summary>Carrots on each of them.</summary>
    public int LineBet
    {
        get => Math.Clamp(Data.lineBet, 1, maxLineBet);
        set
        {
            if (CanChangeBet) Data.lineBet = Math.Clamp(value, 1, maxLineBet);
        }
    }

    /// <summary>As much as the machine takes and the player has, on all lines if he can.</summary>
    public (int Lines, int LineBet) MaxBet => (Math.Clamp(player.Carrots, 1, lines), Math.Clamp(player.Carrots / lines, 1, maxLineBet));

    /// <summary>Free spins are played as they were won.</summary>
    public bool CanChangeBet => !HasFreeSpin;

    public int FreeSpins
    {
        get => Data.freeSpins;
        private set => Data.freeSpins = value;
    }

    /// <summary>Spin after spin, until a click or until the carrots run short.</summary>
    public bool Auto { get; private set; }

    /// <summary>After how many automatic spins the machine stops; 0: when the player says so.</summary>
    public int AutoSpinCount { get; private set; } = settings.autoSpinCounts.FirstOrDefault();

    /// <summary>How many of them are still to come.</summary>
    public int AutoSpinsLeft => AutoSpinCount - autoSpinsCounter;

    /// <summary>Whether there is more than one way to play.</summary>
    public bool HasChoice => lines * maxLineBet > 1 || settings.autoSpinCounts.Length > 0;

    public bool HasFreeSpin => FreeSpins > 0;
    public bool HasCarrotsForBet => player.Carrots >= TotalBet;
    public bool HoldToAutoSpin => settings.holdToAutoSpin;
    public bool UseManualStop => (settings.manualStop || GameController.StopsReels) && !Auto;
    public bool SpinsByItself => Auto || settings.autoPlayFreeSpins && HasFreeSpin;

    static SlotsDataLT Data => StorageController.Part<SlotsDataLT>();

    public void AddFreeSpins(int count) => FreeSpins += count;

    /// <summary>Takes one of them as the stake of a spin.</summary>
    public void ApplyFreeSpin()
    {
        FreeSpins--;
        StorageController.Instance!.SaveAll();
    }

    /// <summary>What a spin would cost with such a stake, as far as the machine takes it.</summary>
    public int TotalOf(int selectedLines, int lineBet) => Math.Clamp(selectedLines, 1, lines) * Math.Clamp(lineBet, 1, maxLineBet);

    /// <summary>The player comes to the machine. However much he staked yesterday, a new day begins with a stake that he can pay ten times.</summary>
    public void BeginDay()
    {
        if (CanChangeBet && DateTimeUtils.MoveOn(ref Data.day)) LowerBet();
    }

    /// <param name="step">1 for the next of the machine's counts, -1 for the one before it.</param>
    public void ChangeAutoSpinCount(int step)
    {
        int[] counts = settings.autoSpinCounts;
        if (counts.Length > 0) AutoSpinCount = counts[Math.Clamp(Array.IndexOf(counts, AutoSpinCount) + step, 0, counts.Length - 1)];
    }

    /// <param name="begun">So many of them have begun already.</param>
    public void SetAutoSpinsMode(int begun = 0) => SetAuto(true, begun);

    public void ResetAutoSpinsMode() => SetAuto(false);

    /// <summary>Takes the stake of a spin. Look first whether the player has it.</summary>
    public void ApplyBet()
    {
        player.AddCarrots(-TotalBet);
        if (Auto) autoSpinsCounter++;
        MachineStatistics.Instance!.OnBet(TotalBet, manual: !Auto);
    }

    /// <summary>The player has too few carrots for the spin that he asked for.</summary>
    public void RefuseBet()
    {
        MachineStatistics.Instance!.OnLackOfCarrots();
        if (player.Carrots == 0)
        {
            BetRefusedEvent.Raise();
            return;
        }
        // Not to all that he has: his next tap would take it.
        LowerBet();
        BetLoweredEvent.Raise();
    }

    // On as many lines as before, if there is a carrot for each.
    void LowerBet()
    {
        int most = player.Carrots / SpinsPaid;
        if (TotalBet <= most) return;
        LineBet = most / SelectedLinesCount;
        SelectedLinesCount = Math.Min(SelectedLinesCount, most);
    }

    void SetAuto(bool auto, int begun = 0)
    {
        if (Auto == auto) return;
        (Auto, autoSpinsCounter) = (auto, begun);
    }
}

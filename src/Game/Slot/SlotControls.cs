namespace Hopreel.Game.Slot;

/// <summary>The player's stake, the row of automatic spins and the free spins.</summary>
public sealed class SlotControls
{
    readonly SlotMachineSettings settings;
    readonly SlotPlayer player;
    readonly LinesController lines;

    public SlotControls(SlotMachineSettings settings, SlotPlayer player, LinesController lines)
    {
        (this.settings, this.player, this.lines) = (settings, player, lines);
        SetSelectedLinesCount(lines.LinesCount, burn: false);
    }

    public event Action<int>? ChangeTotalBetEvent;
    public event Action<int>? ChangeFreeSpinsEvent;
    public event Action<int>? ChangeAutoSpinsCounterEvent;
    public event Action<bool>? ChangeAutoSpinModeEvent;

    /// <summary>Whether stake and lines may be changed now. The spin button always answers.</summary>
    public event Action<bool>? ChangeControlActivityEvent;

    /// <summary>The player has too few carrots for the spin that he asked for.</summary>
    public event Action? BetRefusedEvent;

    public int LineBet { get; private set; } = 1;
    public int SelectedLinesCount { get; private set; }
    public int FreeSpins { get; private set; }

    /// <summary>Spin after spin, until a click or until the carrots run short.</summary>
    public bool Auto { get; private set; }

    /// <summary>How many spins the running row has had.</summary>
    public int AutoSpinsCounter { get; private set; }

    public bool ControlActivity { get; private set; } = true;

    public int TotalBet => LineBet * SelectedLinesCount;
    public bool HasFreeSpin => FreeSpins > 0;
    public bool HasCarrotsForBet => player.Carrots >= TotalBet;
    public bool HoldToAutoSpin => settings.holdToAutoSpin;
    public bool UseManualStop => settings.manualStop && !Auto;
    public bool SpinsByItself => Auto || settings.autoPlayFreeSpins && HasFreeSpin;

    public void SetLineBet(int count)
    {
        count = Math.Clamp(count, 1, Math.Max(1, settings.maxLineBet));
        if (count == LineBet) return;
        LineBet = count;
        ChangeTotalBetEvent.Raise(TotalBet);
    }

    public void SetSelectedLinesCount(int count, bool burn)
    {
        count = Math.Clamp(count, 1, lines.LinesCount);
        if (count == SelectedLinesCount) return;
        SelectedLinesCount = count;
        lines.ChangeSelectedLinesHandler(count, burn);
        ChangeTotalBetEvent.Raise(TotalBet);
    }

    /// <summary>Selects the lines up to this one; a tap on a selected line takes it and those after it away.</summary>
    public void LineButton_Click(LineBehavior line)
    {
        if (ControlActivity) SetSelectedLinesCount(line.IsSelected ? line.Number - 1 : line.Number, burn: true);
    }

    public void AddFreeSpins(int count)
    {
        if (count == 0) return;
        FreeSpins = Math.Max(0, FreeSpins + count);
        ChangeFreeSpinsEvent.Raise(FreeSpins);
    }

    public void SetAutoSpinsMode()
    {
        SetAutoSpinsCounter(0);
        SetAuto(true);
    }

    public void ResetAutoSpinsMode() => SetAuto(false);

    public void SetControlActivity(bool activity)
    {
        ControlActivity = activity;
        ChangeControlActivityEvent.Raise(activity);
    }

    /// <summary>Takes the stake of a spin. Look first whether the player has it.</summary>
    public void ApplyBet()
    {
        player.AddCarrots(-TotalBet);
        SlotMachineAnalyiticsController.Instance?.OnBet(TotalBet, manual: !Auto);
        if (Auto) SetAutoSpinsCounter(AutoSpinsCounter + 1);
    }

    public void ApplyFreeSpin() => AddFreeSpins(-1);

    public void RefuseBet()
    {
        SlotMachineAnalyiticsController.Instance?.OnLackOfCarrots();
        BetRefusedEvent.Raise();
    }

    void SetAuto(bool auto)
    {
        if (Auto == auto) return;
        Auto = auto;
        ChangeAutoSpinModeEvent.Raise(auto);
    }

    void SetAutoSpinsCounter(int count)
    {
        if (count == AutoSpinsCounter) return;
        AutoSpinsCounter = count;
        ChangeAutoSpinsCounterEvent.Raise(count);
    }
}

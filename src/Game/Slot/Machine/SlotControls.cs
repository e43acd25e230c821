using Hopreel.Game.Slot.Rules;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Slot.Machine;

/// <summary>What the next spin is to be: paid, free, or one of a row that runs by itself.</summary>
public sealed class SlotControls(SlotMachineSettings settings, SlotPlayer player)
{
    public event Action<bool>? ChangeAutoSpinModeEvent;

    /// <summary>The player has too few carrots for the spin that he asked for.</summary>
    public event Action? BetRefusedEvent;

    /// <summary>A carrot for each line.</summary>
    public int TotalBet => settings.paylines.Length;

    public int FreeSpins
    {
        get => StorageController.Instance!.data.Part<SlotsDataLT>().freeSpins;
        private set => StorageController.Instance!.data.Part<SlotsDataLT>().freeSpins = value;
    }

    /// <summary>Spin after spin, until a click or until the carrots run short.</summary>
    public bool Auto { get; private set; }

    public bool HasFreeSpin => FreeSpins > 0;
    public bool HasCarrotsForBet => player.Carrots >= TotalBet;
    public bool HoldToAutoSpin => settings.holdToAutoSpin;
    public bool UseManualStop => settings.manualStop && !Auto;
    public bool SpinsByItself => Auto || settings.autoPlayFreeSpins && HasFreeSpin;

    public void AddFreeSpins(int count) => FreeSpins += count;

    /// <summary>Takes one of them as the stake of a spin.</summary>
    public void ApplyFreeSpin()
    {
        FreeSpins--;
        StorageController.Instance!.SaveAll();
    }

    public void SetAutoSpinsMode() => SetAuto(true);

    public void ResetAutoSpinsMode() => SetAuto(false);

    /// <summary>Takes the stake of a spin. Look first whether the player has it.</summary>
    public void ApplyBet()
    {
        player.AddCarrots(-TotalBet);
        SlotMachineAnalyiticsController.Instance?.OnBet(TotalBet, manual: !Auto);
    }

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
}

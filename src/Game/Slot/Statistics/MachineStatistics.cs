using Hopreel.Game.Slot.Machine;
using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.Statistics;

/// <summary>
/// Counts what the player bets and wins at the slot machine, both in total and for the current session. The
/// counts are part of the save. Also reports the beginning and end of each visit to the machine to analytics.
/// Leaving the game and returning to it count as end and beginning of a visit even if the player is on the map.
/// </summary>
public sealed class MachineStatistics : SceneSingleton<MachineStatistics>
{
    /// <summary>Exit code for analytics: the player closed the machine's window.</summary>
    public const int ScreenClosed = 2;

    /// <summary>Exit code for analytics: the player left the game.</summary>
    public const int LostFocus = 3;

    /// <summary>Leaving the game ends a visit to the machine only if at least this many seconds have passed since the player last left the game.</summary>
    const int MinSessionSeconds = 6;

    /// <summary>If the player returns to the game after this many seconds or more, a new visit to the machine begins.</summary>
    const int MaxAbsenceSeconds = 60;

    delegate void Change(ref SSlotMachine record);

    double startTime;
    int leftAt;

    /// <summary>Totals since the player began to play the game.</summary>
    public ref SSlotMachine slotMachine => ref StorageController.Part<SlotsDataLT>().slotMachine;

    public ref SSlotMachine slotMachineCurrentSession => ref StorageController.Part<SlotsDataCurrentSession>().slotMachine;

    /// <summary>All coins that the player has ever won at the machine.</summary>
    public int CoinsWon => slotMachine.coinsSpin + StorageController.Part<SlotsDataLT>().lineCoins;

    /// <summary>The counters of symbols that the machine fills for other features, such as quests. Each feature's manager adds its own counter.</summary>
    public List<SymbolCounter> SymbolCounters { get; } = [];

    public void OnWakeUpMachine() => ChangeBothRecords((ref r) => r.machWakeupCount++);

    public void StartMachine()
    {
        startTime = App.Clock.Now;
        AnalyticsController.Track(new MachineSetup());
    }

    public void LeftMachine(int exit)
    {
        int duration = (int)App.Clock.Now - (int)startTime;
        // Restarts the time, so that no second counts twice if this method is called again without StartMachine in between.
        startTime = App.Clock.Now;
        ChangeBothRecords((ref r) => r.session += duration);
        AnalyticsController.Track(new MachineAttempts(SlotMachines.ChosenName, exit));
    }

    /// <summary>Counts a paid spin when it begins. Also updates <see cref="ProgressData.Spin"/>, by which saves are compared.</summary>
    public void OnBet(int bet, bool manual)
    {
        bool first = slotMachineCurrentSession.spin == 0;
        ChangeBothRecords(
            (ref r) =>
            {
                r.carrotsBet += bet;
                r.betSize = bet;
                r.spin++;
                if (first)
                    r.playCount++;
                if (manual)
                    r.manualSpin++;
            }
        );
        int spins = StorageController.Progress.Spin = slotMachine.spin;
        if (first)
            StorageController.Instance.SaveAll();
        if (spins < 10 || spins % 10 == 0)
            AnalyticsController.Click($"Spin-{spins}");
    }

    public void OnLackOfCarrots()
    {
        ChangeBothRecords((ref r) => r.lackCarrotsCount++);
        AnalyticsController.Click($"NOSpin-{slotMachine.lackCarrotsCount}");
    }

    public void OnSpinWinCoin(int coins) =>
        ChangeBothRecords(
            (ref r) =>
            {
                r.coinsSpin += coins;
                r.win++;
                r.sschainWin++;
                r.sschainLost = 0;
            }
        );

    /// <summary>
    /// Adds coins from line rewards. The number is negative if a pick in a mini-game brings less than was counted for it when the spin was decided.
    /// </summary>
    public void OnLineCoins(int coins) => StorageController.Part<SlotsDataLT>().lineCoins += coins;

    public void OnSpinFailedCount() =>
        ChangeBothRecords(
            (ref r) =>
            {
                r.sschainWin = 0;
                r.sschainLost++;
            }
        );

    public void OnLineWin(Symbols symbol) =>
        ChangeBothRecords(
            (ref r) =>
            {
                if (symbol == Symbols.Star)
                    r.heartx3++;
                if (symbol == Symbols.Energy)
                    r.energyx3++;
                if (symbol == Symbols.Raid)
                    r.raidx3++;
                if (symbol == Symbols.Attack)
                    r.attackx3++;
                if (symbol == Symbols.Defense)
                    r.defensex3++;
            }
        );

    /// <summary>Adds carrots from line rewards. As for <see cref="OnLineCoins"/>, the number may be negative.</summary>
    public void OnAddCarrotsGift(int carrots) => ChangeBothRecords((ref r) => r.carrotsGift += carrots);

    /// <summary>Adds carrots that the player got for new levels.</summary>
    public void OnAddCarrotsLevel(int carrots) => ChangeBothRecords((ref r) => r.carrotsLevel += carrots);

    /// <summary>Adds carrots that the player got at the machine for watching an act (a short show in place of an ad).</summary>
    public void OnAddCarrotiAA(int carrots) => ChangeBothRecords((ref r) => r.carrotsiAA += carrots);

    protected override void Init()
    {
        Object.KeepAcrossScenes = true;
        GameController.Instance.Leaving += OnLeaving;
        App.VisibilityChanged += OnFocusChanged;
    }

    protected override void OnDestroy()
    {
        App.VisibilityChanged -= OnFocusChanged;
        base.OnDestroy();
    }

    void OnLeaving()
    {
        int now = DateTimeUtils.GetCurrentTime();
        // No game time has passed if the game is closed while it is minimised. The visit has ended already then.
        if (now - leftAt >= MinSessionSeconds && App.Clock.Now > startTime)
            LeftMachine(LostFocus);
        leftAt = now;
    }

    void OnFocusChanged(bool isVisible)
    {
        if (isVisible && DateTimeUtils.GetCurrentTime() - leftAt >= MaxAbsenceSeconds && App.Scenes.Active != SceneNames.Splash)
            StartMachine();
    }

    void ChangeBothRecords(Change change)
    {
        change(ref slotMachine);
        change(ref slotMachineCurrentSession);
    }
}

using Hopreel.Game.Slot.Rules;

namespace Hopreel.Game.Slot.Statistics;

/// <summary>
/// Counts what is played and won at the machine, twice: since the player began, and for the session. The counts live in
/// the save. It also says when a session at the machine begins and ends.
/// </summary>
public sealed class MachineStatistics : SceneSingleton<MachineStatistics>
{
    /// <summary>How a session ended.</summary>
    public const int ScreenClosed = 2, LostFocus = 3;

    /// <summary>Seconds since the last login below which leaving the game ends no session, and away after which a new one begins.</summary>
    const int ShortestSession = 6, LongestAbsence = 60;

    delegate void Change(ref SSlotMachine record);

    double startTime;
    int leftAt;

    /// <summary>Since the player began.</summary>
    public ref SSlotMachine slotMachine => ref StorageController.Part<SlotsDataLT>().slotMachine;

    public ref SSlotMachine slotMachineCurrentSession => ref StorageController.Part<SlotsDataCurrentSession>().slotMachine;

    /// <summary>All coins that the machine has brought since the player began.</summary>
    public int CoinsWon => slotMachine.coinsSpin + StorageController.Part<SlotsDataLT>().lineCoins;

    /// <summary>What is counted for quests and the like, beside what a spin wins. A feature's manager adds its own.</summary>
    public List<SymbolCount> Counts { get; } = [];

    public void OnWakeUpMachine() => Both((ref r) => r.machWakeupCount++);

    public void StartMachine()
    {
        startTime = App.Clock.Now;
        AnalyticsController.Track(new MachineSetup(slotMachine));
    }

    public void LeftMachine(bool completed, int exit)
    {
        int duration = (int)App.Clock.Now - (int)startTime;
        // The machine may be left again without a new start: no second counts twice.
        startTime = App.Clock.Now;
        Both((ref r) => r.session += duration);
        AnalyticsController.Track(new MachineAttempts(completed, exit, slotMachineCurrentSession));
    }

    /// <summary>A paid spin begins.</summary>
    public void OnBet(int bet, bool manual)
    {
        bool first = slotMachineCurrentSession.spin == 0;
        Both((ref r) =>
        {
            r.carrotsBet += bet;
            r.betSize = bet;
            r.spin++;
            if (first) r.playCount++;
            if (manual) r.manualSpin++;
        });
        int spins = StorageController.Progress.Spin = slotMachine.spin;
        if (first) StorageController.Instance!.SaveAll();
        if (spins < 10 || spins % 10 == 0) AnalyticsController.Click($"Spin-{spins}");
    }

    public void OnLackOfCarrots()
    {
        Both((ref r) => r.lackCarrotsCount++);
        AnalyticsController.Click($"NOSpin-{slotMachine.lackCarrotsCount}");
    }

    /// <summary>A spin paid coins.</summary>
    public void OnSpinWinCoin(int coins) => Both((ref r) =>
    {
        r.coinsSpin += coins;
        r.win++;
        r.sschainWin++;
        r.sschainLost = 0;
    });

    /// <summary>Three alike bring coins, or more or fewer than was thought before the player picked.</summary>
    public void OnLineCoins(int coins) => StorageController.Part<SlotsDataLT>().lineCoins += coins;

    /// <summary>A spin won nothing.</summary>
    public void OnSpinFailedCount() => Both((ref r) =>
    {
        r.sschainWin = 0;
        r.sschainLost++;
    });

    public void OnLineWin(Symbols symbol) => Both((ref r) =>
    {
        if (symbol == Symbols.Star) r.heartx3++;
        if (symbol == Symbols.Energy) r.energyx3++;
        if (symbol == Symbols.Raid) r.raidx3++;
        if (symbol == Symbols.Attack) r.attackx3++;
        if (symbol == Symbols.Defense) r.defensex3++;
    });

    /// <summary>Carrots won at the machine.</summary>
    public void OnAddCarrotsGift(int carrots) => Both((ref r) => r.carrotsGift += carrots);

    /// <summary>Carrots for new levels.</summary>
    public void OnAddCarrotsLevel(int carrots) => Both((ref r) => r.carrotsLevel += carrots);

    /// <summary>Carrots for watching an ad at the machine.</summary>
    public void OnAddCarrotiAA(int carrots) => Both((ref r) => r.carrotsiAA += carrots);

    protected override void Init()
    {
        Object.KeepAcrossScenes = true;
        GameController.Instance!.Leaving += Leave;
        App.FocusChanged += ComeBack;
    }

    protected override void OnDestroy()
    {
        App.FocusChanged -= ComeBack;
        base.OnDestroy();
    }

    void Leave()
    {
        leftAt = DateTimeUtils.GetCurrentTime();
        if (leftAt - StorageController.User.lastLoginTime >= ShortestSession) LeftMachine(completed: false, LostFocus);
    }

    void ComeBack(bool hasFocus)
    {
        if (hasFocus && DateTimeUtils.GetCurrentTime() - leftAt >= LongestAbsence && App.Scenes.Active != SceneNames.Splash) StartMachine();
    }

    void Both(Change change)
    {
        change(ref slotMachine);
        change(ref slotMachineCurrentSession);
    }
}

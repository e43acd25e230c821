using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>
/// Manages the season pass. Tokens, which the player collects at the slot machine, fill one step after another. Each step brings free gifts, and
/// golden gifts for players with the golden ticket. After the last step, tokens bring coins into the bank. A season lasts one month. When it ends,
/// the player gets all gifts that were reached but not taken, and the next season begins.
/// </summary>
public sealed class VintoPassController : SceneSingleton<VintoPassController>
{
    /// <summary>Seconds without any other news on the map before news of the pass is shown.</summary>
    const float QuietSeconds = .8f;

    /// <summary>Name of the window that reports the end of a season and hands over its last gifts.</summary>
    const string SeasonEndWindow = "BattlePassEventPopup";

    static readonly PassTrack[] tracks = Enum.GetValues<PassTrack>();

    readonly SymbolCounter tokenCounter;

    /// <summary>Whether the season has ended while the player was in the game.</summary>
    bool hasEndedDuringPlay;

    public VintoPassController() =>
        tokenCounter = new(() => Settings.tokens, () => ref Data.collected)
        {
            IsOn = () => IsOpen && !Progress.IsBankFull,
            Icon = () => TokenIcon,
            // Once the bank is open, there is no goal: the machine would promise a gift on the map, but the coins come only at the end of the season.
            TakenCount = () => Progress.IsBankOpen ? 0 : Progress.Collected,
            Goal = () => Progress.IsBankOpen ? null : Goal,
        };

    /// <summary>Raised when the pass may have changed for the player: the season, their progress, the gifts they can take, or the golden ticket.</summary>
    public event Action? Changed;

    public event Action? SeasonBegan;

    public static string TokenIcon => $"symbols/{Settings.tokens.FileName()}";

    public bool IsOpen => GameController.Instance.IsFeatureOpen(settings => settings.VintoPassOpenMatchLevel);

    /// <summary>The player's progress, without the <see cref="PendingTokens"/>.</summary>
    public PassProgress Progress =>
        new(Math.Min(Data.PassToday.currentRewardIndex, Settings.steps.Count), Data.PassToday.currentStepCollected, Data.CoinsCollected, IsPayedThisMonth);

    /// <summary>The progress that the player saw when they last looked at the pass. It is not saved: the game starts with the current progress.</summary>
    public PassProgress SeenProgress { get; set; }

    /// <summary>How many tokens complete the current step. After the last step: how many tokens bring the next coins into the bank.</summary>
    public int Goal => GoalOf(Progress.CompletedSteps);

    /// <summary>
    /// Tokens that the player has collected at the slot machine, but that <see cref="Advance"/> has not added to the pass yet. 0 if the settings have no steps,
    /// because nothing can be added then.
    /// </summary>
    public int PendingTokens => HasNoSteps ? 0 : tokenCounter.PendingCount;

    /// <inheritdoc cref="SymbolCounter.IsDoubled"/>
    public bool IsDoubled => tokenCounter.IsDoubled;

    /// <summary>
    /// Whether the player has this season's golden ticket. The ticket is valid until the end of its month, even if the game has begun a later season too
    /// early because the computer's clock was ahead.
    /// </summary>
    public bool IsPayedThisMonth =>
        Data.PayedVintoPassEndingTime > 0
        && Data.PayedVintoPassEndingTime >= Math.Min(Data.CurrentVintoPassEndingTime, DateTimeUtils.GetNextMonthStartingTime());

    public int SecondsLeft => Data.CurrentVintoPassEndingTime - GameServerTimer.GetServerTime();

    /// <summary>Whether the player has not been told about the season yet.</summary>
    public bool IsNew => IsOpen && !Data.IsStartShown;

    /// <summary>How many times the player can take gifts now. A step counts twice if both its free and its golden gifts can be taken.</summary>
    public int UnclaimedCount { get; private set; }

    static VintoPassPresetSettings Settings => VintoPassPresetSettings.Current;

    /// <summary>
    /// Whether the settings have no steps, because the game's files are incomplete. The player's progress then stays unchanged until a complete copy of
    /// the game is started, because the gifts that the player would get are unknown.
    /// </summary>
    static bool HasNoSteps => Settings.steps.Count == 0;

    /// <summary>The golden ticket that the player owns, but has not unpacked yet. Null if there is none.</summary>
    static PendingReward? PendingTicket => StorageController.Progress.PendingRewards.Find(static reward => reward.Goods == Goods.SeasonPass);

    /// <summary>
    /// The ended season whose remaining gifts the player has not got yet. Read from the save, so it is still known after a restart. Null if there is none,
    /// or if the season left no gifts: then the player is not told about its end.
    /// </summary>
    static EndedSeason? UnshownEndedSeason =>
        StorageController.Progress.PendingRewards.FindAll(static reward => reward.KeptFor == SeasonEndWindow) is { Count: > 0 } gifts
            ? new(PassSeason.GetSeasonAt(Data.FarewellTo - 1), Data.FarewellSteps, gifts)
            : null;

    static VintoPassData Data => StorageController.Part<VintoPassData>();

    public static int GoalOf(int step) => Math.Max(1, step < Settings.steps.Count ? Settings.steps[step].goal : Settings.bankGoal);

    public bool IsClaimed(PassTrack track, int step) => MarksOf(track).ElementAtOrDefault(step) == 1;

    public bool CanClaim(PassTrack track, int step) =>
        step < Progress.CompletedSteps && !IsClaimed(track, step) && (track == PassTrack.Free || IsPayedThisMonth);

    /// <summary>Gives the player the gifts of a step, as pending rewards. Returns an empty list if there is nothing to take.</summary>
    public List<PendingReward> Claim(PassTrack track, int step)
    {
        if (!CanClaim(track, step))
            return [];
        Mark(track, step);
        AnalyticsController.Track(new PassClaimed(track.ToString(), step + 1));
        var rewards = Settings.steps[step][track].RecordAsPending();
        RaiseChanged();
        return rewards;
    }

    /// <summary>Adds the <see cref="PendingTokens"/> to the pass: they fill steps and, after the last step, the bank.</summary>
    public void Advance()
    {
        if (HasNoSteps)
            return;
        ref var progress = ref Data.PassToday;
        progress.currentStepCollected += tokenCounter.Take();
        while (progress.currentStepCollected >= GoalOf(progress.currentRewardIndex))
        {
            progress.currentStepCollected -= GoalOf(progress.currentRewardIndex);
            if (progress.currentRewardIndex < Settings.steps.Count)
                progress.currentRewardIndex++;
            else
                Data.CoinsCollected = Math.Min(Data.CoinsCollected + Settings.bankCoins, Settings.bankMost);
        }
        StorageController.Instance.SaveAll();
        RaiseChanged();
    }

    /// <summary>Records that the player has been told about the season, and gives them the season's welcome tokens.</summary>
    public void MarkSeasonAsShown()
    {
        if (!IsNew)
            return;
        Data.IsStartShown = true;
        Data.collected += Settings.welcome;
        StorageController.Instance.SaveAll();
        RaiseChanged();
    }

    /// <summary>
    /// Tells the player the news of the pass when they next look at the map: first how the old season has ended, then, on a later visit to the map,
    /// that a new one has begun.
    /// </summary>
    public void Announce() => InvokeHelper.Invoke(ShowNews, WaitToShowNews());

    /// <summary>
    /// Tells the player that the last season has ended and gives them its remaining gifts. Does nothing if there are none, or if the player has got them.
    /// Called when the player opens the pass, because they may be looking for these gifts.
    /// </summary>
    public static void ShowEndedSeason()
    {
        if (UnshownEndedSeason is { } ended)
            UIMainController.Window<UIBattlePassEventPopup>().Open(ended);
    }

    /// <summary>
    /// Records that the player has been told about the end of the season. Give them the season's gifts in the same frame, so that both are saved
    /// together.
    /// </summary>
    public static void MarkEndAsShown(EndedSeason ended)
    {
        foreach (var gift in ended.Gifts)
            gift.KeptFor = "";
        StorageController.Instance.SaveAll();
    }

    protected override void Init()
    {
        MachineStatistics.Instance.SymbolCounters.Add(tokenCounter);
        var game = GameController.Instance;
        game.ProgressLoaded += () =>
        {
            RaiseChanged();
            SeenProgress = Progress;
        };
        game.LevelReached += _ =>
        {
            if (IsNew)
                Announce();
        };
        GameController.HasHigherHeartLimit.Supply(() => IsPayedThisMonth);
        GameController.GiveSeasonPass.Supply(TakeTicket);
        IapController.Instance.Unpacking += ExchangeLateTicket;
        SpecialOffer.Conditions.Supply(SpecialOfferLocation.BattlePass, () => IsOpen && !IsPayedThisMonth && PendingTicket == null);
        SpecialOffer.SecondsUntilUseless.Supply(SpecialOfferLocation.BattlePass, () => SecondsLeft);
    }

    protected override void OnStart()
    {
        RaiseChanged();
        SeenProgress = Progress;
        // Loads the pictures before the player opens the pass.
        App.Art.Preload(PassSeason.Current.Pictures);
    }

    protected override void OnUpdate() => CheckSeasonEnd();

    static List<int> MarksOf(PassTrack track) => track == PassTrack.Free ? Data.freeclaim : Data.payclaim;

    static void Mark(PassTrack track, int step)
    {
        var marks = MarksOf(track);
        while (marks.Count <= step)
            marks.Add(0);
        marks[step] = 1;
    }

    void RaiseChanged()
    {
        UnclaimedCount = tracks.Sum(track => StepsToClaim(track).Count());
        Changed.Raise();
    }

    IEnumerable<int> StepsToClaim(PassTrack track) => Enumerable.Range(0, Progress.CompletedSteps).Where(step => CanClaim(track, step));

    static IEnumerator<Wait> WaitToShowNews()
    {
        yield return Wait.Until(() => GameServerTimer.CanStartNewDay);
        // Reports the end of a season as soon as the map is quiet if the season ended while the player was in the game. All other news may have to wait
        // until the player has played, because another window may already have greeted them on the map.
        bool hasJustEnded = Instance.hasEndedDuringPlay && UnshownEndedSeason != null;
        yield return Wait.For(Instance.Run(hasJustEnded ? UIGameWindow.WaitUntilQuiet(QuietSeconds) : UIGameWindow.WaitUntilMayInterrupt(QuietSeconds)));
    }

    void ShowNews()
    {
        var ended = UnshownEndedSeason;
        if (ended == null && !IsNew)
            return;
        if (!UIGameWindow.IsMapVisible)
        {
            // Tries again later, because another window has opened first. That may even be the window of this news, with an older message that the
            // player is still reading.
            Announce();
            return;
        }
        UIMainController.Window<UIBattlePassEventPopup>().Open(ended);
    }

    void CheckSeasonEnd()
    {
        // If the computer's clock was ahead, a later season may have begun too early. When the clock is right again, this continues the season of the
        // golden ticket. That season then ends while the ticket is valid, so the player gets its golden gifts.
        if (IsPayedThisMonth)
            Data.CurrentVintoPassEndingTime = Math.Min(Data.CurrentVintoPassEndingTime, Data.PayedVintoPassEndingTime);
        int end = Data.CurrentVintoPassEndingTime;
        if (HasNoSteps || !DateTimeUtils.TryStartNewMonth(ref end))
            return;
        if (PendingTicket is { } ticket)
        {
            // The player got the ticket before the season ended, so the ticket counts for the old season. GiveAll leads to TakeTicket, which calls this
            // method again to end the season.
            ticket.GiveAll();
            return;
        }
        StorageController.Instance.SaveAutomaticChange(() => EndSeason(end));
        SeenProgress = default;
        hasEndedDuringPlay = UIGameWindow.Instance.Exists();
        UIGameWindow.Instance?.UpdateHeartsCount();
        // Raised first, because windows that show the old season must close without changing.
        SeasonBegan.Raise();
        RaiseChanged();
        Announce();
    }

    // Adds up gifts of the same kind.
    static IEnumerable<Gift> Sum(IEnumerable<Gift> gifts) =>
        gifts.GroupBy(static gift => gift.Goods).Select(static kind => new Gift(kind.Key, kind.Sum(static gift => gift.Count)));

    // Ends the season, and adds all gifts that the player has reached but not taken to the save. Tokens collected until now still count for the old
    // season.
    void EndSeason(int end)
    {
        Advance();
        List<Gift> gifts = [.. tracks.SelectMany(track => StepsToClaim(track).SelectMany(step => Settings.steps[step][track].Draw()))];
        if (IsPayedThisMonth && Progress.CoinsInBank > 0)
            gifts.Add(new(Goods.Coins, Progress.CoinsInBank));
        if (gifts.Count > 0)
            foreach (var reward in new GiftPack { Name = "SeasonEnd", gifts = [.. Sum(gifts)] }.RecordAsPending())
                reward.KeptFor = SeasonEndWindow;
        (Data.FarewellTo, Data.FarewellSteps) = (Data.CurrentVintoPassEndingTime, Progress.CompletedSteps);
        (Data.StepsMissed, Data.CoinsMissed) = IsPayedThisMonth ? default : (Progress.CompletedSteps, Progress.CoinsInBank);
        Data.freeclaim.Clear();
        Data.payclaim.Clear();
        (Data.PassToday, Data.CoinsCollected, Data.IsStartShown) = (default, 0, false);
        (Data.CurrentVintoPassEndingTime, Data.PayedVintoPassEndingTime) = (end, Math.Min(Data.PayedVintoPassEndingTime, end));
    }

    // Handles a golden ticket that was paid for just before a season ended, but arrives after its end. The player gets the golden gifts of the old
    // season instead of the ticket. If there are no such gifts, the ticket is valid for the current season.
    void ExchangeLateTicket(IAPProduct product, GiftPack pack)
    {
        CheckSeasonEnd();
        bool isLate = product.SoldAt > 0 && product.SoldAt < DateTimeUtils.GetCurrentMonthStartingTime();
        if (!isLate || Data.StepsMissed <= 0 || pack.gifts.RemoveAll(static gift => gift.Goods == Goods.SeasonPass) == 0)
            return;
        pack.gifts.AddRange(Settings.steps.Take(Data.StepsMissed).SelectMany(static step => step.paid.Draw()));
        if (Data.CoinsMissed > 0)
            pack.gifts.Add(new(Goods.Coins, Data.CoinsMissed));
        pack.gifts = [.. Sum(pack.gifts)];
        (Data.StepsMissed, Data.CoinsMissed) = (0, 0);
    }

    void TakeTicket(int count)
    {
        if (Data.CurrentVintoPassEndingTime == 0)
            CheckSeasonEnd();
        // Assigns the ticket to the season in the save before CheckSeasonEnd can begin a new one, because the player may have got the ticket in the old
        // season.
        Data.PayedVintoPassEndingTime = count < 0 ? 0 : Data.CurrentVintoPassEndingTime;
        CheckSeasonEnd();
        UIGameWindow.Instance?.UpdateHeartsCount();
        RaiseChanged();
    }
}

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
public sealed partial class VintoPassController : SceneSingleton<VintoPassController>
{
    static readonly PassTrack[] tracks = Enum.GetValues<PassTrack>();

    readonly SymbolCounter tokenCounter;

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

    /// <summary>How many times the player can take gifts now. A step counts twice if both its free and its golden gifts can be taken.</summary>
    public int UnclaimedCount { get; private set; }

    static VintoPassPresetSettings Settings => VintoPassPresetSettings.Current;

    /// <summary>
    /// Whether the settings have no steps, because the game's files are incomplete. The player's progress then stays unchanged until a complete copy of
    /// the game is started, because the gifts that the player would get are unknown.
    /// </summary>
    static bool HasNoSteps => Settings.steps.Count == 0;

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
        var rewards = Settings.steps[step][track].RecordAsPending("SeasonPass");
        RaiseChanged();
        return rewards;
    }

    /// <summary>
    /// Adds the <see cref="PendingTokens"/> to the pass: they fill steps and, after the last step, the bank. Called when the tokens have flown to the pass on
    /// the map, when the player opens the pass, and when the season ends.
    /// </summary>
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
        SpecialOffer.Conditions.Supply(SpecialOfferLocation.BattlePass, () => IsOpen && !IsPayedThisMonth && PendingTickets.Count == 0);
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
}

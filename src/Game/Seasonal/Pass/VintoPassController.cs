using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Shop.Offers;
using Hopreel.Game.Shop.Store;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>
/// The season pass: what the machine counts for it fills one step after another, and each brings gifts, more of them to who has the
/// golden ticket. After the last step the bank fills. A season is a month. As it ends, all that was reached and not taken is the
/// player's, and the next begins.
/// </summary>
public sealed class VintoPassController : SceneSingleton<VintoPassController>
{
    /// <summary>Seconds that the player has looked at the map and nothing has come.</summary>
    const float Calm = .8f;

    /// <summary>The window that sees a season off.</summary>
    const string Farewell = "BattlePassEventPopup";

    static readonly PassTrack[] tracks = Enum.GetValues<PassTrack>();

    readonly SymbolCount tokens;

    /// <summary>The old season has ended while the player was at the fair.</summary>
    bool hasSeenEnd;

    public VintoPassController() => tokens = new(() => Settings.tokens, () => ref Data.collected)
    {
        IsOn = () => IsOpen, Icon = () => TokenIcon, Taken = () => Place.Collected, Goal = () => Goal,
    };

    /// <summary>The player knows of the season, has come further, has taken something, or has got the golden ticket.</summary>
    public event Action? Changed;

    /// <summary>Another season has begun.</summary>
    public event Action? SeasonBegan;

    public static string TokenIcon => $"symbols/{Settings.tokens.FileName()}";

    public bool IsOpen => GameController.Instance!.IsAbove(settings => settings.VintoPassOpenMatchLevel);

    /// <summary>As far as the player has come with what he has seen arrive.</summary>
    public PassPlace Place => new(
        Math.Min(Data.PassToday.currentRewardIndex, Settings.steps.Count), Data.PassToday.currentStepCollected, Data.CoinsCollected, IsPayedThisMonth);

    /// <summary>How he saw it last when he looked at the pass.</summary>
    public PassPlace Seen { get; set; }

    /// <summary>Tokens that fill the running step or, after the last one, bring the bank its next coins.</summary>
    public int Goal => GoalOf(Place.Step);

    /// <summary>Tokens that have not arrived yet.</summary>
    public int Waiting => tokens.Waiting;

    /// <inheritdoc cref="SymbolCount.IsDoubled"/>
    public bool IsDoubled => tokens.IsDoubled;

    /// <summary>The player has this season's golden ticket. It lasts as long as its month, also when a clock that ran ahead has ended the season.</summary>
    public bool IsPayedThisMonth => Data.PayedVintoPassEndingTime > 0
        && Data.PayedVintoPassEndingTime >= Math.Min(Data.CurrentVintoPassEndingTime, DateTimeUtils.GetNextMonthStartingTime());

    public int SecondsLeft => Data.CurrentVintoPassEndingTime - GameServerTimer.GetServerTime();

    /// <summary>The season waits for its announcement.</summary>
    public bool IsNew => IsOpen && !Data.IsStartShown;

    /// <summary>How many steps have gifts waiting, on either side.</summary>
    public int Unclaimed { get; private set; }

    static VintoPassPresetSettings Settings => VintoPassPresetSettings.Current;

    /// <summary>A game that was not copied whole cannot tell what the season owes the player: it waits for one that can.</summary>
    static bool IsUnknown => Settings.steps.Count == 0;

    /// <summary>A golden ticket that is the player's, though its box is still shut.</summary>
    static PendingReward? TicketOnItsWay => StorageController.Progress.PendingRewards.Find(static reward => reward.Goods == Goods.SeasonPass);

    /// <summary>What the player still has to hear of, however many starts ago it was.</summary>
    static EndedSeason? Ended => StorageController.Progress.PendingRewards.FindAll(static reward => reward.KeptFor == Farewell) is { Count: > 0 } gifts
        ? new(PassSeason.At(Data.FarewellTo - 1), Data.FarewellSteps, gifts)
        : null;

    static VintoPassData Data => StorageController.Part<VintoPassData>();

    public static int GoalOf(int step) => Math.Max(1, step < Settings.steps.Count ? Settings.steps[step].goal : Settings.bankGoal);

    public bool IsClaimed(PassTrack track, int step) => MarksOf(track).ElementAtOrDefault(step) == 1;

    public bool CanClaim(PassTrack track, int step) => step < Place.Step && !IsClaimed(track, step) && (track == PassTrack.Free || IsPayedThisMonth);

    /// <summary>The gifts of a step are the player's from now on. None if there is nothing to take.</summary>
    public List<PendingReward> Claim(PassTrack track, int step)
    {
        if (!CanClaim(track, step)) return [];
        Mark(track, step);
        AnalyticsController.Track(new PassClaimed(track.ToString(), step + 1));
        var rewards = Settings.steps[step][track].Owe();
        TellChange();
        return rewards;
    }

    /// <summary>What the machine has counted arrives: it fills steps and, after the last, the bank.</summary>
    public void Advance()
    {
        if (IsUnknown) return;
        ref var place = ref Data.PassToday;
        place.currentStepCollected += tokens.Take();
        for (int goal; place.currentStepCollected >= (goal = GoalOf(place.currentRewardIndex)); place.currentStepCollected -= goal)
        {
            if (place.currentRewardIndex < Settings.steps.Count) place.currentRewardIndex++;
            else Data.CoinsCollected = Math.Min(Data.CoinsCollected + Settings.bankCoins, Settings.bankMost);
        }
        StorageController.Instance!.SaveAll();
        TellChange();
    }

    /// <summary>The player knows of the season. Its first tokens are on their way.</summary>
    public void Begin()
    {
        if (!IsNew) return;
        Data.IsStartShown = true;
        Data.collected += Settings.welcome;
        StorageController.Instance!.SaveAll();
        TellChange();
    }

    /// <summary>Tells the player what he does not know yet, when he looks at the map: how the old season ended, and when he comes back, of the new one.</summary>
    public void Announce() => InvokeHelper.Invoke(TellNews, WaitForCalm());

    /// <summary>Who looks for what he had left in the old season, before he has been told that it is over, gets it now.</summary>
    public static void SeeOff()
    {
        if (Ended is { } ended) UIMainController.Window<UIBattlePassEventPopup>().Open(ended);
    }

    /// <summary>The player has seen that season off. Its gifts are to be handed over in the same frame.</summary>
    public static void TakeLeave(EndedSeason ended)
    {
        foreach (var gift in ended.Gifts) gift.KeptFor = "";
        StorageController.Instance!.SaveAll();
    }

    protected override void Init()
    {
        MachineStatistics.Instance!.Counts.Add(tokens);
        var game = GameController.Instance!;
        game.ProgressLoaded += () =>
        {
            TellChange();
            Seen = Place;
        };
        game.LevelReached += _ =>
        {
            if (IsNew) Announce();
        };
        GameController.HasMoreHearts.Bring(() => IsPayedThisMonth);
        GameController.TakeSeasonPass.Bring(TakeTicket);
        IapController.Instance!.Unpacking += ExchangeLateTicket;
        SpecialOffer.Conditions.Bring(SpecialOfferLocation.BattlePass, () => IsOpen && !IsPayedThisMonth && TicketOnItsWay == null);
        SpecialOffer.Seasons.Bring(SpecialOfferLocation.BattlePass, () => SecondsLeft);
    }

    protected override void OnStart()
    {
        TellChange();
        Seen = Place;
        // Before the player asks for them.
        App.Art.Preload(PassSeason.Current.Pictures);
    }

    protected override void OnUpdate() => FollowCalendar();

    static List<int> MarksOf(PassTrack track) => track == PassTrack.Free ? Data.freeclaim : Data.payclaim;

    static void Mark(PassTrack track, int step)
    {
        var marks = MarksOf(track);
        while (marks.Count <= step) marks.Add(0);
        marks[step] = 1;
    }

    void TellChange()
    {
        Unclaimed = tracks.Sum(track => StepsToClaim(track).Count());
        Changed.Raise();
    }

    IEnumerable<int> StepsToClaim(PassTrack track) => Enumerable.Range(0, Place.Step).Where(step => CanClaim(track, step));

    static IEnumerator<Wait> WaitForCalm()
    {
        yield return Wait.Until(() => GameServerTimer.IsKnown);
        // What ends before his eyes he is told at once. Whoever comes later may have been greeted already, and plays first.
        yield return Wait.For(Instance!.Run(Instance.hasSeenEnd && Ended != null ? UIGameWindow.WaitForCalm(Calm) : UIGameWindow.WaitForTurn(Calm)));
    }

    void TellNews()
    {
        var ended = Ended;
        if (ended == null && !IsNew) return;
        if (!UIGameWindow.IsWatched)
        {
            // Other news came first. What this window tells is not to be replaced while it is open.
            Announce();
            return;
        }
        UIMainController.Window<UIBattlePassEventPopup>().Open(ended);
    }

    void FollowCalendar()
    {
        // A clock that ran ahead is back in the ticket's month: that season goes on, and ends while its golden gifts are still the player's.
        if (IsPayedThisMonth) Data.CurrentVintoPassEndingTime = Math.Min(Data.CurrentVintoPassEndingTime, Data.PayedVintoPassEndingTime);
        int end = Data.CurrentVintoPassEndingTime;
        if (IsUnknown || !DateTimeUtils.MoveOnMonth(ref end)) return;
        if (TicketOnItsWay is { } ticket)
        {
            // The player has had it in time. The season ends as it lands.
            ticket.LandAll();
            return;
        }
        StorageController.Instance!.SaveUnplayed(() => EndSeason(end));
        Seen = default;
        hasSeenEnd = UIGameWindow.Instance.Exists();
        TellChange();
        SeasonBegan.Raise();
        Announce();
    }

    // Each kind once.
    static IEnumerable<Gift> Sum(IEnumerable<Gift> gifts) => gifts.GroupBy(static gift => gift.Goods).Select(static kind => new Gift(kind.Key, kind.Sum(static gift => gift.Count)));

    // What was collected by now still counts for it. What it owes the player stands in the save from here on.
    void EndSeason(int end)
    {
        Advance();
        List<Gift> gifts = [.. tracks.SelectMany(track => StepsToClaim(track).SelectMany(step => Settings.steps[step][track].Draw()))];
        if (IsPayedThisMonth && Place.Bank > 0) gifts.Add(new(Goods.Coins, Place.Bank));
        foreach (var gift in Sum(gifts)) gift.Owe().KeptFor = Farewell;
        (Data.FarewellTo, Data.FarewellSteps) = (Data.CurrentVintoPassEndingTime, Place.Step);
        (Data.StepsMissed, Data.CoinsMissed) = IsPayedThisMonth ? default : (Place.Step, Place.Bank);
        Data.freeclaim.Clear();
        Data.payclaim.Clear();
        (Data.PassToday, Data.CoinsCollected, Data.IsStartShown) = (default, 0, false);
        (Data.CurrentVintoPassEndingTime, Data.PayedVintoPassEndingTime) = (end, Math.Min(Data.PayedVintoPassEndingTime, end));
    }

    // Paid for in the last season's last moments: what it would have brought there comes instead. It opens this one if that is nothing.
    void ExchangeLateTicket(IAPProduct product, GiftPack pack)
    {
        FollowCalendar();
        bool isLate = product.SoldAt > 0 && product.SoldAt < DateTimeUtils.GetCurrentMonthStartingTime();
        if (!isLate || Data.StepsMissed <= 0 || pack.gifts.RemoveAll(static gift => gift.Goods == Goods.SeasonPass) == 0) return;
        pack.gifts.AddRange(Settings.steps.Take(Data.StepsMissed).SelectMany(static step => step.paid.Draw()));
        if (Data.CoinsMissed > 0) pack.gifts.Add(new(Goods.Coins, Data.CoinsMissed));
        pack.gifts = [.. Sum(pack.gifts)];
        (Data.StepsMissed, Data.CoinsMissed) = (0, 0);
    }

    void TakeTicket()
    {
        if (Data.CurrentVintoPassEndingTime == 0) FollowCalendar();
        // It may have been owed to him since before the season's end.
        Data.PayedVintoPassEndingTime = Data.CurrentVintoPassEndingTime;
        FollowCalendar();
        UIGameWindow.Instance?.UpdateHeartsCount();
        TellChange();
    }
}

using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Daily.Bonus;

/// <summary>
/// Gives the player a gift box each day. The boxes get better over seven days. After the seventh box, or after a day on which the player opened none,
/// the first one comes again. Also gives a small gift for betting enough carrots in a day, and a return gift after a long absence.
/// </summary>
public sealed class DailyBonusController : SceneSingleton<DailyBonusController>
{
    public const int CircleSize = 7;

    /// <summary>How many carrots the player has to bet in a day for a small gift. A spin may cost several carrots.</summary>
    public const int TargetCarrots = 50;

    public const string TargetPack = "DailyTarget";

    /// <summary>On average, one in this many return gifts is followed by an invitation to come back tomorrow.</summary>
    const int ReturnGiftsPerInvitation = 3;

    /// <summary>After a return gift, the player must make this many spins before another absence brings a gift.</summary>
    const int MinSpinsBetweenReturnGifts = 50;

    /// <summary>The lengths of absence that bring a return gift, in days. The longest comes first.</summary>
    static readonly int[] absenceDays = [7, 5, 3];

    /// <summary>Whether the length of the player's absence still has to be checked, because they have just come to the game.</summary>
    bool needsAbsenceCheck = true;

    /// <summary>
    /// Whether the return gift has been offered. If the player has not picked it, it is only offered again when the game next starts, after a switch to another
    /// save, or after another long absence.
    /// </summary>
    bool hasOfferedReturnGift;

    static DailyBonusData Data => StorageController.Part<DailyBonusData>();

    /// <summary>The day of the cycle, 1 to 7, whose box is ready or comes next.</summary>
    public int Day => HasMissedDay || Data.day is < 1 or > CircleSize ? 1 : Data.day;

    /// <summary>The day of the cycle whose box is ready or, if none is, was opened last. 0 before the first box.</summary>
    public int LatestDay => IsBoxReady ? Day : Math.Max(Data.day - 1, 0);

    /// <summary>Whether the player's level is high enough for daily boxes.</summary>
    public static bool IsOpen => GameController.Instance.IsFeatureOpen(settings => settings.DailyBonusOpenMatch3Level);

    /// <summary>Whether the player can open today's box now.</summary>
    public bool IsBoxReady => IsOpen && !DateTimeUtils.IsToday(Data.lastTime);

    /// <summary>Whether today's box is the first one again because the player has missed a day.</summary>
    public bool HasCycleRestarted => IsBoxReady && HasMissedDay && Data.day is > 1 and <= CircleSize;

    /// <summary>The return gift after an absence of several days; null if there is none.</summary>
    public GiftPack? ReturnGift => absenceDays.Contains(Data.returnDays) ? GiftPack.Of($"MissingFor{Data.returnDays}DaysGifts") : null;

    /// <summary>Whether the player has made enough spins since their last return gift to get one after the next long absence.</summary>
    public bool HasPlayedForReturnGift => GameController.Instance.GetSpinCount() >= Data.spinsToReturn;

    /// <summary>Whether there is a return gift that still has to be offered.</summary>
    public bool ShouldOfferReturnGift => ReturnGift != null && !hasOfferedReturnGift;

    /// <summary>Whether the player can still take a gift for betting enough carrots on an earlier day. It comes before today's gift.</summary>
    public bool HasEarlierTargetGift => Data.targetsKept > 0;

    /// <summary>How many carrots count towards the next gift for betting carrots, up to <see cref="TargetCarrots"/>.</summary>
    public int TargetProgress => HasEarlierTargetGift ? TargetCarrots : CarrotsBetToday;

    /// <summary>Whether the player has taken all gifts for betting carrots, including today's.</summary>
    public bool HasTakenAllTargetGifts => Data.isTargetTaken && !HasEarlierTargetGift;

    public bool IsTargetGiftReady => TargetProgress == TargetCarrots && !HasTakenAllTargetGifts;

    public int SecondsToNextBox => DateTimeUtils.GetCurrentLocalDate24HourTimeUtc() - DateTimeUtils.GetCurrentLocalTime();

    static int TotalCarrotsBet => MachineStatistics.Instance.slotMachine.carrotsBet;

    static int CarrotsBetToday => Math.Min(TotalCarrotsBet - Data.carrotsBefore, TargetCarrots);

    static int Today => DateTimeUtils.GetCurrentLocalDate0HourTimeUtc();

    static bool HasMissedDay => Data.lastTime > 0 && Today - Data.lastTime > DateTimeUtils.SECONDS_IN_DAY;

    /// <summary>Returns what the box of a day of the cycle contains. A new player's very first box has contents of its own.</summary>
    public GiftPack PackOf(int day) => GiftPack.Of(day == 1 && Data.lastTime == 0 ? "PresetDailyBonusBox_1" : $"RndDailyBonusDay{day}");

    /// <summary>Opens today's box, if it has not been opened yet.</summary>
    public void ApplyReward()
    {
        if (!IsBoxReady)
            return;
        var pack = PackOf(Day);
        AnalyticsController.Track(new DailyBonus(Day));
        Data.day = Day + 1;
        Data.lastTime = Today;
        UIOpenGiftBoxPopup.Give(pack, opensAtOnce: true);
    }

    /// <summary>Lets the player pick the return gift. If they close the window instead, the gift is offered again when the game next starts.</summary>
    public void OfferReturnGift()
    {
        hasOfferedReturnGift = true;
        UIMainController.Open<UIMissingForNDaysPopup>();
    }

    /// <param name="box">The look of the box that the player has picked.</param>
    public void GiveReturnGift(string box)
    {
        if (ReturnGift is not { } pack)
            return;
        (Data.returnDays, Data.spinsToReturn) = (0, GameController.Instance.GetSpinCount() + MinSpinsBetweenReturnGifts);
        // Operators' reports know the gifts for all absences by this name.
        var rewards = pack.RecordAsPending("missing_days");
        UIMainController
            .Window<UIOpenGiftBoxPopup>()
            .Open(rewards, SkeletalTitle.TitleType.Congratulaions, box, InviteForTomorrow, pack.text, opensAtOnce: true);
    }

    /// <param name="from">The point from which the gift flies to its counter, in world coordinates.</param>
    public void GiveTargetGift(Vector2 from = default)
    {
        if (!IsTargetGiftReady)
            return;
        if (HasEarlierTargetGift)
            Data.targetsKept--;
        else
            Data.isTargetTaken = true;
        // The gift flies directly to its counter, because it is too small for a box.
        foreach (var reward in GiftPack.Of(TargetPack).RecordAsPending())
            UIAnimationAssistant.main.Fly(reward, from);
    }

    protected override void OnStart()
    {
        App.VisibilityChanged += isVisible => needsAbsenceCheck |= isVisible;
        // Another save tells since when its player has been away.
        GameController.Instance.SoftResetBegins += () => (needsAbsenceCheck, hasOfferedReturnGift) = (true, false);
    }

    protected override void OnUpdate()
    {
        CheckAbsence();
        if (!DateTimeUtils.TryStartNewDay(ref Data.targetDay))
            return;
        // Keeps a gift that the player has earned and not taken, so that they can still take it on one of the next days.
        if (CarrotsBetToday == TargetCarrots && !Data.isTargetTaken)
            Data.targetsKept++;
        (Data.carrotsBefore, Data.isTargetTaken) = (TotalCarrotsBet, false);
    }

    // Sometimes invites the player to come back tomorrow. Not every time, so that players do not get tired of the invitation. The
    // invitation appears as soon as today's box has been opened and the map is quiet, because it would be out of context some spins later.
    static void InviteForTomorrow()
    {
        if (App.Random.Range(0, ReturnGiftsPerInvitation) == 0)
            InvokeHelper.Invoke(
                () => UILostConnectionPopup.Tell(PopupMessage.MissingForNDaysTooltip),
                Wait.Until(() => !Instance.IsBoxReady && UIGameWindow.IsQuiet)
            );
    }

    // Counts absences by the game server's time, so that they do not become longer if the player changes the clock of the computer.
    void CheckAbsence()
    {
        // Waits while the game server is still being asked for the time.
        if (needsAbsenceCheck && (!GameServerTimer.CanStartNewDay || GameServerTimer.Status == GameServerTimerStatus.NotReliable))
            return;
        int before = Data.lastSeen,
            now = Data.lastSeen = GameServerTimer.GetServerTime();
        bool wasAway = needsAbsenceCheck && before > 0;
        needsAbsenceCheck = false;
        // Requires some spins before the next gift, because without a game server, a change of the computer's clock can still look like an absence.
        if (!wasAway || !HasPlayedForReturnGift)
            return;
        int absence = absenceDays.FirstOrDefault(days => (now - before) / DateTimeUtils.SECONDS_IN_DAY >= days);
        if (absence == 0)
            return;
        // Keeps a return gift that the player has not picked yet. If the new absence is longer, its gift replaces the old one.
        Data.returnDays = ReturnGift == null ? absence : Math.Max(Data.returnDays, absence);
        hasOfferedReturnGift = false;
        // If a game server outside this program sends its time late, the player is already on the map.
        // The offer then waits, because another window may be open there.
        if (UIGameWindow.Instance.Exists())
            Run(OfferReturnGiftLater());
    }

    IEnumerator<Wait> OfferReturnGiftLater()
    {
        yield return Wait.Until(static () => UIGameWindow.MayInterruptNow);
        if (ShouldOfferReturnGift)
            OfferReturnGift();
    }
}

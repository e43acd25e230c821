using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game.Slot.Statistics;

namespace Hopreel.Game.Daily.Bonus;

/// <summary>
/// A box for every day on the player's calendar, each better than the one before. After the last one, or after a day
/// without a visit, the first comes again.
/// </summary>
public sealed class DailyBonusController : SceneSingleton<DailyBonusController>
{
    public const int CircleSize = 7;

    /// <summary>Carrots played in a day that a small gift is given for. A spin may take several.</summary>
    public const int TargetCarrots = 50;

    public const string TargetPack = "DailyTarget";

    /// <summary>Of so many returns, one ends with a word about tomorrow.</summary>
    const int VisitsPerGoodbye = 3;

    /// <summary>So many must be made between one absence that brings a gift and the next.</summary>
    const int SpinsApart = 50;

    /// <summary>Days without the player after which a gift greets him.</summary>
    static readonly int[] absences = [7, 5, 3];

    /// <summary>The player has just come back to the game.</summary>
    bool isBack = true;

    /// <summary>He has closed his return gift, or picked it: on this visit he is not asked again.</summary>
    bool hasGreeted;

    static DailyBonusData Data => StorageController.Part<DailyBonusData>();

    /// <summary>The day of the cycle whose box waits, or comes next; from 1.</summary>
    public int Day => IsBroken || Data.day is < 1 or > CircleSize ? 1 : Data.day;

    /// <summary>Whether today's box has not been opened yet.</summary>
    public bool Waits => GameController.Instance!.IsAbove(settings => settings.DailyBonusOpenMatch3Level) && !DateTimeUtils.IsToday(Data.lastTime);

    /// <summary>Today's box is the first again, as he has missed a day.</summary>
    public bool BeginsAgain => Waits && IsBroken && Data.day is > 1 and <= CircleSize;

    /// <summary>What greets a player who was away for days; null when nothing does.</summary>
    public GiftPack? ReturnGift => absences.Contains(Data.returnDays) ? GiftPack.Of($"MissingFor{Data.returnDays}DaysGifts") : null;

    /// <summary>Whether that is still to come on this visit.</summary>
    public bool WantsToGreet => ReturnGift != null && !hasGreeted;

    /// <summary>The gift that comes next was earned on an earlier day.</summary>
    public bool IsTargetKept => Data.targetsKept > 0;

    /// <summary>As many as count for the gift that comes next.</summary>
    public int TargetProgress => IsTargetKept ? TargetCarrots : CarrotsToday;

    /// <summary>Whether all gifts for what was played have been taken, today's too.</summary>
    public bool IsTargetTaken => Data.isTargetTaken && !IsTargetKept;

    public bool IsTargetGiftReady => TargetProgress == TargetCarrots && !IsTargetTaken;

    public int SecondsToNext => DateTimeUtils.GetCurrentLocalDate24HourTimeUtc() - DateTimeUtils.GetCurrentLocalTime();

    static int CarrotsPlayed => MachineStatistics.Instance!.slotMachine.carrotsBet;

    static int CarrotsToday => Math.Min(CarrotsPlayed - Data.carrotsBefore, TargetCarrots);

    static int Today => DateTimeUtils.GetCurrentLocalDate0HourTimeUtc();

    static bool IsBroken => Data.lastTime > 0 && Today - Data.lastTime > DateTimeUtils.SECONDS_IN_DAY;

    /// <summary>What the box of that day of the cycle holds. A newcomer's first is a finer one.</summary>
    public GiftPack PackOf(int day) => GiftPack.Of(day == 1 && Data.lastTime == 0 ? "PresetDailyBonusBox_1" : $"RndDailyBonusDay{day}");

    /// <summary>Opens today's box, if it still waits.</summary>
    public void ApplyReward()
    {
        if (!Waits) return;
        var pack = PackOf(Day);
        AnalyticsController.Track(new DailyBonus(Day));
        Data.day = Day + 1;
        Data.lastTime = Today;
        UIOpenGiftBoxPopup.Give(pack, opensAtOnce: true);
    }

    /// <summary>Lets the player pick his return gift. If he does not, it is there on his next visit.</summary>
    public void Greet()
    {
        hasGreeted = true;
        UIMainController.Open<UIMissingForNDaysPopup>();
    }

    /// <param name="box">The one that the player has picked.</param>
    public void GiveReturnGift(string box)
    {
        if (ReturnGift is not { } pack) return;
        (Data.returnDays, Data.spinsToReturn) = (0, GameController.Instance!.GetSpinCount() + SpinsApart);
        UIMainController.Window<UIOpenGiftBoxPopup>().Open(pack.Owe(), SkeletalTitle.TitleType.Congratulaions, box, SayGoodbye, pack.text, opensAtOnce: true);
    }

    /// <param name="from">Where the player sees it.</param>
    public void GiveTargetGift(Vector2 from = default)
    {
        if (!IsTargetGiftReady) return;
        if (IsTargetKept) Data.targetsKept--;
        else Data.isTargetTaken = true;
        // Too little for a box.
        foreach (var reward in GiftPack.Of(TargetPack).Owe()) UIAnimationAssistant.main.Fly(reward, from);
    }

    protected override void OnStart()
    {
        App.FocusChanged += hasFocus => isBack |= hasFocus;
    }

    protected override void OnUpdate()
    {
        NoticeAbsence();
        if (!DateTimeUtils.MoveOn(ref Data.targetDay)) return;
        // A gift that was earned and not taken waits over night.
        if (CarrotsToday == TargetCarrots && !Data.isTargetTaken) Data.targetsKept++;
        (Data.carrotsBefore, Data.isTargetTaken) = (CarrotsPlayed, false);
    }

    // Now and then, so that it does not wear off, and as the last word on today's box: some spins later it would come out of nowhere.
    static void SayGoodbye()
    {
        if (App.Random.Range(0, VisitsPerGoodbye) == 0)
            InvokeHelper.Invoke(() => UILostConnectionPopup.Tell(PopupMessage.MissingForNDaysTooltip), Wait.Until(() => !Instance!.Waits && UIGameWindow.IsQuiet));
    }

    // However turned his clock is, nobody was away for longer than time has gone on.
    void NoticeAbsence()
    {
        // The server is being asked.
        if (isBack && (!GameServerTimer.IsKnown || GameServerTimer.Status == GameServerTimerStatus.NotReliable)) return;
        int before = Data.lastSeen, now = Data.lastSeen = GameServerTimer.GetServerTime();
        bool wasAway = isBack && before > 0;
        isBack = false;
        // Whoever turns it on and back has to play for each gift.
        if (!wasAway || GameController.Instance!.GetSpinCount() < Data.spinsToReturn) return;
        int absence = absences.FirstOrDefault(days => (now - before) / DateTimeUtils.SECONDS_IN_DAY >= days);
        if (absence == 0) return;
        // Whoever has not picked his gift last time loses none of it.
        Data.returnDays = ReturnGift == null ? absence : Math.Max(Data.returnDays, absence);
        hasGreeted = false;
        // Of a shared server's time he hears on the map only, where another window may have greeted him by then.
        if (UIGameWindow.Instance.Exists()) Run(GreetBack());
    }

    IEnumerator<Wait> GreetBack()
    {
        yield return Wait.Until(static () => UIGameWindow.MayTellNow);
        if (WantsToGreet) Greet();
    }
}

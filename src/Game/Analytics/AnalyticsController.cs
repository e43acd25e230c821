using Hopreel.Common.Gifts;

namespace Hopreel.Game.Analytics;

/// <summary>
/// Collects events about how the game is played: <c>AnalyticsController.Track(new CoinsSpent(price, "shop", item.name));</c> Each event is written to
/// disk at once, so that a crash does not lose it, and stays there until the game server has received it.
/// </summary>
public sealed class AnalyticsController : SceneSingleton<AnalyticsController>
{
    /// <summary>
    /// Numbers that analytics needs from later features, by the names under which it reports them: parameters of events, and figures by which milestones are
    /// measured. <c>Ads</c> supplies how many acts (short shows in place of ads) the player has watched, <c>Daily</c> the day of the daily box.
    /// </summary>
    public static readonly SuppliedPerKey<string, Func<int>> MoreFigures = new();

    /// <summary>Clicks on buttons are reported until the player gets above this level, because those at higher levels tell operators nothing new.</summary>
    const int LastLevelOfButtons = 40;

    /// <summary>After this many days, no <see cref="FunnelEvent"/> is reported, because the player knows the way into the game.</summary>
    const int DaysOfFunnel = 3;

    const string FirstStartKey = "firststart";

    static readonly PerRun<bool> logEnable = new(() => false);

    static readonly PerRun<Journal> journal = new(() => new("events"));

    // Whether the game has deleted the player's data, at their request. Nothing is reported after that. This value is kept until the program ends, because the
    // closing windows still report events when the save is no longer in memory.
    static readonly PerRun<bool> isRemoved = new(() => false);

    /// <summary>The placement of the act for which <see cref="GiveForAct"/> gives gifts at this moment. Null if it gives none.</summary>
    static readonly PerRun<string?> rewardedPlacement = new(() => null);

    double returnedAt;

    /// <summary>Whether events are also written to the log.</summary>
    public static bool LogEnable
    {
        get => logEnable.Value;
        set => logEnable.Value = value;
    }

    internal static Journal Journal => journal.Value;

    // The preferences store the time of the player's first start, because the first events come before there is a save. A player who already has a user tag,
    // but no such time, has started before the time was stored, and gets a large number.
    static int DaysSinceFirstStart
    {
        get
        {
            int now = DateTimeUtils.GetCurrentTime(),
                first = Preferences.GetInt(FirstStartKey, LocalStorage.Instance.GetUserTag() == null ? now : 0);
            Preferences.SetInt(FirstStartKey, first);
            return (now - first) / DateTimeUtils.SECONDS_IN_DAY;
        }
    }

    static AnalyticsSettings Settings => ResourceManager.GetSettings<AnalyticsSettings>();

    public static void Track(AnalyticsEvent happened)
    {
        if (LogEnable)
            App.Log.Info($"{happened}");
        if (Settings.Disable || (happened is FunnelEvent && DaysSinceFirstStart >= DaysOfFunnel))
            return;
        try
        {
            Record($"{happened}");
            // When the game ends, the save is unloaded from memory before the windows close.
            if (HasInstance && StorageController.HasSave && happened is not MilestoneReached)
                Milestone.ReportReached(Settings.milestones);
        }
        // A failure to write the event must not disturb the code that reports it.
        catch (Exception e)
        {
            App.Log.Error($"Cannot report the event {happened.GetType().Name}", e);
        }
    }

    /// <summary>Writes the request that reports an event to the end of the journal, unless the player's data was deleted.</summary>
    internal static void Record(string request)
    {
        if (!isRemoved.Value)
            journal.Value.Add(AnalyticsEvent.Encode(request));
    }

    /// <summary>Reports something that the player has done as a click on a button of this name.</summary>
    public static void Click(string name) => Track(new ClickEvent(++StorageController.Progress.clickid, name));

    /// <summary>Calls code that gives the player the gifts for an act (a short show in place of an ad), and reports them as such.</summary>
    /// <param name="placement">Where in the game the act was offered.</param>
    public static void GiveForAct(string placement, Action give)
    {
        rewardedPlacement.Value = placement;
        try
        {
            give();
        }
        finally
        {
            rewardedPlacement.Value = null;
        }
    }

    // Reports what happens in Engine and Common, because the code there does not know this feature and cannot call it.
    protected override void OnStart()
    {
        var game = GameController.Instance;
        if (StorageController.User.loginCount == 1)
            Track(new FirstStart { Id = "first start" });
        Track(new Balance());
        Button.ClickSound += ReportButton;
        UIMainController.Instance.WindowClosing += ReportClosedWindow;
        GiftPack.Given += ReportGifts;
        game.OnCurrencyChanged += AddSpentCoins;
        game.Leaving += ReportTimePlayed;
        game.DataRemoved += () =>
        {
            isRemoved.Value = true;
            journal.Value.Delete();
        };
    }

    // Reports the coins spent on a day as soon as the next day has begun, even if the game was closed in between. Days are in UTC.
    protected override void OnUpdate()
    {
        if (GameController.Progress is not { } progress)
            return;
        var (now, last) = (DateTimeUtils.GetCurrentTime(), progress.devToDev);
        if (now / DateTimeUtils.SECONDS_IN_DAY > last.lastSaveTime / DateTimeUtils.SECONDS_IN_DAY)
        {
            var day = DateOnly.FromDateTime(DateTimeUtils.UnixTimeToDateTime(last.lastSaveTime));
            // The fixed ID makes the server count a repeated report only once, for example after a crash or from an older save.
            if (last.lastSaveTime > 0)
                Track(new CoinsOfDay(day, last.coinsSpent) { Id = $"coins of {day:O}" });
            progress.ResetDevToDevStats();
        }
        progress.devToDev.lastSaveTime = now;
    }

    static void ReportButton(Button button)
    {
        if (GameController.Instance.HighestLevel <= LastLevelOfButtons)
            Click(button.Name);
        // Counts all the same, because the number of each click tells how many there were before it.
        else
            StorageController.Progress.clickid++;
    }

    // Ignores windows that were open for less than a second, because the loading window opens them only to render them in advance.
    static void ReportClosedWindow(UIBaseWindow window, float seconds)
    {
        if (seconds < 1)
            return;
        // When the game ends, the save is unloaded from memory before the windows close.
        if (window.Name == "BankShopPopup" && StorageController.HasSave)
        {
            var data = StorageController.Part<AdjustData>();
            data.windowShopping = Math.Max(data.windowShopping, (int)seconds);
        }
        Track(new WindowClosed(window.Name, (int)seconds));
    }

    static void ReportGifts(GiftPack pack, List<PendingReward> gifts)
    {
        var (category, source) = rewardedPlacement.Value is { } placement ? ("iaa", placement) : (pack.IsBought ? "iap" : "location", pack.Name);
        foreach (var kind in gifts.GroupBy(gift => gift.Goods!, gift => gift.AmountLeft))
            Track(kind.Key == Goods.Coins ? new CoinsReceived(kind.Sum(), category, source) : new Reward(kind.Sum(), category, source, kind.Key.Name));
    }

    void ReportTimePlayed()
    {
        int seconds = (int)(App.Clock.RealNow - returnedAt);
        returnedAt = App.Clock.RealNow;
        // The time is zero if the game is closed while it is minimised, because it was already reported when the player minimised the game.
        if (seconds == 0)
            return;
        // Operators' reports count pauses as clicks of this name.
        Click("PauseUI");
        Track(new AppPause(seconds));
    }

    static void AddSpentCoins(SoftCurrencyType type, ValueChangedArgs<int> change)
    {
        if (type == SoftCurrencyType.Coins)
            StorageController.Part<AdjustData>().coinsSpent += Math.Max(0, change.Old - change.New);
    }
}

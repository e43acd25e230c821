using Hopreel.Common.Gifts;

namespace Hopreel.Game.Analytics;

/// <summary>
/// Collects events about how the game is played: <c>AnalyticsController.Track(new CoinsSpent(price, "shop", item.name));</c> Each event is written to
/// disk at once, so that a crash does not lose it, and stays there until the game server has received it.
/// </summary>
public sealed class AnalyticsController : SceneSingleton<AnalyticsController>
{
    /// <summary>Clicks are reported until the player gets above this level, because later clicks teach nothing new.</summary>
    const int LastLevelOfClicks = 40;

    /// <summary>After this many days, no <see cref="FunnelEvent"/> is reported, because the player knows the way into the game.</summary>
    const int DaysOfFunnel = 3;

    const string FirstStartKey = "firststart";

    static readonly PerRun<bool> logEnable = new(() => false);

    static readonly PerRun<Journal> journal = new(() => new("events"));

    // Whether the game has deleted the player's data, at their request. Nothing is reported after that. This value is kept until the program ends, because the
    // closing windows still report events when the save is no longer in memory.
    static readonly PerRun<bool> isRemoved = new(() => false);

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
    internal static int DaysSinceFirstStart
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
        if (isRemoved.Value || Settings.Disable || (happened is FunnelEvent && DaysSinceFirstStart >= DaysOfFunnel))
            return;
        try
        {
            journal.Value.Add(happened.Encode());
            // When the game ends, the save is unloaded from memory before the windows close.
            if (HasInstance && StorageController.HasSave && happened is not MilestoneReached)
                Milestone.ReportReached(Settings.milestones);
        }
        // A failure here must not disturb the code that reports the event.
        catch (Exception e)
        {
            App.Log.Error($"Cannot report the event {happened.GetType().Name}", e);
        }
    }

    /// <summary>Reports a click on the button of this name.</summary>
    public static void Click(string name)
    {
        int number = ++StorageController.Progress.clickid;
        if (GameController.Instance.HighestLevel <= LastLevelOfClicks)
            Track(new ClickEvent(number, name));
    }

    // Reports what happens in Engine and Common, because the code there does not know this feature and cannot call it.
    protected override void OnStart()
    {
        var game = GameController.Instance;
        if (StorageController.User.loginCount == 1)
            Track(new FirstStart { Id = "first start" });
        Track(new Balance());
        Button.ClickSound += button => Click(button.Name);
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

    // Ignores windows that were open for less than a second, because the loading window opens them only to render them in advance.
    static void ReportClosedWindow(UIBaseWindow window, float seconds)
    {
        if (seconds < 1)
            return;
        Track(new WindowClosed(window.Name, (int)seconds));
        // When the game ends, the save is unloaded from memory before the windows close.
        if (window.Name != "BankShopPopup" || !StorageController.HasSave)
            return;
        var data = StorageController.Part<AdjustData>();
        data.windowShopping = Math.Max(data.windowShopping, (int)seconds);
    }

    static void ReportGifts(GiftPack pack, List<PendingReward> gifts)
    {
        string category = StorageController.Part<IAPData>().IAPHistory.IsProductPurchased(pack.Name) ? "iap" : "location";
        foreach (var kind in gifts.GroupBy(gift => gift.Goods!, gift => gift.AmountLeft))
            Track(kind.Key == Goods.Coins ? new CoinsReceived(kind.Sum(), category, pack.Name) : new Reward(kind.Sum(), category, pack.Name, kind.Key.Name));
    }

    void ReportTimePlayed()
    {
        int seconds = (int)(App.Clock.RealNow - returnedAt);
        returnedAt = App.Clock.RealNow;
        // The time is zero if the game is closed while it is minimised, because it was already reported when the player minimised the game.
        if (seconds > 0)
            Track(new AppPause(seconds));
    }

    static void AddSpentCoins(SoftCurrencyType type, ValueChangedArgs<int> change)
    {
        if (type == SoftCurrencyType.Coins)
            StorageController.Part<AdjustData>().coinsSpent += Math.Max(0, change.Old - change.New);
    }
}

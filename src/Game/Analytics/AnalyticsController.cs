using Hopreel.Common.Gifts;

namespace Hopreel.Game.Analytics;

/// <summary>
/// Is told how the game is played: <c>AnalyticsController.Track(new CoinsSpent(price, "shop", item.name));</c>
/// What was told is safe from a kill at once, and waits here for the game server.
/// </summary>
public sealed class AnalyticsController : SceneSingleton<AnalyticsController>
{
    /// <summary>Later clicks teach nothing new.</summary>
    const int LastLevelOfClicks = 40;

    /// <summary>Later everybody knows the way in.</summary>
    const int SecondsOfFunnel = 3 * DateTimeUtils.SECONDS_IN_DAY;

    const string FirstStartKey = "firststart";

    static readonly PerRun<bool> logEnable = new(() => false);

    static readonly PerRun<Journal> journal = new(() => new("events"));

    // Of the run: windows are still closed after the save is gone.
    static readonly PerRun<bool> isRemoved = new(() => false);

    double cameAt;

    /// <summary>The log tells whatever is told here.</summary>
    public static bool LogEnable
    {
        get => logEnable.Value;
        set => logEnable.Value = value;
    }

    internal static Journal Journal => journal.Value;

    // The way in begins before there is a save that knows it. Whoever has a tag has played before it was noted.
    static bool IsNewcomer
    {
        get
        {
            int now = DateTimeUtils.GetCurrentTime(), first = Preferences.GetInt(FirstStartKey, LocalStorage.Instance.GetUserTag() == null ? now : 0);
            Preferences.SetInt(FirstStartKey, first);
            return now - first < SecondsOfFunnel;
        }
    }

    static AnalyticsSettings Settings => ResourceManager.GetSettings<AnalyticsSettings>();

    public static void Track(AnalyticsEvent happened)
    {
        if (LogEnable) App.Log.Info($"{happened}");
        if (isRemoved.Value || Settings.Disable || (happened is FunnelEvent && !IsNewcomer)) return;
        try
        {
            journal.Value.Add(happened.ToJson());
            if (HasInstance && happened is not MilestoneReached) Milestone.Look(Settings.milestones);
        }
        // Whoever tells it goes on.
        catch (Exception e) { App.Log.Error($"{happened}", e); }
    }

    /// <summary>The player chose something, by its name.</summary>
    public static void Click(string name)
    {
        int number = ++StorageController.Progress.clickid;
        if (GameController.Instance!.HighestLevel <= LastLevelOfClicks) Track(new ClickEvent(number, name));
    }

    // What Core, Ui and Gifts do is heard here, since they know no feature.
    protected override void OnStart()
    {
        var game = GameController.Instance!;
        Track(new Balance());
        Button.ClickSound += button => Click(button.Name);
        UIMainController.Instance.WindowClosing += CountWindow;
        GiftPack.Given += (pack, gifts) => Track(new GiftsGiven(pack.Name, gifts));
        game.OnCurrencyChanged += CountCoins;
        game.Leaving += CountTime;
        game.DataRemoved += () =>
        {
            isRemoved.Value = true;
            journal.Value.Delete();
        };
    }

    // Also after a night with the game closed. Days are those of UTC.
    protected override void OnUpdate()
    {
        if (GameController.Progress is not { } progress) return;
        var (now, last) = (DateTimeUtils.GetCurrentTime(), progress.devToDev);
        if (now / DateTimeUtils.SECONDS_IN_DAY > last.lastSaveTime / DateTimeUtils.SECONDS_IN_DAY)
        {
            var day = DateOnly.FromDateTime(DateTimeUtils.UnixTimeToDateTime(last.lastSaveTime));
            // Told again after a kill or by an older save, it still counts once.
            if (last.lastSaveTime > 0) Track(new CoinsOfDay(day, last.coinsSpent) { Id = $"coins of {day:O}" });
            progress.ResetDevToDevStats();
        }
        progress.devToDev.lastSaveTime = now;
    }

    // Nobody has seen one that was only drawn ahead.
    static void CountWindow(UIBaseWindow window, float seconds)
    {
        if (seconds < 1) return;
        Track(new WindowClosed(window.Name, (int)seconds));
        // As the game ends, the save goes before the windows do.
        if (window.Name != "BankShopPopup" || !StorageController.HasSave) return;
        var data = StorageController.Part<AdjustData>();
        data.windowShopping = Math.Max(data.windowShopping, (int)seconds);
    }

    void CountTime()
    {
        int seconds = (int)(App.Clock.RealNow - cameAt);
        cameAt = App.Clock.RealNow;
        // Who ends the minimised game has left before.
        if (seconds > 0) Track(new AppPause(seconds));
    }

    static void CountCoins(SoftCurrencyType type, ValueChangedArgs<int> change)
    {
        if (type == SoftCurrencyType.Coins) StorageController.Part<AdjustData>().coinsSpent += Math.Max(0, change.Old - change.New);
    }
}

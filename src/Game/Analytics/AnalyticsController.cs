using System.Text.Json;
using System.Text.Json.Nodes;
using Hopreel.Game.Gifts;
using Hopreel.Game.Net;
using Hopreel.Game.Startup;

namespace Hopreel.Game.Analytics;

/// <summary>
/// Is told how the game is played, and tells the game server when it can:
/// <c>AnalyticsController.Track(new CoinsSpent(price, "shop", item.name));</c>
/// Nobody waits for it, and what was told is safe from a kill at once.
/// </summary>
public sealed class AnalyticsController : SceneSingleton<AnalyticsController>
{
    const float SecondsBetweenUploads = 30;

    /// <summary>Later clicks teach nothing new.</summary>
    const int LastLevelOfClicks = 40;

    static readonly PerRun<bool> logEnable = new(() => false);

    static readonly PerRun<Journal> journal = new(() => new("events"));

    GameServerRequest<object>? sending;
    double nextUpload = SecondsBetweenUploads, cameAt;

    /// <summary>The log tells whatever is told here.</summary>
    public static bool LogEnable
    {
        get => logEnable.Value;
        set => logEnable.Value = value;
    }

    static AnalyticsSettings Settings => ResourceManager.GetSettings<AnalyticsSettings>();

    public static void Track(AnalyticsEvent happened)
    {
        bool isRemoved = StorageController.HasInstance && StorageController.Instance!.DataRemove;
        if (LogEnable) App.Log.Info($"{happened}");
        if (isRemoved || Settings.Disable) return;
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
        GiftPack.Given += (pack, gifts) => Track(new Reward(pack.Name, gifts));
        game.OnCurrencyChanged += CountCoins;
        game.Leaving += CountTime;
        game.DataRemoved += journal.Value.Delete;
        // There is no frame until he is back, and he may never be.
        App.FocusChanged += hasFocus => { if (!hasFocus) Upload(); };
    }

    protected override void OnUpdate()
    {
        if (sending is { Answer: { } answer })
        {
            sending = null;
            if (answer.Status == GameServerResponseStatus.Ok)
            {
                journal.Value.Remove();
                // After a time offline there is more than a page.
                if (journal.Value.HasLines) nextUpload = 0;
            }
        }
        if (App.Clock.RealNow >= nextUpload) Upload();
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

    // A page at a time, so that everything arrives in order, and nothing before the player has agreed.
    void Upload()
    {
        if (sending != null || !journal.Value.HasLines || !UIAcceptTermsPopup.AreAccepted || !GameServer.Instance!.IsOnline) return;
        nextUpload = App.Clock.RealNow + SecondsBetweenUploads;
        if (journal.Value.Read() is not { } lines) return;
        sending = GameServer.Instance.Ask<object>("analytics.upload", new JsonObject { ["events"] = new JsonArray([.. lines.Select(Parse).OfType<JsonNode>()]) });
    }

    // A power cut can leave anything in a file.
    static JsonNode? Parse(byte[] line)
    {
        try { return JsonNode.Parse(line); }
        catch (JsonException) { return null; }
    }
}

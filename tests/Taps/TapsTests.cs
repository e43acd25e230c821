using Hopreel.Game.Ads;
using Hopreel.Game.Net;
using Hopreel.Game.Slot.Machine;
using Hopreel.Phone;
using Hopreel.Tests.Game.Core.Content;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Taps;

/// <summary>
/// A random player touches anything in the game at any moment, while days and weeks pass, the connection to the game server is unreliable, the game crashes,
/// and others sign in on the same computer. There must be no errors, the player must always be able to return to the map, and all that they gain or lose must be
/// accounted for.
/// Long runs: <c>dotnet run --project tests -- taps 1 100000</c>.
/// </summary>
public sealed partial class TapsTests : OnlineGameTest
{
    const int TapsOfVisit = 20;

    /// <summary>
    /// Seconds in which the player must get back to the slot machine, not counting acts. A window that waits for the store can be closed only
    /// after eight seconds.
    /// </summary>
    const int MaxSecondsToReturn = 20;

    /// <summary>The beginnings of warnings that are allowed, because the connection garbles some responses.</summary>
    static readonly List<string> allowedWarnings =
    [
        "the game server's answer",
        "cannot log in to the game server",
        "content bundle",
        "the list of content bundles",
    ];

    readonly Story story = new();
    readonly HashSet<string> openWindows = [];
    readonly List<string> problems = [];

    /// <summary>What is known about the players of this computer, by their folders. Signing in opens another folder.</summary>
    readonly Dictionary<string, KnownPlayer> players = [];

    readonly FakeDevice device = new() { Id = $"{Guid.NewGuid()}" };
    Random random = null!;
    Finger finger = null!;
    GameHost host = null!;
    UnreliableConnection connection = null!;
    Books? books;

    string data = "";

    /// <summary>How far the clock of the player's computer is ahead of the right time. Negative if it is behind.</summary>
    TimeSpan clockError;

    bool playsElsewhere;

    /// <summary>How often each window opened.</summary>
    public Dictionary<string, int> Windows { get; } = [];

    public int Taps { get; private set; }

    public int Starts { get; private set; }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Random_taps_cause_no_errors_and_every_gain_and_loss_is_accounted_for(int seed) => Live(seed, taps: 200);

    /// <summary>Simulates one player from the first start of the game on.</summary>
    internal void Live(int seed, int taps)
    {
        (random, data) = (new(seed), Path.Combine(folder, "player"));
        finger = new(random);
        clock.Now = new(2030, 1, 1, 0, 0, 0, TimeSpan.Zero);
        clock.Now += TimeSpan.FromHours(random.Next(3 * 365 * 24));
        Start();
        if (random.Next(3) > 0)
            AdvanceTo(random.Next(2, 40));
        while (Taps < taps)
        {
            DoSomething();
            Pass(random.Next(3) == 0 ? random.Next(300) / 100f : random.Next(50) / 100f);
            if (host.App.HasQuit)
                StartAgain();
            if (random.Next(TapsOfVisit) == 0)
                GoToMachine();
        }
        GoToMachine();
    }

    public override void Dispose()
    {
        host?.Dispose();
        base.Dispose();
    }

    void Start()
    {
        Starts++;
        host = GameHost.Start(
            data,
            settings => settings with { StartTime = (clock.Now + clockError).ToOffset(TimeSpan.FromHours(random.Next(-11, 12))), Seed = random.Next() },
            () =>
            {
                (Device.Current, Device.Notifications) = (device, new FakeNotifications());
                WebPages.SetAll();
                GameServerAPI.Handler = new MonitoredConnection(connection = new UnreliableConnection(random.Next(), () => address));
                AssetBundlesLoader.Instance.AddLoadedBundle("month", Bundles.Of(("settings/SpecialEventSettings.json", EventOfMonth)));
                App.Log.Written += (level, text, _) =>
                {
                    if (level == LogLevel.Warning && !allowedWarnings.Exists(text.StartsWith))
                        problems.Add(text);
                };
            }
        );
        Enter();
    }

    void Enter()
    {
        GameServer.StartOwnServer = () => address;
        books = null;
        // How long loading takes depends on the computer. It uses random numbers of its own, so that all later steps stay the same for a seed.
        var later = random;
        random = new(later.Next());
        GoToMap();
        random = later;
        // Greetings open while the player does nothing.
        if (random.Next(2) == 0)
            Rest();
    }

    // A special event in the first three weeks of the current month, so there is always one that is running or has just ended.
    string EventOfMonth =>
        $$"""
            { "items": [{
              "id": "{{clock.Now:yyyy-MM}}", "start": "{{clock.Now:yyyy-MM}}-01", "end": "{{clock.Now:yyyy-MM}}-22", "look": { "titleTextKey": "Offer.Evening" },
              "parts": [{ "is": "levels", "level": 3 }, { "is": "currency", "currencyType": 3 }, { "is": "rewards", "rewards": [
                { "level": 1, "pack": { "gifts": [{ "id": "EventCup", "amount": 5 }] } }, { "level": 3, "pack": { "gifts": [{ "id": "Keys", "amount": 1 }] } }] }]
            }] }
            """;

    // Goes past the terms, the story and the play button to the map, with a random tap now and then.
    void GoToMap()
    {
        for (int i = 0; !(host.IsOpen("GameUI") && GameServer.Instance.IsPlayerOnMap); i++)
        {
            Check(i < 2000, "the game does not get to the map");
            if (random.Next(30) == 0)
                Tap(Anywhere());
            if (random.Next(30) == 0)
                App.Keyboard.Press(Key.Escape);
            if ((host.Find("AcceptTerms.Accept") ?? host.Find("Story.Next") ?? host.Find("Button.Play")) is { } way && i % 10 == 0)
                Tap(Host.Middle(way));
            Pass(.1f);
            // Gives other threads time to draw the pictures.
            if (!host.IsOpen("GameUI"))
                Thread.Sleep(1);
        }
    }

    // Gives the player a level, and what they could own by then, and restarts the game.
    void AdvanceTo(int level)
    {
        story.Tell($"level {level}");
        var save = StorageController.Instance.data;
        SlotLevel.SetLevelInSave(level, save);
        UIMainController.Instance.CloseAllWindowByEscape();
        GameServer.SwitchToSave(save);
        Pass(4);
        var game = GameHost.Game;
        (Goods, int)[] limits = [(Goods.Coins, 200000), (Goods.Carrots, 2000), (Goods.Of(SoftCurrencyType.Stars), 40), (Goods.Of(SoftCurrencyType.Keys), 9)];
        foreach (var (goods, most) in limits)
            game.AddPendingReward(goods, (int)Math.Pow(most, random.NextDouble())).GiveAll();
        for (int i = random.Next(6); i > 0; i--)
            game.RemoveOneHeart();
        Pass(0);
        Quit();
    }

    /// <param name="left">The data folder that a crash has left. Null if the player has quit.</param>
    /// <param name="before">What the player had one frame before the crash.</param>
    void StartAgain(string? left = null, Wealth? before = null)
    {
        CheckErrors();
        Player.Earlier = before ?? Player.Latest;
        // Somebody has signed in or out, or has started over.
        if (host.App.Next != null)
        {
            host.RunFrame();
            Enter();
            return;
        }
        host.Dispose();
        data = left ?? data;
        Start();
    }

    // One call in four uses long frames, as on a slow computer.
    void Pass(float seconds)
    {
        float frame = random.Next(4) == 0 ? .1f : App.FrameLength;
        do Step(frame, App.Clock.WallClock.AddSeconds(frame));
        while ((seconds -= frame) > 0 && !host.App.HasQuit);
        CheckErrors();
    }

    void Step(float seconds, DateTimeOffset now)
    {
        host.App.Step(seconds, now);
        if (host.App.HasQuit)
            return;
        clock.Now = now - clockError;
        CheckBooks();
        CountWindows();
    }

    // Waiting and going back again and again must lead to the map, where the player can open the slot machine.
    void GoToMachine()
    {
        story.Tell("goes back to the slot machine");
        double begin = App.Clock.RealNow;
        for (bool wasOnMap = false; !wasOnMap || !host.IsOpen("SlotMachinePopup"); )
        {
            if (AdvertisementManager.Instance.IsShowing)
                begin = App.Clock.RealNow;
            Check(
                App.Clock.RealNow - begin < MaxSecondsToReturn,
                $"no way back to the slot machine: {Touches.ObjectAt(Host.Middle(App.Root.Find("Booth") ?? App.Root))} is in front"
            );
            if (wasOnMap = IsOnMap)
                Tap(Host.Middle(host.Find("Booth")!));
            else if (Answer is { } answer)
                Tap(Host.Middle(answer));
            else
                App.Keyboard.Press(Key.Escape);
            Pass(1);
            if (!host.App.HasQuit)
                continue;
            StartAgain();
            return;
        }
        Pass(3);
        CheckCounters();
        CheckServer();
        CheckObjects();
        if (GameHost.Game.getCarrots() < TapsOfVisit && random.Next(4) == 0)
            GameHost.Game.AddPendingReward(Goods.Carrots, 10 * TapsOfVisit).GiveAll();
        if (random.Next(3) > 0)
            App.Keyboard.Press(Key.Escape);
    }

    static bool IsOnMap =>
        UIMainController.Instance.GetAllActiveWindowNameId() == "GameUI"
        && !AdvertisementManager.Instance.IsShowing
        && App.Root.Find("Booth") is { } booth
        && IsInFront(booth);

    // Compares the buttons around both objects, because Host.Find may have returned the text on a button, which has the same name.
    static bool IsInFront(SceneObject button) => Touches.ObjectAt(Host.Middle(button))?.GetInParents<Button>() == button.GetInParents<Button>();

    KnownPlayer Player => players.TryGetValue(host.App.Settings.Player, out var player) ? player : players[host.App.Settings.Player] = new();

    // The player cannot go on before choosing between two saves. A window behind the question may have a button with the same name.
    SceneObject? Answer =>
        host.IsOpen("SavesResolverWindow")
            ? ((string[])["Button.Yes", "SavesResolver.Here.Choose"]).Select(host.Find).FirstOrDefault(static button => button != null && IsInFront(button))
            : null;

    sealed class KnownPlayer
    {
        /// <summary>What the player had one frame before the last crash, and after the last frame. A restart must continue with one of them.</summary>
        public Wealth? Earlier,
            Latest;

        /// <summary>The numbers of all the server's gifts that the player's save has received.</summary>
        public HashSet<long> Grants { get; } = [];
    }
}

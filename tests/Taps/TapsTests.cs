using Hopreel.Game.Ads;
using Hopreel.Game.Net;
using Hopreel.Game.Slot.Machine;
using Hopreel.Phone;
using Hopreel.Tests.Game.Core.Content;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests.Taps;

/// <summary>
/// Somebody lives at the fair and touches whatever is there, at any moment, by day and night, with a bad line to the game server and a
/// weak battery. Nothing may go wrong, he always comes back to the map, and his books balance.
/// Long runs: <c>dotnet run --project tests -- taps 1 100000</c>.
/// </summary>
public sealed partial class TapsTests : OnlineGameTest
{
    const int TapsOfVisit = 20;

    /// <summary>Seconds of knocking, without acts, after which a window counts as stuck. What waits for the store has eight.</summary>
    const int LongestWayBack = 20;

    /// <summary>About what the line has garbled the game may complain.</summary>
    static readonly List<string> complaints = ["the game server's answer", "content bundle", "the list of content bundles"];

    readonly Story story = new();
    readonly HashSet<string> open = [];
    readonly List<string> problems = [];
    readonly HashSet<long> grants = [];
    readonly FakeDevice device = new() { Id = $"{Guid.NewGuid()}" };
    Random random = null!;
    Finger finger = null!;
    GameHost host = null!;
    BadLine line = null!;
    Books? books;
    Wealth? earlier, latest;
    string data = "";
    TimeSpan turned;
    bool playsElsewhere;

    /// <summary>How often each window opened.</summary>
    public Dictionary<string, int> Windows { get; } = [];

    public int Taps { get; private set; }

    public int Starts { get; private set; }

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    public void Whatever_is_touched_the_game_goes_on_and_the_books_balance(int seed) => Live(seed, taps: 200);

    /// <summary>One life, from the first start on.</summary>
    internal void Live(int seed, int taps)
    {
        (random, data) = (new(seed), Path.Combine(folder, "player"));
        finger = new(random);
        clock.Now = new(2030, 1, 1, 0, 0, 0, TimeSpan.Zero);
        clock.Now += TimeSpan.FromHours(random.Next(3 * 365 * 24));
        Start();
        if (random.Next(3) > 0) BeFurther(random.Next(2, 40));
        while (Taps < taps)
        {
            DoSomething();
            Pass(random.Next(3) == 0 ? random.Next(300) / 100f : random.Next(50) / 100f);
            if (host.App.HasQuit) StartAgain();
            if (random.Next(TapsOfVisit) == 0) ComeBack();
        }
        ComeBack();
    }

    public override void Dispose()
    {
        host?.Dispose();
        base.Dispose();
    }

    void Start()
    {
        Starts++;
        host = GameHost.Start(data, settings => settings with { Start = (clock.Now + turned).ToOffset(TimeSpan.FromHours(random.Next(-11, 12))), Seed = random.Next() }, () =>
        {
            (Device.Current, Device.Notifications) = (device, new FakeNotifications());
            OwnPages.Name();
            GameServerAPI.Handler = line = new BadLine(random.Next(), () => address);
            AssetBundlesLoader.Instance.AddLoadedBundle("month", Bundles.Of(("settings/SpecialEventSettings.json", EventOfMonth)));
        });
        GameServer.StartOwnServer = () => address;
        App.Log.Written += (level, text, _) => { if (level == LogLevel.Warning && !complaints.Exists(text.StartsWith)) problems.Add(text); };
        books = null;
        // How long the loading takes is the computer's affair, and changes nothing of what comes later.
        var later = random;
        random = new(later.Next());
        ComeIn();
        random = later;
        // What greets him comes when he stands still.
        if (random.Next(2) == 0) Rest();
    }

    // There is always one in its first three weeks, or it was there a moment ago.
    string EventOfMonth => $$"""
        { "items": [{
          "id": "{{clock.Now:yyyy-MM}}", "start": "{{clock.Now:yyyy-MM}}-01", "end": "{{clock.Now:yyyy-MM}}-22", "look": { "titleTextKey": "Offer.Evening" },
          "parts": [{ "is": "levels", "level": 3 }, { "is": "currency", "currencyType": 3 }, { "is": "rewards", "rewards": [
            { "level": 1, "pack": { "gifts": [{ "id": "EventCup", "amount": 5 }] } }, { "level": 3, "pack": { "gifts": [{ "id": "Keys", "amount": 1 }] } }] }]
        }] }
        """;

    // Past the terms, the story and the play button, sometimes with an impatient finger.
    void ComeIn()
    {
        for (int i = 0; !(host.IsOpen("GameUI") && GameServer.Instance!.IsPlayerOnMap); i++)
        {
            Check(i < 2000, "the game does not begin");
            if (random.Next(30) == 0) Tap(Anywhere());
            if (random.Next(30) == 0) App.Keyboard.Press(Key.Escape);
            if ((host.Find("AcceptTerms.Accept") ?? host.Find("Story.Next") ?? host.Find("Button.Play")) is { } way && i % 10 == 0) Tap(Host.Middle(way));
            Pass(.1f);
            // Pictures are drawn meanwhile.
            if (!host.IsOpen("GameUI")) Thread.Sleep(1);
        }
    }

    // He has been here for long.
    void BeFurther(int level)
    {
        story.Tell($"level {level}");
        var save = StorageController.Instance!.data;
        SlotLevel.ComeTo(level, save);
        UIMainController.Instance.CloseAllWindowByEscape();
        GameServer.Adopt(save);
        Pass(4);
        var game = GameHost.Game;
        foreach (var (goods, most) in ((Goods, int)[])[(Goods.Coins, 200000), (Goods.Carrots, 2000), (Goods.Of(SoftCurrencyType.Stars), 40), (Goods.Of(SoftCurrencyType.Keys), 9)])
            game.Owe(goods, (int)Math.Pow(most, random.NextDouble())).LandAll();
        for (int i = random.Next(6); i > 0; i--) game.RemoveOneHeart();
        Pass(0);
        Quit();
    }

    /// <param name="left">What a kill has left; without it he has quit.</param>
    /// <param name="before">What he had a frame before that.</param>
    void StartAgain(string? left = null, Wealth? before = null)
    {
        CheckErrors();
        host.Dispose();
        data = left ?? data;
        earlier = before ?? latest;
        Start();
    }

    // Frame by frame, whatever happens. Some are slow.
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
        if (host.App.HasQuit) return;
        clock.Now = now - turned;
        line.MoveTo(App.Clock.RealNow);
        KeepBooks();
        CountWindows();
    }

    // Whoever waits and goes back again and again stands on the map, and can play.
    void ComeBack()
    {
        story.Tell("wants to play");
        double begin = App.Clock.RealNow;
        for (bool wasOnMap = false; !wasOnMap || !host.IsOpen("SlotMachinePopup");)
        {
            if (AdvertisementManager.Instance!.IsShowing) begin = App.Clock.RealNow;
            Check(App.Clock.RealNow - begin < LongestWayBack, $"no way back: {Touches.ObjectAt(Host.Middle(App.Root.Find("Booth") ?? App.Root))} is in front");
            if (wasOnMap = IsOnMap) Tap(Host.Middle(host.Find("Booth")!));
            else if (Answer is { } answer) Tap(Host.Middle(answer));
            else App.Keyboard.Press(Key.Escape);
            Pass(1);
            if (!host.App.HasQuit) continue;
            StartAgain();
            return;
        }
        Pass(3);
        CheckCounters();
        CheckServer();
        CheckObjects();
        if (GameHost.Game.getCarrots() < TapsOfVisit && random.Next(4) == 0) GameHost.Game.Owe(Goods.Carrots, 10 * TapsOfVisit).LandAll();
        if (random.Next(3) > 0) App.Keyboard.Press(Key.Escape);
    }

    static bool IsOnMap => UIMainController.Instance.GetAllActiveWindowNameId() == "GameUI" && !AdvertisementManager.Instance!.IsShowing
        && App.Root.Find("Booth") is { } booth && Touches.ObjectAt(Host.Middle(booth))?.GetAbove<Button>() == booth;

    // With two different games he cannot go on.
    SceneObject? Answer => host.IsOpen("SavesResolverWindow") ? host.Find("Button.Yes") ?? host.Find("SavesResolver.Here.Choose") : null;
}

using System.Diagnostics;
using System.Runtime.CompilerServices;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game;
using Hopreel.Game.Shop.Store;
using Hopreel.Phone;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests;

/// <summary>Plays the real game without a window: from the splash scene on, or standing on the map.</summary>
public sealed class GameHost : Host
{
    /// <summary>Players of tests can pay whatever they like.</summary>
    static readonly PocketMoney plenty = new() { first = 1000, most = 1000 };

    GameHost(Action start, string? dataFolder, Func<AppSettings, AppSettings>? settings)
        : base(Prepare + start, dataFolder, settings) { }

    public static GameController Game => GameController.Instance!;

    /// <summary>What the player has of a currency, with what he is owed.</summary>
    public static int Owned(SoftCurrencyType type) => StorageController.Progress.GetOwned(type);

    /// <summary>As a player starts it. Use <see cref="WaitFor"/> for what takes real time, such as pictures.</summary>
    /// <param name="prepare">What is to be different in this run.</param>
    public static GameHost Start(string? dataFolder = null, Func<AppSettings, AppSettings>? settings = null, Action? prepare = null) =>
        new(prepare + (() => HopreelGame.Start()), dataFolder, settings);

    /// <summary>Terms accepted, nothing loading, the HUD up and its tabs awake.</summary>
    /// <inheritdoc cref="Start"/>
    /// <param name="greets">Whether features open and tell by themselves what a player sees when he comes. Tests of others want to be left alone.</param>
    /// <param name="features">These alone bring something to the map, such as an <see cref="OwnFeature"/>, in place of the game's. So none of those matters to the test.</param>
    public static GameHost StartOnMap(
        string? dataFolder = null, Func<AppSettings, AppSettings>? settings = null, Action? prepare = null, bool greets = false, params Feature[] features)
    {
        var host = new GameHost(prepare + HopreelGame.StartOnMap + (() => Bring(features)) + (greets ? null : HoldBack), dataFolder, settings);
        host.Step(1.7f);
        return host;
    }

    // It is the game of who makes it, however the tests are compiled.
    static void Prepare()
    {
        ResourceManager.GetGeneralSettings().isReleaseBuild = false;
        ResourceManager.GetSettings<StoreProductsData>().pocketMoney = plenty;
    }

    static void Bring(Feature[] features)
    {
        if (features.Length > 0) MapParts.All = MapParts.Of(features);
        foreach (var window in features.SelectMany(feature => feature.Windows)) window.Register();
    }

    static void HoldBack() => MapParts.All = MapParts.All with { Greetings = [], Tooltips = [] };

    /// <summary>Whether a window is open or opening.</summary>
    public bool IsOpen(string window) => Window(window)?.IsWindowVisible() == true;

    /// <summary>A window that was made already.</summary>
    public UIBaseWindow? Window(string name)
    {
        App.Enter();
        return UIMainController.Instance.GetWindow(name);
    }

    /// <summary>Taps an object by name, and lets the windows that this opens or closes come to rest. An icon may wait behind "more".</summary>
    public GameHost Choose(string name)
    {
        if (Find(name) == null && UIGameWindow.Instance?.Icons.Behind.Find(name) != null) Choose("HUD.Icon.More");
        Tap(name);
        for (int frame = 0; frame < 300 && UIMainController.Instance.Animations.IsBusy; frame++) Step();
        return this;
    }

    /// <summary>Goes to the machine and comes back, so that the map may tell him something again.</summary>
    public GameHost ComeBack()
    {
        Choose("Booth").Press(Key.Escape).Step(1);
        return this;
    }

    /// <summary>Steps frames until something is so, while work on other threads goes on.</summary>
    /// <inheritdoc cref="StepWithOthers"/>
    public GameHost WaitFor(Func<bool> condition, float frame = App.FrameLength, [CallerArgumentExpression(nameof(condition))] string what = "")
    {
        // A busy machine takes long for the frames, and a quick one has them done before anybody could answer.
        const int leastFrames = 6000;
        var patience = TimeSpan.FromMinutes(1);
        long start = Stopwatch.GetTimestamp();
        for (int frames = 0; !condition(); frames++)
        {
            if (frames > leastFrames && Stopwatch.GetElapsedTime(start) > patience)
            {
                App.Enter();
                throw new TimeoutException($"waited in vain for {what}\nopen: {UIMainController.Instance.GetAllActiveWindowNameId()}\n{string.Join('\n', Errors)}");
            }
            StepWithOthers(frame);
        }
        return this;
    }

    /// <summary>
    /// Steps a frame. While the game server is asked something, no more time passes in the game than on the clock: however busy the machine is,
    /// the game does not lose patience.
    /// </summary>
    /// <param name="frame">Seconds of game time that it lasts. A short one leaves time to others, such as those who draw pictures.</param>
    public void StepWithOthers(float frame = App.FrameLength)
    {
        App.Step(frame);
        var length = TimeSpan.FromSeconds(frame);
        long stepped = Stopwatch.GetTimestamp();
        do Thread.Sleep(1);
        while (WatchedLine.Own is { IsOpen: true } && Stopwatch.GetElapsedTime(stepped) < length);
    }
}

using System.Diagnostics;
using System.Runtime.CompilerServices;
using Hopreel.Common.Ui.Hud;
using Hopreel.Game;
using Hopreel.Game.Shop.Store;
using Hopreel.Phone;
using Hopreel.Tests.Game.Net;

namespace Hopreel.Tests;

/// <summary>Runs the real game without a window, from the splash scene or directly on the map.</summary>
public sealed class GameHost : Host
{
    /// <summary>Enough pocket money to buy anything in a test.</summary>
    static readonly PocketMoney plenty = new() { first = 1000, most = 1000 };

    GameHost(Action start, string? dataFolder, Func<AppSettings, AppSettings>? settings)
        : base(Prepare + start, dataFolder, defaults => Complete(settings?.Invoke(defaults) ?? defaults)) { }

    /// <summary>If a test runs several games, this and everything else that is static belongs to the one that was last used.</summary>
    public static GameController Game => GameController.Instance;

    /// <summary>The player's amount of a currency, including rewards that are still on their way to them.</summary>
    public static int Owned(SoftCurrencyType type) => StorageController.Progress.GetCurrencyWithPending(type);

    /// <summary>Starts the game as a player does. Use <see cref="WaitFor"/> for anything that takes real time, such as drawing pictures.</summary>
    /// <param name="prepare">Called before the game starts, to change settings for this run.</param>
    public static GameHost Start(string? dataFolder = null, Func<AppSettings, AppSettings>? settings = null, Action? prepare = null) =>
        new(prepare + (() => HopreelGame.Start()), dataFolder, settings);

    /// <summary>Starts the game on the map, with the terms accepted, nothing loading, and the HUD and its tabs ready.</summary>
    /// <inheritdoc cref="Start"/>
    /// <param name="greets">Whether greetings and tooltips open by themselves, as they do for a player. In most tests they would be in the way.</param>
    /// <param name="features">
    /// If given, only these features add anything to the map, such as a <see cref="TestFeature"/>. The test then does not depend on the game's
    /// own features.
    /// </param>
    public static GameHost StartOnMap(
        string? dataFolder = null,
        Func<AppSettings, AppSettings>? settings = null,
        Action? prepare = null,
        bool greets = false,
        params Feature[] features
    )
    {
        var host = new GameHost(prepare + HopreelGame.StartOnMap + (() => UseOnly(features)) + (greets ? null : TurnOffGreetings), dataFolder, settings);
        host.Step(1.7f);
        return host;
    }

    // Tests always run as a developer build, even when compiled for release.
    static void Prepare()
    {
        ResourceManager.GetGeneralSettings().isReleaseBuild = false;
        ResourceManager.GetSettings<StoreProductsData>().pocketMoney = plenty;
    }

    static AppSettings Complete(AppSettings settings) =>
        settings with
        {
            WaitForOtherThreads = MonitoredConnection.WaitForBackgroundWork,
            Player = PlayerFolders.FindLast(settings.DataFolder),
        };

    static void UseOnly(Feature[] features)
    {
        if (features.Length > 0)
            MapParts.All = MapParts.Of(features);
        foreach (var window in features.SelectMany(feature => feature.Windows))
            window.Register();
    }

    static void TurnOffGreetings() => MapParts.All = MapParts.All with { Announcements = [], Tooltips = [] };

    /// <summary>Whether a window is open or opening.</summary>
    public bool IsOpen(string window) => Window(window)?.IsWindowVisible() == true;

    /// <summary>The window with that name, or null if it has not been created yet.</summary>
    public UIBaseWindow? Window(string name)
    {
        App.MakeCurrent();
        return UIMainController.Instance.GetWindow(name);
    }

    /// <summary>
    /// Taps an object by name and waits until the windows that this opens or closes have come to rest. An icon that has no place on the map
    /// is found behind the icon "more".
    /// </summary>
    public GameHost Choose(string name)
    {
        if (Find(name) == null && UIGameWindow.Instance?.Icons.Overflow.Find(name) != null)
            Choose("HUD.Icon.More");
        Tap(name);
        for (int frame = 0; frame < 300 && UIMainController.Instance.Animations.IsBusy; frame++)
            Step();
        return this;
    }

    /// <summary>Opens the slot machine and returns to the map, which may then show the player a message again.</summary>
    public GameHost VisitMachine()
    {
        Choose("Booth").Press(Key.Escape).Step(1);
        return this;
    }

    /// <summary>Steps frames until a condition is true. Leaves other threads time, such as those that draw pictures or send notifications.</summary>
    /// <param name="frame">Length of each frame in seconds. With short frames, little game time passes until the condition is true.</param>
    public GameHost WaitFor(Func<bool> condition, float frame = App.FrameLength, [CallerArgumentExpression(nameof(condition))] string what = "")
    {
        // Gives up only after both limits. A busy computer needs long for the frames, and a fast one finishes them before other threads are done.
        const int minFrames = 6000;
        var minTime = TimeSpan.FromMinutes(1);
        long start = Stopwatch.GetTimestamp();
        for (int frames = 0; !condition(); frames++)
        {
            if (frames > minFrames && Stopwatch.GetElapsedTime(start) > minTime)
            {
                App.MakeCurrent();
                throw new TimeoutException(
                    $"timed out waiting for {what}\nopen windows: {UIMainController.Instance.GetAllActiveWindowNameId()}\n{string.Join('\n', Errors)}"
                );
            }
            RunFrame(frame);
            Thread.Sleep(1);
        }
        return this;
    }

    /// <summary>Steps frames until the game has processed the responses to all its requests, also to those that it sends because of a response.</summary>
    public GameHost WaitForResponses()
    {
        var connection = MonitoredConnection.Own!;
        int sent;
        do
        {
            sent = connection.SentCount;
            // Several routines may wait for each other, and for the response. They continue one after another, each in a frame of its own.
            Step(.1f);
        } while (connection.SentCount > sent);
        return this;
    }
}

using System.Runtime.InteropServices;
using Hopreel.Common.Core.Content;
using Hopreel.Common.Core.Save;
using Hopreel.Desktop;
using Hopreel.Engine.Window;
using Hopreel.Game;
using Hopreel.Game.Analytics;
using Hopreel.Game.Shop.Store;
using Hopreel.Phone;
using Hopreel.Server;

// Lets messages appear in the console from which the program was started, because on Windows, a program with a window has no console.
if (OperatingSystem.IsWindows())
    AttachConsole(-1);
if (!Options.TryRead(args, out var options, out string answer))
{
    Console.Error.WriteLine(answer);
    return 2;
}
if (options.Help)
{
    Console.WriteLine(Options.Usage);
    return 0;
}

using var folder = LockedFolder.TryLock(options.DataFolder);
if (folder == null)
{
    Console.Error.WriteLine("Hopreel is running already.");
    return 0;
}

var settings = new AppSettings { DataFolder = options.DataFolder, Player = PlayerFolders.FindLast(options.DataFolder) };
CacheFolder.CompileAhead(settings.CacheFolder);
var savedSize = new WindowSizeFile(options.DataFolder);
using var window = GameWindow.Open("Hopreel", options.Size, out string problem, savedSize.Read());
if (window == null)
{
    Console.Error.WriteLine($"Hopreel needs a display to open its window: {problem}");
    return 1;
}

var initialSize = window.Size;
Log? log = null;
AppDomain.CurrentDomain.UnhandledException += (_, crash) => log?.Error("crash", (Exception)crash.ExceptionObject);
RunningServer? server = null;
var serverStart = new Lock();

// Each change to another player ends the run and begins another one.
AppSettings? next = settings;
while (next != null)
    next = Play(next);
if (options.Size == null && window.Size != initialSize)
    savedSize.Write(window.Size);
server?.Dispose();

// Not at the start, because a player who returns after months needs the old files again.
CacheFolder.DeleteUnused(settings.CacheFolder);
return 0;

// Returns the settings of the run that follows. Null if the program ends.
AppSettings? Play(AppSettings settings)
{
    using var app = new App(settings);
    Disk.Current = folder.Disk;
    log = App.Log;
    log.Written += static (level, text, stack) =>
    {
        if (level != LogLevel.Info)
            Console.Error.WriteLine(stack == null ? text : $"{text}\n{stack}");
    };
    using var sound = options.Mute ? null : new SoundDevice(App.Mixer, App.Log.Info, whenOpened: App.Sounds.Preload);
    var notifications = DesktopNotifications.Open(App.Log.Info);
    Device.Notifications = notifications;
    window.SetIcon(App.Art.Get("symbols/raid"));
    IapController.PromotedProductKey = options.Buy;
    options = options with { Buy = "" };
    InstallReferrer.ReadReferrer(options.Referrer);
    SocialNetworkStore.Secret = RunningServer.PaymentSecret;
    if (options.Developer)
    {
        ResourceManager.GetGeneralSettings().EnableDeveloperTools();
        if (ResourceManager.GetGeneralSettings().IsReleased)
            Console.Error.WriteLine("--developer has no effect: this game is built for players.");
    }
    if (options.Server != "")
        ResourceManager.GetGeneralSettings().UseServer(options.Server);
    HopreelGame.Start(StartServer, Bundles.Files(ResourceManager.GetGeneralSettings().MajorBundleVersionInt));
    window.Run(app, shouldComeToFront: () => folder.WasStartedAgain() || notifications?.WasClicked() == true);
    return app.Next;
}

// Called on another thread in each run. The previous run may still be starting the server.
string StartServer()
{
    string database = Path.Combine(options.DataFolder, "server.db");
    lock (serverStart)
        server ??= RunningServer.Start(database, log: text => log?.Warn(text), paymentSecret: RunningServer.PaymentSecret);
    return server.Address;
}

[DllImport("kernel32")]
static extern bool AttachConsole(int process);

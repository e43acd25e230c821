/*
 * Reads the options, starts the game in a Host and, if asked, a server, then shows what the name
 * stands for, lets time pass and saves the picture. The host has to come first, because the code
 * after it uses App. Options about windows travel through the static properties of Samples, which
 * are read when a window opens. The exit code is 2 for wrong usage, 1 for an unknown name or
 * logged errors, and 0 otherwise.
 */
using System.Globalization;
using System.IO.Compression;
using Hopreel.Common.Core.Content;
using Hopreel.Common.Core.Foundation;
using Hopreel.Common.Core.Save;
using Hopreel.Common.Core.State;
using Hopreel.Common.Ui.Map.Travel;
using Hopreel.Common.Ui.Windows;
using Hopreel.Game;
using Hopreel.Game.Net;
using Hopreel.Picture;

const string usage = """
    Draws a scene, a window or another template to a file. It needs no display.

      dotnet run --project tools/Picture -- NAME FILE.png

      --after SECONDS   let the game run for that time first (default 1)
      --size WxH        size of the picture in pixels (default 540x960)
      --machine NAME    use another slot machine, defined in content/settings/NAME.json
      --offer ID        for SpecialOfferPopup: the offer to show, from src/Server/offers.json
      --event ID        for SpecialEventPopup: the event to show, from content/settings/SpecialEventSettings.json
      --clan TAG        for MyClanPopup with --online: the player's clan, such as CLOVER. For ClanInfoPopup: the clan to show
      --letter KEY      for MailPopup: the letter to show, from content/settings/Mails.json
      --level N         the player's level
      --fair NAME       the fair to show, from content/settings/AreaSettings.json, such as Fair.Sea
      --bundle FOLDER   add the content of a bundle, such as src/Server/bundles/winter
      --date DATE       the date in the game, such as 2030-12-24
      --online          start a game server with simulated players, and connect to it
      --tap NAME        tap an object first, such as a button or a tab; can be given more than once
      --moments COUNT   draw several pictures side by side, a tenth of a second apart, to judge an animation

    Windows open on the map, as in the game. Set LANG=de to draw in German, or LANG=es and --bundle src/Server/bundles/lang_es to draw in Spanish.
    """;

List<string> positional = [],
    taps = [];
// Null means that the option was not given, and the game's own setting stays.
string? machine = null,
    bundle = null,
    fair = null;
// A given day is taken as UTC, so 2030-12-24 starts the game at midnight UTC.
DateTimeOffset? date = null;
float after = 1;
int width = 540,
    height = 960,
    moments = 1;
bool isOnline = false;
for (int i = 0; i < args.Length; i++)
{
    // The argument after this one, or null at the end. An option whose value is missing or cannot
    // be parsed falls through to the last branch and counts as positional, so that "NAME FILE
    // --after" has three positional arguments and prints the usage.
    string? value = i + 1 < args.Length ? args[i + 1] : null;
    if (args[i] == "--after" && float.TryParse(value, CultureInfo.InvariantCulture, out after))
        i++;
    else if (args[i] == "--size" && value?.Split('x') is [var w, var h] && int.TryParse(w, out width) && int.TryParse(h, out height))
        i++;
    else if (args[i] == "--machine" && value != null)
        machine = args[++i];
    else if (args[i] == "--offer" && value != null)
        Samples.Offer = args[++i];
    else if (args[i] == "--tap" && value != null)
        taps.Add(args[++i]);
    else if (args[i] == "--level" && int.TryParse(value, out int reached))
        (Samples.Level, i) = (reached, i + 1);
    else if (args[i] == "--event" && value != null)
        Samples.Event = args[++i];
    else if (args[i] == "--clan" && value != null)
        Samples.Clan = args[++i];
    else if (args[i] == "--letter" && value != null)
        Samples.Letter = args[++i];
    else if (args[i] == "--fair" && value != null)
        fair = args[++i];
    else if (args[i] == "--bundle" && value != null)
        bundle = args[++i];
    else if (args[i] == "--date" && DateTime.TryParse(value, CultureInfo.InvariantCulture, out var day))
        (date, i) = (new(day, TimeSpan.Zero), i + 1);
    else if (args[i] == "--online")
        isOnline = true;
    else if (args[i] == "--moments" && int.TryParse(value, out moments))
        i++;
    else
        positional.Add(args[i]);
}
// The delegates run in this order, so the log is already being listened to when the game registers
// its parts. The host is made after the options are read because it needs the date.
using var host = new Host((Action)PrintProblems + HopreelGame.Register, settings: usual => usual with { StartTime = date ?? usual.StartTime });
App.Screen.Resize(width, height);
// Needs the host's data folder and clock, so it starts after the host. Being declared later, it is
// also disposed before the host.
using var server = isOnline
    ? Hopreel.Server.RunningServer.Start(Path.Combine(App.Current.Settings.DataFolder, "server.db"), clock: new ClockOfGame(App.Clock.WallClock))
    : null;
// All eleven entries hold the same address, so the game reaches this server whichever of them it
// picks.
if (server != null)
    ResourceManager.GetGeneralSettings().serverBaseUrls = [.. Enumerable.Repeat(server.Address, 11)];
// Packs the folder into a zip in memory, because the loader takes a bundle as an archive. The
// bundle is named after the last part of the path, such as winter for src/Server/bundles/winter.
if (bundle != null)
{
    using var archive = new MemoryStream();
    ZipFile.CreateFromDirectory(bundle, archive);
    AssetBundlesLoader.Instance.AddLoadedBundle(Path.GetFileName(bundle), new(archive.ToArray()));
}
if (machine != null)
    ResourceManager.GetGameSettings().SlotMachine = machine;
// Registers factories, so a sheet is built only when its name is asked for.
App.Templates.Register("Kit", () => new KitSheet());
App.Templates.Register("Lists", () => new ListSheet());
App.Templates.Register("Pieces", () => new PiecesSheet());
App.Templates.Register("Faces", () => new FacesSheet());
App.Templates.Register("Goods", () => new GoodsSheet());
App.Templates.Register("Curves", () => new CurveSheet());
App.Templates.Register("Wins", () => new WinSheet());
App.Templates.Register("Guests", () => new GuestSheet());
// Each round of the loop has its own rig variable, so each factory keeps the name it was
// registered with.
foreach (string rig in App.Content.NamesIn("rigs", ".json"))
    App.Templates.Register($"Rig.{rig}", () => new RigSheet(rig));
App.Templates.Register("BusyMap", () => new BusyMap(() => MoveTo(fair)));
App.Templates.Register("Visit", () => new Visit(() => MoveTo(fair)));
App.Templates.Register("Chat", () => new ChatSheet());
// Checked only after the registrations, so that the help can list the names.
if (positional is not [var name, var file])
{
    Console.Error.WriteLine($"{usage}\n\n{Known()}");
    return 2;
}
// Scenes are tried first, then windows, then templates, so a name that exists twice means the
// earlier kind.
if (App.Scenes.Names.Contains(name))
{
    GameController.EnsureCreated();
    host.Step();
    // The fair is chosen before the scene loads, so that the scene is built for it.
    MoveTo(fair);
    App.Scenes.Load(name);
}
else if (HopreelGame.Features.SelectMany(static feature => feature.Windows).Any(window => window.Name == name))
{
    // A window may need the features' managers, so they are started first.
    HopreelGame.StartOnMap();
    host.Step(1);
    if (Samples.Level is { } level)
        Samples.Reach(level);
    // The map is already open by now, so it has to be loaded again to show the chosen fair.
    if (fair != null)
    {
        MoveTo(fair);
        App.Scenes.Load(SceneNames.Map);
    }
    // Runs the game frame by frame until it has connected, so that the window opens with the
    // server at hand.
    while (isOnline && !GameServer.Instance.IsOnline)
        Advance(App.FrameLength);
    if (UIMainController.Instance.LoadWindow(name) is { } window)
        Samples.Open(name, window);
}
else if (App.Templates.Build(name) is { } built)
{
    // Acts show the fair where the player is.
    GameController.EnsureCreated();
    host.Step();
    MoveTo(fair);
    App.Root.Add(built);
}
else
{
    Console.Error.WriteLine($"There is no \"{name}\", or it could not be created. {Known()}");
    return 1;
}
// A second passes before each tap, which gives the window or the effect of the previous tap time
// to appear.
foreach (string tapped in taps)
{
    Advance(1);
    host.Tap(tapped);
}
// The time of --after starts after the last tap.
Advance(after);
host.SaveScreenshot(file, width, height, moments);
// The picture is written even if errors were logged, and the exit code reports them.
return host.Errors.Count == 0 ? 0 : 1;

// Also prints warnings, because those are about mistakes in the settings.
static void PrintProblems() =>
    App.Log.Written += static (level, text, stack) =>
    {
        if (level != LogLevel.Info)
            Console.Error.WriteLine($"{text}\n{stack}".TrimEnd());
    };

// FindIndex gives -1 for null or an unknown name, and Max turns that into 0, so opened is then 1.
// For the third fair the index is 2 and opened becomes 3.
static void MoveTo(string? fair)
{
    var travels = StorageController.Part<TravelData>();
    (travels.current, travels.opened) = (fair ?? "", 1 + Math.Max(0, Array.FindIndex(AreaSettings.Current.Fairs, area => area.Name == fair)));
}

// The game server needs real time to respond.
void Advance(float seconds)
{
    // Offline, the whole time passes in one call. Online, it passes one frame at a time with a
    // pause of 5 ms after each, during which the server can work.
    if (!isOnline)
        host.Step(seconds);
    else
        for (; seconds > 0; seconds -= App.FrameLength, Thread.Sleep(5))
            host.Step();
}

static string Known() => $"Known names:\n  {string.Join("\n  ", App.Scenes.Names.Concat(App.Templates.Names))}";

/// <summary>Gives the server the same date as the game.</summary>
sealed class ClockOfGame(DateTimeOffset start) : TimeProvider
{
    /// <summary>
    /// System is the static property that this class inherits from TimeProvider, not the namespace.
    /// </summary>
    readonly long begin = System.GetTimestamp();

    /// <summary>
    /// Adds the real time since this clock was made, so the server's time goes on even while the
    /// game is not stepped.
    /// </summary>
    public override DateTimeOffset GetUtcNow() => start.ToUniversalTime() + System.GetElapsedTime(begin);
}

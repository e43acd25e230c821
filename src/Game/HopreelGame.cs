using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Hopreel.Common.Gifts;
using Hopreel.Common.Ui;
using Hopreel.Game.Ads;
using Hopreel.Game.Guests;
using Hopreel.Game.Net;
using Hopreel.Game.Net.Content;
using Hopreel.Game.Shop;
using Hopreel.Game.Slot;
using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Mail;
using Hopreel.Game.Social.Network;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;
using Hopreel.Game.Social.Sharing;
using Hopreel.Game.Startup;

namespace Hopreel.Game;

/// <summary>Starts the game, for the desktop program, the tests and the picture tool.</summary>
public static class HopreelGame
{
    /// <summary>
    /// All features of the game, listed only here. The order matters: managers of earlier features are created first, and their parts of the save are
    /// applied first. Features that no other code uses are written with their namespace, so that deleting their line removes them.
    /// </summary>
    public static readonly Feature[] Features =
    [
        new ContentFeature(),
        new StartupFeature(),
        new InterfaceFeature(),
        new GiftsFeature(),
        new NetFeature(),
        new SlotFeature(),
        new MailFeature(),
        new PlayersFeature(),
        new ClansFeature(),
        new Ribbons.RibbonsFeature(),
        new SharingFeature(),
        new SocialNetworkFeature(),
        new ShopFeature(),
        new AdsFeature(),
        new AnalyticsFeature(),
        new Reminders.RemindersFeature(),
        new Seasonal.Pass.PassFeature(),
        new Seasonal.Treasure.TreasureFeature(),
        new Seasonal.Tournaments.TournamentsFeature(),
        new Seasonal.TimedEvents.TimedEventsFeature(),
        new RanksFeature(),
        new Daily.Bonus.DailyBonusFeature(),
        new Daily.Quests.QuestsFeature(),
        new Daily.Wheel.WheelFeature(),
        new Fairs.FairsFeature(),
        new GuestsFeature(),
        new Developer.DeveloperFeature(),
    ];

    /// <summary>Starts the game as players see it, from the splash scene on.</summary>
    /// <param name="startServer">
    /// Starts a game server and returns its address. Called on another thread after the first frame, unless the settings name a server.
    /// </param>
    /// <param name="bundles">The content bundles that this server offers. They are on this computer, so they are loaded at once.</param>
    public static void Start(Func<string>? startServer = null, IEnumerable<string>? bundles = null)
    {
        Register();
        if (bundles != null && ResourceManager.GetGeneralSettings().GetBaseURL() == "")
            AssetBundlesLoader.Instance.LoadBuiltIn(bundles);
        GameServer.StartOwnServer = startServer;
        App.Scenes.Load(SceneNames.Splash);
    }

    /// <summary>Goes straight to the map, for tests and tools. The map is ready after a few frames.</summary>
    public static void StartOnMap()
    {
        Register();
        Terms.Accept();
        SceneLoader.CreateInstance(keepAcrossScenes: true).StartOnMap();
    }

    /// <summary>Registers every window and scene by name, and collects what the features add to the map.</summary>
    public static void Register()
    {
        App.Current.Settings.Begin.Raise();
        MapParts.All = MapParts.Of(Features);
        foreach (var window in Features.SelectMany(feature => feature.Windows))
            window.Register();
        foreach (var feature in Features)
            feature.Register();
        AudioManager.EnsureCreated();
        // Shows the message one frame later, because the game may save in the middle of other work, even while it shuts down.
        LocalStorage.Instance.SaveFailed += () => App.After(0, () => UILostConnectionPopup.Tell(PopupMessage.DiskFullTooltip));
    }

    // Runs when the assembly is loaded, so these lists are set before any other code runs, even in tests that use only a part of the game. They may
    // be static because they are the same in every run.
    [ModuleInitializer]
    [SuppressMessage("Usage", "CA2255", Justification = "the save and the game state need these lists, but do not know the features")]
    internal static void SetFeatureLists()
    {
        SavePart.All = [.. Features.SelectMany(feature => feature.SaveParts)];
        GameController.Managers = [.. Features.SelectMany(feature => feature.Managers)];
    }
}

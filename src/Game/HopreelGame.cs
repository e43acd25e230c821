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

/// <summary>The way into the game for whoever runs it: a desktop window, a test, a picture tool.</summary>
public static class HopreelGame
{
    /// <summary>
    /// Everything that the game is made of. This list alone knows it all; what comes first is woken and applied first. A folder that nobody
    /// knows has a line of its own.
    /// </summary>
    public static readonly Feature[] Features =
    [
        new ContentFeature(), new StartupFeature(), new InterfaceFeature(), new GiftsFeature(), new NetFeature(), new SlotFeature(),
        new MailFeature(), new PlayersFeature(), new ClansFeature(),
        new Ribbons.RibbonsFeature(),
        new SharingFeature(), new NetworkFeature(), new ShopFeature(), new AdsFeature(), new AnalyticsFeature(),
        new Reminders.RemindersFeature(),
        new Seasonal.Pass.PassFeature(), new Seasonal.Treasure.TreasureFeature(), new Seasonal.Tournaments.TournamentsFeature(), new Seasonal.TimedEvents.TimedEventsFeature(),
        new RanksFeature(),
        new Daily.Bonus.DailyBonusFeature(), new Daily.Quests.QuestsFeature(), new Daily.Wheel.WheelFeature(),
        new Fairs.FairsFeature(),
        new GuestsFeature(),
        new Developer.DeveloperFeature(),
    ];

    /// <summary>From the splash scene on, as a player sees it.</summary>
    /// <param name="startServer">Starts a game server and returns its address. Called on another thread after the first picture, unless the settings name a server.</param>
    /// <param name="bundles">The content bundles that it offers. They are at hand, so nobody waits for them.</param>
    public static void Start(Func<string>? startServer = null, IEnumerable<string>? bundles = null)
    {
        Register();
        if (bundles != null && ResourceManager.GetGeneralSettings().GetBaseURL() == "") AssetBundlesLoader.Instance.LoadOwn(bundles);
        GameServer.StartOwnServer = startServer;
        App.Scenes.Load(SceneNames.Splash);
    }

    /// <summary>Straight to the map, for tests and tools; it stands after a few frames.</summary>
    public static void StartOnMap()
    {
        Register();
        Terms.Accept();
        SceneLoader.CreateInstance(keepAcrossScenes: true).StartOnMap();
    }

    /// <summary>Makes every window and scene known by name, and hands over what the features bring to the map.</summary>
    public static void Register()
    {
        MapParts.All = MapParts.Of(Features);
        foreach (var window in Features.SelectMany(feature => feature.Windows)) window.Register();
        foreach (var feature in Features) feature.Register();
        AudioManager.Wake();
        // Told a frame later: the save may be written in the middle of anything, also while the game ends.
        LocalStorage.Instance.CannotSave +=
            () => App.After(0, () => UILostConnectionPopup.Tell(PopupMessage.DiskFullTooltip));
    }

    // What no run changes is known before anything else happens, also to whoever uses a part of the game alone.
    [ModuleInitializer]
    [SuppressMessage("Usage", "CA2255", Justification = "the features are listed here, and neither the save nor the state knows them")]
    internal static void HandOver()
    {
        SavePart.All = [.. Features.SelectMany(feature => feature.Save)];
        GameController.Managers = [.. Features.SelectMany(feature => feature.Managers)];
    }
}

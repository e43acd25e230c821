using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Notices;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common;

/// <summary>
/// Base class of the game's features. It lists everything that a feature adds to the game, such as windows, save data and map icons. Each feature
/// derives from it in one file of its folder. <c>HopreelGame.Features</c> lists all features and is the only place that must know them.
/// </summary>
public abstract class Feature
{
    /// <summary>The feature's windows, each with the name by which it can be opened.</summary>
    public virtual WindowTemplate[] Windows => [];

    /// <summary>The parts that the feature adds to the save, each with its field name there.</summary>
    public virtual SavePart[] SaveParts => [];

    /// <summary>Calls that create the feature's managers. They run after the save has been read and before it is applied.</summary>
    public virtual Action[] Managers => [];

    /// <summary>Icons for the map, from top to bottom. If there is no room for all, the most important ones are shown.</summary>
    public virtual MapIcon[] Icons => [];

    /// <summary>Tabs for the bar at the bottom of the map.</summary>
    public virtual MapTab[] Tabs => [];

    /// <summary>Goals shown below the counters on the map, such as the current quest. Only one is shown at a time.</summary>
    public virtual GoalSign[] Signs => [];

    /// <summary>Pages of the notice board on the map.</summary>
    public virtual Notice[] Notices => [];

    /// <summary>Objects at the slot machine's booth. Their positions are relative to the centre of the booth.</summary>
    public virtual SceneObject[] BoothObjects => [];

    /// <summary>Objects in the foreground of every fair. Their positions are relative to the centre of the screen.</summary>
    public virtual SceneObject[] ForegroundObjects => [];

    /// <summary>Objects at the top of the settings window, such as the row with the player's account.</summary>
    public virtual SceneObject[] SettingsObjects => [];

    /// <summary>Tips and questions that the player gets on the map when they are due, the most important first.</summary>
    public virtual TooltipData[] Tooltips => [];

    /// <summary>System notifications that call the player back while the game is minimised. They are collected when the player minimises it.</summary>
    public virtual IEnumerable<LocalNotification> Reminders => [];

    /// <summary>Art folders whose pictures are rendered while the loading bar is shown.</summary>
    public virtual string[] PreloadedArtFolders => [];

    /// <summary>Whether the game may show the map. After reading the save, the start waits a few seconds at most for this to become true.</summary>
    public virtual bool IsReady => true;

    /// <summary>Called each time the player arrives on the map.</summary>
    public virtual void OnMapEntered() { }

    /// <summary>Queues the windows that the player should see on arriving at the map. Called after <see cref="OnMapEntered"/>.</summary>
    public virtual void QueueAnnouncements() { }

    /// <summary>
    /// Called once when the game starts. Registers scenes and templates by name, and supplies values that other code needs from this feature without
    /// referencing it (<see cref="Supplied{T}"/>).
    /// </summary>
    public virtual void Register() { }
}

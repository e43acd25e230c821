using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Notices;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common;

/// <summary>
/// Base class of the game's features. Its members are everything that a feature can add to the game, such as windows, save data and map icons. Each feature
/// has its own subclass, in the feature's folder. <c>HopreelGame.Features</c> lists them all, and no other code needs to know them.
/// </summary>
public abstract class Feature
{
    /// <summary>The feature's windows, each with the name by which it can be opened.</summary>
    public virtual WindowTemplate[] Windows => [];

    /// <summary>The parts that the feature adds to the save, each with its field name there.</summary>
    public virtual SavePart[] SaveParts => [];

    /// <summary>
    /// Actions that create the feature's managers. Called once when the game starts, after the save has been read and before its values are applied.
    /// </summary>
    public virtual Action[] Managers => [];

    /// <summary>Icons for the map, from top to bottom. If there is no room for all, the icon "more" opens a window with the least important ones.</summary>
    public virtual MapIcon[] Icons => [];

    /// <summary>Tabs for the bar at the bottom of the map.</summary>
    public virtual MapTab[] Tabs => [];

    /// <summary>Goals shown below the counters on the map, such as the current quest. Only one is shown at a time.</summary>
    public virtual GoalSign[] Signs => [];

    /// <summary>Pages of the notice board on the map.</summary>
    public virtual Notice[] Notices => [];

    /// <summary>Objects at the slot machine's booth. Their positions are relative to the centre of the booth.</summary>
    public virtual SceneObject[] BoothObjects => [];

    /// <summary>
    /// Objects in the foreground of the map. They appear at every fair that the player travels to. Their positions are relative to the centre of the screen.
    /// </summary>
    public virtual SceneObject[] ForegroundObjects => [];

    /// <summary>Objects at the top of the settings window, such as the row with the player's account.</summary>
    public virtual SceneObject[] SettingsObjects => [];

    /// <summary>Tips and questions that are shown to the player on the map, each as soon as it is due and the most important first.</summary>
    public virtual TooltipData[] Tooltips => [];

    /// <summary>System notifications that appear while the game is minimised, to invite the player back. Read each time the player minimises it.</summary>
    public virtual IEnumerable<LocalNotification> Reminders => [];

    /// <summary>Art folders whose pictures are rendered while the loading bar is shown.</summary>
    public virtual string[] PreloadedArtFolders => [];

    /// <summary>
    /// Whether the feature is ready for the map to be shown. After reading the save, the game waits for this, but only a few seconds at most.
    /// </summary>
    public virtual bool IsReady => true;

    /// <summary>
    /// Called when the map appears after loading: at the start of the game, and after a switch to another save. Not called when the player travels to another
    /// fair or comes back from a window.
    /// </summary>
    public virtual void OnMapEntered() { }

    /// <summary>Shows or queues what the player should see on arriving at the map. Called after <see cref="OnMapEntered"/> of all features.</summary>
    public virtual void QueueAnnouncements() { }

    /// <summary>
    /// Called once when the game starts. Registers the feature's scenes and templates by name, and supplies values to code that must not reference the
    /// feature (see <see cref="Supplied{T}"/>).
    /// </summary>
    public virtual void Register() { }
}

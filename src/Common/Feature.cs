using Hopreel.Common.Ui.Hud;
using Hopreel.Common.Ui.Map.Notices;
using Hopreel.Common.Ui.Tooltips;

namespace Hopreel.Common;

/// <summary>
/// What one part of the game brings to the whole. Each feature says it in one file in its folder, and
/// <c>HopreelGame.Features</c> lists them all; nothing else knows them.
/// </summary>
public abstract class Feature
{
    /// <summary>Its windows, with the names that they are asked for by.</summary>
    public virtual WindowTemplate[] Windows => [];

    /// <summary>Its part of the save, with its name there.</summary>
    public virtual SavePart[] Save => [];

    /// <summary>Brings its managers to life, after the save was read and before it is applied.</summary>
    public virtual Action[] Managers => [];

    /// <summary>New icons for the map, from the top down. The most important get the places.</summary>
    public virtual MapIcon[] Icons => [];

    /// <summary>Its tabs at the bottom of the map.</summary>
    public virtual MapTab[] Tabs => [];

    /// <summary>Goals below the counters, such as the running quest. They take turns.</summary>
    public virtual GoalSign[] Signs => [];

    /// <summary>Pages of the notice board on the map.</summary>
    public virtual Notice[] Notices => [];

    /// <summary>What stands or hangs at the booth, from its middle.</summary>
    public virtual SceneObject[] AtBooth => [];

    /// <summary>What stands right in front at every fair, from the middle of the screen.</summary>
    public virtual SceneObject[] InFront => [];

    /// <summary>What stands at the head of the settings, such as who plays.</summary>
    public virtual SceneObject[] InSettings => [];

    /// <summary>What the player is told and asked on the map in the first minutes and later, the most important first.</summary>
    public virtual TooltipData[] Tooltips => [];

    /// <summary>What calls the player back while the game is minimised, settled as he leaves.</summary>
    public virtual IEnumerable<LocalNotification> Reminders => [];

    /// <summary>Folders of art that are drawn behind the loading bar.</summary>
    public virtual string[] Pictures => [];

    /// <summary>Whether the player may go to the map. The start waits a few seconds for it, after the save was read.</summary>
    public virtual bool IsReady => true;

    /// <summary>The player has come to the map.</summary>
    public virtual void Arrive() { }

    /// <summary>Opens in the queue what he should see when he has come.</summary>
    public virtual void Greet() { }

    /// <summary>Makes known by name whatever else it builds, and brings to others what they need of it and cannot know: <see cref="Brought{T}"/>.</summary>
    public virtual void Register() { }
}

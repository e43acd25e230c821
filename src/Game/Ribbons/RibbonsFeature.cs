/*
 * Registers the ribbon window and the Achievements checker, and gives the profile popup a factory
 * that builds a new RibbonShelf per call.
 */
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Ribbons;

/// <summary>Achievements, shown as ribbons on the player's profile.</summary>
public sealed class RibbonsFeature : Feature
{
    public override WindowTemplate[] Windows => [WindowTemplate.Of<UIRibbonWindow>("AchievementPopup")];

    public override Action[] Managers => [Achievements.EnsureCreated];

    public override void Register() => UIUserProfilePopup.Ribbons.Supply(() => new RibbonShelf());
}

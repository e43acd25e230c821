using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Ribbons;

/// <summary>What the player has achieved, for all to see.</summary>
public sealed class RibbonsFeature : Feature
{
    public override WindowTemplate[] Windows => [WindowTemplate.Of<UIRibbonWindow>("AchievementPopup")];

    public override Action[] Managers => [Achievements.Wake];

    public override void Register() => UIUserProfilePopup.Ribbons.Bring(() => new RibbonShelf());
}

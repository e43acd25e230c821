namespace Hopreel.Game.Social.Ranks;

/// <summary>What a new level does to the player's place among all others.</summary>
public sealed class RanksFeature : Feature
{
    public override WindowTemplate[] Windows => [WindowTemplate.Of<UIPlayerLevelRankPopup>("PlayerLevelRankPopup")];

    public override Action[] Managers => [RankNews.Wake];
}

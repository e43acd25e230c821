using Hopreel.Common.Ui.Hud;

namespace Hopreel.Game.Social.Ranks;

/// <summary>The rankings, and news about whom the player has passed in them.</summary>
public sealed class RanksFeature : Feature
{
    public override WindowTemplate[] Windows =>
        [WindowTemplate.Of<UILeaderboardPopup>("LeaderboardPopup"), WindowTemplate.Of<UIPlayerLevelRankPopup>("PlayerLevelRankPopup")];

    public override Action[] Managers => [RankNews.EnsureCreated];

    public override MapTab[] Tabs => [new(BottomMenu.Leaderboard, "icons/leaderboard") { Window = UIMainController.Window<UILeaderboardPopup> }];
}

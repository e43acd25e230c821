using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>The standings of the players' tournament: fifty players, ordered by the stars that they have collected.</summary>
public sealed class UIEventStarTournament : UITournamentPopup
{
    protected override Tournament Tournament => TournamentsController.Instance.Star;

    protected internal override void Layout() =>
        Show(
            "event.StarTitle",
            Standings<UIGlobalRankPlayerItem, FriendInfoS, FriendList>(
                () => GameServer.Instance.RequestPersonalRankList(ListType.StarTournamentPlayer),
                answer => answer.arrfriendinfo,
                player => player.IsMe,
                static (stand, players) => stand.Show(players)
            )
        );
}

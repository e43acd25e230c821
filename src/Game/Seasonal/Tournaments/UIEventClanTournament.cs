using Hopreel.Game.Net;
using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>
/// The standings of the clans' tournament: which clan has collected the most shields, and how many each member of the player's clan has collected.
/// </summary>
public sealed class UIEventClanTournament : UITournamentPopup
{
    const float TabWidth = 300;

    readonly KitTabs tabs = new(TabWidth, ListHeight);
    KitTab clans = null!;

    protected override Tournament Tournament => TournamentsController.Instance.Clan;

    /// <summary>Whether the round has ended without a prize for the clan. The clan's best members then get no extra prize either.</summary>
    bool HasLost => Tournament is { HasResult: true, Prize: null };

    // Always opens with the list of clans, because this list shows the place of the player's clan and whether it has won.
    public override void OpenWindow()
    {
        clans.IsOn = true;
        base.OpenWindow();
    }

    protected internal override void Layout()
    {
        var members = new RequestedList<UIGlobalRankPlayerItem, Ranked<FriendInfoS>>(PopupPanel.ContentWidth, ListHeight)
        {
            KeepsUpdating = true,
            EmptyMessage = ("", "icons/friends"),
        };
        members.Request(
            () => GameServer.Instance.RequestClanMemberList("", ListType.ClanTournamentMember),
            answer => [.. answer.arrfriendinfo.Select(RankMember)]
        );
        clans = tabs.Add(
            "event.Clans",
            Standings<UIGlobalRankClanItem, ClanInfoS, ClanList>(
                () => GameServer.Instance.RequestClanRankList(ListType.ClanTournament),
                answer => answer.arrclaninfo,
                clan => clan.IsMine,
                static (stand, clans) => stand.Show(clans)
            )
        );
        tabs.Add("event.Members", members);
        Show("event.ClanTitle", tabs.Pages).Frame.Add(tabs);
    }

    Ranked<FriendInfoS> RankMember(FriendInfoS member, int place)
    {
        var prize = HasLost ? null : TournamentPrizes.GetPrize(TournamentPrizes.Current.members, place);
        return new(place, member, prize, Tournament.Icon);
    }
}

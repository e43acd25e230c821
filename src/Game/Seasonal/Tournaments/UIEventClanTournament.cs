using Hopreel.Game.Net;
using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;

namespace Hopreel.Game.Seasonal.Tournaments;

/// <summary>Which clan has collected most shields, and who in the player's own has done how much for that.</summary>
public sealed class UIEventClanTournament : UITournamentPopup
{
    const float TabWidth = 300, TabY = 40;

    readonly ToggleGroup tabs = new();
    readonly Row flags = new() { Anchor = Anchor.Top, Y = TabY };
    readonly SceneObject lists = new("Lists") { Width = PopupPanel.ContentWidth, Height = ListHeight };

    protected override Tournament Tournament => TournamentsController.Instance!.Clan;

    protected internal override void Layout()
    {
        var members = new AskedList<UIGlobalRankPlayerItem, Ranked<FriendInfoS>>(PopupPanel.ContentWidth, ListHeight) { Empty = ("Ranks.Empty", "icons/friends") };
        members.Ask(() => GameServer.Instance!.RequestClanMemberList("", ListType.ClanTournamentMember),
            answer => [.. answer.arrfriendinfo.Select((member, place) => new Ranked<FriendInfoS>(place, member, TournamentsController.PersonalPrizeOf(place)))]);
        var first = AddTab("event.Clans", Standings<UIGlobalRankClanItem, ClanInfoS, ClanList>(
            () => GameServer.Instance!.RequestClanRankList(ListType.ClanTournament), answer => answer.arrclaninfo,
            clan => clan.clantag == OwnProfile.Instance!.Profile.clantag, Stand.Show));
        AddTab("event.Members", members);
        Show("event.ClanTitle", lists).Frame.Add(flags);
        first.On = true;
    }

    KitTab AddTab(string textKey, SceneObject list)
    {
        lists.Add(list).Active = false;
        var tab = flags.Add(new KitTab(textKey, tabs, TabWidth));
        tab.Changed += isOn => list.Active = isOn;
        return tab;
    }
}

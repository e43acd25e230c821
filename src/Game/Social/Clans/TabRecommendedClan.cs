using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;

namespace Hopreel.Game.Social.Clans;

/// <summary>Clans that the player may like, those of his country first. He can look for a name among them.</summary>
public sealed class TabRecommendedClan : Column
{
    const float PartGap = 16;

    readonly AskedList<UISearchClanItem, ClanInfoS> list;
    List<ClanInfoS> clans = [];

    public TabRecommendedClan(float height) : base(PartGap)
    {
        list = new(PopupPanel.ContentWidth, height - KitSearch.RowHeight - PartGap) { Empty = ("clan.nonefound", "icons/clan") };
        var search = new KitSearch("clan.search");
        Add(search, list);
        search.Changed += Show;
        list.Ask(() => GameServer.Instance!.RequestClanRankList(ListType.ClanRecommended, (ISOCountryCode)OwnProfile.Instance!.Profile.country),
            answer => clans = [.. answer.arrclaninfo.DistinctBy(static clan => clan.clantag)]);
    }

    void Show(string wanted)
    {
        var found = clans.FindAll(clan => clan.name.Contains(wanted, StringComparison.CurrentCultureIgnoreCase));
        list.Rows.Show(found);
        if (found.Count == 0) UIInformationWindowPopup.Tell("clan.searchnone");
    }
}

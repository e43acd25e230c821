using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>
/// A list of open clans. A clan that the player has founded and left comes first, even if it is closed. Then come those that the player's level allows, and
/// among these, first those of the player's country. The player can also search for any clan by name or code.
/// </summary>
public sealed class TabRecommendedClan : Column
{
    const float PartGap = 16;

    readonly KitSearch search = new("Ranks.Search");

    public TabRecommendedClan(float height)
        : base(PartGap)
    {
        var list = new RequestedList<UISearchClanItem, ClanInfoS>(PopupPanel.ContentWidth, height - KitSearch.RowHeight - PartGap)
        {
            EmptyMessage = ("clan.nonefound", "icons/clan"),
        };
        Add(search, list);
        search.Changed += _ => list.Request();
        list.Request(
            () =>
                search.SearchText == ""
                    ? GameServer.Instance.RequestClanRankList(ListType.ClanRecommended, (ISOCountryCode)OwnProfile.Instance.Profile.country)
                    : GameServer.Instance.RequestClanRankList(ListType.ClanSearching, search: search.SearchText),
            answer => [.. answer.arrclaninfo.DistinctBy(static clan => clan.clantag)]
        );
    }

    protected override void OnEnable() => search.Clear();
}

using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;
using Hopreel.Game.Social.Ranks;

namespace Hopreel.Game.Social.Clans;

/// <summary>Clans that the player may like, those of his country first. He can look for a name among them.</summary>
public sealed class TabRecommendedClan : Column
{
    const int ShortestSearch = 3;
    const float FieldWidth = 478, SearchHeight = 110, PartGap = 16;

    readonly KitField name = new(FieldWidth, "clan.search") { Name = "Search" };
    readonly AskedList<UISearchClanItem, ClanInfoS> list;
    List<ClanInfoS> clans = [];

    public TabRecommendedClan(float height) : base(PartGap)
    {
        list = new(PopupPanel.ContentWidth, height - SearchHeight - PartGap) { Empty = ("clan.nonefound", "icons/clan") };
        Add(new Row(14)
        {
            Height = SearchHeight,
            Children =
            [
                name, new KitIconButton(ButtonColour.Blue, "icons/search") { Name = "Find", WhenClicked = Search },
                new KitIconButton(ButtonColour.Orange, "icons/refresh") { Name = "ShowAll", WhenClicked = ShowAll },
            ],
        }, list);
        name.Submitted += _ => Search();
        list.Ask(() => GameServer.Instance!.RequestClanRankList(ListType.ClanRecommended, (ISOCountryCode)OwnProfile.Instance!.Profile.country),
            answer => clans = [.. answer.arrclaninfo.DistinctBy(static clan => clan.clantag)]);
    }

    void Search()
    {
        if (name.Text.Length < ShortestSearch)
        {
            UIInformationWindowPopup.Tell("clan.searchshort", ShortestSearch);
            return;
        }
        var found = clans.FindAll(clan => clan.name.Contains(name.Text, StringComparison.CurrentCultureIgnoreCase));
        list.Rows.Show(found);
        if (found.Count == 0) UIInformationWindowPopup.Tell("clan.searchnone");
    }

    void ShowAll()
    {
        name.Text = "";
        list.Rows.Show(clans);
    }
}

using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>A clan's details and the list of its members.</summary>
public sealed class ClanPage : Column
{
    const float PartGap = 18,
        RowGap = 12;

    readonly UIClanInfoItem card = new();
    readonly RequestedList<UIClanMemberItem, ClanMember> members;
    ClanInfoS clan = new();
    string ownName = "";

    public ClanPage(float height)
        : base(PartGap)
    {
        members = new(PopupPanel.ContentWidth, height - UIClanInfoItem.FullHeight - PartGap, RowGap)
        {
            KeepsUpdating = true,
            EmptyMessage = ("clan.gone", "icons/tent"),
        };
        Add(card, members);
    }

    /// <summary>Raised with the members when they have been loaded.</summary>
    public event Action<IEnumerable<FriendInfoS>>? MembersLoaded;

    public void Show(ClanInfoS shown)
    {
        var (before, nameBefore) = (clan, ownName);
        (clan, ownName) = (shown, OwnProfile.Instance.Profile.nick);
        card.Show(shown);
        if (shown.clantag != before.clantag)
            members.Request(
                () => GameServer.Instance.RequestClanMemberList(clan.clantag),
                answer =>
                {
                    // Counts the members here, because the page of another clan loads the clan's data only once.
                    clan.member = answer.arrfriendinfo.Count;
                    card.Show(clan);
                    MembersLoaded.Raise(answer.arrfriendinfo);
                    return [.. answer.arrfriendinfo.Select((member, place) => new ClanMember(place, member, member.usertag == clan.foundertag))];
                }
            );
        else if ((shown.member, shown.foundertag, ownName) != (before.member, before.foundertag, nameBefore))
            members.MarkOutdated();
    }
}

using Hopreel.Game.Net;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Clans;

/// <summary>A clan with all who are in it.</summary>
public sealed class ClanPage : Column
{
    const float PartGap = 18, RowGap = 12, SecondsBetweenLooks = 6;

    readonly UIClanInfoItem card = new();
    readonly AskedList<UIClanMemberItem, ClanMember> members;
    ClanInfoS clan = new();

    public ClanPage(float height) : base(PartGap)
    {
        members = new(PopupPanel.ContentWidth, height - UIClanInfoItem.FullHeight - PartGap, RowGap) { Empty = ("clan.gone", "icons/tent") };
        Add(card, members);
    }

    /// <summary>Tells who is in it.</summary>
    public event Action<IEnumerable<FriendInfoS>>? Came;

    public void Show(ClanInfoS shown)
    {
        bool isSame = shown.clantag == clan.clantag && shown.member == clan.member;
        clan = shown;
        card.Show(shown);
        if (!isSame) members.Ask(AskForMembers, answer =>
        {
            Came.Raise(answer.arrfriendinfo);
            return Read(answer);
        });
    }

    protected override void OnEnable() => Run(Look());

    GameServerRequest<FriendList> AskForMembers() => GameServer.Instance!.RequestClanMemberList(clan.clantag);

    List<ClanMember> Read(FriendList answer) => [.. answer.arrfriendinfo.Select((member, place) => new ClanMember(place, member, member.usertag == clan.foundertag))];

    // They win, come and go, and call themselves something else.
    IEnumerator<Wait> Look()
    {
        while (true)
        {
            yield return Wait.RealSeconds(SecondsBetweenLooks);
            string asked = clan.clantag;
            var looking = AskForMembers();
            yield return Wait.For(looking);
            if (looking.Result is { } answer && asked == clan.clantag && members.Rows.Active) members.Refresh(Read(answer));
        }
    }
}

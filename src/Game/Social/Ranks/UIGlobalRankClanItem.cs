using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Ranks;

/// <summary>A clan in a ranking.</summary>
public sealed class UIGlobalRankClanItem : RankRow, IView<Ranked<ClanInfoS>>
{
    readonly ClanBadge badge;

    public UIGlobalRankClanItem() : this(new(PictureSide)) { }

    UIGlobalRankClanItem(ClanBadge badge) : base(badge) => (this.badge, Touchable) = (badge, false);

    public void Show(Ranked<ClanInfoS> data)
    {
        var (place, clan) = data;
        Name = clan.clantag;
        badge.Show(clan.badge);
        Show(place, clan.name, Language.Get("Ranks.Members", clan.member), clan.seasoncore, clan.clantag == OwnProfile.Instance!.Profile.clantag);
    }
}

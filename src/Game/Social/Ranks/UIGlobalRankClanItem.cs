/*
 * Fills a ranking row with a clan's badge, name, level and member count, replacing the previous
 * clan at each Show.
 */
using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Ranks;

/// <summary>A row for a clan in a ranking. A tap opens the clan's window.</summary>
public sealed class UIGlobalRankClanItem : RankRow, IView<Ranked<ClanInfoS>>
{
    readonly ClanBadge badge;
    ClanInfoS? clan;

    /// <summary>
    /// Creates the badge first, so that the same instance reaches both the base row and the field.
    /// </summary>
    public UIGlobalRankClanItem()
        : this(new(PictureSide)) { }

    UIGlobalRankClanItem(ClanBadge badge)
        : base(badge)
    {
        this.badge = badge;
        // Reads the field when tapped, so a reused row opens the clan shown last.
        Clicked += () => UIClanInfoPopup.Open(clan!);
    }

    public void Show(Ranked<ClanInfoS> data)
    {
        (int place, clan, var prize, string scoreIcon) = data;
        Name = clan.clantag;
        badge.Show(clan.badge);
        string about = Language.Get("Ranks.LevelAndClan", clan.level, $"{clan.member}/{UIClanInfoItem.MaxMembers}");
        Show(place, clan.name, about, clan.seasoncore, clan.IsMine, prize: prize, scoreIcon: scoreIcon);
    }
}

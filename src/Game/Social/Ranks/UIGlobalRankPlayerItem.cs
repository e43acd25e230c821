using Hopreel.Game.Social.Clans;
using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Ranks;

/// <summary>
/// A row for a player in a ranking, with the badge of their clan on their picture. A tap opens their profile. The name is golden if they have this month's
/// season pass.
/// </summary>
public sealed class UIGlobalRankPlayerItem : RankRow, IView<Ranked<FriendInfoS>>
{
    const float BadgeSide = 48;

    readonly PlayerIcon picture;
    readonly ClanBadge badge = new(BadgeSide) { Anchor = Anchor.BottomRight, Position = new(-12, 12) };
    FriendInfoS? player;

    public UIGlobalRankPlayerItem()
        : this(new(PictureSide)) { }

    UIGlobalRankPlayerItem(PlayerIcon picture)
        : base(picture)
    {
        (this.picture = picture).Add(badge);
        Clicked += () => UIUserProfilePopup.Open(player!);
    }

    public void Show(Ranked<FriendInfoS> data)
    {
        (int place, player, var prize, string scoreIcon) = data;
        Name = player.usertag;
        string clan = KitName.Sanitize(player.clanname);
        picture.Show(player);
        badge.Active = player.clantag != "";
        badge.Show(player.clanbadge);
        Show(
            place,
            player.DisplayName,
            clan == "" ? Language.Get("HUD.Level", player.level) : Language.Get("Ranks.LevelAndClan", player.level, clan),
            player.totalscore,
            player.IsMe,
            player.HasPass,
            prize,
            scoreIcon
        );
    }
}

using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Social.Ranks;

/// <summary>A row for a player in a ranking. A tap opens their profile. The name is golden if they have this month's season pass.</summary>
public sealed class UIGlobalRankPlayerItem : RankRow, IView<Ranked<FriendInfoS>>
{
    readonly PlayerIcon picture;
    FriendInfoS? player;

    public UIGlobalRankPlayerItem()
        : this(new(PictureSide)) { }

    UIGlobalRankPlayerItem(PlayerIcon picture)
        : base(picture)
    {
        this.picture = picture;
        Clicked += () => UIUserProfilePopup.Open(player!);
    }

    public void Show(Ranked<FriendInfoS> data)
    {
        (int place, player, var prize, string scoreIcon) = data;
        Name = player.usertag;
        string clan = KitName.Sanitize(player.clanname);
        picture.Show(player);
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

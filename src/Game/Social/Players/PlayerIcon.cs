namespace Hopreel.Game.Social.Players;

/// <summary>
/// A player's picture, which shows as soon as it has come, and changes when the player gives himself another face. It may stand on a row that
/// shows somebody else in a moment.
/// </summary>
public sealed class PlayerIcon : Image
{
    FriendInfoS? player;

    public PlayerIcon(float side) => (Width, Height, KeepAspect) = (side, side, true);

    public void Show(FriendInfoS player)
    {
        this.player = player;
        Picture = PlayerPictures.Instance!.Of(player);
    }

    protected override void OnUpdate()
    {
        if (player != null) Picture = PlayerPictures.Instance!.Of(player) ?? Picture;
    }
}

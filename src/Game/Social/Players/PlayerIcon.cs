namespace Hopreel.Game.Social.Players;

/// <summary>A player's picture, which shows as soon as it has come. It may stand on a row that shows another player in a moment.</summary>
public sealed class PlayerIcon : Image
{
    string userTag = "", address = "";

    public PlayerIcon(float side) => (Width, Height, KeepAspect) = (side, side, true);

    /// <inheritdoc cref="PlayerPictures.Of"/>
    public void Show(string userTag, string address = "")
    {
        (this.userTag, this.address) = (userTag, address);
        Picture = PlayerPictures.Instance!.Of(userTag, address);
    }

    protected override void OnUpdate()
    {
        if (Picture == null && userTag != "") Picture = PlayerPictures.Instance!.Of(userTag, address);
    }
}

namespace Hopreel.Game.Social.Players;

/// <summary>
/// A player's picture. It appears once it is loaded, and changes when the player chooses another face. Rows of
/// lists reuse it for different players. Lights around the picture mark players who have this month's season pass.
/// </summary>
public sealed class PlayerIcon : Image
{
    /// <summary>Width of the lights around the face, as a multiple of the face's width.</summary>
    const float LightsReach = 1.2f;

    readonly KitIcon lights;
    FriendInfoS? player;

    public PlayerIcon(float side)
    {
        (Width, Height, KeepAspect) = (side, side, true);
        lights = Add(new KitIcon("social/pass-lights", side * LightsReach) { Active = false });
    }

    public void Show(FriendInfoS player)
    {
        this.player = player;
        lights.Active = player.HasPass;
        Picture = PlayerPictures.Instance.GetPicture(player);
    }

    protected override void OnUpdate()
    {
        if (player != null)
            Picture = PlayerPictures.Instance.GetPicture(player) ?? Picture;
    }
}

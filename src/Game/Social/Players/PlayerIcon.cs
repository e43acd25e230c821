namespace Hopreel.Game.Social.Players;

/// <summary>
/// A player's picture, which shows as soon as it has come, and changes when the player gives himself another face. It may stand on a row that
/// shows somebody else in a moment. Lights burn around that of who has this season's pass.
/// </summary>
public sealed class PlayerIcon : Image
{
    /// <summary>How much wider than the face the lights around it are.</summary>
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
        Picture = PlayerPictures.Instance!.Of(player);
    }

    protected override void OnUpdate()
    {
        if (player != null) Picture = PlayerPictures.Instance!.Of(player) ?? Picture;
    }
}

namespace Hopreel.Game.Social.Players;

/// <summary>A player's picture. A tap on it opens their profile.</summary>
public sealed class PlayerButton : Button
{
    readonly PlayerIcon picture;
    FriendInfoS player = new();

    public PlayerButton(float side)
    {
        (Name, Size) = ("Face", new(side));
        Add(picture = new PlayerIcon(side));
        Clicked += () => UIUserProfilePopup.Open(player);
    }

    public void Show(FriendInfoS player)
    {
        this.player = player;
        picture.Show(player);
    }
}

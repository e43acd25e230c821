using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>
/// Picture of the golden ticket, with the player's own face and name on it. The ticket unlocks the second gift of each step of the season pass.
/// </summary>
sealed class GoldenTicket : KitIcon
{
    const float FacePart = .36f,
        FaceY = .06f,
        NamePart = .56f,
        NameY = -.14f,
        Tilt = 8;

    public GoldenTicket(float side)
        : base("pass/golden-ticket", side)
    {
        var name = new KitName(side * NamePart, Styles.Gold) { Align = Anchor.Centre, Y = side * NameY };
        var face = new PlayerAvatarUI(side * FacePart) { Y = side * FaceY, WhenChanged = player => name.Show(player.nick) };
        Add(new SceneObject { Rotation = Tilt, Children = [face, name] });
    }
}

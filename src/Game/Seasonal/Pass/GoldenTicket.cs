using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>Picture of the golden ticket, with the player's own face on it. The ticket unlocks the second gift of each step of the season pass.</summary>
sealed class GoldenTicket : KitIcon
{
    const float FacePart = .42f,
        Tilt = 8;

    public GoldenTicket(float side)
        : base("pass/golden-ticket", side) => Add(new PlayerAvatarUI(side * FacePart) { Rotation = Tilt });
}

using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>Picture of the season's golden ticket, with the player's own face on it.</summary>
sealed class GoldenTicket : KitIcon
{
    const float FacePart = .42f,
        Tilt = 8;

    public GoldenTicket(float side)
        : base("pass/golden-ticket", side) => Add(new PlayerAvatarUI(side * FacePart) { Rotation = Tilt });
}

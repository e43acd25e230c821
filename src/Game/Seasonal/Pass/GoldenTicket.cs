using Hopreel.Game.Social.Players;

namespace Hopreel.Game.Seasonal.Pass;

/// <summary>The season's golden ticket, with the player's face on it: nobody else's.</summary>
sealed class GoldenTicket : KitIcon
{
    const float FacePart = .42f, Tilt = 8;

    public GoldenTicket(float side) : base("pass/golden-ticket", side) => Add(new PlayerAvatarUI(side * FacePart) { Rotation = Tilt });
}

namespace Hopreel.Game.Social.Network;

public sealed class InviteClaim
{
    /// <summary>10001 there is no such player, 10002 the player was invited already; anything else is welcome.</summary>
    public int code;
}

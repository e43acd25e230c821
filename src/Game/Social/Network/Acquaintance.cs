namespace Hopreel.Game.Social.Network;

/// <summary>The game server's answer on whether it knows a player who is about to sign in.</summary>
public sealed class Acquaintance
{
    public bool known;
}

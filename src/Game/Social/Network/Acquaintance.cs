namespace Hopreel.Game.Social.Network;

/// <summary>What the game server says of somebody who is about to sign in.</summary>
public sealed class Acquaintance
{
    public bool known;
}

using Hopreel.Game.Net;

namespace Hopreel.Game.Social.Network;

/// <summary>What the game server knows about a player who is about to sign in.</summary>
public sealed class Acquaintance
{
    public bool known;

    /// <summary>The player's tag on the server. Empty if they are not known.</summary>
    public string usertag = "";

    /// <summary>The server's copy of the player's save. Null if they are not known.</summary>
    public SaveData? game;
}

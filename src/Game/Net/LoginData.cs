namespace Hopreel.Game.Net;

/// <summary>Answer to a login: the player's tag on the game server, and the tokens that prove their identity in later requests.</summary>
public sealed class LoginData
{
    public string usertag = "",
        token = "",
        session = "";

    /// <summary>How the server has recognised the player, such as "facebook" or "device".</summary>
    public string reason = "";

    /// <summary>Number of the last gift that is in the player's save on the server.</summary>
    public long taken;

    /// <summary>
    /// Whether the player has signed in on a computer with somebody else's game, which that person can open again with their own name.
    /// </summary>
    public bool keepsBoth;

    /// <inheritdoc cref="GameServer.OtherName"/>
    public string othername = "";

    /// <summary>Whether the answer has everything that the game needs to use the account.</summary>
    public bool IsComplete => usertag != "" && token != "" && session != "";
}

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

    /// <summary>Whether the game on this computer is somebody else's. The player then continues with their own without a question.</summary>
    public bool keepsBoth;

    /// <inheritdoc cref="GameServer.OtherName"/>
    public string othername = "";

    /// <summary>Whether the answer has everything that the game needs to use the account.</summary>
    public bool IsComplete => usertag != "" && token != "" && session != "";
}

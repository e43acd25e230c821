namespace Hopreel.Game.Net;

/// <summary>Answer to a login: the player's tag on the game server, and the tokens that prove their identity in later requests.</summary>
public sealed class LoginData
{
    public string usertag = "",
        token = "",
        session = "";

    /// <summary>Number of the last gift that is in the player's save on the server.</summary>
    public long taken;

    /// <summary>Whether the answer has everything that the game needs to use the account.</summary>
    public bool IsComplete => usertag != "" && token != "" && session != "";
}

namespace Hopreel.Game.Net;

/// <summary>Who the player is for the game server, and what he shows it from now on.</summary>
public sealed class LoginData
{
    public string usertag = "", token = "", session = "";

    /// <summary>What the server knew him by, such as "facebook" or "device".</summary>
    public string reason = "";

    /// <summary>The number of the last gift that his save on the server has.</summary>
    public long taken;

    /// <summary>Says all that the game needs to go on as somebody.</summary>
    public bool IsWhole => usertag != "" && token != "" && session != "";
}

namespace Hopreel.Game.Net;

public enum GameServerResponseStatus
{
    GameError,
    Ok,
}

/// <summary>
/// The envelope of every answer from the game server, with the requested data in it. A failed request is reported in the same form, without data.
/// </summary>
public sealed class GameServerResponse<T>
    where T : class
{
    public string status = "";

    /// <summary>The server's number for the error. If there is only an HTTP error, such as 404 for a path that the server does not know, its status.</summary>
    public int code;

    public string gameErrorMessage = "";
    public string message = "";
    public T? data;

    /// <summary>All gifts from the server that the player's save does not have yet, in ascending order of their numbers.</summary>
    public List<Grant> grants = [];

    /// <summary>The city in which the player is, according to their IP address. Only the request "ip" returns this.</summary>
    public string city = "";

    /// <summary>The country in which the player is, according to their IP address. Only the request "ip" returns this.</summary>
    public string country = "";

    public GameServerResponseStatus Status => status == "ok" ? GameServerResponseStatus.Ok : GameServerResponseStatus.GameError;
}

namespace Hopreel.Game.Net;

public enum GameServerResponseStatus { GameError, Ok }

/// <summary>What the game server says to everything, around the data that was asked for. A failure on the way looks the same, without data.</summary>
public sealed class GameServerResponse<T> where T : class
{
    public string status = "";
    public int code;
    public string gameErrorMessage = "";
    public string message = "";
    public T? data;

    /// <summary>All that the server gives the player and that no save of his knows yet, in rising order.</summary>
    public List<Grant> grants = [];

    /// <summary>Where the player is, as far as his address tells. Only "ip" answers that.</summary>
    public string city = "", country = "";

    public GameServerResponseStatus Status => status == "ok" ? GameServerResponseStatus.Ok : GameServerResponseStatus.GameError;
}

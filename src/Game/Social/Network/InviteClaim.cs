using System.Text.Json.Serialization;

namespace Hopreel.Game.Social.Network;

/// <summary>The game server's answer to a player who has entered the code of the player who invited them.</summary>
public sealed class InviteClaim
{
    public const int NoSuchPlayer = 10001,
        AlreadyClaimed = 10002;

    /// <summary>
    /// <see cref="NoSuchPlayer"/> or <see cref="AlreadyClaimed"/> if the server has refused the code. With any other value, it was accepted.
    /// </summary>
    public int code;

    /// <summary>Whether the player has invited the owner of the code, and not the other way round.</summary>
    public bool isOwnGuest;

    [JsonIgnore]
    public bool IsAccepted => code is not (NoSuchPlayer or AlreadyClaimed);
}

using System.Text.Json.Serialization;

namespace Hopreel.Game.Social.Network;

/// <summary>What the game server says to whoever names the player that has invited him.</summary>
public sealed class InviteClaim
{
    public const int NoSuchPlayer = 10001, AlreadyClaimed = 10002;

    /// <summary>One of the above; anything else is welcome.</summary>
    public int code;

    /// <summary>It is the player himself who has invited the other.</summary>
    public bool isOwnGuest;

    [JsonIgnore] public bool IsAccepted => code is not (NoSuchPlayer or AlreadyClaimed);
}

namespace Hopreel.Server.Requests;

/// <summary>A gift from the server to a player: either a named pack, or a list of goods.</summary>
/// <param name="Giver">The tag of another player who is the reason for the gift, such as an invited friend. Null if there is none.</param>
/// <param name="Nick">The name of the player who is the reason for the gift.</param>
sealed record Grant(long Number, string Source, string? Pack, RawJson? Gifts, string? Giver, string? Nick);

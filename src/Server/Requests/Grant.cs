namespace Hopreel.Server.Requests;

/// <summary>A gift from the server to a player: either a named pack, or a list of goods.</summary>
/// <param name="Giver">The tag of another player who is the reason for it, such as an invited friend. Null if there is none.</param>
/// <param name="Nick">The name of that player.</param>
sealed record Grant(long Number, string Source, string? Pack, RawJson? Gifts, string? Giver, string? Nick);

namespace Hopreel.Server.Calls;

/// <summary>Something for a player: a pack, or the gifts themselves.</summary>
/// <param name="Giver">The tag of whoever has brought it to him, if anybody.</param>
/// <param name="Nick">What that one is called.</param>
sealed record Grant(long Number, string Source, string? Pack, RawJson? Gifts, string? Giver, string? Nick);

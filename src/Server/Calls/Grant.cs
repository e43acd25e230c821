namespace Hopreel.Server.Calls;

/// <summary>Something for a player: a pack, or the gifts themselves.</summary>
sealed record Grant(long Number, string Source, string? Pack, RawJson? Gifts);

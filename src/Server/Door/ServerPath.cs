namespace Hopreel.Server.Door;

/// <summary>Something that the server answers to, below "v2/".</summary>
/// <param name="Gives">Its answer lists the player's open grants, also when the call is refused.</param>
sealed record ServerPath(string Name, Needs Needs, Func<Call, object?> Handler, string Method = "POST", bool Gives = false);

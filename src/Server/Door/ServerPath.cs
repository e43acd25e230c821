namespace Hopreel.Server.Door;

/// <summary>Something that the server answers to, below "v2/".</summary>
/// <param name="Gives">Its answer lists the player's open grants, also when the call is refused.</param>
/// <param name="Waits">It is answered when the player's <see cref="Bell"/> rings. The handler says how often he has heard it.</param>
sealed record ServerPath(string Name, Needs Needs, Func<Call, object?> Handler, string Method = "POST", bool Gives = false, bool Waits = false);

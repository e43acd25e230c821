namespace Hopreel.Server.Door;

/// <summary>Something that the server answers to, below "v2/".</summary>
/// <param name="Gives">Its answer lists the player's open grants, also when the call is refused.</param>
/// <param name="Looks">Its answer holds, also when a full disk keeps nothing of the call.</param>
sealed record ServerPath(string Name, Needs Needs, Func<Call, object?> Handler, string Method = "POST", bool Gives = false, bool Looks = false);

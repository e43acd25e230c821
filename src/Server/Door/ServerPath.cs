namespace Hopreel.Server.Door;

/// <summary>A path of the server's API, below "v2/".</summary>
/// <param name="Gives">The response lists the player's open grants, even if the request is refused.</param>
/// <param name="Looks">The request mainly reads: on a full disk it is answered all the same, though its changes are not stored.</param>
sealed record ServerPath(string Name, Needs Needs, Func<Call, object?> Handler, string Method = "POST", bool Gives = false, bool Looks = false);

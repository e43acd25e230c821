namespace Hopreel.Server.Requests;

/// <summary>A path of the server's API, below "v2/".</summary>
/// <param name="ListsGrants">The response lists the player's open grants, even if the request is refused.</param>
/// <param name="WorksOnFullDisk">The request mainly reads: on a full disk it is answered all the same, though its changes are not stored.</param>
sealed record Endpoint(string Path, Needs Needs, Func<Call, object?> Handler, string Method = "POST", bool ListsGrants = false, bool WorksOnFullDisk = false);

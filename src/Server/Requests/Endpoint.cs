namespace Hopreel.Server.Requests;

/// <summary>A path of the server's API, below "v2/".</summary>
/// <param name="ListsGrants">
/// Whether the response lists the grants (gifts from the server) that the client does not have yet. It lists them even if the request is refused.
/// </param>
/// <param name="WorksOnFullDisk">
/// Whether the request is answered even if its changes cannot be stored because the disk is full. Such requests mainly read.
/// </param>
sealed record Endpoint(string Path, Needs Needs, Func<Call, object?> Handler, string Method = "POST", bool ListsGrants = false, bool WorksOnFullDisk = false);

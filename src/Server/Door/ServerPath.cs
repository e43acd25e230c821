namespace Hopreel.Server.Door;

/// <summary>Something that the server answers to, below "v2/".</summary>
sealed record ServerPath(string Name, Needs Needs, Func<Call, object?> Handler, string Method = "POST");

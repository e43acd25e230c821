namespace Hopreel.Game.Core.Content;

/// <summary>A content bundle that the server offers.</summary>
/// <param name="fileName">The address to download it from.</param>
/// <param name="fullVersion">With the major version of this build in it, so that no build takes another's.</param>
public readonly record struct BundleParams(string name, string fileName, int version, int filesize, int fullVersion);

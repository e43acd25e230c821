using System.Text.RegularExpressions;

namespace Hopreel.Common.Core.Content;

/// <summary>A content bundle that the server offers.</summary>
/// <param name="fileName">The address from which to download it.</param>
/// <param name="filesize">In bytes.</param>
/// <param name="fullVersion">The version, combined with the major bundle version of this build.</param>
/// <param name="hash">SHA-256 of the file, in hexadecimal. A bundle without it is not downloaded, because the game could not check the file.</param>
public readonly partial record struct BundleParams(string name, string fileName, int version, int filesize, int fullVersion, string hash = "")
{
    /// <summary>In bytes. A bundle is loaded into memory as a whole, so split larger ones.</summary>
    const int MaxFileBytes = 64 << 20;

    /// <summary>Whether all values are valid. This matters because the name and the hash become parts of file names, here and on the server.</summary>
    public bool IsValid => NamePattern().IsMatch(name) && HashPattern().IsMatch(hash) && version >= 0 && filesize is >= 0 and <= MaxFileBytes;

    [GeneratedRegex(@"^[a-z0-9_]{1,60}\z")]
    private static partial Regex NamePattern();

    [GeneratedRegex(@"^([0-9a-f]{64})?\z")]
    private static partial Regex HashPattern();
}

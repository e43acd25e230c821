using System.Text.RegularExpressions;

namespace Hopreel.Common.Core.Content;

/// <summary>A content bundle that the server offers.</summary>
/// <param name="fileName">The address to download it from.</param>
/// <param name="fullVersion">With the major version of this build in it, so that no build takes another's.</param>
/// <param name="hash">SHA-256 of the file, as hexadecimal digits. Without one nobody could tell whether it came whole, so it is not fetched.</param>
public readonly partial record struct BundleParams(string name, string fileName, int version, int filesize, int fullVersion, string hash = "")
{
    /// <summary>A bundle is read as a whole: larger ones should be several.</summary>
    const int LargestFile = 64 << 20;

    /// <summary>Its name and its hash become names of files, here and on the server.</summary>
    public bool IsSafe => Names().IsMatch(name) && Hashes().IsMatch(hash) && version >= 0 && filesize is >= 0 and <= LargestFile;

    [GeneratedRegex(@"^[a-z0-9_]{1,60}\z")]
    private static partial Regex Names();

    [GeneratedRegex(@"^([0-9a-f]{64})?\z")]
    private static partial Regex Hashes();
}

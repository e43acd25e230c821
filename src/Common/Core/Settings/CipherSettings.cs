namespace Hopreel.Common.Core.Settings;

/// <summary>
/// Encryption settings of the save and other files: content/settings/CipherSettings.json. Never change them, because the game could then no longer read its
/// existing files. That is why they have a file of their own, apart from settings that may be changed.
/// </summary>
public sealed class CipherSettings
{
    /// <summary>The pass phrase. Must not be empty.</summary>
    public string filePassPhrase = "";

    /// <summary>The initialisation vector. Must have exactly 16 characters.</summary>
    public string initVector = "";
}

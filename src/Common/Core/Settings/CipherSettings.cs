namespace Hopreel.Common.Core.Settings;

/// <summary>
/// Encryption settings of the save and other files: content/settings/CipherSettings.json. Never change them, as the game could not read its existing
/// files any more. That is why they have a file of their own, apart from settings that may be changed.
/// </summary>
public sealed class CipherSettings
{
    /// <summary>The pass phrase may not be empty. The initialisation vector needs exactly 16 characters.</summary>
    public string filePassPhrase = "",
        initVector = "";
}

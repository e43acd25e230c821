namespace Hopreel.Common.Core.Settings;

/// <summary>
/// What the save and other files are encrypted with: content/settings/CipherSettings.json. Files written with others
/// cannot be read, so they stand apart from the settings that one may want to change.
/// </summary>
public sealed class CipherSettings
{
    /// <summary>16 characters each.</summary>
    public string filePassPhrase = "", initVector = "";
}

namespace Hopreel.Common.Core.Localisation;

/// <summary>Settings for the language in which the game starts: content/settings/LocalizationSettings.json.</summary>
public sealed class LocalizationSettings
{
    /// <summary>Whether to use the device's language if the player has not chosen one.</summary>
    public bool useSystemLanguagePerDefault = true;

    public string defaultLangCode = "EN";

    /// <summary>Returns the language for a code, in upper or lower case. For an unknown code, returns English.</summary>
    public static LanguageCode GetLanguageEnum(string langCode)
    {
        if (Enum.TryParse(langCode.ToUpperInvariant(), out LanguageCode code) && Enum.IsDefined(code))
            return code;
        App.Log.Warn($"ERORR: There is no language: [{langCode}]");
        return LanguageCode.EN;
    }
}

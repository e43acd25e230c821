namespace Hopreel.Common.Core.Localisation;

/// <summary>Which language a new player reads: content/settings/LocalizationSettings.json.</summary>
public sealed class LocalizationSettings
{
    /// <summary>Begin in the device's language when the player has chosen none.</summary>
    public bool useSystemLanguagePerDefault = true;

    public string defaultLangCode = "EN";

    /// <summary>The language of a code in any case; English for an unknown one.</summary>
    public static LanguageCode GetLanguageEnum(string langCode)
    {
        if (Enum.TryParse(langCode.ToUpperInvariant(), out LanguageCode code) && Enum.IsDefined(code)) return code;
        App.Log.Warn($"ERORR: There is no language: [{langCode}]");
        return LanguageCode.EN;
    }
}

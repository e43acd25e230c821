namespace Hopreel.Common.Core.Settings;

/// <summary>The currencies: a new player's balances, and the pictures and effects that show them. Read from content/settings/CurrencySettings.json.</summary>
public sealed class CurrencySettings
{
    /// <summary>The currencies that every player has from the start.</summary>
    public List<CurrencySettingsItem> availableCurrency = [];

    /// <summary>Currencies that a player may get later, such as in timed events. Only their picture and effect are used.</summary>
    public List<CurrencySettingsItem> additionalCurrency = [];

    /// <summary>Returns the settings of a currency that every player has from the start. For any other currency, returns empty settings.</summary>
    public CurrencySettingsItem Find(SoftCurrencyType type) => availableCurrency.Find(item => item.type == type);

    /// <summary>Returns the name of the picture that represents a currency everywhere.</summary>
    public string FindSprite(SoftCurrencyType type) => Find(type).sprite ?? Additional(type).sprite ?? $"icons/{type.FileName()}";

    /// <summary>Returns the name of the template that flies to the currency's counter. Null if just the picture flies.</summary>
    public string? FindEffect(SoftCurrencyType type) => Find(type).effect ?? Additional(type).effect;

    CurrencySettingsItem Additional(SoftCurrencyType type) => additionalCurrency.Find(item => item.type == type);

    public struct CurrencySettingsItem
    {
        public SoftCurrencyType type;

        /// <summary>Path of the picture below content/art, without extension.</summary>
        public string? sprite;

        /// <summary>The balance of a new player.</summary>
        public int startValue;

        public string? effect;
    }
}

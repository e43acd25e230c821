namespace Hopreel.Common.Core.Settings;

/// <summary>The currencies, what a new player has of each, and how they look: content/settings/CurrencySettings.json.</summary>
public sealed class CurrencySettings
{
    /// <summary>Those of the player's balance.</summary>
    public List<CurrencySettingsItem> availableCurrency = [];

    /// <summary>Others that only need a picture or an effect.</summary>
    public List<CurrencySettingsItem> additionalCurrency = [];

    /// <summary>The currency's row, or an empty one.</summary>
    public CurrencySettingsItem Find(SoftCurrencyType type) => availableCurrency.Find(item => item.type == type);

    /// <summary>The picture that stands for a currency wherever it is counted or given.</summary>
    public string FindSprite(SoftCurrencyType type) => Find(type).sprite ?? Additional(type).sprite ?? $"icons/{type.FileName()}";

    /// <summary>The template of what flies to the counter; null for the picture alone.</summary>
    public string? FindEffect(SoftCurrencyType type) => Find(type).effect ?? Additional(type).effect;

    CurrencySettingsItem Additional(SoftCurrencyType type) => additionalCurrency.Find(item => item.type == type);

    public struct CurrencySettingsItem
    {
        public SoftCurrencyType type;

        /// <summary>A picture below content/art.</summary>
        public string? sprite;

        /// <summary>The balance of a new player.</summary>
        public int startValue;

        public string? effect;
    }
}

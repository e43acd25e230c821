using System.Globalization;
using System.Runtime.CompilerServices;
using System.Xml;
using Hopreel.Phone;

namespace Hopreel.Common.Core.Localisation;

/// <summary>Every text that a player reads, by key, in the language chosen.</summary>
public static class Language
{
    const string LastLanguageKey = "lastLanguage", BundlePrefix = "lang_";

    // A thin space, so that it reads as one number.
    static readonly NumberFormatInfo spaced = new() { NumberGroupSeparator = "\u2009" };

    static readonly PerRun<State> state = new(() => new State());

    static State Current
    {
        get
        {
            var current = state.Value;
            if (current.Language == LanguageCode.N) Show(BestLanguage());
            return current;
        }
    }

    /// <summary>The text of a key. A missing one shows as the key between marks, so that nobody overlooks it.</summary>
    public static string Get(string key)
    {
        if (Current.Texts.TryGetValue(key, out var text)) return text;
        App.Log.Error($"there is no text {key}");
        return $"#!#{key}#!#";
    }

    public static string Get(string key, params ReadOnlySpan<object?> values) => ReadingOrder.Fill(Get(key), values);

    /// <summary>A text whose tags count, for <see cref="Label.Rich"/>. Those in the values do not.</summary>
    public static FormattableString GetRich(string key, params object?[] values) => FormattableStringFactory.Create(Get(key), values);

    /// <summary>An amount as players read it, with spaces between thousands.</summary>
    public static string Number(long amount) => amount.ToString("N0", spaced);

    /// <summary>A price as it stands on a button: "$5", "4,99 €", and "SEK 5" for a currency without a sign.</summary>
    /// <param name="currency">Three letters.</param>
    public static string Money(decimal price, string currency)
    {
        string sign = currency switch { "USD" => "$", "EUR" => "€", "GBP" => "£", _ => currency + "\u00a0" };
        price = Math.Round(price, 2);
        string whole = Number((long)price);
        return (price % 1 == 0 ? Get("Price.Whole", sign, whole) : Get("Price", sign, whole, $"{price % 1 * 100:00}")).TrimEnd();
    }

    /// <summary>A text that counts something, in the form that suits the number.</summary>
    public static string GetPluralized(string key, long number) => Get(PluralKey(key, number), Number(number));

    /// <summary>The key of the form that suits a number.</summary>
    public static string PluralKey(string key, long number)
    {
        string form = Current.Forms.GetPluralizedKey(key, number);
        // What is borrowed from English may have fewer forms than the language.
        return Has(form) ? form : $"{key}.pf1";
    }

    public static bool Has(string key) => Current.Texts.ContainsKey(key);

    public static LanguageCode CurrentLanguage() => Current.Language;

    /// <summary>The code of what the player has chosen; empty as long as the game follows the device.</summary>
    public static string Chosen => Preferences.GetString(LastLanguageKey);

    /// <summary>Those that the player may choose from: whatever there are texts in, here or in a content bundle that the server offers.</summary>
    public static LanguageCode[] GetLanguages() => [.. Enum.GetValues<LanguageCode>().Where(code =>
        IsLanguageAvailable(code) || (AssetBundlesLoader.Instance.Offered.ContainsKey(GetBundleNameByLanCode(code)) && Has($"Language.{code}")))];

    public static bool IsLanguageAvailable(LanguageCode code) => App.Content.Has(FileOf(code));

    /// <summary>The content bundle of a language that does not ship with the game.</summary>
    public static string GetBundleNameByLanCode(LanguageCode code) => BundlePrefix + code.FileName();

    public static bool IsBundle(string bundleName) => bundleName.StartsWith(BundlePrefix);

    /// <summary>Whether a content bundle has a language that this player does not read.</summary>
    public static bool IsForOthers(string bundleName) =>
        IsBundle(bundleName) && bundleName != BundlePrefix + (Chosen != "" ? Chosen.ToLowerInvariant() : Device.Current.Language);

    /// <summary>What a language calls itself.</summary>
    public static string GetName(LanguageCode code) => Get($"Language.{code}");

    /// <summary>A number that no country has is that of the game's own land.</summary>
    public static string GetCountryFullName(int countryCode) =>
        Get((Enum.IsDefined((ISOCountryCode)countryCode) ? (ISOCountryCode)countryCode : ISOCountryCode.XX).ToString());

    /// <summary>Shows the game in another language, now and at later starts; one whose texts are still to come, as soon as they are there.</summary>
    public static bool SwitchLanguage(LanguageCode code)
    {
        Preferences.SetString(LastLanguageKey, code.ToString());
        if (code == Current.Language || !IsLanguageAvailable(code)) return false;
        Show(code);
        return true;
    }

    static void Show(LanguageCode code)
    {
        var current = state.Value;
        (current.Language, current.Texts) = (code, ReadTexts(code));
        current.Forms = new PluralisationForms(current.Texts.GetValueOrDefault("plural_forms", ""));
        Fonts.Prefer($"fonts/{code.FileName()}.ttf");
        foreach (var view in App.Root.GetAllBelow<ILocalize>(inactiveToo: true)) new Action(view.OnLanguageSwitch).Raise();
    }

    // What a language lacks is shown in English, and what came later adds to what was there.
    static Dictionary<string, string> ReadTexts(LanguageCode code)
    {
        var texts = new Dictionary<string, string>();
        foreach (var file in new[] { code, LanguageCode.EN }.Distinct().SelectMany(language => App.Content.OpenAll(FileOf(language))))
        {
            try
            {
                using (file)
                    foreach (var (key, text) in LanguageText.Read(file)) texts.TryAdd(key, text);
            }
            catch (XmlException e) { App.Log.Error($"texts of {code}", e); }
        }
        return texts;
    }

    static string FileOf(LanguageCode code) => $"texts/{code.FileName()}_language_all.xml";

    static LocalizationSettings Settings => ResourceManager.GetSettings<LocalizationSettings>();

    // The player's choice may come only later, with a bundle.
    static LanguageCode BestLanguage()
    {
        if (Chosen != "" && LocalizationSettings.GetLanguageEnum(Chosen) is var chosen && IsLanguageAvailable(chosen)) return chosen;
        // For "pt" that of Brazil will do.
        var device = Enum.GetValues<LanguageCode>().Where(IsLanguageAvailable).FirstOrDefault(code => code.FileName().Split('_')[0] == Device.Current.Language);
        return Settings.useSystemLanguagePerDefault && device != LanguageCode.N ? device : LocalizationSettings.GetLanguageEnum(Settings.defaultLangCode);
    }

    sealed class State
    {
        public LanguageCode Language;
        public Dictionary<string, string> Texts = [];
        public PluralisationForms Forms = new("");

        public State() => App.Content.Changed += path => { if (path.StartsWith("texts/")) Show(BestLanguage()); };
    }
}

using System.Globalization;
using System.Runtime.CompilerServices;
using System.Xml;
using Hopreel.Phone;

namespace Hopreel.Common.Core.Localisation;

/// <summary>Provides all texts that the player reads, by key, in the current language.</summary>
public static class Language
{
    public const string LastLanguageKey = "lastLanguage";

    const string BundlePrefix = "lang_";

    // A thin space between thousands, so that the digits still read as one number.
    static readonly NumberFormatInfo numberFormat = new() { NumberGroupSeparator = "\u2009" };

    static readonly PerRun<State> state = new(() => new State());

    static State Current
    {
        get
        {
            var current = state.Value;
            if (current.Language == LanguageCode.N)
                ApplyLanguage(BestLanguage());
            return current;
        }
    }

    /// <summary>Returns the text for a key. If there is none, logs an error and returns the key between "#!#" marks, which are easy to notice.</summary>
    public static string Get(string key)
    {
        if (Current.Texts.TryGetValue(key, out var text))
            return text;
        App.Log.Error($"there is no text {key}");
        return $"#!#{key}#!#";
    }

    public static string Get(string key, params ReadOnlySpan<object?> values) => ReadingOrder.Format(Get(key), values);

    /// <summary>Returns a text for <see cref="Label.Rich"/>. Tags in the text format it; tags in the values are shown as they are.</summary>
    public static FormattableString GetRich(string key, params object?[] values) => FormattableStringFactory.Create(Get(key), values);

    /// <summary>Formats an amount for the player, with spaces between thousands.</summary>
    public static string FormatNumber(long amount) => amount.ToString("N0", numberFormat);

    /// <summary>
    /// Formats a price for a button, as usual in the current language: "$4.99" in English, "4,99 $" in German. Dollars, euros and pounds are shown by their
    /// sign, all other currencies by their code.
    /// </summary>
    /// <param name="currency">The currency's ISO code, such as "USD".</param>
    public static string FormatPrice(decimal price, string currency)
    {
        string sign = currency switch
        {
            "USD" => "$",
            "EUR" => "€",
            "GBP" => "£",
            _ => currency + "\u00a0",
        };
        price = Math.Round(price, 2);
        string whole = FormatNumber((long)price);
        // Dollars, euros and pounds always have cents. Some other currencies have none.
        bool hasCents = sign.Length == 1 || price % 1 != 0;
        return (hasCents ? Get("Price", sign, whole, $"{price % 1 * 100:00}") : Get("Price.Whole", sign, whole)).TrimEnd();
    }

    /// <summary>Returns a text with a number in it, in the plural form that the number needs.</summary>
    public static string GetPluralized(string key, long number) => Get(PluralKey(key, number), FormatNumber(number));

    /// <summary>Returns the key of the plural form that a number needs.</summary>
    public static string PluralKey(string key, long number)
    {
        string form = Current.Forms.GetPluralizedKey(key, number);
        // Uses form 1 if the text lacks the needed form. This can happen if the language has no such text, because the English text that replaces it may have
        // fewer plural forms.
        return Has(form) ? form : $"{key}.pf1";
    }

    public static bool Has(string key) => Current.Texts.ContainsKey(key);

    public static LanguageCode CurrentLanguage() => Current.Language;

    /// <summary>
    /// The code of the language that the player has chosen. Empty if they have not chosen one: <see cref="LocalizationSettings"/> then decides.
    /// </summary>
    public static string Chosen => Preferences.GetString(LastLanguageKey);

    /// <summary>
    /// The languages that the player can choose: those whose texts are on this computer, and those in content bundles that the server offers.
    /// </summary>
    public static LanguageCode[] GetLanguages() =>
        [
            .. Enum.GetValues<LanguageCode>()
                .Where(code =>
                    IsLanguageAvailable(code) || (AssetBundlesLoader.Instance.Offered.ContainsKey(GetBundleNameByLanCode(code)) && Has($"Language.{code}"))
                ),
        ];

    public static bool IsLanguageAvailable(LanguageCode code) => App.Content.Has(FileOf(code));

    /// <summary>Returns the name of the content bundle for a language that does not ship with the game.</summary>
    public static string GetBundleNameByLanCode(LanguageCode code) => BundlePrefix + code.FileName();

    public static bool IsLanguageBundle(string bundleName) => bundleName.StartsWith(BundlePrefix);

    /// <summary>Whether a content bundle contains a language that this player does not use.</summary>
    public static bool IsUnusedLanguageBundle(string bundleName) =>
        IsLanguageBundle(bundleName)
        && (Chosen != "" ? bundleName != BundlePrefix + Chosen.ToLowerInvariant() : bundleName.Split('_')[1] != Device.Current.Language);

    /// <summary>Returns a language's name in that language, such as "Deutsch".</summary>
    public static string GetName(LanguageCode code) => Get($"Language.{code}");

    /// <summary>Returns the country's name in the current language. For an unknown number, returns the name of the game's fictional country.</summary>
    public static string GetCountryFullName(int countryCode) =>
        Get((Enum.IsDefined((ISOCountryCode)countryCode) ? (ISOCountryCode)countryCode : ISOCountryCode.XX).ToString());

    /// <summary>
    /// Returns a name without the marks on its letters, for sorting: readers look for "Ägypten" under A. Uses HarfBuzz, because .NET can do this only with
    /// the ICU library, and the game runs without ICU.
    /// </summary>
    public static string GetSortKey(string name) => string.Concat(name.Select(RemoveMarks));

    static char RemoveMarks(char letter) =>
        HarfBuzzSharp.UnicodeFunctions.Default.TryDecompose(letter, out int plain, out int mark)
        && CharUnicodeInfo.GetUnicodeCategory(mark) == UnicodeCategory.NonSpacingMark
            ? RemoveMarks((char)plain)
            : letter;

    /// <summary>
    /// Switches the game to another language, now and for later starts. If the language's texts must be downloaded first, the game switches after the
    /// download. Returns whether the language has changed now.
    /// </summary>
    public static bool SwitchLanguage(LanguageCode code)
    {
        Preferences.SetString(LastLanguageKey, code.ToString());
        if (code == Current.Language || !IsLanguageAvailable(code))
            return false;
        ApplyLanguage(code);
        return true;
    }

    static void ApplyLanguage(LanguageCode code)
    {
        var current = state.Value;
        (current.Language, current.Texts) = (code, ReadTexts(code));
        current.Forms = new PluralisationForms(current.Texts.GetValueOrDefault("plural_forms", ""));
        Fonts.Prefer($"fonts/{code.FileName()}.ttf");
        foreach (var view in App.Root.GetAllInChildren<ILocalize>(includeInactive: true))
            new Action(view.OnLanguageSwitch).Raise();
    }

    // Uses the first text that it finds for each key. Newer content bundles come before older ones, and the English texts come last, to fill the gaps.
    static Dictionary<string, string> ReadTexts(LanguageCode code)
    {
        var texts = new Dictionary<string, string>();
        var paths = new[] { code, LanguageCode.EN }.Distinct().Select(FileOf);
        foreach (var (path, file) in paths.SelectMany(App.Content.OpenAll, (path, file) => (path, file)))
        {
            try
            {
                using (file)
                    foreach (var (key, text) in LanguageText.Read(file))
                        texts.TryAdd(key, text);
            }
            catch (XmlException e)
            {
                App.Log.Error($"{path} is not read", e);
            }
        }
        return texts;
    }

    static string FileOf(LanguageCode code) => $"texts/{code.FileName()}_language_all.xml";

    static LocalizationSettings Settings => ResourceManager.GetSettings<LocalizationSettings>();

    // Returns the language that the player has chosen. If they have not chosen one, or its texts are missing, returns the device's or the default one.
    static LanguageCode BestLanguage()
    {
        if (Chosen != "")
        {
            var chosen = LocalizationSettings.GetLanguageEnum(Chosen);
            if (IsLanguageAvailable(chosen))
                return chosen;
        }
        // A device language such as "pt" also matches a regional variant, such as PT_BR. The variant of the player's country comes first, because players in
        // China and in Taiwan read different characters.
        var device = Enum.GetValues<LanguageCode>()
            .Where(code => IsLanguageAvailable(code) && code.FileName().Split('_')[0] == Device.Current.Language)
            .OrderByDescending(code => code.ToString().EndsWith($"_{Device.Current.Country}"))
            .FirstOrDefault();
        return Settings.useSystemLanguagePerDefault && device != LanguageCode.N ? device : LocalizationSettings.GetLanguageEnum(Settings.defaultLangCode);
    }

    sealed class State
    {
        public LanguageCode Language;
        public Dictionary<string, string> Texts = [];
        public PluralisationForms Forms = new("");

        public State() =>
            App.Content.Changed += path =>
            {
                if (path.StartsWith("texts/"))
                    ApplyLanguage(BestLanguage());
            };
    }
}

/*
 * Holds the texts of one language at a time and hands them out by key. The first read through
 * Current finds no language yet and has SwitchLanguage load the one FirstLanguage picks. A switch
 * reads the language's file, replaces texts and plural rules, saves the choice, has the views
 * redraw and then raises the event. The event and SwitchLanguage use state.Value directly, so
 * subscribing loads nothing and a switch does not start itself again.
 */
using System.Globalization;
using System.Runtime.CompilerServices;
using Hopreel.Game.Slot.Machine.States;
using Hopreel.Phone;

namespace Hopreel.Game.Ui.Localisation;

/// <summary>Every text that a player reads, by key, in the language chosen.</summary>
public static class Language
{
    const string LastLanguageKey = "lastLanguage";

    /// <summary>Those that the player may choose from.</summary>
    static readonly LanguageCode[] selectable = [LanguageCode.EN];

    /// <summary>
    /// Built from the invariant format, so 1234567 reads "1 234 567" whatever the device's own
    /// culture is.
    /// </summary>
    static readonly NumberFormatInfo spaced = new() { NumberGroupSeparator = " " };

    static readonly PerRun<State> state = new(() => new State());

    public static event Action OnSuccessSwitch
    {
        add => state.Value.Switched += value;
        remove => state.Value.Switched -= value;
    }

    public static PluralisationForms CurrentPf => Current.Forms;

    static State Current
    {
        get
        {
            var current = state.Value;
            if (current.Language == LanguageCode.N) SwitchLanguage(FirstLanguage());
            return current;
        }
    }

    /// <summary>The text of a key. A missing one shows as the key between marks, so that nobody overlooks it.</summary>
    public static string Get(string key)
    {
        if (Current.Texts.TryGetValue(key, out var text)) return text;
        App.Log.Warn($"GetLanguageFile:: not contained {key}");
        return $"#!#{key}#!#";
    }

    public static string Get(string key, params ReadOnlySpan<object?> values) => ReadingOrder.Fill(Get(key), values);

    /// <summary>A text whose tags count, for <see cref="Label.Rich"/>. Those in the values do not.</summary>
    public static FormattableString GetRich(string key, params object?[] values) => FormattableStringFactory.Create(Get(key), values);

    /// <summary>An amount as players read it, with spaces between thousands.</summary>
    public static string Number(long amount) => amount.ToString("N0", spaced);

    /// <summary>
    /// The number both picks the form and is passed to the text as its value: under the rule "^1$",
    /// 5 reads the key with ".pf1".
    /// </summary>
    public static string GetPluralized(string key, int number) =>
        Get(CurrentPf.GetPluralizedKey(key, number.ToString(CultureInfo.InvariantCulture)), number);

    public static bool Has(string key) => Current.Texts.ContainsKey(key);

    public static LanguageCode CurrentLanguage() => Current.Language;

    public static IReadOnlyList<LanguageCode> GetLanguages() => selectable;

    /// <summary>
    /// A language must be in the list above and also in a group of the settings.
    /// </summary>
    public static bool IsLanguageAvailable(LanguageCode code) =>
        selectable.Contains(code) && Settings.availableLanguageGroup.Exists(group => group.languages.Contains(code));

    public static string GetCountryFullName(int countryCode) => Get(((ISOCountryCode)countryCode).ToString());

    /// <summary>Reads the language's texts and tells every view. One whose texts cannot be read changes nothing.</summary>
    public static bool SwitchLanguage(LanguageCode code)
    {
        var current = state.Value;
        if (code == current.Language) return false;
        var name = code.ToString();
        var file = Path.Combine(App.Current.Settings.ContentFolder, "texts", $"{name.ToLowerInvariant()}_language_all.xml");
        Dictionary<string, string> texts = [];
        try { texts = LanguageText.Read(File.ReadAllText(file)); }
        catch (Exception e)
        {
            App.Log.Error($"texts of {name}", e);
            // With a language already shown, a failed read leaves it alone. On the first load the
            // switch goes on with no texts, so keys show between marks and later reads do not try
            // the file again.
            if (current.Language != LanguageCode.N) return false;
        }

        (current.Language, current.Texts) = (code, texts);
        // Without rules of its own a language gets "^1$": 1 takes form 0, every other number form
        // 1.
        current.Forms = new PluralisationForms(texts.GetValueOrDefault("plural_forms", "^1$"));
        Preferences.SetString(LastLanguageKey, name);
        // Language, texts and forms must be set before this, because views call Get from here. On
        // a first load they would otherwise start another switch.
        foreach (var view in App.Root.GetAllBelow<ILocalize>(inactiveToo: true)) view.OnLanguageSwitch();
        current.Switched.Raise();
        return true;
    }

    static LocalizationSettings Settings => ResourceManager.GetSettings<LocalizationSettings>();

    /// <summary>
    /// The last choice comes first, then the device's language if the settings allow it, each only
    /// when available; the settings' default is what remains.
    /// </summary>
    static LanguageCode FirstLanguage()
    {
        var chosen = Preferences.GetString(LastLanguageKey);
        if (chosen != "" && LocalizationSettings.GetLanguageEnum(chosen) is var last && IsLanguageAvailable(last)) return last;
        if (Settings.useSystemLanguagePerDefault
            && Enum.TryParse(Device.Current.Language.ToUpperInvariant(), out LanguageCode device) && IsLanguageAvailable(device)) return device;
        return LocalizationSettings.GetLanguageEnum(Settings.defaultLangCode);
    }

    sealed class State
    {
        public LanguageCode Language;
        public Dictionary<string, string> Texts = [];
        public PluralisationForms Forms = new("^1$");
        public Action? Switched;
    }
}

/*
 * Checks the path of a text from the XML files to the screen: reading, plural rules, choosing and
 * remembering a language, and languages that arrive in bundles. Small cases call Start, which
 * writes an English file and opens a Host on it, while larger ones play through the settings
 * window with a GameHost. A second game on the same folder stands for a restart, so whether the
 * first one was disposed before it matters. One test compares the files of all languages with the
 * English ones.
 */
using System.Text.RegularExpressions;
using System.Xml.Linq;
using Hopreel.Game;
using Hopreel.Phone;
using Hopreel.Tests.Game.Core.Content;

namespace Hopreel.Tests.Game.Core.Localisation;

public sealed class LanguageTests : FolderTest
{
    /// <summary>
    /// The file is written before the Host is made, as the host takes the folder as its content
    /// folder. The caller disposes the host.
    /// </summary>
    Host Start(string english)
    {
        Directory.CreateDirectory(Path.Combine(folder, "texts"));
        File.WriteAllText(Path.Combine(folder, "texts", "en_language_all.xml"), english);
        return new Host(settings: usual => usual with { ContentFolder = folder });
    }

    [Fact]
    public void Texts_are_found_at_any_depth_of_the_XML_and_a_missing_text_shows_its_key()
    {
        using var host = Start(
            """
            <a><b><entry any="x"> one &amp;lt;two </entry><entry any="x.pf0">{0} carrot</entry></b>
            <entry any="x.pf1">{0} carrots</entry><entry any="plural_forms">^1$;</entry></a>
            """
        );
        // The key is the value of the entry's attribute, whatever the attribute is called. The
        // text is trimmed and decoded twice: the XML reader turns &amp;lt; into &lt;, which then
        // becomes <.
        Assert.Equal("one <two", Language.Get("x"));
        Assert.Equal("#!#y#!#", Language.Get("y"));
        // The parts of plural_forms are patterns, and the position of the one that matches picks
        // the form. The pattern ^1$ matches 1 but not 11, so 11 takes .pf1.
        Assert.Equal(("1 carrot", "11 carrots"), (Language.GetPluralized("x", 1), Language.GetPluralized("x", 11)));
    }

    [Theory]
    [InlineData("<a><entry n='x'>half")]
    [InlineData("<!DOCTYPE a [<!ENTITY e SYSTEM 'file:///etc/passwd'>]><a><entry n='x'>&e;</entry></a>")]
    public void A_broken_or_unsafe_language_file_is_logged_and_none_of_its_texts_is_loaded(string english)
    {
        using var host = Start(english);
        // In the first case the text was already begun when the file broke off, yet the key is
        // shown: a file counts as a whole or not at all. In the second, the entity is not
        // resolved.
        Assert.Equal("#!#x#!#", Language.Get("x"));
        Assert.Contains(host.Errors, error => error.Contains("texts/en_language_all.xml"));
    }

    [Fact]
    public void Texts_with_mistakes_in_placeholders_or_plural_rules_are_logged_and_shown()
    {
        using var host = Start(
            """<a><entry n="plural_forms">^1(</entry><entry n="x.pf0">{1} carrots</entry><entry n="y">{0 stars</entry><entry n="z">{0} hats</entry></a>"""
        );
        // Nothing throws: the pattern has an open group, {1} has no second argument and {0 is not
        // closed, so the texts appear as written. The last text shows that one mistake does not
        // spoil its neighbours.
        Assert.Equal(("{1} carrots", "{0 stars", "2 hats"), (Language.GetPluralized("x", 2), Language.Get("y", 2), Language.Get("z", 2)));
        Assert.All(["plural_forms", "{1} carrots", "{0 stars"], mistake => Assert.Contains(host.Errors, error => error.Contains(mistake)));
    }

    [Fact]
    public void Every_language_has_all_texts_with_the_placeholders_and_tags_of_the_English_ones()
    {
        using var host = new Host();
        // The languages in downloadable bundles are checked too. The full path serves as the
        // bundle name, so equal file names in different folders do not replace each other.
        foreach (var bundle in Directory.GetFiles(Path.Combine(AppContext.BaseDirectory, "public"), "lang_*.bundle", SearchOption.AllDirectories))
            AssetBundlesLoader.Instance.AddLoadedBundle(bundle, new(File.ReadAllBytes(bundle)));
        var english = Texts(LanguageCode.EN);
        // Two countries with the same name would merge here and lower the count.
        Assert.Equal(241, Enum.GetValues<ISOCountryCode>().Select(country => Language.Get($"{country}")).Distinct().Count());
        foreach (var code in Language.GetLanguages())
        {
            var texts = Texts(code);
            // The marks are sorted, so a translation may move placeholders and tags but not drop,
            // add or change one. A key that English lacks fails as well, since the lookup throws.
            Assert.All(texts, text => Assert.Equal(Marks(english[text.Key]), Marks(text.Value)));
            // A rule has one form per pattern and one more: ^1$;^2$ gives the forms 0, 1 and 2.
            var forms = texts["plural_forms"].Split(';').Select((_, form) => form).Append(texts["plural_forms"].Split(';').Length);
            var plurals = texts.Keys.Where(key => key.Contains(".pf")).GroupBy(key => key[..key.LastIndexOf('.')]);
            // The comparison respects order, so each plural text must list exactly these forms,
            // ascending, in its file.
            Assert.All(plurals, plural => Assert.Equal(forms.Select(form => $"{plural.Key}.pf{form}"), plural));
            // The name of a language is the same in all languages, so the English texts are enough.
            Assert.Empty(english.Keys.Except(texts.Keys).Where(key => !key.StartsWith("Language.")).Select(key => $"{code} has no {key}"));
        }
        Assert.Empty(host.Errors);

        // ToDictionary throws on a repeated key, so a text that is defined twice fails the test.
        static Dictionary<string, string> Texts(LanguageCode code) =>
            XDocument
                .Load(App.Content.Open($"texts/{code.FileName()}_language_all.xml"))
                .Descendants("entry")
                .ToDictionary(entry => entry.FirstAttribute!.Value, entry => entry.Value);

        // Placeholders such as {0}, and tags.
        static IEnumerable<string> Marks(string text) => Regex.Matches(text, @"\{\d\}|<.*?>").Select(mark => mark.Value).Order();
    }

    [Fact]
    public void Switching_the_language_changes_all_windows_at_once_and_is_remembered()
    {
        string[] switched;
        using (var game = GameHost.StartOnMap(folder))
        {
            // The windows must exist before the switch. Loaded later, they would be built in the
            // new language and prove nothing about changing labels.
            LoadAllWindows();
            game.Choose("Tab.Settings");
            game.Tap("Language").Step(.6f);
            game.Tap("Deutsch").Step(.6f);
            Assert.Equal("Optionen", game.Find<Label>("SettingsWindow.Title").Text);
            switched = Words();
        }
        using (var game = GameHost.StartOnMap(folder))
        {
            LoadAllWindows();
            game.Choose("Tab.Settings");
            // These windows were built in German from the start. A label that the switch had left
            // in English would be among the switched words but not among these.
            Assert.Empty(switched.Except(Words()));
        }

        static void LoadAllWindows()
        {
            foreach (var window in HopreelGame.Features.SelectMany(feature => feature.Windows))
                UIMainController.Instance.LoadWindow(window.Name);
        }

        // Inactive labels count too, as most of the loaded windows are not open.
        static string[] Words() => [.. App.Root.GetAllInChildren<Label>(includeInactive: true).Select(label => label.Text)];
    }

    [Theory]
    [InlineData("zh", "TW", LanguageCode.ZH_TW)]
    [InlineData("zh", "CN", LanguageCode.ZH_CN)]
    [InlineData("pt", "PT", LanguageCode.PT_BR)]
    [InlineData("fr", "FR", LanguageCode.EN)]
    public void New_players_get_the_variant_of_their_language_for_their_country(string language, string country, LanguageCode expected)
    {
        using var host = Start("<texts/>");
        // Only these variants are added. Portuguese for Portugal therefore gets the Brazilian
        // texts, and French, which is missing, falls back to English.
        App.Content.Add(new[] { "zh_cn", "zh_tw", "pt_br" }.ToDictionary(code => $"texts/{code}_language_all.xml", _ => "<texts/>"u8.ToArray()));
        Device.Current = new FakeDevice { Language = language, Country = country };
        Assert.Equal(expected, Language.CurrentLanguage());
        // If the texts are on the server, the game downloads them without being asked.
        Assert.Equal(expected == LanguageCode.EN, Language.IsUnusedLanguageBundle(Language.GetBundleNameByLanCode(expected)));
    }

    [Fact]
    public void The_chosen_language_is_stored_in_the_save_and_applies_on_another_computer()
    {
        using (GameHost.StartOnMap(folder))
        {
            StorageController.Instance.SaveAll();
            Assert.Equal("", StorageController.User.langCode);
            Language.SwitchLanguage(LanguageCode.DE);
        }
        // Without the preferences only the save is left, as on another computer. A choice kept in
        // the preferences alone would be lost here.
        foreach (var file in Directory.GetFiles(folder, "preferences*"))
            File.Delete(file);
        using (GameHost.StartOnMap(folder))
            Assert.Equal(LanguageCode.DE, Language.CurrentLanguage());
    }

    [Fact]
    public void The_chosen_language_survives_a_crash()
    {
        using (GameHost.StartOnMap(folder))
            Language.SwitchLanguage(LanguageCode.DE);
        using var killed = GameHost.StartOnMap(folder);
        killed.Choose("Tab.Settings");
        killed.Tap("Language").Step(.6f);
        killed.Tap("English").Step();
        // The killed game is still open at this point and is disposed only at the end of the test,
        // so the choice must have been written when it was tapped and not on closing.
        using var next = GameHost.StartOnMap(folder);
        Assert.Equal(LanguageCode.EN, Language.CurrentLanguage());
    }

    [Fact]
    public void A_language_can_have_its_own_font()
    {
        using var host = new Host();
        App.Content.Add(
            new Dictionary<string, byte[]>
            {
                ["texts/nl_language_all.xml"] = "<texts/>"u8.ToArray(),
                ["fonts/nl.ttf"] = File.ReadAllBytes(Path.Combine(AppContext.BaseDirectory, "fonts", "Roboto-Medium.ttf")),
            }
        );
        // A new label is made for each measurement, so the width comes from the font in use at
        // that time.
        static float Width() => new Label("100").PreferredSize.X;
        float usual = Width();
        Language.SwitchLanguage(LanguageCode.NL);
        Assert.True(Width() < usual);
        Language.SwitchLanguage(LanguageCode.EN);
        Assert.Equal(usual, Width());
    }

    [Fact]
    public void A_language_from_a_bundle_can_be_chosen_and_shows_missing_texts_in_English()
    {
        using var game = GameHost.StartOnMap();
        // The English file in the bundle names the language, which gives the list the entry tapped
        // below. The Dutch file translates just the title.
        var dutch = Bundles.Of(
            ("texts/en_language_all.xml", """<texts><entry name="Language.NL">Nederlands</entry></texts>"""),
            (
                "texts/nl_language_all.xml",
                """<texts><entry name="SettingsWindow.Title">Instellingen</entry><entry name="plural_forms">^1$;^2$</entry></texts>"""
            )
        );
        AssetBundlesLoader.Instance.AddLoadedBundle("lang_nl", dutch);
        game.Choose("Tab.Settings");
        game.Tap("Language").Step(.6f);
        game.Tap("Nederlands").Step(.6f);

        Assert.Equal("Instellingen", game.Find<Label>("SettingsWindow.Title").Text);
        Assert.Equal("Music", game.Find<Label>("SettingsWindow.Music").Text);
        // The number 3 matches neither Dutch pattern, and the text itself is English. The form has
        // to follow the English rule as well, since one picked by the Dutch rule need not exist in
        // English.
        Assert.Equal("3 CARROTS", Language.GetPluralized("Slot.WinCarrots", 3));

        // Unloading does not forget the choice: English fills in while the texts are gone, and
        // Dutch returns with the bundle without being chosen again.
        AssetBundlesLoader.Instance.UnloadAssetBundle("lang_nl");
        Assert.Equal(LanguageCode.EN, Language.CurrentLanguage());
        AssetBundlesLoader.Instance.AddLoadedBundle("lang_nl", dutch);
        Assert.Equal(LanguageCode.NL, Language.CurrentLanguage());
        Assert.Empty(game.Errors);
    }
}

/*
 * Covers how Language reads its XML texts, from small files written for a test to the shipped ones
 * and a bundle added while the game runs. Start puts the English file into a temporary content
 * folder and then creates a Host that reads from there; Dispose deletes the folder. A lookup never
 * fails: a missing key comes back between marks, which the tests use to see that a text was not
 * loaded.
 */
using System.Xml.Linq;
using Hopreel.Tests.Game.Net.Content;

namespace Hopreel.Tests.Game.Ui.Localisation;

public sealed class LanguageTests : IDisposable
{
    readonly DirectoryInfo content = Directory.CreateTempSubdirectory("hopreel-texts-");

    public void Dispose() => content.Delete(recursive: true);

    Host Start(string english)
    {
        Directory.CreateDirectory(Path.Combine(content.FullName, "texts"));
        // The file must be there before the Host is created with this folder.
        File.WriteAllText(Path.Combine(content.FullName, "texts", "en_language_all.xml"), english);
        return new Host(settings: usual => usual with { ContentFolder = content.FullName });
    }

    [Fact]
    public void Texts_are_found_by_key_wherever_they_stand_and_a_missing_one_shows_its_key()
    {
        using var host = Start("""
            <a><b><entry any="x"> one &amp;lt;two </entry><entry any="x.pf0">{0} carrot</entry></b>
            <entry any="x.pf1">{0} carrots</entry><entry any="plural_forms">^1$;</entry></a>
            """);
        // The text is trimmed and decoded twice: XML turns &amp;lt; into &lt;, and Language turns
        // that into <.
        Assert.Equal("one <two", Language.Get("x"));
        Assert.Equal("#!#y#!#", Language.Get("y"));
        // The pattern ^1$ fits 1 but not 11, so 1 takes the form pf0 and 11 falls to pf1.
        Assert.Equal(("1 carrot", "11 carrots"), (Language.GetPluralized("x", 1), Language.GetPluralized("x", 11)));
    }

    [Theory]
    [InlineData("<a><entry n='x'>half")]
    [InlineData("<!DOCTYPE a [<!ENTITY e SYSTEM 'file:///etc/passwd'>]><a><entry n='x'>&e;</entry></a>")]
    public void A_broken_or_unsafe_file_is_named_and_leaves_no_half_language(string english)
    {
        // One file breaks off after a readable entry, the other refers to an outside file. Neither
        // may leave "x" behind.
        using var host = Start(english);
        Assert.Equal("#!#x#!#", Language.Get("x"));
        Assert.Contains(host.Errors, error => error.Contains("texts of EN"));
    }

    [Fact]
    public void The_shipped_texts_name_every_country_and_have_every_form_of_a_plural()
    {
        using var host = new Host();
        Assert.Equal(241, Language.IsoCountry.Distinct().Count());
        var keys = XDocument.Load(App.Content.Open("texts/en_language_all.xml")).Descendants("entry").Select(entry => entry.FirstAttribute!.Value);
        // Cuts the key at its last dot, so "x.pf0" and "x.pf1" both fall under "x".
        var forms = keys.Where(key => key.Contains(".pf")).GroupBy(key => key[..key.LastIndexOf('.')]);
        // Compares the order too: pf0 has to stand before pf1 in the file.
        Assert.All(forms, plural => Assert.Equal([$"{plural.Key}.pf0", $"{plural.Key}.pf1"], plural));
        Assert.Empty(host.Errors);
    }

    [Fact]
    public void A_language_that_comes_later_can_be_chosen_and_borrows_what_it_lacks()
    {
        using var game = GameHost.StartOnMap();
        // The bundle names German in the English texts and translates just one title. "Music"
        // below therefore has to come from English.
        AssetBundlesLoader.Instance.AddLoadedBundle("lang_de", Bundles.Of(
            ("texts/en_language_all.xml", """<texts><entry name="Language.DE">Deutsch</entry></texts>"""),
            ("texts/de_language_all.xml", """<texts><entry name="SettingsWindow.Title">Einstellungen</entry></texts>""")));
        game.Tap("Tab.Settings").Step(.6f);
        game.Tap("Language").Step(.6f);
        game.Tap("Deutsch").Step(.6f);

        Assert.Equal(LanguageCode.DE, Language.CurrentLanguage());
        Assert.Equal("Einstellungen", game.Find<Label>("SettingsWindow.Title").Text);
        Assert.Equal("Music", game.Find<Label>("SettingsWindow.Music").Text);
        Assert.Equal(("Deutsch", "Germany"), (Language.GetName(LanguageCode.DE), Language.GetCountryFullName((int)ISOCountryCode.DE)));
        Assert.Empty(game.Errors);
    }
}

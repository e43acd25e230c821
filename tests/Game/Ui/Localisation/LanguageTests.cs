namespace Hopreel.Tests.Game.Ui.Localisation;

public sealed class LanguageTests : IDisposable
{
    readonly DirectoryInfo content = Directory.CreateTempSubdirectory("hopreel-texts-");

    public void Dispose() => content.Delete(recursive: true);

    Host Start(string english)
    {
        Directory.CreateDirectory(Path.Combine(content.FullName, "texts"));
        File.WriteAllText(Path.Combine(content.FullName, "texts", "en_language_all.xml"), english);
        return new Host(settings: usual => usual with { ContentFolder = content.FullName });
    }

    [Fact]
    public void Texts_are_found_by_key_wherever_they_stand_and_a_missing_one_shows_its_key()
    {
        using var host = Start("""
            <a><b><entry any="x"> one &amp;lt;two </entry><entry any="x.pf0">{0} carrot</entry></b>
            <entry any="x.pf1">{0} carrots</entry><entry any="plural_forms">^1$</entry></a>
            """);
        Assert.Equal("one <two", Language.Get("x"));
        Assert.Equal("#!#y#!#", Language.Get("y"));
        Assert.Equal(("1 carrot", "11 carrots"), (Language.GetPluralized("x", 1), Language.GetPluralized("x", 11)));
    }

    [Theory]
    [InlineData("<a><entry n='x'>half")]
    [InlineData("<!DOCTYPE a [<!ENTITY e SYSTEM 'file:///etc/passwd'>]><a><entry n='x'>&e;</entry></a>")]
    public void A_broken_or_unsafe_file_is_named_and_leaves_no_half_language(string english)
    {
        using var host = Start(english);
        Assert.Equal("#!#x#!#", Language.Get("x"));
        Assert.Contains(host.Errors, error => error.Contains("texts of EN"));
    }

    [Fact]
    public void The_shipped_texts_name_every_country()
    {
        using var host = new Host();
        Assert.All(Enum.GetValues<ISOCountryCode>(), country => Assert.True(Language.Has(country.ToString()), country.ToString()));
        Assert.Empty(host.Errors);
    }
}

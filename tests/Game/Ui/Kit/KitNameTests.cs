/*
 * Checks KitName from two sides: Sanitize as a plain function on strings, and the label in a Host
 * with extremely long names.
 */
namespace Hopreel.Tests.Game.Ui.Kit;

public sealed class KitNameTests
{
    /// <summary>
    /// Each line break becomes one space, so two give two. Of five accents the first three stay,
    /// and a joiner between them does not restart the count. A name with nothing visible becomes
    /// empty.
    /// </summary>
    [Theory]
    [InlineData("<b>Ann</b>", "<b>Ann</b>")]
    [InlineData("Ann\n\u2028Bob\t", "Ann  Bob")]
    [InlineData("\u202eAnn\u2068", "Ann")]
    [InlineData("A\u0302\u0302\u0302\u200d\u0302\u0302nn", "A\u0302\u0302\u0302\u200dnn")]
    [InlineData("👨‍👩‍👧 Zoë", "👨‍👩‍👧 Zoë")]
    [InlineData("\u200b \0", "")]
    [InlineData("\u200d\u0302\u3164 \u2800", "")]
    public void Line_breaks_invisible_characters_and_stacked_accents_are_removed_from_a_name(string name, string shown) =>
        Assert.Equal(shown, KitName.Sanitize(name));

    [Fact]
    public void A_name_of_any_length_fits_its_label_and_stays_readable()
    {
        using var host = new Host();
        var label = new KitName(300);
        foreach (char letter in "iW€م\u0302")
        {
            label.Show(new(letter, 10000));
            // The text may want up to 300 / .45 = 667 units, more than the label's own width.
            Assert.InRange(label.PreferredSize.X, 0, 300 / .45f);
            Assert.Equal((300, label.Style.Size * 1.2f), (label.Width, label.Height));
        }
        label.Show("The rabbit on the left");
        Assert.EndsWith("left", label.Text);
    }
}

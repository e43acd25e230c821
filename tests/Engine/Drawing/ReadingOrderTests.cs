namespace Hopreel.Tests.Engine.Drawing;

public class ReadingOrderTests
{
    // The expected levels have one digit for each character. Characters with an odd level are written from right to left.
    [Theory]
    [InlineData("Eve won 12.50!", "00000000000000")]
    [InlineData("{0} won 500", "0111000000000", "משה")]
    [InlineData("Eve, דוד (12:30) מה? ok", "00000111112222211110000")]
    [InlineData("דוד, Eve 12 מה?", "111112222221111")]
    [InlineData("{0}: 5", "011112220000", "דוד Eve")]
    [InlineData("מה\nok", "11000")]
    public void A_name_in_the_opposite_writing_direction_does_not_reorder_the_words_around_it(string text, string levels, params string[] names)
    {
        var seen = ReadingOrder.Levels(ReadingOrder.Format(text, names));
        Assert.Equal(levels, string.Concat(seen));
    }

    [Fact]
    public void A_name_full_of_isolate_marks_can_be_read()
    {
        string name = new string('\u2068', 20_000) + "דוד";
        Assert.Equal(name.Length, ReadingOrder.Levels(name).Length);
    }
}

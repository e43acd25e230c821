namespace Hopreel.Tests.Engine.Drawing;

public class ReadingOrderTests
{
    // Odd levels run from right to left.
    [Theory]
    [InlineData("Eve won 12.50!", "00000000000000")]
    [InlineData("{0} won 500", "0111000000000", "משה")]
    [InlineData("Eve, דוד (12:30) מה? ok", "00000111112222211110000")]
    [InlineData("דוד, Eve 12 מה?", "111112222221111")]
    [InlineData("{0}: 5", "011112220000", "דוד Eve")]
    [InlineData("מה\nok", "11000")]
    public void Words_keep_their_order_around_names_that_run_the_other_way(string text, string levels, params string[] names)
    {
        var seen = ReadingOrder.Levels(ReadingOrder.Fill(text, names));
        Assert.Equal(levels, string.Concat(seen));
    }
}

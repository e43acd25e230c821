/*
 * Checks how labels read tags, measure, wrap, shrink, reveal and draw their text. Text sizes
 * differ with the fonts of the system, so the tests compare them with the size of another label or
 * with a line measured first. What is drawn is checked by reading pixels from screenshots. Labels
 * in the scene get their sizes when the host steps or draws, whereas PreferredSize can be read at
 * once.
 */
using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Hopreel.Tests.Engine.Interface;

public class LabelTests
{
    [Theory]
    [InlineData("<color=#ff0000ff>Win</color> it", "Win it")]
    [InlineData("<color=>Win</color>", "Win")]
    [InlineData("<color=#ff0000ff>never closed", "never closed")]
    [InlineData("closed</color> only", "closed only")]
    [InlineData("1 < 2 and <unknown> stays", "1 < 2 and <unknown> stays")]
    [InlineData("<size=oops>Win", "<size=oops>Win")]
    [InlineData("e<b>\u0301</b>", "e\u0301")]
    [InlineData("<b>{0}</b> joined, <{1}> left", "<size=400>Eve</size> {0} joined, <b> left", "<size=400>Eve</size> {0}", "b")]
    public void Tags_take_no_space_and_inserted_values_are_never_read_as_tags(string tagged, string seen, params string[] names)
    {
        using var host = new Host();
        // The factory keeps the format apart from its arguments, so that tags count only in the
        // format. In the last case the first value keeps its size tag and its own {0} as plain
        // text, and {1} turns into <b>, which is shown and not obeyed.
        var label = new Label { Rich = FormattableStringFactory.Create(tagged, names) };
        Assert.Equal(seen, label.Text);
        // A plain label with the visible text must measure the same, so the tags add no width.
        // This also holds for the accent that a tag separates from its e.
        Assert.Equal(new Label(seen).PreferredSize, label.PreferredSize);
    }

    [Fact]
    public void A_label_grows_with_its_text_except_in_a_dimension_that_was_set()
    {
        Label free = null!,
            fixedWidth = null!;
        using var host = new Host(() => App.Root.Add(free = new Label("short"), fixedWidth = new Label("short") { Width = 300, Wrap = true }));
        host.Step();
        var before = free.Size;
        Assert.Equal(free.PreferredSize, free.Size);
        Assert.Equal(300, fixedWidth.Width);
        free.Text = fixedWidth.Text = "a text that is long enough for three lines or so of that width";
        host.Step();
        // The free label stays on one line, so only its width grows. The other keeps its 300 units
        // and needs more than two lines.
        Assert.True(free.Width > before.X && free.Height == before.Y);
        Assert.True(fixedWidth.Width == 300 && fixedWidth.Height > 2 * before.Y);
    }

    [Fact]
    public void A_word_too_long_for_its_line_is_shrunk_and_broken_only_if_it_still_does_not_fit()
    {
        Label whole = null!,
            broken = null!,
            free = null!;
        using var host = new Host(() =>
            App.Root.Add(whole = new Label("Wochenende") { Wrap = true }, broken = new Label("Wochenende") { Wrap = true }, free = new Label("Wochenende"))
        );
        // Read before any width is set, so this is the size of the whole word on one line. The
        // limits are shares of it and hold for any font.
        var line = whole.PreferredSize;
        (whole.Width, broken.Width, free.MaxWidth) = (line.X * .7f, line.X * .3f, line.X * .7f);
        host.Step();
        // At .7 of its width the word shrinks enough to stay on one line, and that line keeps its
        // full height. At .3 it has to break. The label without wrapping shrinks as a whole, so it
        // loses height too.
        Assert.Equal(line.Y, whole.Height);
        Assert.True(broken.Height > line.Y);
        Assert.True(free.Width <= free.MaxWidth && free.Height < line.Y);
    }

    /// <summary>
    /// The last case mixes emoji that take two chars each, Japanese, and half of a surrogate pair,
    /// which is not a valid character by itself.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("\n\n")]
    [InlineData("   ")]
    [InlineData("Donaudampfschifffahrtsgesellschaft")]
    [InlineData("\U0001F407\U0001F407\U0001F407\U0001F407\U0001F407\U0001F407 日本 \uD83D")]
    public void Any_text_can_be_drawn_at_any_width(string text)
    {
        using var host = new Host(() =>
        {
            // Widths of 0 and 1 leave no room for a letter, so wrapping must come to an end even
            // when nothing fits.
            foreach (float width in new[] { 0, 1, 30, 200f })
            {
                var wrapped = new Label(text)
                {
                    Width = width,
                    Height = 20,
                    Wrap = true,
                };
                App.Root.Add(wrapped, new Label(text) { Width = width });
            }
        });
        host.Step();
        host.TakeScreenshot().Dispose();
        Assert.Empty(host.Errors);
    }

    [Theory]
    [InlineData("MMMMMMMMMM", "10 11")]
    [InlineData("\u05de\u05de\u05de\u05de\u05de\u05de\u05de\u05de\u05de\u05de", "01 11")]
    public void Text_shown_letter_by_letter_appears_in_reading_order(string text, string seen)
    {
        using var host = new Host();
        // The label has already drawn another text, half revealed, so the new text must not take
        // over that state.
        var label = App.Root.Add(new Label("the text before", new(60)) { RevealedShare = .5f });
        host.Step().TakeScreenshot().Dispose();
        label.Text = text;
        label.ShowLetters(.1f);
        host.Step();
        // At .1 seconds a letter, ten letters take one second. The first look comes after about
        // three letters, which fill only the quarter where reading starts: the left one for Latin,
        // the right one for Hebrew. The second look comes .8 seconds after the first, when all
        // letters are out, so the two calls must stay in this order.
        string early = Ends(.3f),
            late = Ends(.8f);
        Assert.Equal(seen, $"{early} {late}");
        Assert.Empty(host.Errors);

        // Two digits: 1 if any text is visible in the leftmost quarter of the label, and the same for the rightmost quarter.
        string Ends(float after)
        {
            host.Step(after);
            using var picture = SKBitmap.FromImage(host.TakeScreenshot(1080, 1920));
            int quarter = (int)label.Width / 4;
            // The picture has one pixel per unit and the label is centred on column 540, so its
            // first quarter starts two quarters to the left of that and its last one a quarter to
            // the right.
            return $"{(HasText(540 - 2 * quarter) ? 1 : 0)}{(HasText(540 + quarter) ? 1 : 0)}";

            // Searches rows 920 to 999, around the middle row 960. Red above 100 counts as text,
            // so faint edges do not.
            bool HasText(int left) => Enumerable.Range(left, quarter).Any(x => Enumerable.Range(920, 80).Any(y => picture.GetPixel(x, y).Red > 100));
        }
    }

    [Fact]
    public void A_letter_that_no_font_has_does_not_hide_other_letters_of_its_alphabet()
    {
        // Two Armenian letters. The rare one came to Unicode late, so most systems have a font only for the common one.
        const string Rare = "\u0560",
            Common = "\u0531";
        // Both sides take the width of the common letter. On the right the rare letter is measured
        // first, so a failed search for it would show here if it spoiled the search for the common
        // one.
        Assert.Equal(Widths(Common)[^1], Widths(Rare, Common)[^1]);

        // Measures the texts in a run of their own, because each run opens the fonts anew.
        static float[] Widths(params string[] texts)
        {
            using var host = new Host();
            return [.. texts.Select(static text => new Label(text).PreferredSize.X)];
        }
    }

    // The snowman is in fonts for text, in emoji fonts or in both, depending on the system. U+FE0F asks for the coloured one.
    [Fact]
    public void A_symbol_that_only_one_kind_of_font_has_is_shown_whichever_kind_is_asked_for()
    {
        using var host = new Host();
        // U+0378 is not assigned to any character, so this is the width of the sign that stands
        // for a missing letter.
        float box = Width("\u0378");
        // The two forms must agree: both are missing if no font has the snowman, and neither is if
        // one font has it.
        Assert.Equal(Width("\u2603") == box, Width("\u2603\ufe0f") == box);

        static float Width(string text) => new Label(text).PreferredSize.X;
    }

    [Fact]
    public void Text_that_just_fits_its_label_is_shown_to_its_end()
    {
        using var host = new Host();
        var label = App.Root.Add(new Label("a text of several lines") { Width = 200, Wrap = true });
        byte[] whole = Draw();
        // Read before the label is destroyed. The second label is only 2 units higher than the
        // text needs, and has to give the same picture to the last pixel.
        float height = label.Height;
        label.Destroy();
        App.Root.Add(
            new Label("a text of several lines")
            {
                Width = 200,
                Height = height + 2,
                Wrap = true,
            }
        );
        Assert.Equal(whole, Draw());

        byte[] Draw()
        {
            using var picture = SKBitmap.FromImage(host.Step().TakeScreenshot());
            return picture.Bytes;
        }
    }

    [Fact]
    public void Text_that_is_far_too_long_for_its_label_stays_within_the_label()
    {
        string wall = string.Concat(Enumerable.Repeat("wall of words ", 100));
        using var host = new Host();
        var label = new Label(wall)
        {
            Width = 400,
            Height = 100,
            Wrap = true,
        };
        App.Root.Add(label);
        using var picture = host.TakeScreenshot(108, 192);
        using var pixels = picture.PeekPixels();
        var inked = Enumerable.Range(0, 192).Where(y => Enumerable.Range(0, 108).Any(x => pixels.GetPixelColor(x, y).Red > 0)).ToList();
        // The picture is a tenth of the canvas, so a label 100 units high covers about rows 91 to
        // 101 around the middle row 96. Text must begin near the top and end near the bottom,
        // without leaving that band.
        Assert.InRange(inked[0], 91, 93);
        Assert.InRange(inked[^1], 98, 101);
    }
}

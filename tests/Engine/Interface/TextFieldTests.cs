/*
 * Checks how a text field responds to keys, typing, the clipboard, dragging and loss of focus.
 * Each test creates a Host first, lets Field() add a field to App.Root and tap it so that it
 * receives input, then sends input through the host and compares the text or the events heard.
 */
namespace Hopreel.Tests.Engine.Interface;

public class TextFieldTests
{
    static TextField Field(Host host, int maxLength = 100, bool isSecret = false)
    {
        var field = new TextField("none", new TextStyle())
        {
            Width = 500,
            Height = 90,
            Name = "Field",
            MaxLength = maxLength,
            IsSecret = isSecret,
        };
        App.Root.Add(field);
        host.Step().Tap("Field");
        return field;
    }

    /// <summary>
    /// Left from the end of "abc" puts the caret before c, so Backspace removes b. An emoji, an
    /// accented letter or a joined family spans several chars, yet one Backspace removes it whole.
    /// In Hebrew, Right moves towards the start of the string, so Backspace takes the third letter.
    /// </summary>
    [Theory]
    [InlineData("abc", new[] { Key.Left, Key.Backspace }, "ac")]
    [InlineData("abc", new[] { Key.Home, Key.Delete, Key.End, Key.Delete }, "bc")]
    [InlineData("a\U0001F955b", new[] { Key.Left, Key.Backspace }, "ab")]
    [InlineData("e\u0301\U0001F469\u200D\U0001F467", new[] { Key.Backspace, Key.Backspace }, "")]
    [InlineData("שלום", new[] { Key.Right, Key.Backspace }, "שלם")]
    [InlineData("abcשלום", new[] { Key.Home, Key.Right, Key.Right, Key.Right, Key.Backspace }, "abשלום")]
    [InlineData("abc", new[] { Key.SelectAll, Key.Copy, Key.Right, Key.Paste }, "abcabc")]
    [InlineData("abc", new[] { Key.SelectAll, Key.Cut, Key.Paste, Key.Paste }, "abcabc")]
    public void Keys_edit_the_text_at_the_caret(string typed, Key[] keys, string expected)
    {
        using var host = new Host();
        var field = Field(host);
        host.Type(typed);
        foreach (var key in keys)
            host.Press(key);
        Assert.Equal(expected, field.Text);
    }

    [Fact]
    public void A_secret_text_can_be_edited_but_neither_read_nor_copied()
    {
        using var host = new Host();
        var field = Field(host, isSecret: true);
        host.Type("ill");
        float narrow = ((ITypingTarget)field).Caret.Top.X;
        // These letters are much wider than "ill", so the caret would move if its position gave
        // away the real text.
        host.Press(Key.SelectAll).Type("WOW");
        Assert.Equal(narrow, ((ITypingTarget)field).Caret.Top.X);
        App.Clipboard.Text = "s";
        // Copy and Cut must change neither clipboard nor text. End drops the selection, so that
        // Paste appends the "s" instead of replacing everything.
        host.Press(Key.SelectAll).Press(Key.Copy).Press(Key.Cut).Press(Key.End).Press(Key.Paste);
        Assert.Equal("WOWs", field.Text);
    }

    [Fact]
    public void Backspace_repeats_while_held_but_Enter_submits_only_once()
    {
        using var host = new Host();
        var field = Field(host);
        int submitted = 0;
        field.Submitted += _ => submitted++;
        host.Type("carrot");
        // Three Backspaces turn "carrot" into "car", while only the first Enter, the one not held,
        // counts.
        foreach (bool isHeld in (bool[])[false, true, true])
        {
            App.Keyboard.Press(Key.Backspace, isHeld);
            App.Keyboard.Press(Key.Enter, isHeld);
        }
        host.Step();
        Assert.Equal(("car", 1), (field.Text, submitted));
    }

    [Fact]
    public void Typed_and_pasted_text_goes_through_the_same_check_and_length_limit()
    {
        using var host = new Host();
        var field = Field(host, maxLength: 5);
        field.ValidateCharacter = (text, at, next) =>
            char.IsDigit(next) ? null
            : at == 0 ? char.ToUpper(next)
            : next;
        host.Type("a1b");
        // The digit and the line break are dropped, and c and d fit. The emoji needs two chars
        // where one is left, so pasting stops there and does not go on to e.
        App.Clipboard.Text = "2c\nd\U0001F955ef";
        host.Press(Key.Paste);
        Assert.Equal("Abcd", field.Text);
        host.Type("efg");
        Assert.Equal("Abcde", field.Text);
        // Typing over selected text works in a full field too.
        host.Press(Key.SelectAll).Type("xyz");
        Assert.Equal("Xyz", field.Text);
        // Text set from code is cut to the limit but not checked, so the digits stay.
        field.Text = "123456";
        Assert.Equal("12345", field.Text);
        field.Text = "";
        host.Type("a");
        Assert.Equal("A", field.Text);
    }

    [Fact]
    public void A_field_for_digits_rejects_emoji()
    {
        using var host = new Host();
        var field = Field(host);
        field.ValidateCharacter = (_, _, next) => char.IsDigit(next) ? next : null;
        // The check sees single chars, so both halves of the emoji have to be rejected.
        host.Type("1\U0001F9552");
        Assert.Equal("12", field.Text);
    }

    [Fact]
    public void A_text_field_reports_changes_Enter_and_loss_of_focus_and_then_ignores_typing()
    {
        using var host = new Host();
        var field = Field(host);
        var heard = new List<string>();
        field.Changed += text => heard.Add($"changed {text}");
        field.Submitted += text => heard.Add($"submitted {text}");
        field.EditingEnded += text => heard.Add($"ended {text}");
        host.Type("hi").Press(Key.Enter);
        // A window that is closing is not interactable.
        field.Interactable = false;
        host.Type("x").Press(Key.Enter);
        field.Interactable = true;
        // The tap lands outside the field, which is 90 high, so the last "x" has no target.
        host.TapAt(new(0, 500)).Type("x");
        Assert.Equal(["changed hi", "submitted hi", "ended hi"], heard);
    }

    [Fact]
    public void A_drag_selects_and_typing_replaces_the_selection()
    {
        using var host = new Host();
        var field = Field(host);
        // The drag runs backwards and ends just inside the left edge at -250.
        host.Type("carrot").Drag(new(200, 0), new(-249, 0));
        Assert.Equal("carrot", field.SelectedText);
        host.Type("x");
        Assert.Equal("x", field.Text);
    }
}

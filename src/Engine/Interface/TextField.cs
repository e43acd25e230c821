using System.Text;
using SkiaSharp;

namespace Hopreel.Engine.Interface;

/// <summary>One line of text that the player writes. A tap begins it, a tap elsewhere ends it, a drag selects.</summary>
public class TextField : Image, IPressable, IDraggable, ITypingTarget
{
    const double DoubleTap = .35;

    readonly SceneObject window;
    readonly Label line, hint;
    readonly Caret caret;
    string text = "";
    int from, to;
    double tappedAt = double.NegativeInfinity;

    /// <param name="picture">What lies behind the text.</param>
    /// <param name="margin">Room between the picture's edges and the text.</param>
    public TextField(string picture, TextStyle style, float margin = 30) : base(picture)
    {
        Touchable = true;
        // Reaches beyond the letters, so that outlines and the caret at the start are whole.
        window = Add(new SceneObject("Writing") { Anchor = Anchor.Fill, Width = 16 - 2 * margin, ClipRadius = 0 });
        window.Add(caret = new Caret(style) { Anchor = Anchor.Left, Pivot = new(0, .5f), X = 8, Width = 0 });
        hint = caret.Add(new Label("", style) { Anchor = Anchor.Left, Pivot = new(0, .5f), Opacity = .45f });
        line = caret.Add(new Label("", style) { Anchor = Anchor.Left, Pivot = new(0, .5f) });
    }

    /// <summary>Raised by typing and by code alike.</summary>
    public event Action<string>? Changed;

    /// <summary>Enter was pressed.</summary>
    public event Action<string>? Submitted;

    /// <summary>The player turned to something else.</summary>
    public event Action<string>? Ended;

    public string Text
    {
        get => text;
        set
        {
            value = Cut(value);
            if (value == text) return;
            text = value;
            from = to = Math.Min(to, text.Length);
            Show();
            Changed.Raise(text);
        }
    }

    /// <summary>Shown while nothing is written.</summary>
    public string Placeholder
    {
        get => hint.Text;
        set => hint.Text = value;
    }

    /// <summary>How many characters it takes.</summary>
    public int MaxLength { get; set; } = 500;

    /// <summary>
    /// Looks at each typed character: given the text, the place and the character, it returns what to write there, or null for nothing.
    /// An emoji comes as two characters, neither of them a letter or a digit.
    /// </summary>
    public Func<string, int, char, char?>? Check { get; set; }

    public bool IsFocused => App.Keyboard.Focus == this;

    public (int From, int To) Selection => (Math.Min(from, to), Math.Max(from, to));

    public string SelectedText => text[Selection.From..Selection.To];

    /// <summary>Begins writing, at the end of the text.</summary>
    public void Focus()
    {
        if (!IsFocused)
        {
            (App.Keyboard.Focus as TextField)?.EndWriting();
            App.Keyboard.Focus = this;
            App.Touches.Began += EndElsewhere;
        }
        Select(text.Length, text.Length);
    }

    public void EndWriting()
    {
        if (!IsFocused) return;
        App.Keyboard.Focus = null;
        App.Touches.Began -= EndElsewhere;
        Select(0, 0);
        Ended.Raise(text);
    }

    public void Select(int from, int to)
    {
        this.from = Math.Clamp(from, 0, text.Length);
        this.to = Math.Clamp(to, 0, text.Length);
        Show();
    }

    void ITypingTarget.Type(string typed) => Write(typed);

    void ITypingTarget.Press(Key key)
    {
        bool selects = from != to;
        switch (key)
        {
            case Key.Enter: Submitted.Raise(text); break;
            case Key.Backspace: Replace(selects ? Selection : (Beside(to, -1), to), ""); break;
            case Key.Delete: Replace(selects ? Selection : (to, Beside(to, 1)), ""); break;
            case Key.Left: GoTo(selects ? Selection.From : Beside(to, -1)); break;
            case Key.Right: GoTo(selects ? Selection.To : Beside(to, 1)); break;
            case Key.Home: GoTo(0); break;
            case Key.End: GoTo(text.Length); break;
            case Key.SelectAll: Select(0, text.Length); break;
            case Key.Paste: Write(App.Clipboard.Text); break;
            case Key.Copy or Key.Cut when selects:
                App.Clipboard.Text = SelectedText;
                if (key == Key.Cut) Replace(Selection, "");
                break;
        }
    }

    void IPressable.Press(Touch touch) { }

    void IPressable.Release(Touch touch) { }

    void IPressable.Click(Touch touch)
    {
        bool again = IsFocused && App.Clock.RealNow - tappedAt < DoubleTap;
        tappedAt = App.Clock.RealNow;
        if (!IsFocused) Focus();
        if (again) Select(0, text.Length);
        else GoTo(IndexAt(touch));
    }

    bool IDraggable.WantsDrag(Touch touch) => IsFocused;

    void IDraggable.DragStart(Touch touch)
    {
        GoTo(IndexAt(touch));
        from = to;
    }

    void IDraggable.Drag(Touch touch) => Select(from, IndexAt(touch));

    void IDraggable.DragEnd(Touch touch) { }

    protected override void OnDisable() => EndWriting();

    void EndElsewhere(Touch touch)
    {
        if (!Contains(touch.Position)) EndWriting();
    }

    void GoTo(int index) => Select(index, index);

    // Some characters are two units long; the caret never stands within one.
    int Beside(int index, int step)
    {
        index += step;
        if (index > 0 && index < text.Length && char.IsLowSurrogate(text[index])) index += step;
        return Math.Clamp(index, 0, text.Length);
    }

    void Write(string typed)
    {
        var selection = Selection;
        var rest = text.Remove(selection.From, selection.To - selection.From);
        var written = new StringBuilder();
        foreach (var rune in typed.EnumerateRunes())
        {
            if (Rune.IsControl(rune)) continue;
            var next = rune.ToString();
            if (Check != null)
            {
                string before = rest.Insert(selection.From, written.ToString());
                next = string.Concat(next.Select(unit => Check(before, selection.From + written.Length, unit)));
                if (next.Length < rune.Utf16SequenceLength) continue;
            }
            if (rest.Length + written.Length + next.Length > MaxLength) break;
            written.Append(next);
        }
        if (written.Length > 0) Replace(selection, written.ToString());
    }

    void Replace((int From, int To) part, string with)
    {
        string before = text;
        text = text[..part.From] + with + text[part.To..];
        GoTo(part.From + with.Length);
        if (text != before) Changed.Raise(text);
    }

    string Cut(string whole)
    {
        if (whole.Length <= MaxLength) return whole;
        return whole[..(char.IsLowSurrogate(whole[MaxLength]) ? MaxLength - 1 : MaxLength)];
    }

    void Show()
    {
        line.Text = text;
        hint.Active = text.Length == 0;
        caret.Set(text, from, to, IsFocused);
        // The line moves so that the caret stays in view.
        float room = window.Size.X - 16, end = caret.At(text, text.Length), at = caret.At(text, to), x = caret.X - 8;
        x = Math.Clamp(x, -at, room - at);
        caret.X = 8 + Math.Clamp(x, Math.Min(0, room - end), 0);
    }

    int IndexAt(Touch touch)
    {
        float x = caret.FromCanvas(touch.Position).X;
        int best = 0;
        for (int i = 1; i <= text.Length; i++)
        {
            if (i < text.Length && char.IsLowSurrogate(text[i])) continue;
            if (MathF.Abs(caret.At(text, i) - x) < MathF.Abs(caret.At(text, best) - x)) best = i;
        }
        return best;
    }

    /// <summary>The line's start, with the selection behind the letters and the caret in front.</summary>
    sealed class Caret(TextStyle style) : SceneObject
    {
        static readonly SKColor chosen = new(0x5a, 0xa9, 0xf0, 0x80);

        float from, to;
        bool shows;
        double movedAt;

        public float At(string text, int index) => index == 0 ? 0 : Fonts.Get(style.Weight).Shape(text[..index], style.Size).Width;

        public void Set(string text, int from, int to, bool shows)
        {
            (this.from, this.to, this.shows) = (At(text, from), At(text, to), shows);
            movedAt = App.Clock.RealNow;
        }

        protected override void Draw(Painter painter)
        {
            if (from == to) return;
            float half = style.Size * .62f;
            painter.Canvas.DrawRect(new(Math.Min(from, to), -half, Math.Max(from, to), half), painter.Fill(chosen));
        }

        protected override void DrawAbove(Painter painter)
        {
            if (!shows || (App.Clock.RealNow - movedAt) % 1 > .55) return;
            float half = style.Size * .6f;
            painter.Canvas.DrawRect(new(to - 2, -half, to + 2, half), painter.Fill(style.Colour));
        }
    }
}

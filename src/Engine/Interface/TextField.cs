using System.Globalization;
using System.Text;
using SkiaSharp;

namespace Hopreel.Engine.Interface;

/// <summary>An input field for a single line of text. A tap gives it the focus, a tap elsewhere takes the focus away, and a drag selects text.</summary>
public class TextField : Image, IPressable, IDraggable, ITypingTarget
{
    const double DoubleTapSeconds = .35;

    /// <summary>How far outlines and the caret may extend beyond the text on each side, in canvas units.</summary>
    const float Overhang = 8;

    readonly SceneObject textArea;
    readonly Label hint;
    readonly Line line;
    string text = "";

    // The ends of the selection. The caret is at the second one. Both are the same while nothing is selected.
    int from,
        to;

    double tappedAt = double.NegativeInfinity;

    /// <param name="picture">The picture behind the text.</param>
    /// <param name="margin">Space between the picture's edges and the text.</param>
    public TextField(string picture, TextStyle style, float margin = 30)
        : base(picture)
    {
        Touchable = true;
        // Clips the text, with some space to spare on both sides. Otherwise outlines and the caret at the start would be cut off.
        textArea = new SceneObject("Writing")
        {
            Anchor = Anchor.Fill,
            Width = 2 * Overhang - 2 * margin,
            ClipRadius = 0,
        };
        Add(textArea);
        line = new Line(style)
        {
            Anchor = Anchor.Left,
            Pivot = new(0, .5f),
            X = Overhang,
            Width = 0,
        };
        textArea.Add(line);
        hint = new Label("", style)
        {
            Anchor = Anchor.Left,
            Pivot = new(0, .5f),
            Opacity = .45f,
        };
        line.Add(hint);
    }

    /// <summary>Raised when the text has changed, whether by typing or by code.</summary>
    public event Action<string>? Changed;

    /// <summary>Raised when Enter is pressed.</summary>
    public event Action<string>? Submitted;

    /// <summary>Raised when the field has lost the focus.</summary>
    public event Action<string>? EditingEnded;

    public string Text
    {
        get => text;
        set
        {
            value = Truncate(value);
            if (value == text)
                return;
            text = value;
            from = to = Math.Min(to, text.Length);
            Show();
            Changed.Raise(text);
        }
    }

    /// <summary>Shown while the text is empty.</summary>
    public string Placeholder
    {
        get => hint.Text;
        set => hint.Text = value;
    }

    /// <summary>The largest number of characters. An emoji counts as two or more.</summary>
    public int MaxLength { get; set; } = 500;

    /// <summary>Whether the field shows dots in place of the text, which cannot be copied from it.</summary>
    public bool IsSecret { get; init; }

    /// <summary>
    /// Called for each typed or pasted character with the text, the position and the character. Returns the character to insert, or null to reject it.
    /// An emoji comes as two characters (surrogates), neither of them a letter or a digit.
    /// </summary>
    public Func<string, int, char, char?>? ValidateCharacter { get; set; }

    /// <summary>Extracts from pasted text the part that belongs here, such as a code from an invitation. Called before the text is shortened.</summary>
    public Func<string, string> ExtractFromPaste { get; set; } = static pasted => pasted;

    public bool IsFocused => App.Keyboard.Focus == this;

    public (int From, int To) Selection => (Math.Min(from, to), Math.Max(from, to));

    public string SelectedText => text[Selection.From..Selection.To];

    /// <summary>Gives the field the focus, with the caret at the end of the text.</summary>
    public void Focus()
    {
        if (!IsRunning)
            return;
        if (!IsFocused)
        {
            (App.Keyboard.Focus as TextField)?.EndEditing();
            App.Keyboard.Focus = this;
            App.Touches.Began += EndIfOutside;
        }
        Select(text.Length, text.Length);
    }

    public void EndEditing()
    {
        if (!IsFocused)
            return;
        App.Keyboard.Focus = null;
        App.Touches.Began -= EndIfOutside;
        Select(0, 0);
        EditingEnded.Raise(text);
    }

    public void Select(int from, int to)
    {
        this.from = Math.Clamp(from, 0, text.Length);
        this.to = Math.Clamp(to, 0, text.Length);
        Show();
    }

    (Vector2 Top, Vector2 Bottom) ITypingTarget.Caret => line.Caret;

    void ITypingTarget.Type(string typed) => InsertTyped(typed);

    void ITypingTarget.Press(Key key)
    {
        bool selects = from != to;
        switch (key)
        {
            case Key.Enter:
                Submitted.Raise(text);
                break;
            case Key.Tab:
                FocusNext();
                break;
            case Key.Backspace:
                Replace(selects ? Selection : (Before(to), to), "");
                break;
            case Key.Delete:
                Replace(selects ? Selection : (to, After(to)), "");
                break;
            case Key.Left:
                GoTo(selects ? Selection.From : LeftOf(line.CaretAt(to)));
                break;
            case Key.Right:
                GoTo(selects ? Selection.To : RightOf(line.CaretAt(to)));
                break;
            case Key.Home:
                GoTo(0);
                break;
            case Key.End:
                GoTo(text.Length);
                break;
            case Key.SelectAll:
                Select(0, text.Length);
                break;
            case Key.Paste:
                InsertTyped(ExtractFromPaste(App.Clipboard.Text));
                break;
            case Key.Copy or Key.Cut when selects && !IsSecret:
                App.Clipboard.Text = SelectedText;
                if (key == Key.Cut)
                    Replace(Selection, "");
                break;
        }
    }

    void IPressable.Press(Touch touch) { }

    void IPressable.Release(Touch touch) { }

    void IPressable.Click(Touch touch)
    {
        bool again = IsFocused && App.Clock.RealNow - tappedAt < DoubleTapSeconds;
        tappedAt = App.Clock.RealNow;
        if (!IsFocused)
            Focus();
        if (again)
            Select(0, text.Length);
        else
            GoTo(IndexAt(touch.Position));
    }

    bool IDraggable.WantsDrag(Touch touch) => IsFocused;

    void IDraggable.DragStart(Touch touch)
    {
        GoTo(IndexAt(touch.Start));
        ((IDraggable)this).Drag(touch);
    }

    void IDraggable.Drag(Touch touch) => Select(from, IndexAt(touch.Position));

    void IDraggable.DragEnd(Touch touch) { }

    protected override void OnDisable() => EndEditing();

    void EndIfOutside(Touch touch)
    {
        if (!Contains(touch.Position))
            EndEditing();
    }

    // Moves the focus to the next field under the same parent; after the last one, to the first.
    void FocusNext()
    {
        var fields = Parent!.GetAllInChildren<TextField>();
        fields[(fields.IndexOf(this) + 1) % fields.Count].Focus();
    }

    void GoTo(int index) => Select(index, index);

    // The indices at which the caret may stand. Leaves out those within an emoji and those between a letter and its accent.
    IEnumerable<int> CaretStops => StringInfo.ParseCombiningCharacters(text).Append(text.Length);

    int Before(int index) => CaretStops.LastOrDefault(stop => stop < index);

    int After(int index) => CaretStops.FirstOrDefault(stop => stop > index, text.Length);

    // Returns the next index for the caret to the left on the screen, also in text that runs from right to left.
    int LeftOf(float x) => CaretStops.Where(stop => line.CaretAt(stop) < x).DefaultIfEmpty(to).MaxBy(line.CaretAt);

    // Returns the next index for the caret to the right on the screen, also in text that runs from right to left.
    int RightOf(float x) => CaretStops.Where(stop => line.CaretAt(stop) > x).DefaultIfEmpty(to).MinBy(line.CaretAt);

    void InsertTyped(string typed)
    {
        var selection = Selection;
        var rest = text.Remove(selection.From, selection.To - selection.From);
        var written = new StringBuilder();
        foreach (var rune in typed.EnumerateRunes())
        {
            if (Rune.IsControl(rune))
                continue;
            var next = rune.ToString();
            if (ValidateCharacter != null)
            {
                string before = rest.Insert(selection.From, written.ToString());
                next = string.Concat(next.Select(unit => ValidateCharacter(before, selection.From + written.Length, unit)));
                if (next.Length < rune.Utf16SequenceLength)
                    continue;
            }
            if (rest.Length + written.Length + next.Length > MaxLength)
                break;
            written.Append(next);
        }
        if (written.Length > 0)
            Replace(selection, written.ToString());
    }

    void Replace((int From, int To) part, string with)
    {
        string before = text;
        text = text[..part.From] + with + text[part.To..];
        GoTo(part.From + with.Length);
        if (text != before)
            Changed.Raise(text);
    }

    string Truncate(string whole)
    {
        if (whole.Length <= MaxLength)
            return whole;
        return whole[..(char.IsLowSurrogate(whole[MaxLength]) ? MaxLength - 1 : MaxLength)];
    }

    void Show()
    {
        hint.Active = text.Length == 0;
        line.Set(IsSecret ? new('•', text.Length) : text, from, to, IsFocused);
        // Scrolls the line so that the caret stays visible.
        float room = Math.Max(0, textArea.Size.X - 2 * Overhang),
            x = Math.Clamp(line.X - Overhang, -line.CaretAt(to), room - line.CaretAt(to));
        line.X = Overhang + Math.Clamp(x, Math.Min(0, room - line.Length), 0);
    }

    int IndexAt(Vector2 point)
    {
        float x = line.FromCanvas(point).X;
        return CaretStops.MinBy(index => MathF.Abs(line.CaretAt(index) - x));
    }

    /// <summary>Draws the text, with the selection behind it and the caret in front.</summary>
    sealed class Line(TextStyle style) : SceneObject
    {
        static readonly SKColor chosen = new(0x5a, 0xa9, 0xf0, 0x80);

        readonly TextBlock letters = new();
        int from,
            to;
        bool showsCaret;
        double movedAt;

        public float Length => letters.Size.X;

        public (Vector2 Top, Vector2 Bottom) Caret => (ToCanvas(new(CaretAt(to), HalfHeight)), ToCanvas(new(CaretAt(to), -HalfHeight)));

        // Half the height of the caret and of the selection.
        float HalfHeight => style.Size * .62f;

        public float CaretAt(int index) => letters.CaretAt(index);

        public void Set(string text, int from, int to, bool showsCaret)
        {
            letters.Set([new(text)], style);
            letters.BreakLines(float.PositiveInfinity, lineSpacing: 1, align: 0);
            (this.from, this.to, this.showsCaret, movedAt) = (from, to, showsCaret, App.Clock.RealNow);
        }

        protected override void OnDestroy() => letters.Dispose();

        protected override void Draw(Painter painter)
        {
            float half = HalfHeight,
                top = letters.Size.Y / 2;
            foreach (var part in letters.SelectedRanges(Math.Min(from, to), Math.Max(from, to)))
                painter.Canvas.DrawRect(new(Math.Min(part.From, part.To), -half, Math.Max(part.From, part.To), half), painter.Fill(chosen));
            painter.Canvas.Translate(0, -top);
            letters.Draw(painter, SKColors.White);
            painter.Canvas.Translate(0, top);
            if (!showsCaret || (App.Clock.RealNow - movedAt) % 1 > .55)
                return;
            float caret = letters.CaretAt(to);
            painter.Canvas.DrawRect(new(caret - 2, -half, caret + 2, half), painter.Fill(style.Colour));
        }
    }
}

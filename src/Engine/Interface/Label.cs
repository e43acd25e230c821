using SkiaSharp;

namespace Hopreel.Engine.Interface;

/// <summary>
/// Shows text. A label is as large as its text until it is given a size. Then text that does not fit is drawn smaller and, with <see cref="Wrap"/>,
/// broken into lines. Wrapped text that is still too long ends with an ellipsis.
/// </summary>
public class Label : SceneObject, ILayout
{
    const float MinFitScale = .5f,
        FitStep = .94f;
    const int BalanceSteps = 5;

    readonly TextBlock block = new();
    TextSpan[] spans = [];
    string text = "";
    TextStyle style;
    bool wrap,
        isSet;
    float lineSpacing = 1,
        fitScale = 1,
        maxWidth = float.PositiveInfinity;
    Anchor align = Anchor.Centre;
    Vector2 autoSize,
        setFor;

    // Counts how often the text was set or broken into lines, to tell when the label looks different.
    int textVersion;

    public Label(string text = "", TextStyle? style = null)
        : base(null)
    {
        this.style = style ?? new();
        Text = text;
        (Width, Height) = (0, 0);
    }

    public string Text
    {
        get => text;
        set => SetSpans(new TextSpan(value));
    }

    /// <summary>
    /// Sets a text with the tags &lt;color=#ff9d14&gt;, &lt;b&gt; and &lt;size=30&gt;, each of which applies up to its closing tag. Tags in inserted values
    /// are shown as text, so players' names and messages are safe: <c>Rich = $"&lt;b&gt;{name}&lt;/b&gt; joined"</c>.
    /// </summary>
    public FormattableString Rich
    {
        set => SetSpans(TextSpan.SplitAtTags(value));
    }

    public TextStyle Style
    {
        get => style;
        set => Change(ref style, value);
    }

    /// <summary>The colour by which the letters' colours are multiplied. White changes nothing.</summary>
    public SKColor Tint { get; set; } = SKColors.White;

    /// <summary>How much of the text has appeared, letter by letter: 0 to 1.</summary>
    public float RevealedShare { get; set; } = 1;

    /// <summary>Whether lines break at the label's width.</summary>
    public bool Wrap
    {
        get => wrap;
        set => Change(ref wrap, value);
    }

    /// <summary>The width at which lines break if the label's own width has not been set.</summary>
    public float MaxWidth
    {
        get => maxWidth;
        set => Change(ref maxWidth, value);
    }

    /// <summary>The distance between lines, in multiples of the font's usual distance.</summary>
    public float LineSpacing
    {
        get => lineSpacing;
        set => Change(ref lineSpacing, value);
    }

    /// <summary>Where the text is placed in the label's rectangle.</summary>
    public Anchor Align
    {
        get => align;
        set => Change(ref align, value);
    }

    /// <summary>The size of the text before it is made smaller to fit the label. With <see cref="Wrap"/>, the size with the current line breaks.</summary>
    public Vector2 PreferredSize
    {
        get
        {
            UpdateLines();
            return block.Size;
        }
    }

    // Whether the label is as wide as its text, because no other width has been set.
    bool HasAutoWidth => Anchor.Min.X == Anchor.Max.X && Width == autoSize.X;

    bool HasAutoHeight => Anchor.Min.Y == Anchor.Max.Y && Height == autoSize.Y;

    public override void RequestLayout()
    {
        App.RequestLayout(this);
        if (HasAutoWidth || HasAutoHeight)
            Parent?.RequestLayout();
    }

    void ILayout.Arrange()
    {
        if (IsDestroyed)
            return;
        bool width = HasAutoWidth,
            height = HasAutoHeight;
        if (!width && !height)
            return;
        UpdateLines();
        autoSize = width ? block.Size * fitScale : block.Size;
        if (width)
            Width = autoSize.X;
        if (height)
            Height = autoSize.Y;
        setFor = Size;
    }

    protected override void Draw(Painter painter)
    {
        if (text.Length == 0)
            return;
        UpdateLines();
        painter.DrawCached(this, HashCode.Combine(textVersion, Size, Pivot, Tint, RevealedShare), static (label, painter) => label.DrawText(painter));
    }

    void DrawText(Painter painter)
    {
        var bounds = Bounds;
        var free = new Vector2(bounds.Width, bounds.Height) - block.Size * fitScale;
        painter.Canvas.Save();
        painter.Canvas.Translate(bounds.Left + free.X * align.Min.X, bounds.Top + free.Y * (1 - align.Min.Y));
        if (fitScale != 1)
            painter.Canvas.Scale(fitScale);
        block.Draw(painter, Tint, RevealedShare);
        painter.Canvas.Restore();
    }

    protected override void OnDestroy() => block.Dispose();

    void Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        isSet = false;
        RequestLayout();
    }

    void SetSpans(params ReadOnlySpan<TextSpan> read)
    {
        if (read.SequenceEqual(spans))
            return;
        spans = read.ToArray();
        text = string.Concat(spans.Select(static span => span.Text));
        isSet = false;
        RequestLayout();
    }

    void UpdateLines()
    {
        var size = Size;
        if (isSet && size == setFor)
            return;
        (isSet, setFor) = (true, size);
        textVersion++;
        block.Set(spans, style);
        float width =
            HasAutoWidth ? maxWidth
            : wrap ? size.X
            : float.PositiveInfinity;
        // Makes the text smaller if a long word would not fit on a line, because small text is easier to read than a broken word.
        fitScale = width * .999f / block.LongestWordWidth is >= MinFitScale and < 1 and var unbroken ? unbroken : 1;
        BreakAt(width / fitScale);
        if (!HasAutoWidth)
        {
            if (!wrap && block.Size.X > size.X)
                fitScale = size.X / block.Size.X;
            // Makes the text smaller in steps until all lines fit. The right size cannot be calculated, because smaller text also breaks elsewhere.
            while (wrap && !HasAutoHeight && block.Size.Y * fitScale > size.Y && fitScale > MinFitScale)
            {
                fitScale *= FitStep;
                BreakAt(size.X / fitScale);
            }
        }
        bool isCut = wrap && !HasAutoHeight && block.CutTo(size / fitScale);
        if (!isCut && float.IsFinite(width))
            Balance(width / fitScale);
    }

    void BreakAt(float width) => block.BreakLines(width, lineSpacing, align.Min.X);

    // Makes the lines as narrow as possible without adding another line, so that no word is left alone on the last line.
    void Balance(float width)
    {
        float height = block.Size.Y,
            narrowest = Math.Min(Math.Max(width / 2, block.LongestWordWidth), width);
        if (height < 2 * style.Size)
            return;
        for (int i = 0; i < BalanceSteps; i++)
        {
            float tried = (narrowest + width) / 2;
            BreakAt(tried);
            if (block.Size.Y > height || block.Size.X > tried)
                narrowest = tried;
            else
                width = tried;
        }
        BreakAt(width);
    }
}

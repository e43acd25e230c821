using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>Text set in lines, ready to be drawn again and again.</summary>
sealed class TextBlock : IDisposable
{
    // Of the font's size: what a line takes, the baseline's distance from its top, and the height of capitals.
    const float LineHeight = 1.172f, Baseline = .928f, Capitals = .711f;

    // Makes the outlined letters a little rounder and plumper.
    const float Plumpness = .03f;

    // What goes on for longer without a space is set in pieces, or a wall of letters would stop the game.
    const int LongestWord = 60;

    readonly List<Word> words = [];
    readonly List<float> lines = [];
    readonly List<(SKTextBlob Letters, SKColor? Colour)> parts = [];
    SKTextBlob? whole;
    SKShader? gradient;

    /// <summary>Glyphs that stay together, with their places relative to the line's start.</summary>
    readonly record struct Word(Fonts.Face Face, float Size, SKColor? Colour, int Line, float X, uint[] Glyphs, SKPoint[] Places);

    public Vector2 Size { get; private set; }

    /// <param name="width">Where lines break; infinite for only where the text says so.</param>
    /// <param name="align">0 for lines that begin together, 1 for ones that end together.</param>
    public void Set(TextSpan[] spans, TextStyle style, float width, float lineSpacing, float align)
    {
        Clear();
        float x = 0, lineWidth = 0;
        foreach (var span in spans)
        {
            var face = Fonts.Get(span.Weight ?? style.Weight);
            float size = span.Size ?? style.Size;
            for (int from = 0; from < span.Text.Length;)
            {
                if (span.Text[from] == '\n')
                {
                    EndLine();
                    from++;
                    continue;
                }
                int to = WordEnd(span.Text, from, wrap: !float.IsPositiveInfinity(width));
                string text = span.Text[from..to];
                var shaped = face.Shape(text, size);
                float visible = text[^1] == ' ' ? face.Shape(text.TrimEnd(), size).Width : shaped.Width;
                if (x > 0 && x + visible > width) EndLine();
                if (visible > width && text.Length > 1)
                {
                    int fitting = Math.Clamp((int)(text.Length * width / visible), 1, text.Length - 1);
                    if (char.IsHighSurrogate(text[fitting - 1])) fitting++;
                    text = text[..fitting];
                    shaped = face.Shape(text, size);
                    visible = shaped.Width;
                }
                words.Add(new(face, size, span.Colour, lines.Count, x, shaped.Codepoints, shaped.Points));
                lineWidth = x + visible;
                x += shaped.Width;
                from += text.Length;
            }
        }
        EndLine();

        float pitch = style.Size * LineHeight * lineSpacing;
        Size = new(lines.Max(), (lines.Count - 1) * pitch + style.Size * LineHeight);
        PlaceWords(style.Size * Baseline, pitch, align);
        Build();
        if (style.FootColour is { } foot) gradient = Gradient(style, foot, pitch);

        void EndLine()
        {
            lines.Add(lineWidth);
            x = lineWidth = 0;
        }
    }

    /// <summary>Draws with the upper left corner at the canvas's origin.</summary>
    public void Draw(Painter painter, TextStyle style, SKColor tint)
    {
        if (whole == null) return;
        var canvas = painter.Canvas;
        float plump = style.Outline > 0 ? Plumpness * style.Size : 0;
        if (style.Shadow != 0) canvas.DrawText(whole, 0, style.Shadow, painter.Fatten(style.ShadowColour, style.Outline * 2));
        if (style.Outline > 0) canvas.DrawText(whole, 0, 0, painter.Fatten(style.OutlineColour, style.Outline * 2));
        foreach (var (letters, colour) in parts)
        {
            var paint = painter.Fatten(Multiply(colour ?? style.Colour, tint), plump);
            if (colour == null) paint.Shader = gradient;
            canvas.DrawText(letters, 0, 0, paint);
        }
    }

    public void Dispose() => Clear();

    void Clear()
    {
        words.Clear();
        lines.Clear();
        foreach (var (letters, _) in parts) letters.Dispose();
        parts.Clear();
        whole?.Dispose();
        whole = null;
        gradient?.Dispose();
        gradient = null;
    }

    // A word takes the spaces behind it along.
    static int WordEnd(string text, int from, bool wrap)
    {
        int at = from, end = wrap ? Math.Min(text.Length, from + LongestWord) : text.Length;
        while (at < end && text[at] != '\n' && !(wrap && text[at] == ' ')) at++;
        if (at < text.Length && char.IsLowSurrogate(text[at])) at++;
        while (at < text.Length && text[at] == ' ') at++;
        return at;
    }

    void PlaceWords(float baseline, float pitch, float align)
    {
        foreach (var word in words)
        {
            var offset = new SKPoint(word.X + (Size.X - lines[word.Line]) * align, baseline + word.Line * pitch);
            foreach (ref var place in word.Places.AsSpan()) place += offset;
        }
    }

    void Build()
    {
        using var builder = new SKTextBlobBuilder();
        foreach (var word in words) AddTo(builder, word);
        whole = builder.Build();
        if (whole == null) return;
        if (words.TrueForAll(static word => word.Colour == null))
        {
            parts.Add((whole, null));
            return;
        }
        foreach (var colour in words.Select(static word => word.Colour).Distinct())
        {
            foreach (var word in words)
                if (word.Colour == colour) AddTo(builder, word);
            if (builder.Build() is { } letters) parts.Add((letters, colour));
        }
    }

    static void AddTo(SKTextBlobBuilder builder, Word word)
    {
        int count = word.Glyphs.Length;
        if (count == 0) return;
        Span<ushort> glyphs = count <= 256 ? stackalloc ushort[count] : new ushort[count];
        for (int i = 0; i < count; i++) glyphs[i] = (ushort)word.Glyphs[i];
        builder.AddPositionedRun(glyphs, word.Face.At(word.Size), word.Places);
    }

    // From the head to the foot of the capitals, again on each line.
    static SKShader Gradient(TextStyle style, SKColor foot, float pitch) => SKShader.CreateLinearGradient(
        SKPoint.Empty, new(0, pitch), [style.Colour, style.Colour, foot, foot],
        [0, (Baseline - Capitals) * style.Size / pitch, Math.Min(1, Baseline * style.Size / pitch), 1], SKShaderTileMode.Repeat);

    static SKColor Multiply(SKColor colour, SKColor tint) => tint == SKColors.White ? colour : new(
        (byte)(colour.Red * tint.Red / 255), (byte)(colour.Green * tint.Green / 255),
        (byte)(colour.Blue * tint.Blue / 255), (byte)(colour.Alpha * tint.Alpha / 255));
}

using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>A text broken into lines, prepared to be drawn many times. Its glyphs are chosen once; a new width only changes the line breaks.</summary>
sealed class TextBlock : IDisposable
{
    // Height of a line, in multiples of the font size.
    const float LineHeight = 1.172f;

    // Distance from the top of a line to its baseline, in multiples of the font size.
    const float Baseline = .928f;

    // Height of capital letters, in multiples of the font size.
    const float Capitals = .711f;

    // How much thicker outlined letters are drawn, in multiples of the font size. This makes the letters look a little rounder.
    const float ExtraThickness = .03f;

    /// <summary>How many letters are growing to full size at the same time when a text appears letter by letter.</summary>
    const int LettersFadingIn = 6;

    readonly List<TextPiece> pieces = [];
    readonly List<Line> lines = [];
    readonly List<Part> parts = [],
        letters = [];
    TextStyle style = new();
    float lineDistance,
        align;
    bool isBuilt;
    SKTextBlob? allGlyphs;
    SKShader? gradient;

    /// <summary>The range of pieces on a line, without the spaces at the line break.</summary>
    readonly record struct Line(int From, int To, float Width);

    /// <summary>Glyphs drawn together: all letters of one colour or, while a text appears letter by letter, a single letter with its middle.</summary>
    readonly record struct Part(SKTextBlob Glyphs, SKColor? Colour, bool Emoji, SKPoint Middle = default);

    public Vector2 Size { get; private set; }

    /// <summary>Width of the longest word. A narrower line has to break it.</summary>
    public float LongestWordWidth { get; private set; }

    /// <summary>Sets the text. Call <see cref="BreakLines"/> next, to divide it into lines.</summary>
    public void Set(TextSpan[] spans, TextStyle style)
    {
        this.style = style;
        pieces.Clear();
        TextPiece.SplitIntoPieces(spans, style, pieces);
        float word = LongestWordWidth = 0;
        foreach (var piece in pieces)
        {
            word = piece.IsSpace ? 0 : word + piece.Width;
            LongestWordWidth = Math.Max(LongestWordWidth, word);
            if (piece.EndsWord || piece.EndsLine)
                word = 0;
        }
    }

    /// <param name="width">The largest width of a line. If infinite, lines break only at line breaks in the text.</param>
    /// <param name="align">0 to align the lines on the left, .5 to centre them, 1 to align them on the right.</param>
    public void BreakLines(float width, float lineSpacing, float align)
    {
        Clear();
        lines.Clear();
        // Index of the first piece on the current line.
        int first = 0;
        // Index of the first piece of the last word on the current line.
        int word = 0;
        float x = 0;
        for (int i = 0; i < pieces.Count; )
        {
            var piece = pieces[i];
            bool tooLong = !piece.IsSpace && x + piece.Width > width;
            if (tooLong && i > first)
            {
                i = word > first ? word : i;
                EndLine(i, drop: true);
            }
            else if (tooLong && piece.HasManyLetters)
            {
                pieces.RemoveAt(i);
                pieces.InsertRange(i, piece.Letters());
            }
            else
            {
                x += piece.Width;
                i++;
                if (piece.EndsWord)
                    word = i;
                if (piece.EndsLine)
                    EndLine(i, drop: false);
            }
        }
        EndLine(pieces.Count, drop: false);

        (this.align, lineDistance) = (align, style.Size * LineHeight * lineSpacing);
        Measure();

        void EndLine(int next, bool drop)
        {
            int end = next;
            while (drop && end > first && pieces[end - 1].IsSpace)
                end--;
            float length = 0;
            for (int i = first; i < end; i++)
                length += pieces[i].Width;
            lines.Add(new(first, end, length));
            first = word = next;
            x = 0;
        }
    }

    /// <summary>Removes lines that do not fit, and ends the last one with an ellipsis. To get the lines back, <see cref="Set"/> the text again.</summary>
    /// <returns>Whether any lines were removed.</returns>
    public bool CutTo(Vector2 room)
    {
        int kept = Math.Max(1, (int)((room.Y - style.Size * LineHeight) / lineDistance + 1.1f));
        if (kept >= lines.Count)
            return false;
        lines.RemoveRange(kept, lines.Count - kept);
        var (from, to, length) = lines[^1];
        var dots = new List<TextPiece>();
        TextPiece.SplitIntoPieces([new("…")], style, dots);
        while (to > from && length + dots[0].Width > room.X)
            length -= pieces[--to].Width;
        pieces.RemoveRange(to, pieces.Count - to);
        pieces.Add(dots[0] with { Level = pieces.Skip(from).Min(static piece => (byte?)piece.Level) ?? 0 });
        lines[^1] = new(from, to + 1, length + dots[0].Width);
        Measure();
        return true;
    }

    /// <summary>Draws the text with its upper left corner at the origin of the canvas.</summary>
    /// <param name="revealedShare">How much of the text has appeared, letter by letter: 0 to 1.</param>
    public void Draw(Painter painter, SKColor tint, float revealedShare = 1)
    {
        if (!isBuilt)
            Build();
        if (revealedShare < 1)
        {
            DrawRevealed(painter, tint, revealedShare);
            return;
        }
        if (allGlyphs != null)
            DrawOutlineAndShadow(painter, allGlyphs);
        foreach (var part in parts)
            DrawFill(painter, part, tint);
    }

    /// <summary>Returns the caret's distance from the left after the given number of characters. For texts of a single line.</summary>
    public float CaretAt(int index)
    {
        if (!isBuilt)
            Build();
        if (pieces.Count == 0)
            return 0;
        // Where the direction of the text changes, the caret stands next to the last letter before the change.
        var piece = pieces.Find(piece => index <= piece.To);
        return piece.Place.X + piece.CaretAt(index);
    }

    /// <summary>
    /// Returns the horizontal ranges that a selection covers, for texts of a single line.
    /// In text that runs from right to left, a range ends to the left of its beginning.
    /// </summary>
    public IEnumerable<(float From, float To)> SelectedRanges(int from, int to)
    {
        if (!isBuilt)
            Build();
        return pieces
            .Where(piece => piece.From < to && piece.To > from)
            .Select(piece => (piece.Place.X + piece.CaretAt(Math.Max(from, piece.From)), piece.Place.X + piece.CaretAt(Math.Min(to, piece.To))));
    }

    public void Dispose() => Clear();

    void DrawOutlineAndShadow(Painter painter, SKTextBlob glyphs)
    {
        if (style.Shadow != 0)
            painter.Canvas.DrawText(glyphs, 0, style.Shadow, painter.FillAndStroke(style.ShadowColour, style.Outline * 2));
        if (style.Outline > 0)
            painter.Canvas.DrawText(glyphs, 0, 0, painter.FillAndStroke(style.OutlineColour, style.Outline * 2));
    }

    void DrawFill(Painter painter, Part part, SKColor tint)
    {
        var paint = part.Emoji
            ? painter.Fill(tint)
            : painter.FillAndStroke(Painter.Multiply(part.Colour ?? style.Colour, tint), style.Outline > 0 ? ExtraThickness * style.Size : 0);
        if (part.Colour == null && !part.Emoji)
            paint.Shader = gradient;
        painter.Canvas.DrawText(part.Glyphs, 0, 0, paint);
    }

    void DrawRevealed(Painter painter, SKColor tint, float revealedShare)
    {
        if (letters.Count == 0)
            SplitIntoLetters();
        // Draws all outlines and shadows first, so that none covers the letter before it.
        ForEachRevealed(painter, revealedShare, letter =>
        {
            if (!letter.Emoji)
                DrawOutlineAndShadow(painter, letter.Glyphs);
        });
        ForEachRevealed(painter, revealedShare, letter => DrawFill(painter, letter, tint));
    }

    // Draws the letters that have begun to appear. Each grows from its middle and fades in, shortly after the one before it.
    void ForEachRevealed(Painter painter, float revealedShare, Action<Part> draw)
    {
        var (canvas, opacity) = (painter.Canvas, painter.Opacity);
        for (int i = 0; i < letters.Count; i++)
        {
            float progress = Math.Min(1, (revealedShare * (letters.Count + LettersFadingIn) - i) / LettersFadingIn);
            if (progress <= 0)
                break;
            painter.Opacity = opacity * Math.Min(1, progress * 2);
            canvas.Save();
            canvas.Scale(Ease.OutBack.At(progress), Ease.OutBack.At(progress), letters[i].Middle.X, letters[i].Middle.Y);
            draw(letters[i]);
            canvas.Restore();
        }
        painter.Opacity = opacity;
    }

    void Clear()
    {
        isBuilt = false;
        foreach (var part in parts.Concat(letters))
            part.Glyphs.Dispose();
        parts.Clear();
        letters.Clear();
        allGlyphs?.Dispose();
        allGlyphs = null;
        gradient?.Dispose();
        gradient = null;
    }

    void Measure() => Size = new(lines.Max(static line => line.Width), (lines.Count - 1) * lineDistance + style.Size * LineHeight);

    void Build()
    {
        isBuilt = true;
        for (int i = 0; i < lines.Count; i++)
            PlacePieces(lines[i], style.Size * Baseline + i * lineDistance);
        // Leaves emoji without outline and shadow, because these would have the emoji's own colours, too.
        allGlyphs = BuildGlyphs(pieces.Where(static piece => !piece.Face.IsEmoji));
        var looks = pieces.Select(static piece => (piece.Colour, piece.Face.IsEmoji)).Distinct().ToList();
        foreach (var (colour, emoji) in looks)
        {
            var glyphs = looks.Count == 1 && !emoji ? allGlyphs : BuildGlyphs(pieces.Where(piece => piece.Colour == colour && piece.Face.IsEmoji == emoji));
            if (glyphs != null)
                parts.Add(new(glyphs, colour, emoji));
        }
        if (style.BottomColour is { } bottom)
            gradient = Gradient(style, bottom, lineDistance);
    }

    void PlacePieces(Line line, float baseline)
    {
        int[] order = [.. Enumerable.Range(line.From, line.To - line.From)];
        // Reverses the order of pieces that run from right to left, beginning with the highest level.
        for (int level = order.Max(i => (int?)pieces[i].Level) ?? 0; level > 0; level--)
        {
            for (int from = 0, to; from < order.Length; from = to + 1)
            {
                to = from;
                while (to < order.Length && pieces[order[to]].Level >= level)
                    to++;
                Array.Reverse(order, from, to - from);
            }
        }

        float x = (Size.X - line.Width) * align;
        foreach (int i in order)
        {
            pieces[i] = pieces[i] with { Place = new(x, baseline) };
            x += pieces[i].Width;
        }
    }

    void SplitIntoLetters()
    {
        foreach (var letter in pieces.SelectMany(static piece => piece.Letters()))
            if (BuildGlyphs([letter]) is { } glyphs)
                letters.Add(new(glyphs, letter.Colour, letter.Face.IsEmoji, letter.Place + new SKPoint(letter.Width / 2, -Capitals * letter.Size / 2)));
    }

    SKTextBlob? BuildGlyphs(IEnumerable<TextPiece> wanted)
    {
        using var builder = new SKTextBlobBuilder();
        foreach (var piece in wanted)
        {
            if (piece.IsSpace || piece.Glyphs.Length == 0)
                continue;
            var places = Array.ConvertAll(piece.Places, place => place + piece.Place);
            builder.AddPositionedRun(piece.Glyphs, piece.Face.GetFont(piece.Size, style.Slant), places);
        }
        return builder.Build();
    }

    // Returns a gradient from the top to the bottom of the capital letters, which repeats on each line.
    static SKShader Gradient(TextStyle style, SKColor bottom, float pitch) =>
        SKShader.CreateLinearGradient(
            SKPoint.Empty,
            new(0, pitch),
            [style.Colour, style.Colour, bottom, bottom],
            [0, (Baseline - Capitals) * style.Size / pitch, Math.Min(1, Baseline * style.Size / pitch), 1],
            SKShaderTileMode.Repeat
        );
}

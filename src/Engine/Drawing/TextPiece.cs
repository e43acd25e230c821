using System.Globalization;
using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>
/// Consecutive glyphs with the same font, size, colour and direction: a word, a part of a word, or the spaces between two words.
/// </summary>
/// <param name="From">Index in the text of the piece's first character.</param>
/// <param name="To">Index in the text after the piece's last character.</param>
/// <param name="Level">The piece's direction: odd if it runs from right to left. See <see cref="ReadingOrder"/>.</param>
readonly record struct TextPiece(int From, int To, FontFace Face, float Size, SKColor? Colour, byte Level)
{
    /// <summary>The glyphs from left to right.</summary>
    public required ushort[] Glyphs { get; init; }

    /// <summary>The position of each glyph, relative to the beginning of the piece.</summary>
    public required SKPoint[] Places { get; init; }

    /// <summary>For each glyph, the index of its letter in the text.</summary>
    public required uint[] LetterIndices { get; init; }

    public required float Width { get; init; }

    /// <summary>Where the piece's baseline begins in the block of text.</summary>
    public SKPoint Place { get; init; }

    public bool IsSpace { get; init; }

    public bool EndsLine { get; init; }

    /// <summary>Whether a line may break after this piece.</summary>
    public bool EndsWord { get; init; }

    public bool HasManyLetters => LetterIndices.Length > 0 && LetterIndices[0] != LetterIndices[^1];

    bool IsRightToLeft => Level % 2 == 1;

    /// <summary>Splits a text into pieces, and chooses the fonts and glyphs.</summary>
    public static void SplitIntoPieces(TextSpan[] spans, TextStyle style, List<TextPiece> pieces)
    {
        string text = string.Concat(spans.Select(static span => span.Text));
        var levels = ReadingOrder.Levels(text);
        int from = 0,
            end = 0;
        foreach (var span in spans)
        {
            var (weight, size) = (span.Weight ?? style.Weight, span.Size ?? style.Size);
            end += span.Text.Length;
            // The last letter may extend beyond the span, if the next one begins with its accent.
            for (int to; from < end; from = to)
            {
                var face = FaceAt(text, from, weight, out to);
                bool space = IsBlank(text[from]),
                    newLine = text[from] == '\n',
                    alone = newLine || face.IsEmoji || IsIdeograph(text[from]);
                while (!alone && to < end && levels[to] == levels[from] && text[to] != '\n' && IsBlank(text[to]) == space)
                {
                    if (FaceAt(text, to, weight, out int next) != face)
                        break;
                    to = next;
                }

                var shaped = newLine ? new() : face.Shape(text, from, to, size, rightToLeft: levels[from] % 2 == 1);
                var piece = new TextPiece(from, to, face, size, span.Colour, levels[from])
                {
                    Glyphs = Array.ConvertAll(shaped.Codepoints, static glyph => (ushort)glyph),
                    Places = shaped.Points,
                    LetterIndices = shaped.Clusters,
                    Width = shaped.Width,
                    IsSpace = space,
                    EndsLine = newLine,
                    EndsWord = space || alone,
                };
                pieces.Add(piece);
            }
        }
    }

    /// <summary>Splits the piece into its letters, in the order of the text. For example, to break a word that is longer than a line.</summary>
    public List<TextPiece> Letters()
    {
        var letters = new List<TextPiece>();
        for (int i = 0, next; i < Glyphs.Length; i = next)
        {
            next = i + 1;
            while (next < Glyphs.Length && LetterIndices[next] == LetterIndices[i])
                next++;
            float start = Places[i].X,
                end = next < Glyphs.Length ? Places[next].X : Width;
            var letter = this with
            {
                Glyphs = Glyphs[i..next],
                LetterIndices = LetterIndices[i..next],
                Width = end - start,
                Place = Place + new SKPoint(start, 0),
                Places = Array.ConvertAll(Places[i..next], place => place - new SKPoint(start, 0)),
            };
            letters.Add(letter);
        }
        if (IsRightToLeft)
            letters.Reverse();
        return letters;
    }

    /// <summary>Returns the distance from the left of the piece to the caret before the letter with the given index, or after the last letter.</summary>
    public float CaretAt(int index)
    {
        for (int i = 0; i < LetterIndices.Length; i++)
            if (IsRightToLeft ? LetterIndices[i] < index : LetterIndices[i] >= index)
                return Places[i].X;
        return Width;
    }

    // Returns the font for the letter at an index, and where the next letter begins. Accents and joined emoji count as part of their letter.
    static FontFace FaceAt(string text, int from, FontWeight weight, out int to)
    {
        to = from + (text[from] < 0x80 && (from + 1 == text.Length || text[from + 1] < 0x80) ? 1 : StringInfo.GetNextTextElementLength(text, from));
        return Fonts.For(text.AsSpan(from, to - from), weight);
    }

    // Control characters such as tabs have no glyph, so they count as spaces.
    static bool IsBlank(char letter) => letter == ' ' || char.IsControl(letter);

    // Chinese and Japanese have no spaces, so a line may break after any character.
    static bool IsIdeograph(char letter) => letter is >= '\u2e80' and < '\ua000' or >= '\uff00' and < '\uffe0';
}

using System.Globalization;
using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>Glyphs in one look that run one way: a word, a part of one, or the spaces between two.</summary>
readonly record struct TextPiece(int From, int To, Face Face, float Size, SKColor? Colour, byte Level)
{
    /// <summary>From left to right, with their places about the piece's start, and the index in the text that each came from.</summary>
    public required ushort[] Glyphs { get; init; }

    public required SKPoint[] Places { get; init; }

    public required uint[] Indices { get; init; }

    public required float Width { get; init; }

    /// <summary>Where it starts in the block.</summary>
    public SKPoint Place { get; init; }

    public bool IsSpace { get; init; }

    public bool EndsLine { get; init; }

    /// <summary>Whether a line may break behind it.</summary>
    public bool EndsWord { get; init; }

    public bool HasManyLetters => Indices.Length > 0 && Indices[0] != Indices[^1];

    bool RunsBackward => Level % 2 == 1;

    public static void Read(TextSpan[] spans, TextStyle style, List<TextPiece> pieces)
    {
        string text = string.Concat(spans.Select(static span => span.Text));
        var levels = ReadingOrder.Levels(text);
        int from = 0;
        foreach (var span in spans)
        {
            var (weight, size) = (span.Weight ?? style.Weight, span.Size ?? style.Size);
            for (int to, end = from + span.Text.Length; from < end; from = to)
            {
                var face = FaceAt(text, from, weight, out to);
                bool space = IsBlank(text[from]), newLine = text[from] == '\n', alone = newLine || face.IsEmoji || IsIdeograph(text[from]);
                while (!alone && to < end && levels[to] == levels[from] && text[to] != '\n' && IsBlank(text[to]) == space
                    && FaceAt(text, to, weight, out int next) == face) to = next;

                var shaped = newLine ? new() : face.Shape(text, from, to, size, backward: levels[from] % 2 == 1);
                pieces.Add(new(from, to, face, size, span.Colour, levels[from])
                {
                    Glyphs = Array.ConvertAll(shaped.Codepoints, static glyph => (ushort)glyph),
                    Places = shaped.Points, Indices = shaped.Clusters, Width = shaped.Width,
                    IsSpace = space, EndsLine = newLine, EndsWord = space || alone,
                });
            }
        }
    }

    /// <summary>A piece for each letter, for a word that is longer than a line.</summary>
    public List<TextPiece> Letters()
    {
        var letters = new List<TextPiece>();
        for (int i = 0, next; i < Glyphs.Length; i = next)
        {
            next = i + 1;
            while (next < Glyphs.Length && Indices[next] == Indices[i]) next++;
            float start = Places[i].X, end = next < Glyphs.Length ? Places[next].X : Width;
            letters.Add(this with
            {
                Glyphs = Glyphs[i..next], Indices = Indices[i..next], Width = end - start, Place = Place + new SKPoint(start, 0),
                Places = Array.ConvertAll(Places[i..next], place => place - new SKPoint(start, 0)),
            });
        }
        if (RunsBackward) letters.Reverse();
        return letters;
    }

    /// <summary>How far from its start the caret stands before the letter of that index, or behind the last one.</summary>
    public float CaretAt(int index)
    {
        for (int i = 0; i < Indices.Length; i++)
            if (RunsBackward ? Indices[i] < index : Indices[i] >= index) return Places[i].X;
        return Width;
    }

    // Accents, joined emoji and the like stay with the letter they belong to.
    static Face FaceAt(string text, int from, FontWeight weight, out int to)
    {
        to = from + (text[from] < 0x80 && (from + 1 == text.Length || text[from + 1] < 0x80) ? 1 : StringInfo.GetNextTextElementLength(text, from));
        return Fonts.For(text.AsSpan(from, to - from), weight);
    }

    // Tabs and the like have no picture.
    static bool IsBlank(char letter) => letter == ' ' || char.IsControl(letter);

    // Chinese and Japanese have no spaces and break anywhere.
    static bool IsIdeograph(char letter) => letter is >= '\u2e80' and < '\ua000' or >= '\uff00' and < '\uffe0';
}

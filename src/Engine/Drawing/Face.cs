using System.Text;
using HarfBuzzSharp;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Hopreel.Engine.Drawing;

/// <summary>One weight of a font: what picks the glyphs, and what draws them. Without its file, texts are empty.</summary>
sealed class Face(SKTypeface? typeface) : IDisposable
{
    readonly SKFont font = new(typeface ?? SKTypeface.Default) { Subpixel = true, LinearMetrics = true, Hinting = SKFontHinting.None, Edging = SKFontEdging.Antialias };
    SKShaper? shaper;

    /// <summary>Whether its glyphs are small pictures with colours of their own.</summary>
    public bool IsEmoji { get; } = typeface?.FamilyName.Contains("Emoji") == true;

    public bool Holds(Rune letter) => font.ContainsGlyph(letter.Value);

    public SKFont At(float size, float slant = 0)
    {
        (font.Size, font.SkewX) = (size, -slant);
        return font;
    }

    /// <summary>Picks the glyphs for a part of a text, from left to right. Letters join with those around the part.</summary>
    public SKShaper.Result Shape(string text, int from, int to, float size, bool backward)
    {
        if (typeface == null) return new();
        shaper ??= new(typeface);
        using var letters = new HarfBuzzSharp.Buffer();
        letters.AddUtf16(text, from, to - from);
        letters.GuessSegmentProperties();
        letters.Direction = backward ? Direction.RightToLeft : Direction.LeftToRight;
        return shaper.Shape(letters, At(size));
    }

    public void Dispose()
    {
        shaper?.Dispose();
        font.Dispose();
        typeface?.Dispose();
    }
}

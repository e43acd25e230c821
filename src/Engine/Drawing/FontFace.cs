using System.Text;
using HarfBuzzSharp;
using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Hopreel.Engine.Drawing;

/// <summary>A font in one weight, which turns text into glyphs. Without a typeface, because its file is missing, all texts are empty.</summary>
sealed class FontFace(SKTypeface? typeface) : IDisposable
{
    readonly SKFont font = new(typeface ?? SKTypeface.Default)
    {
        Subpixel = true,
        LinearMetrics = true,
        Hinting = SKFontHinting.None,
        Edging = SKFontEdging.Antialias,
    };
    SKShaper? shaper;

    /// <summary>Whether the glyphs are emoji, which have their own colours.</summary>
    public bool IsEmoji { get; } = typeface?.FamilyName.Contains("Emoji", StringComparison.OrdinalIgnoreCase) == true;

    public bool HasGlyph(Rune letter) => font.ContainsGlyph(letter.Value);

    /// <summary>Returns the font in the given size. Every call changes and returns the same object.</summary>
    public SKFont GetFont(float size, float slant = 0)
    {
        (font.Size, font.SkewX) = (size, -slant);
        return font;
    }

    /// <summary>Returns the glyphs for a part of a text, from left to right. In Arabic, for example, the letters around the part affect them.</summary>
    public SKShaper.Result Shape(string text, int from, int to, float size, bool rightToLeft)
    {
        if (typeface == null)
            return new();
        shaper ??= new(typeface);
        using var letters = new HarfBuzzSharp.Buffer();
        letters.AddUtf16(text, from, to - from);
        letters.GuessSegmentProperties();
        letters.Direction = rightToLeft ? Direction.RightToLeft : Direction.LeftToRight;
        return shaper.Shape(letters, GetFont(size));
    }

    public void Dispose()
    {
        shaper?.Dispose();
        font.Dispose();
        typeface?.Dispose();
    }
}

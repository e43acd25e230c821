using System.Globalization;
using System.Text;
using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>Chooses the font for each letter: the one that the content prefers, or else the program's own, or else one of the system's.</summary>
public sealed class Fonts : IDisposable
{
    static readonly PerRun<Fonts> run = new(() => new Fonts());

    readonly FontFace?[] faces = new FontFace?[Enum.GetValues<FontWeight>().Length];
    readonly SystemFonts systemFonts = new();

    // Fonts of the content, by file. None is disposed before the run ends, as texts on the screen may still use it.
    readonly Dictionary<string, FontFace> contentFonts = [];
    FontFace? preferred;

    /// <summary>Makes a font of the content the first choice for texts set from now on. If there is no such file, the usual fonts are used again.</summary>
    public static void Prefer(string file)
    {
        var fonts = run.Value;
        if (fonts.contentFonts.TryGetValue(file, out fonts.preferred) || !App.Content.Has(file))
            return;
        if (SKTypeface.FromStream(App.Content.Open(file)) is { } typeface)
            fonts.contentFonts[file] = fonts.preferred = new FontFace(typeface);
        else
            App.Log.Error($"font {file} is broken");
    }

    /// <summary>Returns the font for a letter with its accents, or for an emoji.</summary>
    internal static FontFace For(ReadOnlySpan<char> letter, FontWeight weight)
    {
        var fonts = run.Value;
        var usual = fonts.faces[(int)weight] ??= Load(weight);
        Rune.DecodeFromUtf16(letter, out var rune, out _);
        bool emoji = rune.Value >= 0x1f000 || letter.Contains('\ufe0f');
        if (!emoji && fonts.preferred is { } preferred && preferred.HasGlyph(rune))
            return preferred;
        if (rune.IsAscii || !emoji && usual.HasGlyph(rune))
            return usual;
        return
            Rune.GetUnicodeCategory(rune) is UnicodeCategory.Format or UnicodeCategory.Control or UnicodeCategory.PrivateUse or UnicodeCategory.OtherNotAssigned
            ? usual
            : fonts.systemFonts.For(rune, emoji) ?? usual;
    }

    public void Dispose()
    {
        foreach (var face in faces.Concat(contentFonts.Values))
            face?.Dispose();
        systemFonts.Dispose();
    }

    static FontFace Load(FontWeight weight)
    {
        string file = Path.Combine(AppContext.BaseDirectory, "fonts", $"Roboto-{weight}.ttf");
        var typeface = SKTypeface.FromFile(file);
        if (typeface == null)
            App.Log.Error($"font {file} is missing or broken");
        return new FontFace(typeface);
    }
}

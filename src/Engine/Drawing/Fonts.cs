using System.Buffers;
using System.Globalization;
using System.Text;
using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>
/// Chooses the font for each letter. Looks for the letter first in the font set by <see cref="Prefer"/>, then in the game's usual fonts, and last in the
/// system's fonts. Emoji come from the system's fonts.
/// </summary>
public sealed class Fonts : IDisposable
{
    static readonly PerRun<Fonts> run = new(() => new Fonts());

    // A letter with one of these characters is an emoji: the mark for coloured symbols (U+FE0F), the first half of skin tones (U+D83C), and the symbols
    // below U+1F000 that are coloured without the mark.
    static readonly SearchValues<char> emojiCharacters = SearchValues.Create("\ufe0f\ud83c⌚⌛⏩⏪⏫⏬⏰⏳◽◾☔☕♈♉♊♋♌♍♎♏♐♑♒♓♿⚓⚡⚪⚫⚽⚾⛄⛅⛎⛔⛪⛲⛳⛵⛺⛽✅✊✋✨❌❎❓❔❕❗➕➖➗➰➿⬛⬜⭐⭕");

    readonly FontFace?[] faces = new FontFace?[Enum.GetValues<FontWeight>().Length];
    readonly SystemFonts systemFonts = new();

    // Fonts from the content folder, by file. They are disposed only when the run ends, because texts on the screen may still use them.
    readonly Dictionary<string, FontFace> contentFonts = [];
    FontFace? preferred;

    /// <summary>Makes a font from the content folder the first choice for texts set from now on. If that fails, the usual fonts are used.</summary>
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
        bool emoji = rune.Value >= 0x1f000 || letter.ContainsAny(emojiCharacters);
        if (!emoji && fonts.preferred is { } preferred && preferred.HasGlyph(rune))
            return preferred;
        if (!emoji && (rune.IsAscii || usual.HasGlyph(rune)))
            return usual;
        var category = Rune.GetUnicodeCategory(rune);
        if (category is UnicodeCategory.Format or UnicodeCategory.Control or UnicodeCategory.PrivateUse or UnicodeCategory.OtherNotAssigned)
            return usual;
        return fonts.systemFonts.For(rune, emoji) ?? usual;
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

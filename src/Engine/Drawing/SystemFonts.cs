using System.Text;
using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>
/// The system's own fonts, for letters in players' names and messages that the game's fonts lack. Each font is opened when it is first needed.
/// </summary>
sealed class SystemFonts : IDisposable
{
    // Fonts with these words in their file names are tried first.
    static readonly string[] liked = ["Noto", "Sans", "Bold"];

    // Fonts with these words in their file names are tried last.
    static readonly string[] disliked = ["Serif", "Mono", "Italic", "Oblique", "Condensed"];

    // For variable fonts that are very thin by default, such as Noto Sans CJK on Fedora.
    static readonly SKFontVariationPositionCoordinate bold = new() { Axis = SKFourByteTag.Parse("wght"), Value = 700 };

    static readonly string[] folders =
    [
        "/usr/share/fonts",
        "/usr/local/share/fonts",
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData), "fonts"),
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile), ".fonts"),
    ];

    readonly List<FontFace> faces = [];
    readonly HashSet<(Rune Letter, bool Emoji)> missing = [];
    readonly Lazy<string[]> files = new(FindFiles);

    /// <summary>Returns a font that has the letter, or null. Emoji fonts come first if <paramref name="coloured"/> is set, and last otherwise.</summary>
    public FontFace? For(Rune letter, bool coloured) => Find(letter, coloured) ?? Find(letter, !coloured);

    public void Dispose()
    {
        foreach (var face in faces)
            face.Dispose();
    }

    FontFace? Find(Rune letter, bool emoji)
    {
        if (faces.Find(face => face.IsEmoji == emoji && face.HasGlyph(letter)) is { } known)
            return known;
        if (missing.Contains((letter, emoji)))
            return null;
        // Also finds the other characters of the same block of 128 that are in no font file. Otherwise, a name in an unknown script would open all files again
        // for each of its letters. Without font files, looks only for this letter, because then Skia searches the fonts, for a single character at a time.
        List<Rune> lacking = files.Value.Length == 0 ? [letter] : [.. Enumerable.Range(letter.Value & ~127, 128).Select(static value => new Rune(value))];
        foreach (var typeface in Candidates(letter, emoji))
        {
            var face = new FontFace(typeface);
            if (face.IsEmoji == emoji && face.HasGlyph(letter))
            {
                faces.Add(face);
                return face;
            }
            if (face.IsEmoji == emoji)
                lacking.RemoveAll(face.HasGlyph);
            face.Dispose();
        }
        foreach (var rune in lacking)
            missing.Add((rune, emoji));
        return null;
    }

    // Skia can search the fonts of some systems. On others, the font files have to be tried one by one.
    IEnumerable<SKTypeface> Candidates(Rune letter, bool emoji)
    {
        // Finds the emoji font by a smiley, because Skia would find a text font for some emoji, such as ❤️ or 1️⃣.
        var (style, wanted) = emoji ? (SKFontStyle.Normal, 0x1f600) : (SKFontStyle.Bold, letter.Value);
        if (SKFontManager.Default.MatchCharacter(null, style, null, wanted) is { } match)
            yield return match;
        // Looks for "emoji" in the whole path, because the name of the file may not contain it: google-noto-color-emoji-fonts/Noto-COLRv1.ttf.
        foreach (string file in files.Value.Where(file => file.Contains("Emoji", StringComparison.OrdinalIgnoreCase) == emoji))
            if (SKTypeface.FromFile(file) is { } typeface)
                yield return typeface.FontWeight < (int)SKFontStyleWeight.Normal ? typeface.Clone([bold]) : typeface;
    }

    static string[] FindFiles()
    {
        var everywhere = new EnumerationOptions { RecurseSubdirectories = true, MaxRecursionDepth = 6 };
        var found = folders.Where(Directory.Exists).SelectMany(folder => Directory.EnumerateFiles(folder, "*.?t?", everywhere));
        return [.. found.OrderByDescending(static file => liked.Count(file.Contains) - disliked.Count(file.Contains))];
    }
}

using System.Text;
using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>The system's own fonts, for what players write in scripts that ours lack. Each is opened when it is first needed.</summary>
sealed class SystemFonts : IDisposable
{
    static readonly string[] liked = ["Noto", "Sans", "Bold"], disliked = ["Serif", "Mono", "Italic", "Oblique", "Condensed"];

    static readonly string[] folders =
    [
        "/usr/share/fonts", "/usr/local/share/fonts",
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData), "fonts"),
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.UserProfile), ".fonts"),
    ];

    readonly List<Face> faces = [];
    readonly HashSet<(int Block, bool Emoji)> missing = [];
    string[]? files;

    /// <summary>The face for a letter; an emoji's own, where there is one, if it is meant in colour.</summary>
    public Face? For(Rune letter, bool coloured) => Find(letter, coloured) ?? Find(letter, !coloured);

    public void Dispose()
    {
        foreach (var face in faces) face.Dispose();
    }

    Face? Find(Rune letter, bool emoji)
    {
        if (faces.Find(face => face.IsEmoji == emoji && face.Holds(letter)) is { } known) return known;
        // A name in a script that no font has would search them all for each of its letters.
        if (missing.Contains((letter.Value >> 7, emoji))) return null;
        foreach (var typeface in Candidates(letter, emoji))
        {
            var face = new Face(typeface);
            if (face.IsEmoji == emoji && face.Holds(letter))
            {
                faces.Add(face);
                return face;
            }
            face.Dispose();
        }
        missing.Add((letter.Value >> 7, emoji));
        return null;
    }

    // The drawing library knows the fonts of some systems; of others it sees only files.
    IEnumerable<SKTypeface> Candidates(Rune letter, bool emoji)
    {
        if (SKFontManager.Default.MatchCharacter(letter.Value) is { } match) yield return match;
        files ??= FindFiles();
        foreach (string file in files.Where(file => file.Contains("Emoji") == emoji))
            if (SKTypeface.FromFile(file) is { } typeface) yield return typeface;
    }

    static string[] FindFiles()
    {
        var everywhere = new EnumerationOptions { RecurseSubdirectories = true, MaxRecursionDepth = 6 };
        return [.. folders.Where(Directory.Exists).SelectMany(folder => Directory.EnumerateFiles(folder, "*.?t?", everywhere))
            .OrderByDescending(static file => liked.Count(file.Contains) - disliked.Count(file.Contains))];
    }
}

using System.Globalization;
using System.Text;
using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>The typefaces that lie beside the program, and the system's for what they lack.</summary>
sealed class Fonts : IDisposable
{
    static readonly PerRun<Fonts> run = new(() => new Fonts());

    readonly Face?[] faces = new Face?[Enum.GetValues<FontWeight>().Length];
    readonly SystemFonts others = new();

    public static Face Get(FontWeight weight) => run.Value.faces[(int)weight] ??= Load(weight);

    /// <summary>What draws a letter with its accents, or an emoji, in a text of that weight.</summary>
    public static Face For(ReadOnlySpan<char> letter, FontWeight weight)
    {
        var usual = Get(weight);
        Rune.DecodeFromUtf16(letter, out var rune, out _);
        bool emoji = rune.Value >= 0x1f000 || letter.Contains('\ufe0f');
        if (rune.IsAscii || !emoji && usual.Holds(rune)) return usual;
        return Rune.GetUnicodeCategory(rune) is UnicodeCategory.Format or UnicodeCategory.Control or UnicodeCategory.PrivateUse or UnicodeCategory.OtherNotAssigned
            ? usual
            : run.Value.others.For(rune, emoji) ?? usual;
    }

    public void Dispose()
    {
        foreach (var face in faces) face?.Dispose();
        others.Dispose();
    }

    static Face Load(FontWeight weight)
    {
        string file = Path.Combine(AppContext.BaseDirectory, "fonts", $"Roboto-{weight}.ttf");
        var typeface = SKTypeface.FromFile(file);
        if (typeface == null) App.Log.Error($"font {file} is missing or broken");
        return new Face(typeface);
    }
}

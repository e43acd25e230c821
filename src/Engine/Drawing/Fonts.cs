using SkiaSharp;
using SkiaSharp.HarfBuzz;

namespace Hopreel.Engine.Drawing;

/// <summary>The typefaces that lie beside the program.</summary>
sealed class Fonts : IDisposable
{
    static readonly PerRun<Fonts> run = new(() => new Fonts());

    readonly Face?[] faces = new Face?[Enum.GetValues<FontWeight>().Length];

    public static Face Get(FontWeight weight) => run.Value.faces[(int)weight] ??= Load(weight);

    public void Dispose()
    {
        foreach (var face in faces) face?.Dispose();
    }

    static Face Load(FontWeight weight)
    {
        string file = Path.Combine(AppContext.BaseDirectory, "fonts", $"Roboto-{weight}.ttf");
        var typeface = SKTypeface.FromFile(file);
        if (typeface == null) App.Log.Error($"font {file} is missing or broken");
        return new Face(typeface);
    }

    /// <summary>One weight: what picks the glyphs, and what draws them. Without its file, texts are empty.</summary>
    public sealed class Face(SKTypeface? typeface) : IDisposable
    {
        readonly SKShaper? shaper = typeface == null ? null : new(typeface);

        readonly SKFont font = new(typeface ?? SKTypeface.Default) { Subpixel = true, LinearMetrics = true, Hinting = SKFontHinting.None, Edging = SKFontEdging.Antialias };

        public SKFont At(float size)
        {
            font.Size = size;
            return font;
        }

        public SKShaper.Result Shape(string text, float size) => shaper?.Shape(text, At(size)) ?? new();

        public void Dispose()
        {
            shaper?.Dispose();
            font.Dispose();
        }
    }
}

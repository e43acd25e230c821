using SkiaSharp;

namespace Hopreel.Game.Slot.Wins;

/// <summary>Draws a payline in a certain style.</summary>
/// <param name="light">Brightness, up to 1.</param>
/// <param name="age">Seconds since the line appeared.</param>
public delegate void LineLook(Painter painter, SKPath path, SKColor colour, float light, float age);

/// <summary>The styles in which paylines are drawn.</summary>
public static class LineLooks
{
    const float BulbGap = 35,
        StepsPerSecond = 11;

    /// <summary>Colours of the line for great wins, from its edges to its middle.</summary>
    static readonly SKColor[] glowing =
    [
        new(0xc9, 0x1f, 0x5a),
        new(0xf0, 0x4a, 0x2e),
        new(0xff, 0x86, 0x1c),
        new(0xff, 0xc0, 0x28),
        new(0xff, 0xec, 0x80),
        SKColors.White,
    ];

    /// <summary>A chain of light bulbs with light that runs along it. Not for wins, but to show the player where a line is.</summary>
    public static void Dotted(Painter painter, SKPath path, SKColor colour, float light, float age)
    {
        using var measure = new SKPathMeasure(path);
        float gap = measure.Length / MathF.Round(measure.Length / BulbGap);
        using var all = SKPathEffect.CreateDash([0, gap], 0);
        using var lit = SKPathEffect.CreateDash([0, 3 * gap], -gap * MathF.Floor(age * StepsPerSecond));
        Stroke(painter, path, Styles.Brown, 28, all);
        Stroke(painter, path, colour, 18, all);
        Stroke(painter, path, colour.WithAlpha(110), 44, lit);
        Stroke(painter, path, SKColors.White, 15, lit);
    }

    /// <summary>A tube of light with a halo, for ordinary wins.</summary>
    public static void Solid(Painter painter, SKPath path, SKColor colour, float light, float age)
    {
        Stroke(painter, path, colour.WithAlpha((byte)(70 * light)), 54);
        Stroke(painter, path, colour.WithAlpha((byte)(110 * light)), 36);
        Stroke(painter, path, Styles.Brown, 24);
        Stroke(painter, path, colour, 14);
        Stroke(painter, path, SKColors.White.WithAlpha((byte)(255 * light)), 6);
    }

    /// <summary>A broad glowing beam with sparks that run along it, for great wins.</summary>
    public static void Glowing(Painter painter, SKPath path, SKColor colour, float light, float age)
    {
        const float maxWidth = 46,
            speed = 900;
        Stroke(painter, path, glowing[2].WithAlpha((byte)(90 * light)), 90);
        Stroke(painter, path, Styles.Brown, maxWidth + 10);
        for (int i = 0; i < glowing.Length; i++)
            Stroke(painter, path, glowing[i], maxWidth * (1 - i / (float)glowing.Length) * (.8f + .2f * light));
        using var sparks = SKPathEffect.CreateDash([70, 150], -age * speed);
        Stroke(painter, path, SKColors.White, 14, sparks);
    }

    static void Stroke(Painter painter, SKPath path, SKColor colour, float width, SKPathEffect? pattern = null)
    {
        var paint = painter.Fill(colour);
        paint.Style = SKPaintStyle.Stroke;
        paint.StrokeWidth = width;
        paint.StrokeJoin = SKStrokeJoin.Round;
        paint.StrokeCap = SKStrokeCap.Round;
        paint.PathEffect = pattern;
        painter.Canvas.DrawPath(path, paint);
        (paint.StrokeCap, paint.PathEffect) = (SKStrokeCap.Butt, null);
    }
}

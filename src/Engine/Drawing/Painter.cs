using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>What an object draws with: the surface, and the opacity that the objects above it leave.</summary>
public sealed class Painter
{
    const int MostTints = 500;

    readonly SKRoundRect rounded = new();

    // Pictures have clear or hidden edges. Smoothing those takes a tenth of the time where the processor draws, and programs
    // of their own on every graphics card.
    readonly SKPaint picturePaint = new();

    readonly Dictionary<SKColor, SKColorFilter> tints = [];
    readonly SKColorFilter paling = SKColorFilter.CreateColorMatrix(
    [
        .31f, .42f, .09f, 0, .1f,
        .26f, .47f, .09f, 0, .1f,
        .26f, .42f, .16f, 0, .12f,
        0, 0, 0, 1, 0,
    ]);

    bool copiesStills;

    public SKCanvas Canvas { get; internal set; } = null!;

    public float Opacity { get; set; }

    /// <summary>Whether an object and all below it lose their colours, like what is switched off.</summary>
    public bool Grey { get; set; }

    /// <summary>Pixels to a canvas unit, before an object's own scale.</summary>
    public float PixelsPerUnit { get; private set; }

    /// <summary>What it draws stays as it is: nothing is about to grow or shrink.</summary>
    public bool IsStill { get; init; }

    /// <summary>Whether some picture is shown larger than it is drawn, until a sharper one has come.</summary>
    public bool IsSoft { get; internal set; }

    /// <summary>For one who draws the same again and again, as a window does.</summary>
    internal Stills? Stills { get; init; }

    /// <summary>A reusable paint, reset to the given colour with the present opacity.</summary>
    public SKPaint Paint { get; } = new() { IsAntialias = true };

    public SKPaint Fill(SKColor colour)
    {
        Paint.Style = SKPaintStyle.Fill;
        Paint.Shader = null;
        Paint.ColorFilter = Grey ? paling : null;
        Paint.MaskFilter = null;
        Paint.Color = Fade(colour);
        return Paint;
    }

    /// <summary>Like <see cref="Fill"/>, with a round edge around the shape: thickness in all, half of it outside.</summary>
    public SKPaint Fatten(SKColor colour, float thickness)
    {
        var paint = Fill(colour);
        if (thickness <= 0) return paint;
        paint.Style = SKPaintStyle.StrokeAndFill;
        paint.StrokeWidth = thickness;
        paint.StrokeJoin = SKStrokeJoin.Round;
        return paint;
    }

    /// <summary>The paint for a picture whose colours are multiplied by the tint.</summary>
    public SKPaint PicturePaint(SKColor tint, bool glow = false)
    {
        picturePaint.Color = Fade(SKColors.White.WithAlpha(tint.Alpha));
        picturePaint.ColorFilter = Grey ? paling : Tinting(tint.WithAlpha(255));
        picturePaint.BlendMode = glow ? SKBlendMode.Plus : SKBlendMode.SrcOver;
        return picturePaint;
    }

    public SKColor Fade(SKColor colour) => Opacity >= 1 ? colour : colour.WithAlpha((byte)(colour.Alpha * Opacity + .5f));

    public void Clip(SKRect bounds, float radius)
    {
        if (radius <= 0)
        {
            Canvas.ClipRect(bounds);
            return;
        }
        rounded.SetRect(bounds, radius, radius);
        Canvas.ClipRoundRect(rounded, SKClipOperation.Intersect, antialias: true);
    }

    /// <summary>Draws what often stays the same for a while. Where the processor draws, it is then copied from what it looked like.</summary>
    /// <param name="look">Another number whenever it looks different in its place, but for the opacity.</param>
    /// <param name="single">How a single picture meets what lies behind it, so that it may fade. What is put together fades part by part.</param>
    public void DrawStill<T>(T drawn, int look, Action<T, Painter> draw, SKBlendMode? single = null) where T : class
    {
        if (copiesStills) Stills!.Draw(this, drawn, look, draw, single);
        else draw(drawn, this);
    }

    SKColorFilter? Tinting(SKColor tint)
    {
        if (tint == SKColors.White) return null;
        if (tints.TryGetValue(tint, out var filter)) return filter;
        // Moving colours would fill it without end.
        if (tints.Count == MostTints) tints.Clear();
        return tints[tint] = SKColorFilter.CreateBlendMode(tint, SKBlendMode.Modulate);
    }

    /// <summary>The nearest place that is a quarter of a pixel from the next, where the processor draws.</summary>
    internal Vector2 Step(Vector2 place)
    {
        float steps = PixelsPerUnit * 4;
        return copiesStills ? Vector2.Round(place * steps) / steps : place;
    }

    internal void Begin(SKCanvas canvas, float pixelsPerUnit)
    {
        // A graphics card draws anything as fast as a copy.
        copiesStills = Stills != null && canvas.Context == null;
        Canvas = canvas;
        PixelsPerUnit = pixelsPerUnit;
        Opacity = 1;
        Grey = IsSoft = false;
    }
}

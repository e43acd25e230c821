using SkiaSharp;

namespace Hopreel.Engine.Drawing;

/// <summary>What an object draws with: the surface, and the opacity that the objects above it leave.</summary>
public sealed class Painter
{
    readonly SKRoundRect rounded = new();

    public SKCanvas Canvas { get; private set; } = null!;

    public float Opacity { get; set; }

    /// <summary>Pixels to a canvas unit, before an object's own scale.</summary>
    public float PixelsPerUnit { get; private set; }

    /// <summary>A reusable paint, reset to the given colour with the present opacity.</summary>
    public SKPaint Paint { get; } = new() { IsAntialias = true };

    public SKPaint Fill(SKColor colour)
    {
        Paint.Style = SKPaintStyle.Fill;
        Paint.Shader = null;
        Paint.ColorFilter = null;
        Paint.MaskFilter = null;
        Paint.Color = Fade(colour);
        return Paint;
    }

    public SKColor Fade(SKColor colour) => Opacity >= 1 ? colour : colour.WithAlpha((byte)(colour.Alpha * Opacity + .5f));

    public void Clip(SKRect bounds, float radius)
    {
        if (radius <= 0)
        {
            Canvas.ClipRect(bounds, SKClipOperation.Intersect, antialias: true);
            return;
        }
        rounded.SetRect(bounds, radius, radius);
        Canvas.ClipRoundRect(rounded, SKClipOperation.Intersect, antialias: true);
    }

    internal void Begin(SKCanvas canvas, float pixelsPerUnit)
    {
        Canvas = canvas;
        PixelsPerUnit = pixelsPerUnit;
        Opacity = 1;
    }
}

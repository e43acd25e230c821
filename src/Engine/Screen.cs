using System.Numerics;

namespace Hopreel.Engine;

/// <summary>The portrait canvas and how it lies in the window: as large as it fits, in the middle.</summary>
public sealed class Screen
{
    public const float CanvasWidth = 1080, CanvasHeight = 1920;

    public event Action? Resized;

    public int PixelWidth { get; private set; } = 1080;

    public int PixelHeight { get; private set; } = 1920;

    public float PixelsPerUnit { get; private set; } = 1;

    /// <summary>The window's size in canvas units: the canvas and what shows beside it.</summary>
    public Vector2 VisibleSize => new(PixelWidth / PixelsPerUnit, PixelHeight / PixelsPerUnit);

    public void Resize(int width, int height)
    {
        if (width <= 0 || height <= 0 || width == PixelWidth && height == PixelHeight) return;
        (PixelWidth, PixelHeight) = (width, height);
        PixelsPerUnit = Math.Min(width / CanvasWidth, height / CanvasHeight);
        Resized.Raise();
    }

    /// <summary>From a pixel of the window to the canvas: origin in the middle, y up.</summary>
    public Vector2 ToCanvas(float x, float y) =>
        new((x - PixelWidth / 2f) / PixelsPerUnit, (PixelHeight / 2f - y) / PixelsPerUnit);

    public Vector2 ToPixel(Vector2 canvasPoint) =>
        new(canvasPoint.X * PixelsPerUnit + PixelWidth / 2f, PixelHeight / 2f - canvasPoint.Y * PixelsPerUnit);
}

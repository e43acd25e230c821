using SkiaSharp;

namespace Hopreel.Engine;

/// <summary>The portrait canvas and how it lies in the window: as large as it fits, in the middle.</summary>
public sealed class Screen
{
    public const float CanvasWidth = 1080, CanvasHeight = 1920;

    /// <summary>How much of a wide or high window scenes fill, in canvas units: beyond it, art ends.</summary>
    public const float StageWidth = 1440, StageHeight = 2400;

    public event Action? Resized;

    /// <summary>Hangs beside the stage in wider windows: its left edge to the right of it, and mirrored on the other side.</summary>
    public Picture? Curtain { get; set; }

    /// <summary>Whether the system must not darken it while the game can be seen.</summary>
    public bool StaysOn { get; set; }

    /// <summary>Nothing on it asks for smooth motion. Where the processor draws, every other picture will do until somebody touches it.</summary>
    public bool Rests { get; set; }

    public int PixelWidth { get; private set; } = 1080;

    public int PixelHeight { get; private set; } = 1920;

    public float PixelsPerUnit { get; private set; } = 1;

    /// <summary>How often the canvas was drawn so far. It stays 0 where nobody looks, as in most tests.</summary>
    public int Drawings { get; internal set; }

    /// <summary>The canvas and what shows of the stage beside it, in canvas units.</summary>
    public Vector2 VisibleSize => new(
        Math.Min(PixelWidth / PixelsPerUnit, StageWidth),
        Math.Min(PixelHeight / PixelsPerUnit, StageHeight));

    public void Resize(int width, int height)
    {
        if (width <= 0 || height <= 0 || width == PixelWidth && height == PixelHeight) return;
        (PixelWidth, PixelHeight) = (width, height);
        PixelsPerUnit = Math.Min(width / CanvasWidth, height / CanvasHeight);
        Resized.Raise();
    }

    /// <summary>Draws what lies beside the stage, and keeps the scene from reaching there.</summary>
    internal void SetStage(Painter painter)
    {
        var size = VisibleSize;
        var stage = SKRect.Create(-size.X / 2, -size.Y / 2, size.X, size.Y);
        if (PixelWidth > size.X * PixelsPerUnit + 1 && Curtain != null)
        {
            var place = SKRect.Create(stage.Right, stage.Top, Curtain.Width * size.Y / Curtain.Height, size.Y);
            Curtain.Draw(painter, place, SKColors.White);
            painter.Canvas.Scale(-1, 1);
            Curtain.Draw(painter, place, SKColors.White);
            painter.Canvas.Scale(-1, 1);
        }
        painter.Canvas.ClipRect(stage);
    }

    /// <summary>From a pixel of the window to the canvas: origin in the middle, y up.</summary>
    public Vector2 ToCanvas(float x, float y) =>
        new((x - PixelWidth / 2f) / PixelsPerUnit, (PixelHeight / 2f - y) / PixelsPerUnit);

    public Vector2 ToPixel(Vector2 canvasPoint) =>
        new(canvasPoint.X * PixelsPerUnit + PixelWidth / 2f, PixelHeight / 2f - canvasPoint.Y * PixelsPerUnit);
}

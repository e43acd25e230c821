using SkiaSharp;

namespace Hopreel.Engine;

/// <summary>The portrait canvas and its place in the window: centred, and as large as the window allows.</summary>
public sealed class Screen
{
    public const float CanvasWidth = 1080,
        CanvasHeight = 1920;

    /// <summary>Width of the stage, in canvas units. The stage is the area with art. Windows wider than the canvas also show the stage beside it.</summary>
    public const float StageWidth = 1440;

    /// <summary>Height of the stage, in canvas units. Windows taller than the canvas also show the stage above and below it.</summary>
    public const float StageHeight = 2400;

    public event Action? Resized;

    /// <summary>
    /// Picture shown on both sides of the stage in windows that are wider than the stage. The picture's left edge is at the stage, so on the left side
    /// the picture is mirrored.
    /// </summary>
    public Picture? Curtain { get; set; }

    /// <summary>Whether the system's screen saver is turned off while the game is visible.</summary>
    public bool StaysOn { get; set; }

    /// <summary>
    /// Whether the window may skip every other frame, because nothing on the screen needs smooth motion. The window does so only without a
    /// graphics card, and only after some seconds without input.
    /// </summary>
    public bool AllowsSkippedFrames { get; set; }

    public int PixelWidth { get; private set; } = 1080;

    public int PixelHeight { get; private set; } = 1920;

    public float PixelsPerUnit { get; private set; } = 1;

    /// <summary>How many times the canvas has been drawn. Stays 0 in runs that draw nothing, such as most tests.</summary>
    public int DrawnFrames { get; internal set; }

    /// <summary>Size of the visible part of the stage, in canvas units. Never smaller than the canvas.</summary>
    public Vector2 VisibleSize => new(Math.Min(PixelWidth / PixelsPerUnit, StageWidth), Math.Min(PixelHeight / PixelsPerUnit, StageHeight));

    public void Resize(int width, int height)
    {
        if (width <= 0 || height <= 0 || width == PixelWidth && height == PixelHeight)
            return;
        (PixelWidth, PixelHeight) = (width, height);
        PixelsPerUnit = Math.Min(width / CanvasWidth, height / CanvasHeight);
        Resized.Raise();
    }

    /// <summary>Draws the curtains beside the stage, and clips all further drawing to the stage.</summary>
    internal void DrawCurtainsAndClipToStage(Painter painter)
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

    /// <summary>Converts a pixel of the window to a canvas point. The canvas has its origin in the middle, and y points up.</summary>
    public Vector2 ToCanvas(float x, float y) => new((x - PixelWidth / 2f) / PixelsPerUnit, (PixelHeight / 2f - y) / PixelsPerUnit);

    public Vector2 ToPixel(Vector2 canvasPoint) => new(canvasPoint.X * PixelsPerUnit + PixelWidth / 2f, PixelHeight / 2f - canvasPoint.Y * PixelsPerUnit);
}

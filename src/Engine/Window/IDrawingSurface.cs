using SkiaSharp;

namespace Hopreel.Engine.Window;

/// <summary>Draws the content of a window, with or without a graphics card.</summary>
interface IDrawingSurface : IDisposable
{
    /// <summary>Returns the canvas for the next frame, in the given size in pixels. Null if nothing can be drawn now.</summary>
    SKCanvas? Begin(int width, int height);

    /// <summary>Shows the finished frame in the window.</summary>
    void Show();
}

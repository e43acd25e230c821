using SkiaSharp;

namespace Hopreel.Engine.Window;

/// <summary>What a window is drawn on.</summary>
interface IDrawingSurface : IDisposable
{
    /// <summary>The canvas for the next picture, of that many pixels; null while there is none.</summary>
    SKCanvas? Begin(int width, int height);

    /// <summary>Shows what was drawn.</summary>
    void Show();
}

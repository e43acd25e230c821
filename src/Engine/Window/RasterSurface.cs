using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Hopreel.Engine.Window;

/// <summary>Draws a window in memory, where there is no OpenGL.</summary>
sealed unsafe class RasterSurface(SDL_Window* window) : IDrawingSurface
{
    SKSurface? surface;
    (nint Pixels, int Width, int Height) drawnOn;

    public SKCanvas? Begin(int width, int height)
    {
        // A resized window has a new surface.
        var shown = SDL_GetWindowSurface(window);
        if (shown == null) return null;
        var now = (shown->pixels, shown->w, shown->h);
        if (surface == null || now != drawnOn)
        {
            surface?.Dispose();
            drawnOn = now;
            surface = SKSurface.Create(new SKImageInfo(shown->w, shown->h, SKColorType.Bgra8888, SKAlphaType.Premul), shown->pixels, shown->pitch);
        }
        return surface?.Canvas;
    }

    public void Show() => SDL_UpdateWindowSurface(window);

    public void Dispose() => surface?.Dispose();
}

using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Hopreel.Engine.Window;

/// <summary>Draws a window in memory, where there is no OpenGL.</summary>
sealed unsafe class RasterSurface(SDL_Window* window) : IDrawingSurface
{
    SKSurface? surface;
    nint pixels;

    public SKCanvas? Begin(int width, int height)
    {
        // A resized window has a new surface.
        var shown = SDL_GetWindowSurface(window);
        if (shown == null) return null;
        if (surface == null || shown->pixels != pixels)
        {
            surface?.Dispose();
            pixels = shown->pixels;
            surface = SKSurface.Create(new SKImageInfo(shown->w, shown->h, SKColorType.Bgra8888, SKAlphaType.Premul), pixels, shown->pitch);
        }
        return surface?.Canvas;
    }

    public void Show() => SDL_UpdateWindowSurface(window);

    public void Dispose() => surface?.Dispose();
}

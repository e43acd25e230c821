using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Hopreel.Engine.Window;

/// <summary>Draws a window in memory, where there is no OpenGL.</summary>
sealed unsafe class RasterSurface(SDL_Window* window) : IDrawingSurface
{
    SDL_Surface* pixels;
    SKSurface? surface;

    public bool IsSoftware => true;

    public SKCanvas? Begin(int width, int height)
    {
        if (surface == null || pixels->w != width || pixels->h != height)
        {
            Dispose();
            pixels = SDL_CreateSurface(width, height, SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888);
            if (pixels != null) surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Bgra8888, SKAlphaType.Opaque), pixels->pixels, pixels->pitch);
        }
        return surface?.Canvas;
    }

    public void Show()
    {
        // The window's own pixels may be of any kind, down to 16 bits: copying translates.
        SDL_BlitSurface(pixels, null, SDL_GetWindowSurface(window), null);
        SDL_UpdateWindowSurface(window);
    }

    public void Dispose()
    {
        surface?.Dispose();
        surface = null;
        SDL_DestroySurface(pixels);
        pixels = null;
    }
}

using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Hopreel.Engine.Window;

/// <summary>
/// Draws a window in memory. Used if there is no graphics card, because OpenGL in software would take twice as long, and much memory.
/// The window is divided into horizontal strips, which several threads draw at the same time.
/// </summary>
sealed unsafe class RasterSurface(SDL_Window* window) : IDrawingSurface
{
    // The smallest number of pixels in a strip, unless the window has fewer. One thread can draw this many in the time of a frame, whatever is shown.
    const int PixelsPerStrip = 540 * 480;

    readonly SKPictureRecorder recorder = new();
    SDL_Surface* pixels;
    SKSurface[] strips = [];

    public SKCanvas? Begin(int width, int height)
    {
        if (pixels == null || pixels->w != width || pixels->h != height)
        {
            FreeSurfaces();
            pixels = SDL_CreateSurface(width, height, SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888);
            if (pixels == null)
                return null;
            strips = Divide(width, height);
        }
        return recorder.BeginRecording(SKRect.Create(width, height));
    }

    public void Show()
    {
        using (var picture = recorder.EndRecording())
            Parallel.ForEach(strips, strip => strip.Canvas.DrawPicture(picture));
        // Copies the pixels, which also converts them if the window has another pixel format, such as one with 16 bits.
        SDL_BlitSurface(pixels, null, SDL_GetWindowSurface(window), null);
        SDL_UpdateWindowSurface(window);
    }

    public void Dispose()
    {
        FreeSurfaces();
        recorder.Dispose();
    }

    SKSurface[] Divide(int width, int height)
    {
        var divided = new SKSurface[Math.Max(1, width * height / PixelsPerStrip)];
        for (int i = 0; i < divided.Length; i++)
        {
            int top = height * i / divided.Length,
                bottom = height * (i + 1) / divided.Length;
            var info = new SKImageInfo(width, bottom - top, SKColorType.Bgra8888, SKAlphaType.Opaque);
            divided[i] = SKSurface.Create(info, pixels->pixels + top * pixels->pitch, pixels->pitch);
            divided[i].Canvas.Translate(0, -top);
        }
        return divided;
    }

    void FreeSurfaces()
    {
        foreach (var strip in strips)
            strip.Dispose();
        strips = [];
        SDL_DestroySurface(pixels);
        pixels = null;
    }
}

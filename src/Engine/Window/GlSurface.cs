using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Hopreel.Engine.Window;

/// <summary>Draws a window with OpenGL. Used only if there is a graphics card.</summary>
sealed unsafe class GlSurface : IDrawingSurface
{
    const uint Rgba8 = 0x8058,
        Renderer = 0x1F01;

    // Bytes of graphics memory for cached pictures and letters, whatever the size of the window.
    const long CacheBytes = 16 << 20;

    // Further bytes of graphics memory for each pixel of the window, because pictures are larger in a larger window.
    const long CacheBytesPerPixel = 48;

    // The largest number of shader programs that are kept. Skia compiles one for each way of drawing, and the game needs fewer than this at a time.
    const int MaxPrograms = 32;

    // Milliseconds between two searches for unused graphics resources.
    const int CleanupMilliseconds = 2000;

    // Graphics resources are freed when they have not been used for this many milliseconds.
    const int MaxUnusedMilliseconds = 15_000;

    // Parts of the names by which Mesa, Windows and macOS report OpenGL that runs in software.
    static readonly string[] softwareNames = ["llvmpipe", "softpipe", "SwiftShader", "Basic Render", "Software"];

    readonly SDL_Window* window;
    readonly SDL_GLContextState* state;
    readonly GRContext context;
    SKSurface? surface;
    int width,
        height;
    long nextCleanup;

    GlSurface(SDL_Window* window, SDL_GLContextState* state, GRContext context)
    {
        this.window = window;
        this.state = state;
        this.context = context;
    }

    /// <summary>
    /// Whether there may be a graphics card. False only on Linux, if no device file shows one. OpenGL would know for sure, but if OpenGL runs in
    /// software, just asking it takes much memory.
    /// </summary>
    public static bool MayHaveGraphicsCard { get; } =
        !OperatingSystem.IsLinux()
        || Path.Exists("/dev/nvidiactl")
        || Path.Exists("/dev/dxg")
        || Directory.Exists("/dev/dri") && Directory.EnumerateFiles("/dev/dri", "renderD*").Any();

    /// <summary>Sets which buffers OpenGL creates. Must be called before the window is opened.</summary>
    public static void SetBufferAttributes()
    {
        // Drawing in two dimensions needs no depth buffer.
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DOUBLEBUFFER, 1);
    }

    /// <summary>Returns null if OpenGL does not work or runs in software.</summary>
    public static GlSurface? Create(SDL_Window* window)
    {
        var state = SDL_GL_CreateContext(window);
        if (state == null)
            return null;
        SDL_GL_SetSwapInterval(1);
        // Reports EGL functions as missing, because Skia would call them wrongly.
        using var functions = IsSoftware()
            ? null
            : GRGlInterface.Create(name => name.StartsWith("egl", StringComparison.Ordinal) ? 0 : SDL_GL_GetProcAddress(name));
        if (functions != null && GRContext.CreateGl(functions, new() { RuntimeProgramCacheSize = MaxPrograms }) is { } context)
            return new GlSurface(window, state, context);
        SDL_GL_DestroyContext(state);
        return null;
    }

    public SKCanvas? Begin(int width, int height)
    {
        if (surface == null || width != this.width || height != this.height)
        {
            surface?.Dispose();
            (this.width, this.height) = (width, height);
            context.SetResourceCacheLimit(CacheBytes + CacheBytesPerPixel * width * height);
            using var target = new GRBackendRenderTarget(width, height, sampleCount: 0, stencilBits: 0, new GRGlFramebufferInfo(0, Rgba8));
            surface = SKSurface.Create(context, target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888);
        }
        return surface?.Canvas;
    }

    public void Show()
    {
        context.Flush();
        SDL_GL_SwapWindow(window);
        if (Environment.TickCount64 < nextCleanup)
            return;
        nextCleanup = Environment.TickCount64 + CleanupMilliseconds;
        context.GetResourceCacheUsage(out int before, out _);
        context.PurgeUnusedResources(MaxUnusedMilliseconds);
        context.GetResourceCacheUsage(out int after, out _);
        if (after >= before)
            return;
        Memory.TrimNativeHeap();
        App.Art.ReleaseMappedPixels();
    }

    public void Dispose()
    {
        surface?.Dispose();
        context.Dispose();
        SDL_GL_DestroyContext(state);
    }

    static bool IsSoftware()
    {
        var tell = (delegate* unmanaged<uint, byte*>)SDL_GL_GetProcAddress("glGetString");
        string name = tell == null ? "" : Marshal.PtrToStringUTF8((nint)tell(Renderer)) ?? "";
        return softwareNames.Any(name.Contains);
    }
}

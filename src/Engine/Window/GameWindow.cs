using System.Diagnostics;
using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Hopreel.Engine.Window;

/// <summary>The program's window. It shows one app and drives it until either of them is closed.</summary>
public sealed unsafe class GameWindow : IDisposable
{
    /// <summary>Seconds after the last touch in which a screen at rest is still drawn at full pace.</summary>
    const double Attention = 3;

    const int SmallestWidth = 270, TitleBar = 40, DesktopBar = 40, IconSide = 128;

    readonly SDL_Window* window;
    readonly IDrawingSurface surface;
    readonly WindowInput input;
    readonly Pace pace = new();
    double touchedAt;
    bool skipsNext;
    volatile bool mustClose;

    GameWindow(SDL_Window* window, IDrawingSurface surface)
    {
        this.window = window;
        this.surface = surface;
        int width, height;
        SDL_GetWindowSize(window, &width, &height);
        Size = (width, height);
        input = new WindowInput(window);
        SDL_SetWindowMinimumSize(window, SmallestWidth, SmallestWidth * 16 / 9);
        SDL_ShowWindow(window);
    }

    /// <summary>What it has, or comes back to, when it does not fill the desktop.</summary>
    public (int Width, int Height) Size { get; private set; }

    bool FillsDesktop => (SDL_GetWindowFlags(window) & (SDL_WindowFlags.SDL_WINDOW_FULLSCREEN | SDL_WindowFlags.SDL_WINDOW_MAXIMIZED)) != 0;

    /// <summary>Opens in that size, or in 9:16 as high as the desktop allows; null and the reason where there is no display.</summary>
    /// <param name="earlier">The size that it had when nobody has asked for one. It comes back if the desktop still has room for it.</param>
    public static GameWindow? Open(string title, (int Width, int Height)? size, out string problem, (int Width, int Height)? earlier = null)
    {
        problem = "";
        // What the system calls it in its lists of windows and of what makes sound.
        SDL_SetAppMetadata(title, null, title);
        // .NET has its own.
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"u8);
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        // Who comes back from another window plays with his first click.
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"u8);
        // Looking for a Wayland desktop without this variable only fills the terminal with complaints.
        bool hasWayland = !string.IsNullOrEmpty(Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR"));
        if (OperatingSystem.IsLinux() && !hasWayland) SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "x11"u8);
        // Pictures are drawn in the C library's memory.
        Memory.SetLargeBlocks();

        if (GlSurface.IsWorthATry && SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO))
        {
            GlSurface.AskForBuffers();
            var tried = Create(SDL_WindowFlags.SDL_WINDOW_OPENGL);
            if (tried != null && GlSurface.Create(tried) is { } surface) return new GameWindow(tried, surface);
            SDL_DestroyWindow(tried);
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
        }
        // X11 shows what lies in memory as it is, and Wayland desktops speak it, too. By Wayland, the library would take OpenGL for that.
        if (OperatingSystem.IsLinux() && hasWayland) SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "x11,wayland"u8);
        if (SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO))
        {
            // Otherwise it takes OpenGL there as well, and opens the window anew for each way that fails.
            if (SDL_GetCurrentVideoDriver() == "x11") SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0"u8);
            var window = Create(0);
            if (window != null) return new GameWindow(window, new RasterSurface(window));
        }
        problem = SDL_GetError() ?? "";
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
        return null;

        // It is shown when it is known how it is drawn: a window that goes again would only flash.
        SDL_Window* Create(SDL_WindowFlags drawing)
        {
            var (width, height) = size ?? SizeForDesktop(earlier);
            return SDL_CreateWindow(title, width, height,
                SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY | SDL_WindowFlags.SDL_WINDOW_HIDDEN | drawing);
        }
    }

    public void Resize(int width, int height) => SDL_SetWindowSize(window, width, height);

    /// <summary>Shows a picture where the system lists its windows.</summary>
    public void SetIcon(Picture picture)
    {
        var info = new SKImageInfo(IconSide, IconSide, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var bitmap = new SKBitmap(info);
        using var canvas = new SKCanvas(bitmap);
        var painter = new Painter();
        painter.Begin(canvas, pixelsPerUnit: 1);
        picture.Draw(painter, SKRect.Create(IconSide, IconSide), SKColors.White);
        var icon = SDL_CreateSurfaceFrom(IconSide, IconSide, SDL_PIXELFORMAT_RGBA32, bitmap.GetPixels(), info.RowBytes);
        SDL_SetWindowIcon(window, icon);
        SDL_DestroySurface(icon);
    }

    /// <summary>Runs the app until it quits, the window is closed or the system ends the program.</summary>
    /// <param name="isCalled">Asked all the time whether the window is to come to the front.</param>
    public void Run(App app, Func<bool>? isCalled = null)
    {
        using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Close);
        using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, Close);
        using var hungUp = PosixSignalRegistration.Create(PosixSignal.SIGHUP, Close);
        app.Enter();
        App.Clipboard = new SystemClipboard();
        if (surface is RasterSurface) App.Log.Info("drawing without OpenGL");

        while (!app.HasQuit && !mustClose)
        {
            SDL_Event next;
            App.Clock.WallClock = DateTimeOffset.Now;
            while (SDL_PollEvent(&next)) Handle(app, next);
            if (isCalled?.Invoke() == true) ComeToFront();
            KeepScreenOn(app.HasFocus && App.Screen.StaysOn);
            if (!app.HasFocus)
            {
                // Nothing moves while it cannot be seen; look up now and then for a signal.
                SDL_WaitEventTimeout(null, 100);
                app.Idle();
                continue;
            }
            double now = Stopwatch.GetTimestamp() / (double)Stopwatch.Frequency;
            int steps = pace.Due(now);
            if (steps == 0)
            {
                SDL_DelayNS((ulong)(pace.Rest(now) * 1e9));
                continue;
            }
            for (; steps > 0; steps--) app.Step(wallClock: App.Clock.WallClock);
            skipsNext = !skipsNext && surface is RasterSurface && App.Screen.Rests && now > touchedAt + Attention;
            if (!app.HasQuit && !skipsNext) Draw(app);
            input.FollowTyping(App.Keyboard);
        }
        app.End();
    }

    public void Dispose()
    {
        surface.Dispose();
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    static (int Width, int Height) SizeForDesktop((int Width, int Height)? earlier)
    {
        SDL_Rect all, free;
        var display = SDL_GetPrimaryDisplay();
        if (!SDL_GetDisplayBounds(display, &all) || !SDL_GetDisplayUsableBounds(display, &free)) return (540, 960);
        // The title bar grows with letters. Not every desktop tells what it keeps for itself.
        int highest = free.h - (int)(TitleBar * SDL_GetDisplayContentScale(display)) - (free.h == all.h ? DesktopBar : 0);
        if (earlier is { } size && size.Width <= free.w && size.Height <= highest) return size;
        int height = Math.Min(highest, free.w * 16 / 9);
        return (height * 9 / 16, height);
    }

    static void KeepScreenOn(bool on)
    {
        if (SDL_ScreenSaverEnabled() == on) _ = on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
    }

    void ComeToFront()
    {
        if ((SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_MINIMIZED) != 0) SDL_RestoreWindow(window);
        SDL_RaiseWindow(window);
    }

    void Close(PosixSignalContext signal)
    {
        signal.Cancel = true;
        mustClose = true;
    }

    void Handle(App app, in SDL_Event next)
    {
        switch (next.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT or SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                mustClose = true;
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED or SDL_EventType.SDL_EVENT_WINDOW_HIDDEN:
                app.SetFocus(false);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED or SDL_EventType.SDL_EVENT_WINDOW_SHOWN or SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED:
                app.SetFocus(true);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESIZED when !FillsDesktop:
                Size = (next.window.data1, next.window.data2);
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN when AsksForWholeScreen(next.key):
                SDL_SetWindowFullscreen(window, (SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) == 0);
                break;
            default:
                touchedAt = Stopwatch.GetTimestamp() / (double)Stopwatch.Frequency;
                input.Handle(next, App.Touches, App.Keyboard);
                break;
        }
    }

    static bool AsksForWholeScreen(in SDL_KeyboardEvent pressed) => !pressed.repeat
        && (pressed.key == SDL_Keycode.SDLK_F11 || pressed.key == SDL_Keycode.SDLK_RETURN && (pressed.mod & SDL_Keymod.SDL_KMOD_ALT) != 0);

    void Draw(App app)
    {
        int width, height;
        if (!SDL_GetWindowSizeInPixels(window, &width, &height) || width < 1 || height < 1 || surface.Begin(width, height) is not { } canvas) return;
        app.Draw(canvas, width, height);
        surface.Show();
    }
}

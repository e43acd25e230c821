using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Hopreel.Engine.Window;

/// <summary>The program's window. Runs and draws one app, and passes the input to it, until the app or the window is closed.</summary>
public sealed unsafe class GameWindow : IDisposable
{
    /// <summary>
    /// Seconds after the last input for which every frame is drawn. After that, without a graphics card, every other frame is skipped
    /// while <see cref="Screen.AllowsSkippedFrames"/> is set.
    /// </summary>
    const double FullRateSeconds = 3;

    /// <summary>
    /// Seconds between two checks whether the window should come to the front. They look for a file, which can take longer than a frame on a network drive.
    /// </summary>
    const double FrontCheckSeconds = .5;

    const int MinWidth = 270,
        TitleBarHeight = 40,
        DesktopBarHeight = 40,
        IconSide = 128;

    readonly SDL_Window* window;
    readonly IDrawingSurface surface;
    readonly WindowInput input;
    readonly FramePacer pace = new();
    double lastInputAt,
        frontCheckAt;
    bool skipsNext;
    volatile bool mustClose;

    GameWindow(SDL_Window* window, IDrawingSurface surface)
    {
        this.window = window;
        this.surface = surface;
        int width,
            height;
        SDL_GetWindowSize(window, &width, &height);
        Size = (width, height);
        input = new WindowInput(window);
        SDL_SetWindowMinimumSize(window, MinWidth, MinWidth * 16 / 9);
        SDL_ShowWindow(window);
    }

    /// <summary>The window's size, or while it is maximised or in full screen, the size that it had before.</summary>
    public (int Width, int Height) Size { get; private set; }

    static double SecondsNow => Stopwatch.GetTimestamp() / (double)Stopwatch.Frequency;

    bool FillsDesktop => (SDL_GetWindowFlags(window) & (SDL_WindowFlags.SDL_WINDOW_FULLSCREEN | SDL_WindowFlags.SDL_WINDOW_MAXIMIZED)) != 0;

    /// <summary>
    /// Opens a window in the given size or, by default, in the shape 9:16 and as high as the desktop allows. Returns null and the problem if there is
    /// no display.
    /// </summary>
    /// <param name="previousSize">The window's size in the last run. Used if no size is given and it still fits the desktop.</param>
    public static GameWindow? Open(string title, (int Width, int Height)? size, out string problem, (int Width, int Height)? previousSize = null)
    {
        problem = "";
        // Sets the name that the system shows for the program, such as in the list of windows and in the sound settings.
        SDL_SetAppMetadata(title, null, title);
        // Keeps SDL from handling signals, because Run lets .NET handle them.
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"u8);
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        // Passes the click that activates the window on to the game, too.
        SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1"u8);
        // Prefers X11, which Wayland desktops support, too. Through Wayland itself, SDL often does not notice that the window is minimised, and it can show
        // pixels from memory only with OpenGL. Wayland needs XDG_RUNTIME_DIR, and looking for it without this variable would print errors.
        bool mayHaveWayland = !string.IsNullOrEmpty(Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR"));
        if (OperatingSystem.IsLinux())
            SDL_SetHint(SDL_HINT_VIDEO_DRIVER, mayHaveWayland ? "x11,wayland"u8 : "x11"u8);
        // Makes the C library return the memory of freed pictures to the system, because Skia allocates pictures with the C library.
        Memory.FixMmapThreshold();

        if (GlSurface.MayHaveGraphicsCard && SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO))
        {
            GlSurface.SetBufferAttributes();
            var tried = Create(SDL_WindowFlags.SDL_WINDOW_OPENGL);
            if (tried != null && GlSurface.Create(tried) is { } surface)
                return new GameWindow(tried, surface);
            SDL_DestroyWindow(tried);
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
        }
        if (SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO))
        {
            // Keeps SDL from trying OpenGL on X11, because SDL would open the window again for each renderer that fails.
            if (SDL_GetCurrentVideoDriver() == "x11")
                SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0"u8);
            var window = Create(0);
            if (window != null)
                return new GameWindow(window, new RasterSurface(window));
        }
        problem = SDL_GetError() ?? "";
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
        return null;

        // Creates a window that stays hidden until drawing works. If OpenGL fails, the window is replaced, and would only flash on the screen.
        SDL_Window* Create(SDL_WindowFlags drawing)
        {
            var (width, height) = size ?? SizeForDesktop(previousSize);
            return SDL_CreateWindow(
                title,
                width,
                height,
                SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY | SDL_WindowFlags.SDL_WINDOW_HIDDEN | drawing
            );
        }
    }

    public void Resize(int width, int height) => SDL_SetWindowSize(window, width, height);

    /// <summary>Sets the icon that the system shows in its list of windows.</summary>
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
    /// <param name="shouldComeToFront">Called twice a second; when it returns true, the window comes to the front.</param>
    public void Run(App app, Func<bool>? shouldComeToFront = null)
    {
        using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Close);
        using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, Close);
        using var hungUp = PosixSignalRegistration.Create(PosixSignal.SIGHUP, Close);
        app.MakeCurrent();
        App.Clipboard = new SystemClipboard();
        // Hides the window at once, because the game may need more than a second to end, for example if the game server does not answer.
        App.Quitting += () =>
        {
            if (app.Next == null || mustClose)
                SDL_HideWindow(window);
        };
        if (surface is RasterSurface)
            App.Log.Info("drawing without OpenGL");
        var self = GCHandle.Alloc(this);
        SDL_AddEventWatch(&ContinueDuringResize, GCHandle.ToIntPtr(self));

        while (!app.HasQuit && !mustClose)
        {
            SDL_Event next;
            App.Clock.WallClock = DateTimeOffset.Now;
            while (SDL_PollEvent(&next))
                Handle(app, next);
            if (SecondsNow >= frontCheckAt)
            {
                frontCheckAt = SecondsNow + FrontCheckSeconds;
                if (shouldComeToFront?.Invoke() == true)
                    ComeToFront();
            }
            KeepScreenOn(app.IsVisible && App.Screen.StaysOn);
            if (!app.IsVisible)
            {
                // Runs no frames while the window is hidden. Waits for events, but only for a short time, to notice signals that end the program.
                SDL_WaitEventTimeout(null, 100);
                app.Idle();
                continue;
            }
            if (!RunFrames(app))
                SDL_DelayNS((ulong)(pace.SecondsToNext(SecondsNow) * 1e9));
        }
        SDL_RemoveEventWatch(&ContinueDuringResize, GCHandle.ToIntPtr(self));
        self.Free();
        app.End();
    }

    public void Dispose()
    {
        surface.Dispose();
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
    }

    static (int Width, int Height) SizeForDesktop((int Width, int Height)? previousSize)
    {
        SDL_Rect all,
            free;
        var display = SDL_GetPrimaryDisplay();
        if (!SDL_GetDisplayBounds(display, &all) || !SDL_GetDisplayUsableBounds(display, &free))
            return (540, 960);
        // Leaves space for the title bar, which grows with the desktop's text size. Leaves space for a desktop bar, too, if none is reported, because
        // some desktops do not report theirs.
        int maxHeight = free.h - (int)(TitleBarHeight * SDL_GetDisplayContentScale(display)) - (free.h == all.h ? DesktopBarHeight : 0);
        if (previousSize is { } size && size.Width <= free.w && size.Height <= maxHeight)
            return size;
        int height = Math.Min(maxHeight, free.w * 16 / 9);
        return (height * 9 / 16, height);
    }

    static void KeepScreenOn(bool on)
    {
        if (SDL_ScreenSaverEnabled() == on)
            _ = on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
    }

    // SDL calls this method for each event, from within SDL_PollEvent. On Windows and macOS, SDL_PollEvent does not return while the player moves or
    // resizes the window. SDL then sends events with a mark, on which the game continues.
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDLBool ContinueDuringResize(nint window, SDL_Event* next)
    {
        const int mark = 1;
        if (next->Type == SDL_EventType.SDL_EVENT_WINDOW_EXPOSED && next->window.data1 == mark && App.Current.IsVisible)
            ((GameWindow)GCHandle.FromIntPtr(window).Target!).RunFrames(App.Current);
        return true;
    }

    // Runs the updates that are due, and draws the result. Returns false if none is due yet.
    bool RunFrames(App app)
    {
        double now = SecondsNow;
        int steps = pace.UpdatesDue(now);
        if (steps == 0)
            return false;
        for (; steps > 0; steps--)
            app.Step(wallClock: DateTimeOffset.Now);
        skipsNext = !skipsNext && surface is RasterSurface && App.Screen.AllowsSkippedFrames && now > lastInputAt + FullRateSeconds;
        if (!app.HasQuit && !skipsNext)
            Draw(app);
        input.UpdateTextInput(App.Keyboard);
        return true;
    }

    void ComeToFront()
    {
        if ((SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_MINIMIZED) != 0)
            SDL_RestoreWindow(window);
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
                app.SetVisible(false);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED or SDL_EventType.SDL_EVENT_WINDOW_SHOWN or SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED:
                app.SetVisible(true);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESIZED when !FillsDesktop:
                Size = (next.window.data1, next.window.data2);
                break;
            case SDL_EventType.SDL_EVENT_KEY_DOWN when IsFullScreenKey(next.key):
                SDL_SetWindowFullscreen(window, (SDL_GetWindowFlags(window) & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) == 0);
                break;
            default:
                lastInputAt = SecondsNow;
                input.Handle(next, App.Touches, App.Keyboard);
                break;
        }
    }

    static bool IsFullScreenKey(in SDL_KeyboardEvent pressed) =>
        !pressed.repeat && (pressed.key == SDL_Keycode.SDLK_F11 || pressed.key == SDL_Keycode.SDLK_RETURN && (pressed.mod & SDL_Keymod.SDL_KMOD_ALT) != 0);

    void Draw(App app)
    {
        int width,
            height;
        if (!SDL_GetWindowSizeInPixels(window, &width, &height) || width < 1 || height < 1 || surface.Begin(width, height) is not { } canvas)
            return;
        app.Draw(canvas, width, height);
        surface.Show();
    }
}

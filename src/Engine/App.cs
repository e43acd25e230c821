using System.Collections.Concurrent;
using SkiaSharp;

namespace Hopreel.Engine;

/// <summary>
/// One run of the program, and the doors to what belongs to it. Whoever drives it (a window, a test, a picture tool)
/// calls <see cref="Step"/> sixty times a second and <see cref="Draw"/> when a picture is wanted, all on one thread.
/// The app last touched on a thread is that thread's current one, so several can live side by side.
/// </summary>
public sealed class App : IDisposable
{
    public const float FrameLength = 1 / 60f;

    [ThreadStatic] static App? current;

    readonly Clock clock = new();
    readonly Log log = new();
    readonly RandomSource random;
    readonly SceneObject root;
    readonly Scenes scenes = new();
    readonly Templates templates = new();
    readonly Screen screen = new();
    readonly Touches touches = new();
    readonly Keyboard keyboard = new();
    readonly Stills stills = new();
    readonly Painter painter;
    readonly ConcurrentQueue<Action> posted = new();
    readonly DelayedCalls delayed = new();
    readonly LayoutQueue layouts = new();
    readonly Mixer mixer = new();
    readonly ContentFiles content;
    readonly SoundBank sounds;
    readonly ArtStore art;
    Clipboard clipboard = new();
    object?[] runValues = new object?[64];
    Action<bool>? focusChanged;
    Action? idling;
    Action? quitting;
    bool quitRequested;

    internal readonly Schedule Updates = new();
    internal readonly RoutineSchedule Routines = new();
    internal readonly TweenSchedule Tweens = new();

    public App(AppSettings settings)
    {
        Settings = settings;
        current = this;
        // Otherwise the drawing library uses only what every processor can do, and takes half as long again.
        SKGraphics.Init();
        painter = new() { Stills = stills };
        random = new RandomSource(settings.Seed);
        content = new ContentFiles(settings.ContentFolder);
        // Sounds are made on other threads.
        sounds = new SoundBank(content, settings.CacheFolder, problem => Post(() => log.Error(problem)));
        art = new ArtStore(this);
        clock.WallClock = settings.Start;
        root = new SceneObject("Root") { Width = Screen.CanvasWidth, Height = Screen.CanvasHeight };
        root.BecomeRoot();
    }

    /// <summary>Raised when the program is minimised or hidden (false) and when it comes back (true).</summary>
    public static event Action<bool> FocusChanged
    {
        add => Current.focusChanged += value;
        remove => Current.focusChanged -= value;
    }

    /// <summary>Raised some times a second while the program is minimised or hidden, when no frame passes.</summary>
    public static event Action Idling
    {
        add => Current.idling += value;
        remove => Current.idling -= value;
    }

    /// <summary>Raised once, before anything is torn down, whichever way the program ends.</summary>
    public static event Action Quitting
    {
        add => Current.quitting += value;
        remove => Current.quitting -= value;
    }

    public static App Current => current ?? throw new InvalidOperationException("no app runs on this thread");

    public static Clock Clock => Current.clock;
    public static Log Log => Current.log;
    public static RandomSource Random => Current.random;
    public static Scenes Scenes => Current.scenes;
    public static Templates Templates => Current.templates;
    public static Screen Screen => Current.screen;
    public static Touches Touches => Current.touches;
    public static Keyboard Keyboard => Current.keyboard;

    public static Clipboard Clipboard
    {
        get => Current.clipboard;
        internal set => Current.clipboard = value;
    }

    public static Mixer Mixer => Current.mixer;
    public static SoundBank Sounds => Current.sounds;
    public static ContentFiles Content => Current.content;
    public static ArtStore Art => Current.art;

    /// <summary>The whole canvas. What is added here draws above the scenes.</summary>
    public static SceneObject Root => Current.root;

    public AppSettings Settings { get; }

    public bool HasQuit { get; private set; }

    public bool HasFocus { get; private set; } = true;

    /// <summary>Calls after some game time, in order of due time, never inside this call.</summary>
    public static void After(float seconds, Action call) => Current.delayed.Add(seconds, call);

    /// <summary>Works on other threads and hands the result back in a later frame, or what went wrong. Where nobody wants to hear of that, it is logged.</summary>
    public static void InBackground<T>(Func<Task<T>> work, Action<T> done, Action<Exception>? failed = null)
    {
        var app = Current;
        Task.Run(async () =>
        {
            try
            {
                var result = await work();
                app.Post(() => done(result));
            }
            catch (Exception e) { app.Post(() => (failed ?? (problem => Log.Error("background work", problem)))(e)); }
        });
    }

    /// <inheritdoc cref="InBackground{T}(Func{Task{T}}, Action{T}, Action{Exception})"/>
    public static void InBackground<T>(Func<T> work, Action<T> done) => InBackground(() => Task.FromResult(work()), done);

    /// <summary>Ends the program after this frame.</summary>
    public static void Quit() => Current.quitRequested = true;

    /// <summary>Runs a call at the start of the next frame. The one operation that any thread may use.</summary>
    public void Post(Action call) => posted.Enqueue(call);

    /// <summary>One frame of game time: input, posted results, tweens, routines and delayed calls, updates, late updates, end of frame, layout.</summary>
    /// <param name="seconds">How long the frame is.</param>
    /// <param name="wallClock">What the wall clock shows; without it, it moves on by that long.</param>
    public void Step(float seconds = FrameLength, DateTimeOffset? wallClock = null)
    {
        current = this;
        if (HasQuit) return;
        clock.WallClock = wallClock ?? clock.WallClock.AddSeconds(seconds);
        clock.Advance(seconds);
        mixer.Advance(seconds);

        touches.Deliver();
        keyboard.Deliver();
        for (int count = posted.Count; count > 0 && posted.TryDequeue(out var call); count--) Guard(call);
        Tweens.Step();
        Routines.Step(endOfFrame: false);
        delayed.Run();
        Updates.Update();
        Updates.LateUpdate();
        Routines.Step(endOfFrame: true);
        layouts.Arrange();

        if (quitRequested) End();
    }

    /// <summary>Draws the canvas into a surface of that many pixels, as large as it fits.</summary>
    public void Draw(SKCanvas canvas, int width, int height)
    {
        current = this;
        screen.Resize(width, height);
        layouts.Arrange();
        painter.Begin(canvas, screen.PixelsPerUnit);
        canvas.Clear(SKColors.Black);
        int saved = canvas.Save();
        canvas.Translate(width / 2f, height / 2f);
        canvas.Scale(screen.PixelsPerUnit);
        screen.SetStage(painter);
        root.DrawTree(painter);
        canvas.RestoreToCount(saved);
        stills.Tidy();
        screen.Drawings++;
    }

    /// <summary>Makes this the thread's current app.</summary>
    public void Enter() => current = this;

    /// <summary>Tells that the program was minimised or hidden, or is back.</summary>
    public void SetFocus(bool focus)
    {
        current = this;
        if (focus == HasFocus || HasQuit) return;
        HasFocus = focus;
        mixer.Paused = !focus;
        if (!focus) touches.LetGo();
        focusChanged.Raise(focus);
    }

    /// <summary>A moment in which the program is minimised or hidden.</summary>
    public void Idle()
    {
        current = this;
        idling.Raise();
    }

    /// <summary>The one road out: says so to everyone, then ends every object.</summary>
    public void End()
    {
        current = this;
        if (HasQuit) return;
        HasQuit = true;
        quitting.Raise();
        root.Destroy();
    }

    public void Dispose()
    {
        End();
        foreach (var value in runValues) (value as IDisposable)?.Dispose();
        stills.Dispose();
        art.Dispose();
        if (current == this) current = null;
    }

    internal static void AskForLayout(ILayout layout) => Current.layouts.Ask(layout);

    internal ref object? RunValue(int slot)
    {
        if (slot >= runValues.Length) Array.Resize(ref runValues, Math.Max(slot + 1, runValues.Length * 2));
        return ref runValues[slot];
    }

    internal void Guard(Action call)
    {
        try { call(); }
        catch (Exception e) { log.Error("call", e); }
    }
}

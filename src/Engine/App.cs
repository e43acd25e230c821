using System.Collections.Concurrent;
using SkiaSharp;

namespace Hopreel.Engine;

/// <summary>
/// One run of the program. Its static properties, such as <see cref="Clock"/> and <see cref="Art"/>, belong to the current app.
/// A window, a test or a tool calls <see cref="Step"/> for each frame, and <see cref="Draw"/> to show the result, all on one thread.
/// Each thread has its own current app, so several apps can run in one process. Creating, stepping or drawing an app makes it the current one.
/// </summary>
public sealed class App : IDisposable
{
    public const float FrameLength = 1 / 60f;

    /// <summary>How long the end of the app waits at most for background work that was started by <see cref="Quitting"/>.</summary>
    static readonly TimeSpan maxWaitAtEnd = TimeSpan.FromSeconds(1);

    [ThreadStatic]
    static App? current;

    readonly Clock clock = new();
    readonly Log log = new();
    readonly RandomSource random;
    readonly SceneObject root;
    readonly Scenes scenes = new();
    readonly Templates templates = new();
    readonly Screen screen = new();
    readonly Touches touches = new();
    readonly Keyboard keyboard = new();
    readonly BitmapCache bitmapCache = new();
    readonly Painter painter;
    readonly ConcurrentQueue<Action> posted = new();
    readonly DelayedCalls delayed = new();
    readonly LayoutQueue layouts = new();
    readonly Mixer mixer = new();
    readonly ContentFiles content;
    readonly SoundBank sounds;
    readonly ArtStore art;
    Clipboard clipboard = new();
    readonly List<Task> lastWork = [];
    object?[] runValues = new object?[64];
    Action<bool>? visibilityChanged;
    Action? idling;
    Action? quitting;
    int backgroundTasks;
    bool quitRequested;

    internal readonly UpdateSchedule Updates = new();
    internal readonly RoutineSchedule Routines = new();
    internal readonly TweenSchedule Tweens = new();

    public App(AppSettings settings)
    {
        Settings = settings;
        current = this;
        // Lets Skia use special instructions if the processor has them. Without these, drawing takes 1.5 times as long.
        SKGraphics.Init();
        painter = new() { BitmapCache = bitmapCache };
        random = new RandomSource(settings.Seed);
        content = new ContentFiles(settings.ContentFolder);
        // Posts the problems to this thread, because sounds are generated on other threads.
        sounds = new SoundBank(content, settings.CacheFolder, problem => Post(() => log.Error(problem)));
        art = new ArtStore(this);
        clock.WallClock = settings.StartTime;
        root = new SceneObject("Root") { Width = Screen.CanvasWidth, Height = Screen.CanvasHeight };
        root.BecomeRoot();
    }

    /// <summary>Raised when the window is minimised or hidden (false) and when it is visible again (true).</summary>
    public static event Action<bool> VisibilityChanged
    {
        add => Current.visibilityChanged += value;
        remove => Current.visibilityChanged -= value;
    }

    /// <summary>Raised several times a second while the window is minimised or hidden. No frames run then.</summary>
    public static event Action Idling
    {
        add => Current.idling += value;
        remove => Current.idling -= value;
    }

    /// <summary>Raised once when the app ends, before any object is destroyed.</summary>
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

    /// <summary>The root of all objects, as large as the canvas. Objects added to it are drawn in front of the scene.</summary>
    public static SceneObject Root => Current.root;

    public AppSettings Settings { get; }

    public bool HasQuit { get; private set; }

    /// <summary>Settings of the run that follows this one in the same window. Null if the program ends with this run.</summary>
    public AppSettings? Next { get; private set; }

    public bool IsVisible { get; private set; } = true;

    /// <summary>How many calls of <see cref="RunInBackground{T}(Func{Task{T}}, Action{T}, Action{Exception})"/> have not posted their callback yet.</summary>
    public int BackgroundTasks => Volatile.Read(ref backgroundTasks);

    /// <summary>Runs a callback after the given game time. Callbacks run in the order in which they are due, and never before this method returns.</summary>
    public static void After(float seconds, Action call) => Current.delayed.Add(seconds, call);

    /// <summary>
    /// Runs work on another thread, and passes its result or its exception to a callback on the game thread.
    /// Without <paramref name="failed"/>, exceptions are logged.
    /// </summary>
    public static void RunInBackground<T>(Func<Task<T>> work, Action<T> done, Action<Exception>? failed = null)
    {
        var app = Current;
        Interlocked.Increment(ref app.backgroundTasks);
        var running = Task.Run(async () =>
        {
            try
            {
                var result = await work();
                app.Post(() => done(result));
            }
            catch (Exception e)
            {
                app.Post(() => (failed ?? (problem => Log.Error("background work", problem)))(e));
            }
            Interlocked.Decrement(ref app.backgroundTasks);
        });
        if (app.HasQuit)
            app.lastWork.Add(running);
    }

    /// <inheritdoc cref="RunInBackground{T}(Func{Task{T}}, Action{T}, Action{Exception})"/>
    public static void RunInBackground<T>(Func<T> work, Action<T> done) => RunInBackground(() => Task.FromResult(work()), done);

    /// <summary>Ends the program after this frame.</summary>
    public static void Quit() => Current.quitRequested = true;

    /// <summary>Ends this run after this frame, and begins another one in the same window, with the folder of the given player.</summary>
    /// <param name="player">See <see cref="AppSettings.Player"/>.</param>
    /// <param name="begin">See <see cref="AppSettings.Begin"/>.</param>
    public static void BeginAgain(string player, Action begin)
    {
        Current.Next = Current.Settings with { Player = player, Begin = begin, Seed = Random.Range(0, int.MaxValue), StartTime = Clock.WallClock };
        Quit();
    }

    /// <summary>
    /// Runs a callback on the game thread, after the input of this or the next frame. This is the only method of the app that any thread may call.
    /// </summary>
    public void Post(Action call) => posted.Enqueue(call);

    /// <summary>
    /// Runs one frame, in this order: input, posted callbacks, tweens, routines, delayed calls, updates, late updates,
    /// routines that wait for the end of the frame, layout.
    /// </summary>
    /// <param name="seconds">Length of the frame.</param>
    /// <param name="wallClock">The local time. If null, the wall clock moves on by the length of the frame.</param>
    public void Step(float seconds = FrameLength, DateTimeOffset? wallClock = null)
    {
        current = this;
        if (HasQuit)
            return;
        Settings.WaitForOtherThreads?.Invoke();
        clock.WallClock = wallClock ?? clock.WallClock.AddSeconds(seconds);
        clock.Advance(seconds);
        mixer.Advance(seconds);

        touches.Deliver();
        keyboard.Deliver();
        for (int count = posted.Count; count > 0 && posted.TryDequeue(out var call); count--)
            CallSafely(call);
        Tweens.Step();
        Routines.Step(endOfFrame: false);
        delayed.Run();
        Updates.Update();
        Updates.LateUpdate();
        Routines.Step(endOfFrame: true);
        layouts.Arrange();

        Settings.WaitForOtherThreads?.Invoke();
        if (quitRequested)
            End();
    }

    /// <summary>Draws the app on a surface of the given size in pixels. The portrait canvas is centred, and as large as the surface allows.</summary>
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
        screen.DrawCurtainsAndClipToStage(painter);
        root.DrawTree(painter);
        canvas.RestoreToCount(saved);
        bitmapCache.FreeUnused();
        screen.DrawnFrames++;
    }

    /// <summary>Makes this the current app of the calling thread.</summary>
    public void MakeCurrent() => current = this;

    /// <summary>Tells the app that its window was minimised or hidden (false), or is visible again (true).</summary>
    public void SetVisible(bool visible)
    {
        current = this;
        if (visible == IsVisible || HasQuit)
            return;
        IsVisible = visible;
        mixer.IsPaused = !visible;
        if (!visible)
            touches.CancelAll();
        visibilityChanged.Raise(visible);
    }

    /// <summary>Called several times a second in place of <see cref="Step"/> while the window is minimised or hidden.</summary>
    public void Idle()
    {
        current = this;
        idling.Raise();
    }

    /// <summary>Ends the app: raises <see cref="Quitting"/>, then destroys all objects. Further calls have no effect.</summary>
    public void End()
    {
        current = this;
        if (HasQuit)
            return;
        HasQuit = true;
        quitting.Raise();
        // Waits for the answers to the last requests, because a server may skip a request if the program that has sent it has ended.
        Task.WaitAll([.. lastWork], maxWaitAtEnd);
        root.Destroy();
    }

    public void Dispose()
    {
        End();
        foreach (var value in runValues)
            (value as IDisposable)?.Dispose();
        bitmapCache.Dispose();
        art.Dispose();
        if (current == this)
            current = null;
    }

    internal static void RequestLayout(ILayout layout) => Current.layouts.Add(layout);

    internal ref object? RunValue(int slot)
    {
        if (slot >= runValues.Length)
            Array.Resize(ref runValues, Math.Max(slot + 1, runValues.Length * 2));
        return ref runValues[slot];
    }

    internal void CallSafely(Action call)
    {
        try
        {
            call();
        }
        catch (Exception e)
        {
            log.Error("call", e);
        }
    }
}

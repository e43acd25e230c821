using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Hopreel.Engine;

/// <summary>
/// Runs an app without a window, for tests, screenshots and benchmarks.
/// Time passes only in methods of this class, such as <see cref="Step"/>. Objects are found by name.
/// </summary>
public class Host : IDisposable
{
    readonly string? temporaryFolder;
    readonly List<string> errors = [];
    readonly Action? start;

    /// <param name="start">Creates the first objects. Called again for each run that follows in the same window.</param>
    /// <param name="dataFolder">Where the run stores its data. Null for a temporary folder that is deleted by <see cref="Dispose"/>.</param>
    /// <param name="settings">Changes the default settings of a run without a window.</param>
    public Host(Action? start = null, string? dataFolder = null, Func<AppSettings, AppSettings>? settings = null)
    {
        dataFolder ??= temporaryFolder = Directory.CreateTempSubdirectory("hopreel-").FullName;
        var defaults = new AppSettings
        {
            DataFolder = dataFolder,
            PicturesFolder = Path.Combine(dataFolder, "pictures"),
            DrawsInBackground = false,
            Seed = 1,
            StartTime = new DateTimeOffset(2030, 5, 15, 12, 0, 0, TimeSpan.Zero),
        };
        this.start = start;
        Begin(settings?.Invoke(defaults) ?? defaults);
    }

    public App App { get; private set; }

    /// <summary>All errors logged so far, with their stack traces.</summary>
    public IReadOnlyList<string> Errors => errors;

    /// <summary>Runs the app for the given time, rounded to whole frames. Runs at least one frame.</summary>
    public Host Step(float seconds = App.FrameLength)
    {
        int frames = Math.Max(1, (int)MathF.Round(seconds / App.FrameLength));
        for (int i = 0; i < frames; i++)
            RunFrame();
        return this;
    }

    /// <summary>Runs frames until the condition is true. Throws after two minutes of the app's time.</summary>
    public Host StepUntil(Func<bool> condition, [CallerArgumentExpression(nameof(condition))] string what = "")
    {
        const int maxFrames = 120 * 60;
        for (int frame = 0; !condition(); frame++)
        {
            if (frame == maxFrames)
                throw new TimeoutException($"timed out waiting for {what}");
            RunFrame();
        }
        return this;
    }

    /// <summary>Runs a single frame. If another run follows after it, begins that one.</summary>
    public Host RunFrame(float seconds = App.FrameLength)
    {
        App.Step(seconds);
        if (App is { HasQuit: true, Next: { } next })
        {
            App.Dispose();
            Begin(next);
        }
        return this;
    }

    /// <summary>Moves the wall clock forward within a single frame, as if the computer had been asleep.</summary>
    public Host Skip(TimeSpan time)
    {
        App.Step(App.FrameLength, MakeAppCurrent().WallClock + time);
        return this;
    }

    /// <summary>Returns the frontmost active object with that name, or null. Skips objects whose middle is clipped away, as by a scroll view.</summary>
    public SceneObject? Find(string name)
    {
        MakeAppCurrent();
        return FindFront(App.Root, target => target.Name == name);
    }

    public T Find<T>(string name)
        where T : class
    {
        MakeAppCurrent();
        return FindFront(App.Root, target => target.Name == name && target.Get<T>() != null)?.Get<T>()
            ?? throw new InvalidOperationException($"no {typeof(T).Name} named \"{name}\" is on screen");
    }

    /// <summary>Taps the middle of an object. Throws if the object is not on screen or another one covers it.</summary>
    public Host Tap(string name) => Tap(Find(name) ?? throw new InvalidOperationException($"nothing named \"{name}\" is on screen"));

    /// <inheritdoc cref="Tap(string)"/>
    public Host Tap(SceneObject target)
    {
        MakeAppCurrent();
        var middle = Middle(target);
        var hit = Touches.ObjectAt(middle);
        // A label on a button is not touchable itself: the tap goes to the button.
        var touched = target;
        while (touched is { Touchable: false, Parent: { } parent })
            touched = parent;
        for (var at = hit; at != touched && at != target; at = at.Parent)
            if (at == null)
                throw new InvalidOperationException($"{target} cannot be tapped: a tap would hit {hit?.ToString() ?? "nothing"}");
        return TapAt(middle);
    }

    /// <summary>Taps a point of the canvas. The origin is in the middle, and y points up.</summary>
    public Host TapAt(Vector2 point) => Down(point).Step().Up(point).Step();

    public Host Down(Vector2 point) => Touch(App.Touches.Down, point);

    public Host Move(Vector2 point) => Touch(App.Touches.Move, point);

    public Host Up(Vector2 point) => Touch(App.Touches.Up, point);

    public Host Drag(Vector2 from, Vector2 to, float seconds = .2f)
    {
        Down(from).Step();
        int frames = Math.Max(1, (int)(seconds / App.FrameLength));
        for (int i = 1; i <= frames; i++)
            Move(Vector2.Lerp(from, to, i / (float)frames)).Step();
        return Up(to).Step();
    }

    public Host Press(Key key)
    {
        MakeAppCurrent();
        App.Keyboard.Press(key);
        return Step();
    }

    public Host Type(string text)
    {
        MakeAppCurrent();
        App.Keyboard.Type(text);
        return Step();
    }

    public Host Minimise()
    {
        App.SetVisible(false);
        return this;
    }

    /// <summary>Lets time pass for a minimised program, in steps of a minute.</summary>
    public Host Idle(TimeSpan time)
    {
        var clock = MakeAppCurrent();
        for (var end = clock.WallClock + time; clock.WallClock < end; App.Idle())
            clock.WallClock += TimeSpan.FromMinutes(1);
        return this;
    }

    public Host Restore()
    {
        App.SetVisible(true);
        return this;
    }

    public Host Close()
    {
        App.End();
        return this;
    }

    public SKImage TakeScreenshot(int width = 540, int height = 960)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height));
        App.Draw(surface.Canvas, width, height);
        return surface.Snapshot();
    }

    /// <param name="moments">How many pictures are drawn side by side, a tenth of a second apart. More than one shows an animation.</param>
    public void SaveScreenshot(string file, int width = 540, int height = 960, int moments = 1)
    {
        using var strip = SKSurface.Create(new SKImageInfo(width * moments, height));
        for (int i = 0; i < moments; i++)
        {
            if (i > 0)
                Step(.1f);
            using var picture = TakeScreenshot(width, height);
            strip.Canvas.DrawImage(picture, i * width, 0, SKSamplingOptions.Default);
        }
        using var whole = strip.Snapshot();
        using var data = whole.Encode(SKEncodedImageFormat.Png, 100);
        using var stream = File.Create(file);
        data.SaveTo(stream);
    }

    public void Dispose()
    {
        App.Dispose();
        if (temporaryFolder != null)
            Directory.Delete(temporaryFolder, recursive: true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Returns the canvas point in the middle of an object.</summary>
    public static Vector2 Middle(SceneObject target)
    {
        var bounds = target.Bounds;
        return target.ToCanvas(new(bounds.MidX, -bounds.MidY));
    }

    [MemberNotNull(nameof(App))]
    void Begin(AppSettings settings)
    {
        App = new App(settings);
        App.Log.Written += (level, text, stack) =>
        {
            if (level == LogLevel.Error)
                errors.Add($"{text}\n{stack}");
        };
        start?.Invoke();
    }

    // Makes this host's app the current one of the thread.
    Clock MakeAppCurrent()
    {
        App.MakeCurrent();
        return App.Clock;
    }

    Host Touch(Action<float, float, int> what, Vector2 point)
    {
        MakeAppCurrent();
        var pixel = App.Screen.ToPixel(point);
        what(pixel.X, pixel.Y, 0);
        return this;
    }

    static SceneObject? FindFront(SceneObject at, Predicate<SceneObject> fits)
    {
        if (!at.IsActiveInTree)
            return null;
        for (int i = at.Children.Count - 1; i >= 0; i--)
            if (FindFront(at.Children[i], fits) is { } found)
                return found;
        return fits(at) && IsInView(at) ? at : null;
    }

    static bool IsInView(SceneObject target)
    {
        var middle = Middle(target);
        for (var at = target.Parent; at != null; at = at.Parent)
            if (at.ClipRadius != null && !at.Contains(middle))
                return false;
        return true;
    }
}

using SkiaSharp;

namespace Hopreel.Common.Ui.Windows;

/// <summary>
/// The window manager: windows by name, made on first request and kept; the stack of open windows, whose top has the
/// back key; and the queue of openings that wait until only the one at the bottom, normally the HUD, is left.
/// </summary>
public sealed class UIMainController : SceneObject
{
    /// <summary>Seconds between a window's closing and the next one's turn.</summary>
    const float QueueDelay = .5f;

    /// <summary>Seconds in which a sheet steps back behind another.</summary>
    const float SheetChange = .18f;

    static readonly PerRun<UIMainController?> live = new(() => null);

    readonly Dictionary<string, UIBaseWindow> windows = [];
    readonly List<UIBaseWindow> open = [];
    readonly Queue<(UIBaseWindow Window, Action Open)> waiting = [];
    readonly SceneObject layer = new("Windows") { Anchor = Anchor.Fill }, coverLayer = new("Covers") { Anchor = Anchor.Fill };

    UIMainController()
    {
        Name = "Canvas";
        Anchor = Anchor.Fill;
        KeepAcrossScenes = true;
        Animations = AddComponent(new UIWindowAnimationController());
        Add(layer);
        Add(coverLayer);
    }

    /// <summary>A window begins to close, and how many seconds the player had for it.</summary>
    public event Action<UIBaseWindow, float>? WindowClosing;

    /// <summary>The one window manager, made on first use.</summary>
    public static UIMainController Instance => live.Value ?? Create();

    public static bool HasInstance => live.Value.Exists();

    public UIWindowAnimationController Animations { get; }

    /// <summary>The window that popups join when they are made, so that they lie in front of what it shows.</summary>
    public UIBaseWindow? Home { get; set; }

    /// <summary>The window of that type, made on first request.</summary>
    public static T Window<T>() where T : UIBaseWindow =>
        WindowTemplate.NameOf(typeof(T)) is { } name && Instance.LoadWindow(name) is T window
            ? window
            : throw new InvalidOperationException($"no feature brings a {typeof(T).Name}, or it cannot be made");

    /// <summary>Opens the window of that type.</summary>
    public static T Open<T>() where T : UIBaseWindow
    {
        var window = Window<T>();
        window.OpenWindow();
        return window;
    }

    /// <summary>The window of that name if it was made already.</summary>
    public UIBaseWindow? GetWindow(string name) => windows.GetValueOrDefault(name);

    /// <summary>The window of that name, made on first request; null when there is none. For names that come from data.</summary>
    public UIBaseWindow? LoadWindow(string name)
    {
        if (windows.TryGetValue(name, out var known)) return known;
        if (!App.Templates.Has(name) || App.Templates.Build(name) is not UIBaseWindow window)
        {
            App.Log.Warn($"Windows [ {name} ] not found! ");
            return null;
        }
        // Registered before it joins the scene, since its own creation may ask for it.
        AddWindow(window);
        if (window.IsCover) coverLayer.Add(window);
        else if (Home != null) Home.AddChildPopup(window);
        else layer.Add(window);
        return window;
    }

    public void AddWindow(UIBaseWindow window) => windows[window.Name] = window;

    /// <summary>Unregisters a window and destroys it with its children.</summary>
    public void RemoveWindow(UIBaseWindow window)
    {
        windows.Remove(window.Name);
        Animations.RemoveWindowAnimation(window);
        RemoveWindowFromQueue(window);
        window.Destroy();
    }

    /// <summary>Puts an opening window on top of the stack.</summary>
    public void AddWindowToQueue(UIBaseWindow window)
    {
        if (!open.Remove(window)) window.OpenedAt = App.Clock.RealNow;
        open.Add(window);
        ShowTopSheet();
    }

    /// <summary>Takes a closing window off the stack; when one is left, the next waiting window gets its turn.</summary>
    public void RemoveWindowFromQueue(UIBaseWindow window)
    {
        if (open.Remove(window)) WindowClosing.Raise(window, (float)(App.Clock.RealNow - window.OpenedAt));
        ShowTopSheet();
        if (open.Count == 1 && waiting.Count > 0) App.After(QueueDelay, TryOpenWindowFromOpenQueue);
    }

    public int WindowCountInQueue() => open.Count;

    /// <summary>Another window lies in front of it.</summary>
    public bool IsBehind(UIBaseWindow window) => open.IndexOf(window) is >= 0 and var place && place < open.Count - 1;

    /// <summary>Only the window at the bottom is open, normally the HUD, and no other has its turn: the player looks at the map.</summary>
    public bool IsHomeInFront => open.Count == 1 && waiting.Count == 0;

    /// <summary>What the sheet in front hides of the world behind it.</summary>
    public SKRect? Hidden => open.FindLast(static window => window.IsSheet) is { Opacity: >= 1, Sheet: { Opacity: >= 1, IsActive: true } sheet } ? sheet.Hides : null;

    /// <summary>Something lies in front of all windows, such as a ribbon.</summary>
    public bool IsCovered => coverLayer.Children.Any(static cover => cover.Active);

    /// <summary>Opens a window now when at most one is open, else when its turn comes. A window may wait for several openings.</summary>
    /// <param name="opening">Opens it with what it is to show. The same one waits once.</param>
    public void OpenInQueue(UIBaseWindow window, Action opening)
    {
        if (open.Count < 2) opening();
        else if (!waiting.Contains((window, opening))) waiting.Enqueue((window, opening));
    }

    public void TryOpenWindowFromOpenQueue()
    {
        while (open.Count == 1 && waiting.TryDequeue(out var next))
            if (next.Window.Exists()) next.Open();
    }

    /// <summary>Closes every open window but the one at the bottom, and the HUD, which stays behind the loading window, too.</summary>
    public void CloseAllWindowByEscape()
    {
        foreach (var window in open.Skip(1).Where(window => window != Home).ToArray()) window.CloseWindow();
    }

    /// <summary>The names of the open windows, topmost first.</summary>
    public string GetAllActiveWindowNameId() =>
        string.Join('|', open.AsEnumerable().Reverse().Where(window => window.Exists()).Select(window => window.Name));

    protected override void OnCreate()
    {
        App.Keyboard.Back += TellTopWindow;
        App.Screen.Resized += ReachEdges;
        ReachEdges();
    }

    protected override void OnDestroy()
    {
        App.Keyboard.Back -= TellTopWindow;
        App.Screen.Resized -= ReachEdges;
    }

    // A cover is in front also of what was opened after it.
    void TellTopWindow() => (open.FindLast(window => window.IsCover) ?? open.LastOrDefault())?.TryCloseWindowByEscapeButton();

    // In a window taller than the canvas, bars belong to the window's edges.
    void ReachEdges() => Height = Math.Max(0, App.Screen.VisibleSize.Y - Screen.CanvasHeight);

    // Sheets that shimmer through one another are hard to read.
    void ShowTopSheet()
    {
        var top = open.FindLast(window => window.IsSheet);
        foreach (var sheet in open)
        {
            if (!sheet.IsSheet) continue;
            sheet.KillTweens();
            sheet.FadeTo(sheet == top ? 1 : 0, SheetChange).Unscaled();
        }
    }

    static UIMainController Create()
    {
        var controller = new UIMainController();
        // Windows ask for the manager while they are made, so it must be known before it joins the scene.
        live.Value = controller;
        App.Root.Add(controller);
        return controller;
    }
}

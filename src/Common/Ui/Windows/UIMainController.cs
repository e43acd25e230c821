using SkiaSharp;

namespace Hopreel.Common.Ui.Windows;

/// <summary>
/// The window manager. It knows windows by name and creates them on first use. It keeps the stack of open windows, and passes the back key to the window in
/// front. It also keeps a queue of windows that open when only the bottom one, normally the HUD, is left. Despite their names, <see cref="AddWindowToQueue"/>,
/// <see cref="RemoveWindowFromQueue"/> and <see cref="WindowCountInQueue"/> are about the stack.
/// </summary>
public sealed class UIMainController : SceneObject
{
    /// <summary>Seconds between the closing of a window and the opening of the next one in the queue.</summary>
    const float QueueDelay = .5f;

    static readonly PerRun<UIMainController?> instance = new(() => null);

    readonly Dictionary<string, UIBaseWindow> windows = [];
    readonly List<UIBaseWindow> open = [];
    readonly Queue<(UIBaseWindow Window, Action Open)> waiting = [];
    readonly SceneObject layer = new("Windows") { Anchor = Anchor.Fill },
        coverLayer = new("Covers") { Anchor = Anchor.Fill };

    UIMainController()
    {
        Name = "Canvas";
        Anchor = Anchor.Fill;
        KeepAcrossScenes = true;
        Animations = AddComponent(new UIWindowAnimationController());
        Add(layer);
        Add(coverLayer);
    }

    /// <summary>Raised when a window on the stack begins to close, with the seconds for which it was open.</summary>
    public event Action<UIBaseWindow, float>? WindowClosing;

    /// <summary>The only window manager, created on first use.</summary>
    public static UIMainController Instance => instance.Value ?? Create();

    public static bool HasInstance => instance.Value.Exists();

    public UIWindowAnimationController Animations { get; }

    /// <summary>
    /// New windows other than covers become popups of this window, so that they are in front of its content. Normally the HUD. Null before there is a HUD.
    /// </summary>
    public UIBaseWindow? Home { get; set; }

    /// <summary>Returns the window of this type. Creates it on first use.</summary>
    public static T Window<T>()
        where T : UIBaseWindow =>
        WindowTemplate.NameOf(typeof(T)) is { } name && Instance.LoadWindow(name) is T window
            ? window
            : throw new InvalidOperationException($"no feature registers a {typeof(T).Name}, or it cannot be created");

    /// <summary>Opens the window of this type, and returns it.</summary>
    public static T Open<T>()
        where T : UIBaseWindow
    {
        var window = Window<T>();
        window.OpenWindow();
        return window;
    }

    /// <summary>Returns the window of this name, or null if it has not been created yet.</summary>
    public UIBaseWindow? GetWindow(string name) => windows.GetValueOrDefault(name);

    /// <summary>
    /// Returns the window of this name, or null if there is none. Creates it on first use. For windows that the caller knows only by name.
    /// </summary>
    public UIBaseWindow? LoadWindow(string name)
    {
        if (windows.TryGetValue(name, out var known))
            return known;
        if (!App.Templates.Has(name) || App.Templates.Build(name) is not UIBaseWindow window)
        {
            App.Log.Warn($"Windows [ {name} ] not found! ");
            return null;
        }
        // Registers the window before it joins the scene, because the window's own set-up may ask for it.
        AddWindow(window);
        if (window.IsCover)
            coverLayer.Add(window);
        else if (Home != null)
            Home.AddChildPopup(window);
        else
            layer.Add(window);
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
        if (!open.Remove(window))
            window.OpenedAt = App.Clock.RealNow;
        open.Add(window);
        ShowTopPanel();
    }

    /// <summary>Takes a closing window off the stack. If only one window is left on the stack, the next window in the queue opens.</summary>
    public void RemoveWindowFromQueue(UIBaseWindow window)
    {
        if (open.Remove(window))
            WindowClosing.Raise(window, (float)(App.Clock.RealNow - window.OpenedAt));
        ShowTopPanel();
        if (open.Count == 1 && waiting.Count > 0)
            App.After(QueueDelay, TryOpenWindowFromOpenQueue);
    }

    public int WindowCountInQueue() => open.Count;

    /// <summary>Whether another window is in front of this one.</summary>
    public bool IsBehind(UIBaseWindow window) => open.IndexOf(window) is >= 0 and var place && place < open.Count - 1;

    /// <summary>Whether the player sees the map: only the bottom window, normally the HUD, is open, and none waits in the queue.</summary>
    public bool IsHomeInFront => open.Count == 1 && waiting.Count == 0;

    /// <summary>The area in which the front panel hides everything behind it. Null if there is no panel, or while it fades.</summary>
    public SKRect? HiddenArea => TopPanelWindow is { Opacity: >= 1, Panel: PopupPanel { Opacity: >= 1, IsActiveInTree: true } panel } ? panel.HiddenArea : null;

    /// <summary>Whether something is in front of all windows, such as an achievement ribbon.</summary>
    public bool IsCovered => coverLayer.Children.Any(static cover => cover.Active);

    /// <summary>
    /// Opens a window now if at most one is open, otherwise when its turn comes. A window can be in the queue several times, with different content.
    /// </summary>
    /// <param name="opening">Sets what the window shows, and opens it. The same delegate is queued only once.</param>
    public void OpenInQueue(UIBaseWindow window, Action opening)
    {
        if (open.Count < 2)
            opening();
        else if (!waiting.Contains((window, opening)))
            waiting.Enqueue((window, opening));
    }

    public void TryOpenWindowFromOpenQueue()
    {
        while (open.Count == 1 && waiting.TryDequeue(out var next))
            if (next.Window.Exists())
                next.Open();
    }

    /// <summary>
    /// Closes all open windows except the HUD and the bottom one. These are two windows at the start of the game, because the loading window is then at the
    /// bottom.
    /// </summary>
    public void CloseAllWindowByEscape()
    {
        foreach (var window in open.Skip(1).Where(window => window != Home).ToArray())
            window.CloseWindow();
    }

    /// <summary>The names of the open windows, topmost first.</summary>
    public string GetAllActiveWindowNameId() => string.Join('|', open.AsEnumerable().Reverse().Where(window => window.Exists()).Select(window => window.Name));

    protected override void OnCreate()
    {
        App.Keyboard.BackPressed += PassBackKeyToTopWindow;
        App.Screen.Resized += FitHeightToWindow;
        FitHeightToWindow();
    }

    protected override void OnDestroy()
    {
        App.Keyboard.BackPressed -= PassBackKeyToTopWindow;
        App.Screen.Resized -= FitHeightToWindow;
    }

    // The frontmost window with a panel. Covers stay in front even of windows that were opened later.
    UIBaseWindow? TopPanelWindow =>
        open.FindLast(static window => window is { Panel: not null, IsCover: true }) ?? open.FindLast(static window => window.Panel != null);

    // Passes the back key to a cover first, because covers stay in front even of windows that were opened later.
    void PassBackKeyToTopWindow() => (open.FindLast(window => window.IsCover) ?? open.LastOrDefault())?.TryCloseWindowByEscapeButton();

    // Makes this object reach the upper and lower edges of the program's window, which may be taller than the canvas. Bars belong at the edges of the window.
    void FitHeightToWindow() => Height = Math.Max(0, App.Screen.VisibleSize.Y - Screen.CanvasHeight);

    // Shows only the topmost panel, because panels that show through one another are hard to read.
    void ShowTopPanel()
    {
        var top = TopPanelWindow;
        foreach (var window in open)
        {
            if (window.Panel == null)
                continue;
            window.KillTweens();
            window.FadeTo(window == top ? 1 : 0, UITweenWindowAnimation.DimSeconds).Ease(Ease.Linear).Unscaled();
        }
    }

    static UIMainController Create()
    {
        var controller = new UIMainController();
        // Windows use the manager while they are created, so it must be known before it joins the scene.
        instance.Value = controller;
        App.Root.Add(controller);
        return controller;
    }
}

using Hopreel.Common.Ui.Hud;

namespace Hopreel.Common.Ui.Windows;

/// <summary>
/// Base class of all windows. An open window usually has a place on the stack of open windows, can have popups of its own, and reacts to the back key. A
/// closed window is kept, to be opened again. <see cref="UIMainController"/> finds a window by the name of its object.
/// </summary>
public abstract class UIBaseWindow : SceneObject
{
    public enum WindowState
    {
        Open = 0,
        Closed = 1,
        CloseAnimation = 2,
        OpenAnimation = 3,
    }

    bool staysOffStack;

    protected UIBaseWindow() => Anchor = Anchor.Fill;

    public WindowState CurrentState { get; private set; } = WindowState.Closed;

    /// <summary>The animation with which the window opens and closes. Null to open and close at once.</summary>
    public UIBaseWindowAnimation? WindowAnimation { get; protected set; }

    /// <summary>The parent object for popups of this window. Null if this window cannot have popups.</summary>
    protected SceneObject? ContainerForPopups { get; set; }

    /// <summary>When the window was opened, in real seconds since the start of the game.</summary>
    internal double OpenedAt { get; set; }

    /// <summary>Whether this window is a cover. Covers are always in front of all other windows.</summary>
    protected internal virtual bool IsCover => false;

    /// <summary>
    /// The panel that this window shows in front of the darkened map. If several open windows have a panel, only the topmost one is visible. Null if the window
    /// has none.
    /// </summary>
    internal SceneObject? Panel { get; private set; }

    /// <summary>Whether the window opens as soon as it is created.</summary>
    protected virtual bool StartsOpen => false;

    protected bool IsEscapePrevented { get; private set; }

    public virtual void OpenWindow()
    {
        UIMainController.Instance.Animations.PlayOpenAnimation(this);
        if (!staysOffStack)
            UIMainController.Instance.AddWindowToQueue(this);
    }

    /// <summary>Opens the window now if at most one is open, otherwise when its turn comes. Does nothing if it is already open.</summary>
    public virtual void OpenWindowInQueue()
    {
        if (!IsWindowVisible())
            UIMainController.Instance.OpenInQueue(this, OpenWindow);
    }

    /// <summary>Closes the window. It leaves the stack when the animation starts, not when it ends.</summary>
    public virtual void CloseWindow()
    {
        UIMainController.Instance.Animations.PlayCloseAnimation(this);
        if (!staysOffStack)
            UIMainController.Instance.RemoveWindowFromQueue(this);
    }

    public virtual void TryCloseWindowByEscapeButton()
    {
        if (!IsEscapePrevented)
            CloseWindow();
    }

    public virtual void HideWindowImmediately()
    {
        WindowAnimation?.HideImmediately();
        Active = false;
        SwitchState(WindowState.Closed);
        if (!staysOffStack)
            UIMainController.Instance.RemoveWindowFromQueue(this);
    }

    public virtual void ShowWindowImmediately()
    {
        WindowAnimation?.ShowImmediately();
        Active = true;
        SwitchState(WindowState.Open);
        if (!staysOffStack)
            UIMainController.Instance.AddWindowToQueue(this);
    }

    public virtual void SwitchState(WindowState state)
    {
        CurrentState = state;
        // A closing window ignores taps. Otherwise the player could buy or collect something a second time.
        Interactable = IsWindowVisible();
    }

    public virtual bool IsWindowVisible() => CurrentState is WindowState.Open or WindowState.OpenAnimation;

    public bool IsWindowCompletelyOpen() => CurrentState == WindowState.Open;

    public bool IsWindowCompletelyClosed() => CurrentState == WindowState.Closed;

    public void PreventWindowEscape(bool prevent) => IsEscapePrevented = prevent;

    /// <summary>Sets whether the window stays off the stack of open windows.</summary>
    public void PreventWindowQueue(bool prevent) => staysOffStack = prevent;

    /// <summary>Makes another window a popup of this one. Does nothing if this window cannot have popups.</summary>
    public void AddChildPopup(UIBaseWindow popup) => ContainerForPopups?.Add(popup);

    /// <summary>Creates the window's objects, before the window joins the scene.</summary>
    protected internal virtual void Layout() { }

    protected sealed override void OnCreate() => CreateWindow();

    /// <summary>Adds a panel and a backdrop that darkens the map behind it, with the usual animation. The panel's own button closes the window.</summary>
    /// <param name="showsCounters">Whether the player always sees their coins above the panel. Otherwise they only do when a reward arrives.</param>
    protected void Show(PopupPanel panel, bool showsCounters = false)
    {
        ShowCustomPanel(panel, showsCounters);
        panel.CloseButton.Clicked += OnCloseButtonClick;
    }

    /// <summary>Like <see cref="Show"/>, for a panel that is not a <see cref="PopupPanel"/>. It needs a button of its own that closes the window.</summary>
    /// <inheritdoc cref="Show"/>
    protected void ShowCustomPanel(SceneObject panel, bool showsCounters)
    {
        Panel = panel;
        var backdrop = Add(new WindowBackdrop());
        Add(panel);
        // Covers have no counters, because rewards fly behind them.
        if (!IsCover)
            Add(UICurrencyController.CreateForWindow(isTemporary: !showsCounters));
        WindowAnimation = new UITweenWindowAnimation(panel, backdrop);
    }

    protected virtual void OnCloseButtonClick() => CloseWindow();

    /// <summary>Called when the window has joined the scene. An override must call the base method first, and then subscribe to events.</summary>
    protected virtual void CreateWindow()
    {
        if (StartsOpen)
            OpenWindow();
        else
            HideWindowImmediately();
    }

    protected override void OnDestroy()
    {
        foreach (var popup in ContainerForPopups?.Children.OfType<UIBaseWindow>() ?? [])
            UIMainController.Instance.RemoveWindow(popup);
    }
}

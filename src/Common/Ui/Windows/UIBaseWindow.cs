namespace Hopreel.Common.Ui.Windows;

/// <summary>
/// Base of every window: four states, opening and closing with or without an animation, a place on the stack of open
/// windows, popups of its own, and an answer to the back key. A closed window is kept and opened again.
/// Its name is its name in the window manager.
/// </summary>
public abstract class UIBaseWindow : SceneObject
{
    public enum WindowState { Open = 0, Closed = 1, CloseAnimation = 2, OpenAnimation = 3 }

    readonly List<UIBaseWindow> childPopups = [];
    bool preventQueue;

    protected UIBaseWindow() => Anchor = Anchor.Fill;

    public WindowState CurrentState { get; private set; } = WindowState.Closed;

    /// <summary>How it opens and closes; without one it does so at once.</summary>
    public UIBaseWindowAnimation? WindowAnimation { get; protected set; }

    /// <summary>Where its popups live, if it takes any in.</summary>
    protected SceneObject? ContainerForPopups { get; set; }

    /// <summary>In real seconds since the start.</summary>
    internal double OpenedAt { get; set; }

    /// <summary>Whether it lies over every other kind of window, such as the loading window.</summary>
    protected internal virtual bool IsCover => false;

    /// <summary>Whether it is a sheet of paper in front of the dimmed world. Of several only the topmost is seen.</summary>
    internal bool IsSheet => Sheet != null;

    internal PopupPanel? Sheet { get; private set; }

    /// <summary>Whether it stands open as soon as it is made.</summary>
    protected virtual bool StartsOpen => false;

    protected bool IsEscapePrevented { get; private set; }

    public virtual void OpenWindow()
    {
        UIMainController.Instance.Animations.PlayOpenAnimation(this);
        if (!preventQueue) UIMainController.Instance.AddWindowToQueue(this);
    }

    /// <summary>Opens now when at most one window is open, else when its turn comes.</summary>
    public virtual void OpenWindowInQueue() => UIMainController.Instance.OpenInQueue(this, OpenWindow);

    /// <summary>The window leaves the stack as its closing begins, not as it ends.</summary>
    public virtual void CloseWindow()
    {
        UIMainController.Instance.Animations.PlayCloseAnimation(this);
        if (!preventQueue) UIMainController.Instance.RemoveWindowFromQueue(this);
    }

    public virtual void TryCloseWindowByEscapeButton()
    {
        if (!IsEscapePrevented) CloseWindow();
    }

    public virtual void HideWindowImmediately()
    {
        WindowAnimation?.HideImmediately();
        Active = false;
        SwitchState(WindowState.Closed);
        if (!preventQueue) UIMainController.Instance.RemoveWindowFromQueue(this);
    }

    public virtual void ShowWindowImmediately()
    {
        WindowAnimation?.ShowImmediately();
        Active = true;
        SwitchState(WindowState.Open);
        if (!preventQueue) UIMainController.Instance.AddWindowToQueue(this);
    }

    public virtual void SwitchState(WindowState state)
    {
        CurrentState = state;
        // What is on its way out must not be bought or claimed once more.
        Interactable = IsWindowVisible();
    }

    public virtual bool IsWindowVisible() => CurrentState is WindowState.Open or WindowState.OpenAnimation;

    public bool IsWindowCompletelyOpen() => CurrentState == WindowState.Open;

    public bool IsWindowCompletelyClosed() => CurrentState == WindowState.Closed;

    public void PreventWindowEscape(bool prevent) => IsEscapePrevented = prevent;

    /// <summary>Keeps its opening and closing away from the stack of open windows.</summary>
    public void PreventWindowQueue(bool prevent) => preventQueue = prevent;

    /// <summary>Takes a popup in, so that it lies among this window's popups.</summary>
    public void AddChildPopup(UIBaseWindow popup)
    {
        if (ContainerForPopups == null || childPopups.Contains(popup)) return;
        ContainerForPopups.Add(popup);
        childPopups.Add(popup);
    }

    /// <summary>Makes the objects of the window and wires its fields, before it joins the scene.</summary>
    protected internal virtual void Layout() { }

    protected sealed override void OnCreate() => CreateWindow();

    /// <summary>Shows a panel in front of the dimmed world. It grows in, and its closing button closes the window.</summary>
    protected void Show(PopupPanel panel)
    {
        Sheet = panel;
        var dusk = Add(new Cover { Colour = Styles.Dusk });
        Add(panel);
        panel.CloseButton.Clicked += OnCloseButtonClick;
        WindowAnimation = new UITweenWindowAnimation(panel, dusk);
    }

    protected virtual void OnCloseButtonClick() => CloseWindow();

    /// <summary>The window has joined the scene: call the base, then listen to what it shows.</summary>
    protected virtual void CreateWindow()
    {
        if (StartsOpen) OpenWindow();
        else HideWindowImmediately();
    }

    protected override void OnDestroy()
    {
        foreach (var child in childPopups.ToArray()) UIMainController.Instance.RemoveWindow(child);
    }
}

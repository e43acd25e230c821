using WindowState = Hopreel.Common.Ui.Windows.UIBaseWindow.WindowState;

namespace Hopreel.Common.Ui.Windows;

/// <summary>Runs the animations with which windows open and close, and sets the windows' states.</summary>
public sealed class UIWindowAnimationController : Component
{
    readonly List<UIBaseWindow> animated = [];

    /// <summary>Whether a window is opening or closing.</summary>
    public bool IsBusy => animated.Count > 0;

    public void PlayOpenAnimation(UIBaseWindow window)
    {
        window.Active = true;
        window.MoveToFront();
        if (window.WindowAnimation is not { } animation)
        {
            window.SwitchState(WindowState.Open);
            return;
        }
        if (window.IsWindowVisible())
            return;
        window.SwitchState(WindowState.OpenAnimation);
        animation.PlayOpenAnimation();
        AddToAnimated(window);
    }

    public void PlayCloseAnimation(UIBaseWindow window)
    {
        if (window.WindowAnimation is not { } animation || window.IsWindowCompletelyClosed())
        {
            window.Active = false;
            window.SwitchState(WindowState.Closed);
            return;
        }
        if (!window.IsWindowVisible())
            return;
        window.SwitchState(WindowState.CloseAnimation);
        animation.PlayCloseAnimation();
        AddToAnimated(window);
    }

    public void RemoveWindowAnimation(UIBaseWindow window) => animated.Remove(window);

    protected override void OnUpdate()
    {
        for (int i = 0; i < animated.Count; i++)
        {
            var window = animated[i];
            if (window.Exists() && !AdvanceAnimation(window))
                continue;
            animated.RemoveAt(i--);
        }
    }

    void AddToAnimated(UIBaseWindow window)
    {
        if (!animated.Contains(window))
            animated.Add(window);
    }

    // Advances a window's animation by one frame. Returns true if the animation is over, or if the window was shown or hidden immediately in the meantime.
    static bool AdvanceAnimation(UIBaseWindow window)
    {
        if (window.CurrentState is WindowState.OpenAnimation or WindowState.CloseAnimation)
        {
            window.WindowAnimation!.UpdateAnimation();
            if (window.WindowAnimation.IsAnimationPlaying)
                return false;
            window.SwitchState(window.CurrentState == WindowState.OpenAnimation ? WindowState.Open : WindowState.Closed);
        }
        if (window.IsWindowCompletelyClosed())
            window.Active = false;
        // Checks the state again, because the window may have started to open or close again as soon as its state changed.
        return window.CurrentState is WindowState.Open or WindowState.Closed;
    }
}

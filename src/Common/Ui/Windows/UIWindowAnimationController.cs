using WindowState = Hopreel.Common.Ui.Windows.UIBaseWindow.WindowState;

namespace Hopreel.Common.Ui.Windows;

/// <summary>Takes windows through their opening and closing, and settles their state when the animation has ended.</summary>
public sealed class UIWindowAnimationController : Component
{
    readonly List<UIBaseWindow> animated = [];

    /// <summary>Whether a window is on its way.</summary>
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
        if (window.IsWindowVisible()) return;
        window.SwitchState(WindowState.OpenAnimation);
        animation.PlayOpenAnimation();
        Follow(window);
    }

    public void PlayCloseAnimation(UIBaseWindow window)
    {
        if (window.WindowAnimation is not { } animation || window.IsWindowCompletelyClosed())
        {
            window.Active = false;
            window.SwitchState(WindowState.Closed);
            return;
        }
        if (!window.IsWindowVisible()) return;
        window.SwitchState(WindowState.CloseAnimation);
        animation.PlayCloseAnimation();
        Follow(window);
    }

    public void RemoveWindowAnimation(UIBaseWindow window) => animated.Remove(window);

    protected override void OnUpdate()
    {
        for (int i = 0; i < animated.Count; i++)
        {
            var window = animated[i];
            if (window.Exists() && !Settle(window)) continue;
            animated.RemoveAt(i--);
        }
    }

    void Follow(UIBaseWindow window)
    {
        if (!animated.Contains(window)) animated.Add(window);
    }

    // A window that was jumped to one of its ends meanwhile has nothing left to settle.
    static bool Settle(UIBaseWindow window)
    {
        if (window.CurrentState is WindowState.OpenAnimation or WindowState.CloseAnimation)
        {
            window.WindowAnimation!.UpdateAnimation();
            if (window.WindowAnimation.IsAnimationPlaying) return false;
            window.SwitchState(window.CurrentState == WindowState.OpenAnimation ? WindowState.Open : WindowState.Closed);
        }
        if (window.IsWindowCompletelyClosed()) window.Active = false;
        // Having settled, it may have turned round at once.
        return window.CurrentState is WindowState.Open or WindowState.Closed;
    }
}

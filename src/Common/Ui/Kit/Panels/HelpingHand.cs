namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>
/// A hand that shows the player where to tap. It appears after a short wait, and stays as long as it is needed and no other window is in front.
/// </summary>
public sealed class HelpingHand(Func<bool> isNeeded) : Skeleton("hand", "idle")
{
    const float ShowDelaySeconds = 2.5f,
        FadeSeconds = .3f;

    float waited;

    protected override void OnEnable() => Opacity = waited = 0;

    protected override void OnUpdate()
    {
        base.OnUpdate();
        waited = isNeeded() && !IsBehindWindow ? waited + App.Clock.Delta : 0;
        Opacity = Math.Clamp(Opacity + App.Clock.Delta / (waited > ShowDelaySeconds ? FadeSeconds : -FadeSeconds), 0, 1);
    }

    // A hand on the map belongs to no window, but every window in front of the HUD is also in front of the map.
    bool IsBehindWindow => (GetInParents<UIBaseWindow>() ?? UIMainController.Instance.Home) is { } window && UIMainController.Instance.IsBehind(window);
}

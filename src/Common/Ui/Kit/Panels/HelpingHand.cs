namespace Hopreel.Common.Ui.Kit.Panels;

/// <summary>A hand that shows a new player where to tap. It appears after a short wait, and stays as long as it is needed.</summary>
public sealed class HelpingHand(Func<bool> isNeeded) : Skeleton("hand", "idle")
{
    const float ShowDelaySeconds = 2.5f,
        FadeSeconds = .3f;

    float waited;

    protected override void OnEnable() => Opacity = waited = 0;

    protected override void OnUpdate()
    {
        base.OnUpdate();
        waited = isNeeded() ? waited + App.Clock.Delta : 0;
        Opacity = Math.Clamp((waited - ShowDelaySeconds) / FadeSeconds, 0, 1);
    }
}

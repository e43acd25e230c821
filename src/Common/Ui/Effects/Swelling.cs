namespace Hopreel.Common.Ui.Effects;

/// <summary>
/// Makes its object, such as a balloon, swell while the player holds it. If the player holds it too long, the object bursts and comes back after a while.
/// </summary>
sealed class Swelling : Component
{
    /// <summary>Seconds that the player must hold the object until it bursts.</summary>
    const float BurstSeconds = 2;

    /// <summary>How much larger the object is when it bursts, as a share of its usual size.</summary>
    const float Growth = .4f;

    /// <summary>Seconds until the object comes back after it has burst.</summary>
    const float ReturnSeconds = 4;

    Button button = null!;
    float held,
        usualScale;

    protected override void OnStart() => (button, usualScale) = (Object.GetInChildren<Button>()!, Object.Parent!.Scale);

    protected override void OnUpdate()
    {
        float delta = App.Clock.Delta;
        held = button.IsPressed ? held + delta : Math.Max(0, held - 8 * delta);
        var holder = Object.Parent!;
        holder.Scale = usualScale * (1 + Growth * Ease.OutSine.At(Math.Min(1, held / BurstSeconds)));
        if (held < BurstSeconds)
            return;

        held = 0;
        AudioManager.PlaySceneSound("balloonBurst");
        holder.Add(Sparkle.Confetti(60));
        Object.Active = false;
        App.After(ReturnSeconds, () =>
        {
            Object.Active = true;
            Object.ScaleFrom(0, .5f).Ease(Ease.OutBack);
        });
    }
}

namespace Hopreel.Common.Ui.Effects;

/// <summary>Makes its object swell while the player holds it. Held too long, it bursts, and comes back after a while.</summary>
sealed class Swelling : Component
{
    /// <summary>Seconds until it bursts, how much larger it is by then, and seconds until it is back.</summary>
    const float BurstSeconds = 2,
        Growth = .4f,
        ReturnSeconds = 4;

    Button button = null!;
    float held;

    protected override void OnStart() => button = Object.GetInChildren<Button>()!;

    protected override void OnUpdate()
    {
        float delta = App.Clock.Delta;
        held = button.IsPressed ? held + delta : Math.Max(0, held - 8 * delta);
        var holder = Object.Parent!;
        holder.Scale = 1 + Growth * Ease.OutSine.At(Math.Min(1, held / BurstSeconds));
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

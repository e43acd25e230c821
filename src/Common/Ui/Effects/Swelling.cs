namespace Hopreel.Common.Ui.Effects;

/// <summary>Swells as long as a finger rests on it. Whoever does not let go in time hears it burst; after a while there are new ones.</summary>
sealed class Swelling : Component
{
    /// <summary>Seconds that it bears, how much larger it is by then, and seconds until the new ones come.</summary>
    const float Bears = 2, Growth = .4f, NewAfter = 4;

    Button button = null!;
    float held;

    protected override void OnStart() => button = Object.GetBelow<Button>()!;

    protected override void OnUpdate()
    {
        float delta = App.Clock.Delta;
        held = button.IsHeld ? held + delta : Math.Max(0, held - 8 * delta);
        var holder = Object.Parent!;
        holder.Scale = 1 + Growth * Ease.OutSine.At(Math.Min(1, held / Bears));
        if (held < Bears) return;

        held = 0;
        AudioManager.PlaySceneSound("balloonBurst");
        holder.Add(Sparkle.Confetti(60));
        Object.Active = false;
        App.After(NewAfter, () =>
        {
            Object.Active = true;
            Object.ScaleFrom(0, .5f).Ease(Ease.OutBack);
        });
    }
}

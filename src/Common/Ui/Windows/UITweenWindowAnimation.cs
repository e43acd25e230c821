namespace Hopreel.Common.Ui.Windows;

/// <summary>
/// The usual animation. To open, the panel grows to a little more than its size and back, while what is behind it darkens. Closing is quicker: the
/// panel grows for a moment, then shrinks and disappears.
/// </summary>
public sealed class UITweenWindowAnimation(SceneObject body, SceneObject backdrop) : UIBaseWindowAnimation
{
    const float SmallScale = .62f,
        Stiffness = 430,
        Damping = 25,
        Swell = 1.5f;
    const float AppearSeconds = .1f,
        VanishSeconds = .15f;

    /// <summary>
    /// Seconds in which everything behind a window becomes dark or bright. The same in both directions, so that it stays dark while one window replaces another.
    /// </summary>
    internal const float DimSeconds = .18f;

    bool open;
    float speed;

    public override bool IsAnimationPlaying =>
        open
            ? body.Opacity < 1 || backdrop.Opacity < 1 || MathF.Abs(body.Scale - 1) > .002f || MathF.Abs(speed) > .03f
            : body.Opacity > 0 || backdrop.Opacity > 0;

    public override void PlayOpenAnimation()
    {
        open = true;
        PlayOpenAudio();
    }

    public override void PlayCloseAnimation()
    {
        open = false;
        speed = Swell;
        PlayCloseAudio();
    }

    public override void UpdateAnimation()
    {
        float seconds = Step;
        speed += (((open ? 1 : SmallScale) - body.Scale) * Stiffness - speed * Damping) * seconds;
        body.Scale += speed * seconds;
        Fade(body, seconds / (open ? AppearSeconds : -VanishSeconds));
        Fade(backdrop, seconds / (open ? DimSeconds : -DimSeconds));
        if (!IsAnimationPlaying)
            Jump(open);
    }

    public override void HideImmediately() => Jump(toOpen: false);

    public override void ShowImmediately() => Jump(toOpen: true);

    static void Fade(SceneObject target, float by) => target.Opacity = Math.Clamp(target.Opacity + by, 0, 1);

    void Jump(bool toOpen)
    {
        (open, speed) = (toOpen, 0);
        body.Scale = toOpen ? 1 : SmallScale;
        body.Opacity = backdrop.Opacity = toOpen ? 1 : 0;
    }
}

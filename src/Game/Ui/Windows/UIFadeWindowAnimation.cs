/*
 * Fades by moving the window's opacity towards a target. The Play methods only set that target and
 * start the sound; UpdateAnimation does the moving, from whatever opacity the window has.
 */
namespace Hopreel.Game.Ui.Windows;

/// <summary>The whole window fades in and out, silently unless it is given sounds.</summary>
public sealed class UIFadeWindowAnimation : UIBaseWindowAnimation
{
    readonly SceneObject window;
    readonly float openSeconds, closeSeconds;
    float target;

    public UIFadeWindowAnimation(SceneObject window, float openSeconds, float closeSeconds)
    {
        (this.window, this.openSeconds, this.closeSeconds) = (window, openSeconds, closeSeconds);
        // An object initializer runs after this, so it can still choose sounds.
        OpenClipType = CloseClipType = AudioClipType.None;
    }

    public override bool IsAnimationPlaying => window.Opacity != target;

    public override void PlayOpenAnimation()
    {
        target = 1;
        PlayOpenAudio();
    }

    public override void PlayCloseAnimation()
    {
        target = 0;
        PlayCloseAudio();
    }

    /// <summary>
    /// With openSeconds at .2, a Step of .05 adds .25. The clamp ends at exactly 0 or 1, which the
    /// comparison in IsAnimationPlaying relies on.
    /// </summary>
    public override void UpdateAnimation() =>
        window.Opacity = Math.Clamp(window.Opacity + Step / (target > 0 ? openSeconds : -closeSeconds), 0, 1);

    public override void HideImmediately() => window.Opacity = target = 0;

    public override void ShowImmediately() => window.Opacity = target = 1;
}

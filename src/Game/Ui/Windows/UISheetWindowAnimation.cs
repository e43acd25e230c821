/*
 * Moves a sheet and dims its backdrop by one shared value, shown, which UpdateAnimation carries
 * towards target; Show turns it into a position and an opacity.
 */
namespace Hopreel.Game.Ui.Windows;

/// <summary>A sheet slides up over the lower edge, while the world behind dims. Closing, it slides back.</summary>
public sealed class UISheetWindowAnimation(SceneObject sheet, SceneObject backdrop) : UIBaseWindowAnimation
{
    const float OpenSeconds = .35f, CloseSeconds = .2f;

    /// <summary>
    /// Shares of the way, 0 closed and 1 open; a change of direction midway continues from shown.
    /// </summary>
    float shown, target;

    public override bool IsAnimationPlaying => shown != target;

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

    public override void UpdateAnimation() => Show(Math.Clamp(shown + Step / (target > 0 ? OpenSeconds : -CloseSeconds), 0, 1));

    public override void HideImmediately() => Show(target = 0);

    public override void ShowImmediately() => Show(target = 1);

    void Show(float share)
    {
        shown = share;
        backdrop.Opacity = share;
        // At share .5 the ease gives .875, so a sheet 800 high stands at -100; at 0 it stands at
        // -800, at 1 at 0.
        sheet.Y = (Ease.OutCubic.At(share) - 1) * sheet.Height;
    }
}

namespace Hopreel.Common.Ui.Windows;

/// <summary>Slides a panel up from the lower edge, while what is behind it darkens. To close, slides it back down.</summary>
public sealed class UISheetWindowAnimation(SceneObject sheet, SceneObject backdrop) : UIEvenWindowAnimation(openSeconds: .35f, closeSeconds: .2f)
{
    protected override void Show(float share)
    {
        backdrop.Opacity = share;
        sheet.Y = (Ease.OutCubic.At(share) - 1) * sheet.Height;
    }
}

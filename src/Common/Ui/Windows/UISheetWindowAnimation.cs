namespace Hopreel.Common.Ui.Windows;

/// <summary>A sheet slides up over the lower edge, while the world behind dims. Closing, it slides back.</summary>
public sealed class UISheetWindowAnimation(SceneObject sheet, SceneObject backdrop) : UIEvenWindowAnimation(openSeconds: .35f, closeSeconds: .2f)
{
    protected override void Show(float share)
    {
        backdrop.Opacity = share;
        sheet.Y = (Ease.OutCubic.At(share) - 1) * sheet.Height;
    }
}

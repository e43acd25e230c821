namespace Hopreel.Common.Ui.Effects;

/// <summary>Slides its object out of view and back. The hidden object is inactive, so it gets neither touches nor updates.</summary>
public sealed class UITweenMoveAnimationWithDisable(float awayX, float awayY) : UITweenMoveAnimation(awayX, awayY)
{
    public override void ShowElement(UIAnimationMode mode = UIAnimationMode.Default)
    {
        Object.Active = true;
        base.ShowElement(mode);
    }

    protected override void OnArrived()
    {
        if (!IsElementShown)
            Object.Active = false;
    }
}

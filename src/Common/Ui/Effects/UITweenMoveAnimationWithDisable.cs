namespace Hopreel.Common.Ui.Effects;

/// <summary>The same, and away it is inactive: it takes no touches and no time.</summary>
public sealed class UITweenMoveAnimationWithDisable(float awayX, float awayY) : UITweenMoveAnimation(awayX, awayY)
{
    public override void ShowElement(UIAnimationMode mode = UIAnimationMode.Default)
    {
        Object.Active = true;
        base.ShowElement(mode);
    }

    protected override void OnArrived()
    {
        if (!IsElementShown) Object.Active = false;
    }
}

namespace Hopreel.Common.Ui.Effects;

/// <summary>Slides its object between its original position and a hidden one, which is a given distance away.</summary>
public class UITweenMoveAnimation(float awayX, float awayY) : UIElementBaseAnimation
{
    Vector2 shownPlace;
    Tween? lastTween;

    public float Duration { get; init; } = .4f;

    public bool IsElementShown { get; private set; } = true;

    public override bool IsAnimationPlaying => lastTween is { IsDone: false };

    Vector2 HiddenPlace => shownPlace + new Vector2(awayX, awayY);

    public override void ShowElement(UIAnimationMode mode = UIAnimationMode.Default)
    {
        IsElementShown = true;
        Move(HiddenPlace, shownPlace, Ease.OutBack, mode);
    }

    public override void HideElement(UIAnimationMode mode = UIAnimationMode.Default)
    {
        IsElementShown = false;
        Move(shownPlace, HiddenPlace, Ease.InCubic, mode);
    }

    /// <summary>Called when the object has arrived at its shown or hidden position.</summary>
    protected virtual void OnArrived() { }

    protected override void OnCreate() => shownPlace = Object.Position;

    void Move(Vector2 from, Vector2 to, Ease ease, UIAnimationMode mode)
    {
        // A tween that is still running would pull the object back.
        lastTween?.Kill();
        if (mode == UIAnimationMode.Force)
            Object.Position = from;
        if (mode == UIAnimationMode.Immediate || Object.Position == to)
        {
            Object.Position = to;
            OnArrived();
        }
        else
            lastTween = Object.MoveTo(to.X, to.Y, Duration).Ease(ease).OnComplete(OnArrived);
    }
}

using SkiaSharp;

namespace Hopreel.Common.Ui.Popups;

/// <summary>
/// Something flies in front of everything from one place to another, and is gone when it is there. Nothing can be touched
/// meanwhile. Whoever opened it hears of the arrival.
/// </summary>
public sealed class UIFlyToolPopup : UIPopupWindow
{
    const float Poise = .3f, FlightSeconds = .7f, LastScale = .6f, FadeDelay = .6f, FadeSeconds = .2f;

    SceneObject? flyObject;

    /// <summary>Call it right before opening.</summary>
    /// <param name="fade">Whether it fades away on the last part of its way.</param>
    public void SetData(SceneObject flyObject, SceneObject fromObject, SceneObject toObject, bool fade = false)
    {
        // What can be tapped may be tapped again on its way.
        if (flyObject == this.flyObject) return;
        this.flyObject.OrNull()?.Destroy();
        this.flyObject = flyObject;
        var (from, to) = (fromObject.WorldPosition, toObject.WorldPosition);
        flyObject.MoveTo(this, keepWorldPlace: true);
        flyObject.WorldPosition = from;
        new Sequence(flyObject)
            .Append(flyObject.WorldMoveTo(to, FlightSeconds).Delay(Poise).Ease(Ease.InOutSine))
            .Insert(0, flyObject.ScaleTo(flyObject.ScaleX * LastScale, flyObject.ScaleY * LastScale, FlightSeconds))
            .OnComplete(() => CloseWindow(PopupCallbackType.Accepted));
        if (fade) flyObject.FadeTo(0, FadeSeconds).Delay(FadeDelay);
    }

    public override void CloseWindow()
    {
        flyObject.OrNull()?.Destroy();
        base.CloseWindow();
    }

    protected internal override void Layout() => Add(new Cover { Colour = SKColors.Transparent });
}

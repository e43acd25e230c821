using SkiaSharp;

namespace Hopreel.Common.Ui.Popups;

/// <summary>
/// Moves an object from one place to another, in front of the map and its windows, and destroys it there. Nothing else can be touched in the meantime. The
/// popup reports the arrival as its result.
/// </summary>
public sealed class UIFlyToolPopup : UIPopupWindow
{
    const float StartDelaySeconds = .3f,
        FlightSeconds = .7f,
        LastScale = .6f,
        FadeDelay = .6f,
        FadeSeconds = .2f;

    SceneObject? flyObject;

    /// <summary>Sets the object to move, and where it starts and ends. Call this right before opening the popup.</summary>
    /// <param name="fade">Whether the object fades out on the last part of its way.</param>
    public void SetData(SceneObject flyObject, SceneObject fromObject, SceneObject toObject, bool fade = false)
    {
        // Ignores an object that is already on its way, because the player may tap it again.
        if (flyObject == this.flyObject)
            return;
        this.flyObject.OrNull()?.Destroy();
        this.flyObject = flyObject;
        var (from, to) = (fromObject.WorldPosition, toObject.WorldPosition);
        flyObject.SetParent(this, keepWorldPosition: true);
        flyObject.WorldPosition = from;
        new Sequence(flyObject)
            .Append(flyObject.WorldMoveTo(to, FlightSeconds).Delay(StartDelaySeconds).Ease(Ease.InOutSine))
            .Insert(0, flyObject.ScaleTo(flyObject.ScaleX * LastScale, flyObject.ScaleY * LastScale, FlightSeconds))
            .OnComplete(() => CloseWindow(PopupCallbackType.Accepted));
        if (fade)
            flyObject.FadeTo(0, FadeSeconds).Delay(FadeDelay);
    }

    public override void CloseWindow()
    {
        flyObject.OrNull()?.Destroy();
        base.CloseWindow();
    }

    protected internal override void Layout() => Add(new ScreenOverlay { Colour = SKColors.Transparent });
}

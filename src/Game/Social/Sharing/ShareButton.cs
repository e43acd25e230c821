namespace Hopreel.Game.Social.Sharing;

/// <summary>A small camera button that appears when something great has just happened. Players who do not want to share it can simply go on playing.</summary>
public sealed class ShareButton : Button
{
    const float Side = 104, Growing = .45f, Shrinking = .2f;

    SysShareType type;
    int number;

    public ShareButton() : base("icons/camera")
    {
        (Name, Width, Height, Active) = ("Share", Side, Side, false);
        Clicked += () =>
        {
            UISysSharePopup.Open(type, number);
            Leave();
        };
    }

    /// <param name="delay">Seconds until the button appears. They give the player time to enjoy the moment.</param>
    /// <inheritdoc cref="UISysSharePopup.Open"/>
    public void Offer(SysShareType type, int number = 0, float delay = 0)
    {
        if (!GameController.Instance!.GameSettings.sharingSettings.enableNativeShare) return;
        (this.type, this.number) = (type, number);
        this.KillTweens();
        (Active, Scale) = (true, 0);
        this.ScaleTo(1, Growing).Delay(delay).Ease(Ease.OutBack);
    }

    public void Leave()
    {
        if (!Active) return;
        this.KillTweens();
        this.ScaleTo(0, Shrinking).Ease(Ease.InBack).OnComplete(() => Active = false);
    }
}

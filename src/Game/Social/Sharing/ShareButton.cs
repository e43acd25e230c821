namespace Hopreel.Game.Social.Sharing;

/// <summary>A small camera button that appears when something great has just happened. Players who do not want to share it can simply go on playing.</summary>
public sealed class ShareButton : Button
{
    const float Side = 104,
        GrowSeconds = .45f,
        ShrinkSeconds = .2f;

    SysShareType type;
    int number;

    public ShareButton()
        : base("icons/camera")
    {
        (Name, Width, Height, Active) = ("Share", Side, Side, false);
        Clicked += () =>
        {
            UISysSharePopup.Open(type, number);
            Hide();
        };
    }

    /// <param name="delay">Seconds until the button appears. They give the player time to enjoy the moment.</param>
    /// <inheritdoc cref="UISysSharePopup.Open"/>
    public void Offer(SysShareType type, int number = 0, float delay = 0)
    {
        if (!GameController.Instance.GameSettings.sharingSettings.enableNativeShare)
            return;
        (this.type, this.number) = (type, number);
        this.KillTweens();
        (Active, Scale) = (true, 0);
        this.ScaleTo(1, GrowSeconds).Delay(delay).Ease(Ease.OutBack);
    }

    public void Hide()
    {
        if (!Active)
            return;
        this.KillTweens();
        this.ScaleTo(0, ShrinkSeconds).Ease(Ease.InBack).OnComplete(() => Active = false);
    }
}

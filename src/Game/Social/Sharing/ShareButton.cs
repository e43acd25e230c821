namespace Hopreel.Game.Social.Sharing;

/// <summary>A little camera that comes where something great has just happened. Who does not care for it has nothing to close.</summary>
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

    /// <param name="delay">Seconds in which the player may enjoy it first.</param>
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

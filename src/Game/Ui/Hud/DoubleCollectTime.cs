namespace Hopreel.Game.Ui.Hud;

/// <summary>How long what the player collects still counts twice. Nothing is seen when it does not.</summary>
public sealed class DoubleCollectTime : SceneObject
{
    readonly SceneObject sign = new("DoubleCollect")
    {
        Anchor = Anchor.Fill, Active = false,
        Children =
        [
            new KitIcon("icons/double-collect", 62) { Anchor = Anchor.Left, X = 24 },
            new Caption("", Styles.Time) { X = 26, Components = [new Countdown(() => GameController.Instance!.GetInfinityDoubleCollectLeft())] },
        ],
    };

    public DoubleCollectTime()
    {
        (Width, Height) = (200, 60);
        Add(sign);
    }

    protected override void OnUpdate() => sign.Active = GameController.Instance!.DoubleChip.IsRunning == true;
}

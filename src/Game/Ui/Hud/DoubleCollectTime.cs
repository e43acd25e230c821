namespace Hopreel.Game.Ui.Hud;

/// <summary>How long what the player collects for quests and the like still counts twice. Nothing is seen when it does not.</summary>
public sealed class DoubleCollectTime : SceneObject
{
    const float SignWidth = 176;

    readonly Button sign = new("kit/banner-small")
    {
        Name = "DoubleCollect", Width = SignWidth, Active = false,
        Children =
        [
            new KitIcon("icons/double-collect", 70) { Anchor = Anchor.Left, X = 28, Y = 3 },
            new Caption("", Styles.Time with { Size = 32 }) { X = 24, Y = 3, Components = [new Countdown(() => GameController.Instance!.GetInfinityDoubleCollectLeft())] },
        ],
    };

    public DoubleCollectTime()
    {
        sign.Clicked += () => UIGameWindow.Instance!.ShowBubble(sign, "HUD.DoubleCollect.Tip");
        Add(sign);
    }

    protected override void OnUpdate()
    {
        sign.Active = GameController.Instance!.DoubleChip.IsRunning;
        Width = sign.Active ? SignWidth : 0;
    }
}

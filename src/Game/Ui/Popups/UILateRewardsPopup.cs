namespace Hopreel.Game.Ui.Popups;

/// <summary>Tells the player what an earlier run still owed him when it ended. He has it by now.</summary>
public sealed class UILateRewardsPopup : UIPopupWindow
{
    const float PillWidth = 232;

    readonly Grid pills = new(columns: 3, gap: 20);

    /// <summary>Opens when there is something to tell, and tells it once.</summary>
    public static void TellOnce()
    {
        if (GameController.Instance is { Arrived.Count: > 0 }) UIMainController.Window<UILateRewardsPopup>().OpenWindowInQueue();
    }

    public override void OpenWindow()
    {
        var arrived = GameController.Instance!.Arrived;
        pills.DestroyChildren();
        foreach (var (goods, amount) in arrived)
        {
            var pill = pills.Add(new KitPill(goods.Icon, PillWidth));
            pill.Number.Text = goods.Words(amount);
        }
        arrived.Clear();
        base.OpenWindow();
    }

    protected internal override void Layout()
    {
        Show(new PopupPanel("LateRewards.Title")
        {
            Children =
            [
                new GreetingRabbit(),
                PopupPanel.Paragraph("LateRewards.Text"),
                pills,
                new KitButton(ButtonColour.Green, "LateRewards.Thanks", 420) { WhenClicked = () => CloseWindow(PopupCallbackType.Accepted) },
            ],
        });
    }
}

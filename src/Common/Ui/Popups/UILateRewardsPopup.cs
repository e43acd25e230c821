namespace Hopreel.Common.Ui.Popups;

/// <summary>Tells the player what an earlier run still owed him when it ended. He has it by now.</summary>
public sealed class UILateRewardsPopup : UIPopupWindow
{
    const float PillWidth = 232, Gap = 20;

    const int MostInRow = 3;

    readonly Column pills = new(Gap);

    static Dictionary<Goods, int> Arrived => GameController.Instance!.Arrived;

    /// <summary>Tells once what there is to tell. What is little flies to its counter, without a window.</summary>
    public static void TellOnce()
    {
        if (!Goods.AreLittle(Arrived.Select(thing => (thing.Key, thing.Value))))
        {
            UIMainController.Instance.OpenInQueue(UIMainController.Window<UILateRewardsPopup>(), Tell);
            return;
        }
        foreach (var (goods, amount) in Arrived) UIAnimationAssistant.main.ShowArrival(goods, amount);
        Arrived.Clear();
    }

    // When its turn comes, he may have left the game that this came to.
    static void Tell()
    {
        if (Arrived.Count > 0) UIMainController.Open<UILateRewardsPopup>();
    }

    public override void OpenWindow()
    {
        pills.DestroyChildren();
        foreach (var row in Arrived.Chunk(MostInRow)) pills.Add(new Row(Gap) { Children = [.. row.Select(thing => Pill(thing.Key, thing.Value))] });
        Arrived.Clear();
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

    static KitPill Pill(Goods goods, int amount)
    {
        var pill = new KitPill(goods.Icon, PillWidth);
        pill.Number.Text = goods.Words(amount);
        return pill;
    }
}

namespace Hopreel.Common.Ui.Popups;

/// <summary>
/// Shows rewards that the player won when they last played, but did not receive because the game ended too early. The player already has these rewards when
/// the popup opens, but they fly to their counters when it closes.
/// </summary>
public sealed class UILateRewardsPopup : UIPopupWindow
{
    const float PillWidth = 232,
        Gap = 20;

    const int MaxInRow = 3;

    readonly Column pills = new(Gap);

    static Dictionary<Goods, int> LateRewards => GameController.Instance.LateRewards;

    /// <summary>Shows the late rewards once, if there are any. A small reward only flies to its counter, without a window.</summary>
    public static void TellOnce()
    {
        if (!Goods.IsSmallReward(LateRewards.Select(thing => (thing.Key, thing.Value))))
        {
            UIMainController.Instance.OpenInQueue(UIMainController.Window<UILateRewardsPopup>(), Tell);
            return;
        }
        UIAnimationAssistant.main.ShowLateRewards();
    }

    // By the time of the window's turn, the player may have switched to another saved game. Then there is nothing left to show.
    static void Tell()
    {
        if (LateRewards.Count > 0)
            UIMainController.Open<UILateRewardsPopup>();
    }

    public override void OpenWindow()
    {
        pills.DestroyChildren();
        foreach (var row in LateRewards.Chunk(MaxInRow))
            pills.Add(new Row(Gap) { Children = [.. row.Select(thing => Pill(thing.Key, thing.Value))] });
        base.OpenWindow();
    }

    public override void CloseWindow()
    {
        base.CloseWindow();
        UIAnimationAssistant.main.ShowLateRewards();
    }

    protected internal override void Layout()
    {
        Show(
            new PopupPanel("LateRewards.Title")
            {
                Children =
                [
                    new GreetingRabbit(),
                    PopupPanel.Paragraph("LateRewards.Text"),
                    pills,
                    new KitButton(ButtonColour.Green, "LateRewards.Thanks", 420) { WhenClicked = () => CloseWindow(PopupCallbackType.Accepted) },
                ],
            }
        );
    }

    static KitPill Pill(Goods goods, int amount)
    {
        var pill = new KitPill(goods.Icon, PillWidth);
        pill.Number.Text = goods.FormatAmount(amount);
        return pill;
    }
}

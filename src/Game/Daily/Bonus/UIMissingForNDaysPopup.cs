using Hopreel.Common.Gifts;

namespace Hopreel.Game.Daily.Bonus;

/// <summary>
/// Offers three boxes to a player who was away for several days. The player picks
/// one. If they close the window instead, it opens again when the game next starts.
/// </summary>
public sealed class UIMissingForNDaysPopup : UIPopupWindow
{
    const float BoxWidth = 230,
        BoxHeight = 340,
        BoxScale = .75f;

    static readonly string[] boxes = ["giftbox2_3", "giftbox2_0", "giftbox2_1"];

    // Stays closed if the gift was taken while the window waited in the queue.
    public override void OpenWindow()
    {
        if (DailyBonusController.Instance.ReturnGift != null)
            base.OpenWindow();
    }

    protected internal override void Layout() =>
        Show(
            new PopupPanel("MissingForNDaysPopup.Title")
            {
                Children =
                [
                    new GreetingRabbit(),
                    PopupPanel.Paragraph("MissingForNDaysPopup.Text"),
                    new Row(20) { Children = [.. boxes.Select(CreateBoxButton)] },
                ],
            }
        );

    Button CreateBoxButton(string look, int number)
    {
        var box = GiftPack.CreateBox(look);
        (box.Anchor, box.Scale) = (Anchor.Bottom, BoxScale);
        box.Player.Play("jump", loop: true);
        return new()
        {
            Name = $"Box {number}",
            Width = BoxWidth,
            Height = BoxHeight,
            Children = [box],
            WhenClicked = () =>
            {
                CloseWindow(PopupCallbackType.Accepted);
                DailyBonusController.Instance.GiveReturnGift(look);
            },
        };
    }
}

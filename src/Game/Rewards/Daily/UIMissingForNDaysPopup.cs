/*
 * Shows three boxes that look alike, since they share the skin of the one ReturnGift. The pick
 * does not change the gift: a tap on any box just closes the window, and CloseWindow hands the
 * gift over through DailyBonusController.
 */
namespace Hopreel.Game.Rewards.Daily;

/// <summary>Greets a player who was away for days with three boxes, of which he picks one.</summary>
public sealed class UIMissingForNDaysPopup : UIPopupWindow
{
    const int Boxes = 3;
    const float BoxWidth = 230, BoxHeight = 300, BoxScale = .75f;

    readonly Skeleton[] boxes = [.. Enumerable.Range(0, Boxes).Select(_ => new Skeleton("giftbox") { Anchor = Anchor.Bottom, Scale = BoxScale })];

    public override void OpenWindow()
    {
        foreach (var box in boxes)
        {
            // With no return gift set, the boxes fall back to giftbox_0.
            box.Player.Skin = DailyBonusController.Instance!.ReturnGift?.box ?? "giftbox_0";
            box.Player.Play("jump", loop: true);
        }
        base.OpenWindow();
    }

    protected internal override void Layout() => Show(new PopupPanel("MissingForNDaysPopup.Title")
    {
        Children =
        [
            PopupPanel.Paragraph("MissingForNDaysPopup.Text"),
            new Row(20) { Children = [.. boxes.Select(Frame)] },
        ],
    });

    /// <summary>Whoever does not choose gets a box all the same.</summary>
    public override void CloseWindow()
    {
        // Read before the base call, which may end the visibility. A close while the window is not
        // visible gives nothing.
        bool wasOpen = IsWindowVisible();
        base.CloseWindow();
        if (wasOpen) DailyBonusController.Instance!.GiveReturnGift();
    }

    Button Frame(Skeleton box, int number) => new()
    {
        Name = $"Box {number}", Width = BoxWidth, Height = BoxHeight, WhenClicked = () => CloseWindow(PopupCallbackType.Accepted), Children = [box],
    };
}

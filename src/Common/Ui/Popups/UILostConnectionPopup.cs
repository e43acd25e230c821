namespace Hopreel.Common.Ui.Popups;

/// <summary>One message with a picture and one button. It lies over everything, also over the loading window.</summary>
public sealed class UILostConnectionPopup : UIPopupWindow
{
    const float PlateSide = 230, IconSide = 142;

    Image icon = null!;
    Caption text = null!;
    KitButton button = null!;

    protected internal override bool IsCover => true;

    /// <summary>Says something at once. The button answers with Accepted.</summary>
    public static void Tell(PopupMessage message, Action<PopupCallbackParameters>? callback = null)
    {
        var popup = UIMainController.Window<UILostConnectionPopup>();
        popup.icon.Picture = App.Art.Get(message.Icon);
        popup.text.Key = message.TextKey;
        popup.button.Word.Key = message.ButtonKey;
        popup.OpenPopup(callback);
    }

    /// <summary>The game server does not answer. The button asks it once more.</summary>
    public static void OfferAgain(Action ask) => Tell(PopupMessage.CheckConnection, answer =>
    {
        if (answer.CallbackType == PopupCallbackType.Accepted) ask();
    });

    /// <summary>The same for what a window asks. Once it is closed it could not, so then nothing is said.</summary>
    public static void OfferAgain(UIBaseWindow window, Func<IEnumerator<Wait>> ask)
    {
        if (window.IsWindowVisible()) OfferAgain(() => window.Run(ask()));
    }

    protected override void OnCloseButtonClick() => CloseWindow(PopupCallbackType.Denied);

    protected internal override void Layout()
    {
        var panel = new PopupPanel
        {
            Children =
            [
                text = PopupPanel.Paragraph(),
                button = new KitButton(ButtonColour.Green, "LostConnectionPopup.OK", 420) { Name = "Accept", WhenClicked = () => CloseWindow(PopupCallbackType.Accepted) },
            ],
        };
        // A picture sits on the upper edge in place of the ribbon.
        panel.Ribbon.Active = false;
        panel.Frame.Add(new Image("kit/button-round")
        {
            Anchor = Anchor.Top, Width = PlateSide, Height = PlateSide,
            Children = [icon = new KitIcon("icons/info", IconSide) { Y = 14 }],
        });
        Show(panel);
    }
}

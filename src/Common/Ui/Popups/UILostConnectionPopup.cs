namespace Hopreel.Common.Ui.Popups;

/// <summary>Shows any message with an icon and one button. This popup is in front of everything, even the loading window.</summary>
public sealed class UILostConnectionPopup : UIPopupWindow
{
    const float PlateSide = 230,
        IconSide = 142;

    Image icon = null!;
    Caption text = null!;
    KitButton button = null!;

    protected internal override bool IsCover => true;

    /// <summary>Shows a message at once. Its button reports <see cref="PopupCallbackType.Accepted"/>.</summary>
    public static void Tell(PopupMessage message, Action<PopupCallbackParameters>? callback = null)
    {
        var popup = UIMainController.Window<UILostConnectionPopup>();
        popup.icon.Picture = App.Art.Get(message.Icon);
        popup.text.Key = message.TextKey;
        popup.button.Word.Key = message.ButtonKey;
        popup.OpenPopup(callback);
    }

    /// <summary>Says that the game server does not answer. The button repeats the request.</summary>
    public static void OfferRetry(Action ask) => Tell(PopupMessage.CheckConnection, answer =>
        {
            if (answer.CallbackType == PopupCallbackType.Accepted)
                ask();
        });

    /// <summary>
    /// Says that the game server has not answered a window's request. The button repeats the request. If the window is closed, shows nothing, because a closed
    /// window cannot repeat its request.
    /// </summary>
    public static void OfferRetry(UIBaseWindow window, Func<IEnumerator<Wait>> ask)
    {
        if (window.IsWindowVisible())
            OfferRetry(() => window.Run(ask()));
    }

    protected override void OnCloseButtonClick() => CloseWindow(PopupCallbackType.Denied);

    protected internal override void Layout()
    {
        var panel = new PopupPanel
        {
            Children =
            [
                text = PopupPanel.Paragraph(),
                button = new KitButton(ButtonColour.Green, "LostConnectionPopup.OK", 420)
                {
                    Name = "Accept",
                    WhenClicked = () => CloseWindow(PopupCallbackType.Accepted),
                },
            ],
        };
        // An icon takes the place of the ribbon.
        panel.Ribbon.Active = false;
        panel.Frame.Add(
            new Image("kit/button-round")
            {
                Anchor = Anchor.Top,
                Width = PlateSide,
                Height = PlateSide,
                Children = [icon = new KitIcon("icons/info", IconSide) { Y = 14 }],
            }
        );
        Show(panel);
    }
}

namespace Hopreel.Common.Ui.Popups;

/// <summary>A question with up to two answers. Closing it without an answer reports <see cref="PopupCallbackType.Skip"/>.</summary>
public sealed class UIAlertWindowPopup : UIPopupWindow
{
    PopupPanel panel = null!;
    Label description = null!;
    KitButton accept = null!,
        deny = null!;

    protected internal override bool IsCover => true;

    /// <summary>Asks a question now or, with <paramref name="queue"/>, when its turn comes.</summary>
    public static void Ask(AlertPopupParameters question, Action<PopupCallbackParameters>? callback = null, bool queue = false)
    {
        var alert = UIMainController.Window<UIAlertWindowPopup>();
        if (queue)
            UIMainController.Instance.OpenInQueue(alert, Open);
        else
            Open();

        void Open()
        {
            alert.SetData(question);
            alert.OpenPopup(callback);
        }
    }

    void SetData(AlertPopupParameters data)
    {
        panel.Ribbon.Title.Text = data.TitleText;
        // The button for an action that cannot be undone is red, not green.
        accept.Colour = (panel.Ribbon.IsWarning = data.TemplateType == 1) ? ButtonColour.Red : ButtonColour.Green;
        description.Text = data.DescriptionText;
        SetButton(accept, data.ShowButtonAccept, data.ButtonAcceptText, "Button.Yes");
        SetButton(deny, data.ShowButtonDenied, data.ButtonDeniedText, "Button.No");
    }

    // Ignores taps until the question is completely open, because the second tap of a double-click could otherwise answer it unread.
    public override void SwitchState(WindowState state)
    {
        base.SwitchState(state);
        Interactable = IsWindowCompletelyOpen();
    }

    public override void TryCloseWindowByEscapeButton() => CloseWindow(PopupCallbackType.Skip);

    protected override void OnCloseButtonClick() => CloseWindow(PopupCallbackType.Skip);

    protected internal override void Layout()
    {
        Show(
            panel = new PopupPanel
            {
                Children =
                [
                    description = PopupPanel.Paragraph(),
                    new Row(36)
                    {
                        Children =
                        [
                            deny = new KitButton(ButtonColour.Blue, "Button.No") { WhenClicked = () => CloseWindow(PopupCallbackType.Denied) },
                            accept = new KitButton(ButtonColour.Green, "Button.Yes") { WhenClicked = () => CloseWindow(PopupCallbackType.Accepted) },
                        ],
                    },
                ],
            }
        );
    }

    static void SetButton(KitButton button, bool shown, string text, string usualKey)
    {
        button.Active = shown;
        button.Word.Text = text == "" ? Language.Get(usualKey) : text;
    }
}

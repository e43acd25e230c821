/*
 * Layout builds the panel once and keeps its text and both buttons in fields; OpenPopup then fills
 * them in for the message at hand. Either button closes the window, with Accepted or Denied as the
 * answer.
 */
namespace Hopreel.Game.Ui.Popups;

/// <summary>A few words with up to two buttons. A button without a text is left out.</summary>
public sealed class UIServicePopup : UIPopupWindow
{
    Caption title = null!;
    /// <summary>
    /// Set in Layout, which must have run before OpenPopup touches them.
    /// </summary>
    KitButton accepted = null!, denied = null!;

    public void OpenPopup(Action<PopupCallbackParameters>? callback, string titleText, string buttonAcceptedText, string buttonDeniedText)
    {
        OpenPopup(callback);
        // Active is set both ways, so a button that an earlier message hid comes back. Only an
        // empty string hides one; null does not.
        title.Text = titleText;
        (accepted.Word.Text, denied.Word.Text) = (buttonAcceptedText, buttonDeniedText);
        (accepted.Active, denied.Active) = (buttonAcceptedText != "", buttonDeniedText != "");
    }

    protected internal override void Layout()
    {
        var panel = new PopupPanel
        {
            Children =
            [
                title = PopupPanel.Paragraph(),
                new Row(36)
                {
                    Children =
                    [
                        denied = new KitButton(ButtonColour.Red, "") { WhenClicked = () => CloseWindow(PopupCallbackType.Denied) },
                        accepted = new KitButton(ButtonColour.Green, "") { WhenClicked = () => CloseWindow(PopupCallbackType.Accepted) },
                    ],
                },
            ],
        };
        panel.Ribbon.Active = false;
        Show(panel);
    }
}

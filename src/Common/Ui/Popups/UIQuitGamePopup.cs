namespace Hopreel.Common.Ui.Popups;

/// <summary>Asks whether to quit the game, and says goodbye.</summary>
public sealed class UIQuitGamePopup : UIPopupWindow
{
    const float FallSeconds = .35f,
        FarewellSeconds = .9f;

    readonly UIBlackoutScreen night = new() { Duration = FallSeconds };

    /// <summary>This popup is in front of everything, so that rewards on their way to a counter do not hide it.</summary>
    protected internal override bool IsCover => true;

    protected internal override void Layout()
    {
        Show(
            new PopupPanel("QuitGamePopup.Title")
            {
                Children =
                [
                    new GreetingRabbit(),
                    PopupPanel.Paragraph("QuitGamePopup.Text"),
                    new Row(36)
                    {
                        Children =
                        [
                            new KitButton(ButtonColour.Blue, "Button.No") { WhenClicked = () => CloseWindow(PopupCallbackType.Denied) },
                            new KitButton(ButtonColour.Red, "Button.Yes") { WhenClicked = Leave },
                        ],
                    },
                ],
            }
        );
        Add(night);
    }

    void Leave()
    {
        PreventWindowEscape(true);
        night.Show("QuitGamePopup.Farewell");
        App.After(FarewellSeconds, App.Quit);
    }
}

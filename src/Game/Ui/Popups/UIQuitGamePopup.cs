/*
 * Builds a question with a rabbit above two buttons: yes ends the program through App.Quit, no
 * closes the window with Denied.
 */
namespace Hopreel.Game.Ui.Popups;

/// <summary>Asks before the game ends.</summary>
public sealed class UIQuitGamePopup : UIPopupWindow
{
    protected internal override void Layout()
    {
        var rabbit = new RabbitInHat { Anchor = Anchor.Bottom, Scale = .8f };
        Show(new PopupPanel("QuitGamePopup.Title")
        {
            Children =
            [
                new SceneObject("Farewell") { Width = 300, Height = 330, Children = [rabbit] },
                PopupPanel.Paragraph("QuitGamePopup.Text"),
                new Row(36)
                {
                    Children =
                    [
                        new KitButton(ButtonColour.Red, "Button.Yes") { WhenClicked = App.Quit },
                        new KitButton(ButtonColour.Green, "Button.No") { WhenClicked = () => CloseWindow(PopupCallbackType.Denied) },
                    ],
                },
            ],
        });
        // Idle clears the completion handlers of the rabbit's player before it adds its own, so
        // one that is added earlier would be lost.
        rabbit.Idle();
        rabbit.AnswerTaps();
    }
}

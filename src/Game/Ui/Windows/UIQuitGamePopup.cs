/*
 * Lays out a question with a rabbit and two buttons, then attaches what they do: one closes the
 * window with Denied, the other quits.
 */
namespace Hopreel.Game.Ui.Windows;

/// <summary>Asks before the game ends.</summary>
public sealed class UIQuitGamePopup : UIPopupWindow
{
    protected internal override void Layout()
    {
        // Assigned inside the initializer below, so that handlers can be attached after the panel
        // is built.
        KitButton stay, quit;
        var rabbit = new RabbitInHat { Anchor = Anchor.Bottom, Scale = .8f };
        Show(new PopupPanel("QuitGamePopup.Title")
        {
            Children =
            [
                new SceneObject("Farewell") { Width = 300, Height = 330, Children = [rabbit] },
                PopupPanel.Paragraph("QuitGamePopup.Text"),
                new Row(36) { Children = [quit = new KitButton(ButtonColour.Red, "Button.Yes"), stay = new KitButton(ButtonColour.Green, "Button.No")] },
            ],
        });
        rabbit.Idle();
        rabbit.AnswerTaps();
        stay.Clicked += () => CloseWindow(PopupCallbackType.Denied);
        quit.Clicked += App.Quit;
    }
}

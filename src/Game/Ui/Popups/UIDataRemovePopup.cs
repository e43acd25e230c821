namespace Hopreel.Game.Ui.Popups;

/// <summary>Deletes all that the game knows of the player, once the player has typed that this is meant.</summary>
public sealed class UIDataRemovePopup : UIBaseWindow
{
    const string Word = "confirm";

    readonly KitField inputField = new(560, "DataRemovePopup.Placeholder") { Name = "Confirm", MaxLength = 20 };
    readonly KitButton okButton = new(ButtonColour.Red, "DataRemovePopup.Remove", 400);

    public override void OpenWindow()
    {
        inputField.Text = "";
        OnValueChanged("");
        base.OpenWindow();
    }

    protected internal override void Layout()
    {
        Show(new PopupPanel("DataRemovePopup.Title") { Children = [PopupPanel.Paragraph("DataRemovePopup.Text"), inputField, okButton] });
        inputField.Changed += OnValueChanged;
        okButton.Clicked += OnConfirmClick;
    }

    void OnValueChanged(string text) => okButton.Interactable = text.Equals(Word, StringComparison.OrdinalIgnoreCase);

    // Gone at once: the player may end the program in any way after that.
    static void OnConfirmClick()
    {
        GameController.Instance?.RemoveData();
        UILostConnectionPopup.Tell(PopupMessage.ReStartGameHint, _ => App.Quit());
    }
}

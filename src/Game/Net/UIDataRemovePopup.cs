namespace Hopreel.Game.Net;

/// <summary>Deletes all that the game and its server know of the player, once the player has typed that this is meant.</summary>
public sealed class UIDataRemovePopup : UIBaseWindow
{
    /// <summary>Counts in every language, beside the player's own word.</summary>
    const string Word = "confirm";

    readonly KitField inputField = new(560, "DataRemovePopup.Placeholder") { Name = "Confirm", MaxLength = 20 };
    readonly KitButton okButton = new(ButtonColour.Red, "DataRemovePopup.Remove", 400);

    static string OwnWord => Language.Get("DataRemovePopup.Placeholder");

    public override void OpenWindow()
    {
        inputField.Text = "";
        OnValueChanged("");
        base.OpenWindow();
    }

    protected internal override void Layout()
    {
        var text = PopupPanel.Paragraph();
        text.Say(() => Language.Get("DataRemovePopup.Text", OwnWord));
        Show(new PopupPanel("DataRemovePopup.Title") { Children = [text, inputField, okButton] });
        inputField.Changed += OnValueChanged;
        okButton.Clicked += OnConfirmClick;
    }

    void OnValueChanged(string text) => okButton.Interactable = new[] { Word, OwnWord }.Contains(text.Trim(), StringComparer.OrdinalIgnoreCase);

    void OnConfirmClick()
    {
        okButton.Interactable = false;
        // Also when he closes the window meanwhile: the server cannot be asked to forget less.
        InvokeHelper.Invoke(Remove());
    }

    IEnumerator<Wait> Remove()
    {
        // The server comes first: without an account here, nobody could ask it any more.
        if (GameServer.Instance!.RemoveData() is { } removing)
        {
            yield return Wait.For(removing);
            if (removing.Answer!.Status != GameServerResponseStatus.Ok)
            {
                okButton.Interactable = true;
                UILostConnectionPopup.OfferAgain(OnConfirmClick);
                yield break;
            }
            GameServer.Instance!.StopRoutines();
        }
        // Gone at once: the player may end the program in any way after that.
        GameController.Instance!.RemoveData();
        UILostConnectionPopup.Tell(PopupMessage.ReStartGameHint);
        // Something else may be told in its place, but nobody plays on unsaved.
        yield return Wait.Until(() => !UIMainController.Window<UILostConnectionPopup>().IsWindowVisible());
        App.Quit();
    }
}

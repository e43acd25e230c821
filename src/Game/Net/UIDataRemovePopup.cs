namespace Hopreel.Game.Net;

/// <summary>
/// Deletes everything that the game and its server know about the player, after the player has typed a word to confirm it. A game that somebody else can open
/// with their name in the guest book is only deleted from this computer.
/// </summary>
public sealed class UIDataRemovePopup : UIBaseWindow
{
    /// <summary>The word that confirms the deletion in every language. The player can also type the word in their own language.</summary>
    const string ConfirmationWord = "confirm";

    readonly KitField inputField = new(560, "DataRemovePopup.Placeholder") { Name = "Confirm", MaxLength = 20 };
    readonly KitButton okButton = new(ButtonColour.Red, "DataRemovePopup.Remove", 400);
    readonly Caption text = PopupPanel.Paragraph();

    static string LocalConfirmationWord => Language.Get("DataRemovePopup.Placeholder");

    public override void OpenWindow()
    {
        inputField.Text = "";
        OnValueChanged("");
        string name = GameServer.SignedInUser?.Name ?? "",
            other = GameServer.Instance.OtherName;
        string textKey =
            other != "" ? (name == "" ? "DataRemovePopup.TextSignedOut" : "DataRemovePopup.TextShared")
            // A game left on another computer returns to the server as soon as that computer is online.
            : name != "" && ResourceManager.GetGeneralSettings().IsServerShared ? "DataRemovePopup.TextSignedIn"
            : "DataRemovePopup.Text";
        text.SetText(() => Language.Get(textKey, LocalConfirmationWord, name, other));
        base.OpenWindow();
    }

    protected internal override void Layout()
    {
        Show(new PopupPanel("DataRemovePopup.Title") { Children = [text, inputField, okButton] });
        inputField.Changed += typed =>
        {
            OnValueChanged(typed);
            if (okButton.Interactable)
                AnalyticsController.Click("confirm_input");
        };
        okButton.Clicked += OnConfirmClick;
    }

    void OnValueChanged(string text) =>
        okButton.Interactable = new[] { ConfirmationWord, LocalConfirmationWord }.Contains(text.Trim(), StringComparer.OrdinalIgnoreCase);

    void OnConfirmClick()
    {
        okButton.Interactable = false;
        // Continues even if the player closes the window, because the request to the server cannot be taken back.
        InvokeHelper.Invoke(Remove());
    }

    IEnumerator<Wait> Remove()
    {
        // What stays on the server must be complete.
        if (GameServer.Instance.OtherName != "")
            yield return Wait.Until(static () => GameServer.Instance.IsServerUpToDate || !GameServer.Instance.IsOnline);
        // The server comes first: without the local account, the game could not send the request any more.
        if (GameServer.Instance.RemoveData() is { } removing)
        {
            yield return Wait.For(removing);
            if (removing.Answer!.Status != GameServerResponseStatus.Ok)
            {
                OnValueChanged(inputField.Text);
                // Players who have closed the window may have changed their mind, so they get the message without the button that tries again.
                if (IsWindowVisible() && okButton.Interactable)
                    UILostConnectionPopup.OfferRetry(OnConfirmClick);
                else
                    UILostConnectionPopup.Tell(PopupMessage.CheckConnection with { ButtonKey = "Button.OK" });
                yield break;
            }
            GameServer.Instance.StopRoutines();
        }
        // Deletes the local data before telling the player, because the player may end the program in any way after that.
        var user = GameServer.SignedInUser;
        GameController.Instance.RemoveData();
        // The game without a name that waits here would continue if nobody were signed in. But the player wants to begin a new one.
        if (user != null && LocalStorage.Instance.WaitingGame != null)
            GameServer.SignIn(user);
        UILostConnectionPopup.Tell(PopupMessage.ReStartGameHint);
        // Another message may replace this one, but the player must not play on without a save.
        yield return Wait.Until(() => !UIMainController.Window<UILostConnectionPopup>().IsWindowVisible());
        App.Quit();
    }
}

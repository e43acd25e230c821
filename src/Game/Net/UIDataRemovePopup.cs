using Hopreel.Phone;

namespace Hopreel.Game.Net;

/// <summary>
/// Deletes the player's game, on this computer and on the game server, after the player has typed a word to confirm it. They then begin a new one. The games of
/// others who share the computer stay.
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
        string name = Device.SocialNetwork.User?.Name ?? "";
        // A game left on another computer or game server comes back as soon as the player is there under their name.
        string textKey = name != "" && ResourceManager.GetGeneralSettings().IsServerShared ? "DataRemovePopup.TextSignedIn" : "DataRemovePopup.Text";
        text.SetText(() => Language.Get(textKey, LocalConfirmationWord, name));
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
        var (user, owner, keepSettings) = (GameServer.SignedInUser, Device.SocialNetwork.User, GameServer.CopySettings());
        GameController.Instance.RemoveData();
        // The folder stays the player's, even if they have not signed in at this game server. Otherwise, it could be taken for the game without a name.
        if (user != null)
            GameServer.SignIn(user);
        else if (owner != null)
            Device.SocialNetwork.LogIn(owner);
        App.BeginAgain(App.Current.Settings.Player, keepSettings);
    }
}

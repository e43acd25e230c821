using Hopreel.Game.Net;

namespace Hopreel.Game.Social.Players;

/// <summary>Asks the player for a name. He comes back with one that is fit for every list, or with none.</summary>
public sealed class UIUserInputWindow : UIPopupWindow
{
    const int LongestNick = 17;

    const float TagWidth = 370, TagLineY = -26;

    readonly Caption question = PopupPanel.Paragraph();
    readonly KitField field = new(640, "UserInput.Hint") { Name = "Name", Check = PlainName.Check };
    readonly KitName written = new(TagWidth, Styles.Body with { Size = 60, Weight = FontWeight.Black }) { Align = Anchor.Centre, Y = TagLineY };
    readonly KitButton accept = new(ButtonColour.Green, "Button.OK");
    readonly KitButton later = new(ButtonColour.Blue, "UserInput.Later");

    static OwnProfile Own => OwnProfile.Instance!;

    /// <summary>Lets the player choose what others call him.</summary>
    public static void AskForNick(Action whenChosen) => UIMainController.Window<UIUserInputWindow>().OpenPopup(answer =>
    {
        if (answer is not { CallbackType: PopupCallbackType.Accepted, CustomData: string nick }) return;
        Own.Rename(nick);
        whenChosen();
    }, new(Language.Get("UserInput.Nick"), LongestNick, Own.Profile.nick));

    /// <summary>Asks who has no name for one before others first see him, and goes on as soon as he has given one or put it off.</summary>
    /// <param name="occasion">Where they see him. Each asks once, in words of its own.</param>
    /// <param name="goOn">Is told what asks the game server to take his name, if he has just given one.</param>
    /// <param name="mayTurnBack">Whoever closes the question leaves what he was about to do, and is asked again if he tries again. Otherwise he puts it off.</param>
    public static void AskBefore(string occasion, Action<GameServerRequest<UserProfileS>?> goOn, bool mayTurnBack = true)
    {
        if (Own.Profile.HasName || StorageController.Part<ProfileData>().askedForName.Contains(occasion))
        {
            goOn(null);
            return;
        }
        UIMainController.Window<UIUserInputWindow>().OpenPopup(answer =>
        {
            if (answer.CallbackType == PopupCallbackType.Skip && mayTurnBack) return;
            StorageController.Part<ProfileData>().askedForName.Add(occasion);
            StorageController.Instance!.SaveAll();
            goOn(answer.CustomData is string nick ? Own.Rename(nick) : null);
        }, new(Language.Get($"UserInput.{occasion}"), LongestNick, CanWait: true));
    }

    public void OpenPopup(Action<PopupCallbackParameters> callback, UserInputPopupParameters parameters)
    {
        question.Text = parameters.Text;
        field.MaxLength = parameters.CharacterLimit;
        field.Text = parameters.InitialValue;
        later.Active = parameters.CanWait;
        ShowTag(field.Text);
        OpenPopup(callback);
        field.Focus();
        // Another name takes the place of the old one.
        field.Select(0, field.Text.Length);
    }

    public override void TryCloseWindowByEscapeButton() => CloseWindow(PopupCallbackType.Skip);

    protected internal override void Layout()
    {
        Show(new PopupPanel("UserInput.Title") { Children = [new Image("social/name-tag") { Children = [written] }, question, field, new Row(36) { Children = [later, accept] }] });
        field.Changed += ShowTag;
        field.Submitted += _ => Accept();
        accept.Clicked += Accept;
        later.Clicked += () => CloseWindow(PopupCallbackType.Denied);
    }

    protected override void OnCloseButtonClick() => CloseWindow(PopupCallbackType.Skip);

    // There is nothing else to write on: a tap beside the field does not take it from him.
    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (App.Keyboard.Focus == null && IsWindowCompletelyOpen()) field.Focus();
    }

    void ShowTag(string text)
    {
        written.Show(PlainName.Fit(text));
        accept.Interactable = written.Text != "";
    }

    void Accept()
    {
        if (accept.Interactable) CloseWindow(new PopupCallbackParameters(PopupCallbackType.Accepted, PlainName.Fit(field.Text)));
    }
}

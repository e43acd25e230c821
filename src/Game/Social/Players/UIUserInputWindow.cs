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

    /// <summary>Lets the player choose what others call him.</summary>
    /// <param name="whenChosen">Is told what asks the game server to take it.</param>
    public static void AskForNick(Action<GameServerRequest<UserProfileS>> whenChosen) => UIMainController.Window<UIUserInputWindow>().OpenPopup(answer =>
    {
        if (answer is not { CallbackType: PopupCallbackType.Accepted, CustomData: string nick }) return;
        whenChosen(OwnProfile.Instance!.Rename(nick));
    }, new(Language.Get("UserInput.Nick"), LongestNick, OwnProfile.Instance!.Profile.nick));

    public void OpenPopup(Action<PopupCallbackParameters> callback, UserInputPopupParameters parameters)
    {
        question.Text = parameters.Text;
        field.MaxLength = parameters.CharacterLimit;
        field.Text = parameters.InitialValue;
        ShowTag(field.Text);
        OpenPopup(callback);
        field.Focus();
    }

    public override void TryCloseWindowByEscapeButton() => CloseWindow(PopupCallbackType.Skip);

    protected internal override void Layout()
    {
        Show(new PopupPanel("UserInput.Title") { Children = [new Image("social/name-tag") { Children = [written] }, question, field, accept] });
        field.Changed += ShowTag;
        field.Submitted += _ => Accept();
        accept.Clicked += Accept;
    }

    protected override void OnCloseButtonClick() => CloseWindow(PopupCallbackType.Skip);

    void ShowTag(string text)
    {
        written.Show(PlainName.Fit(text));
        accept.Interactable = PlainName.Fit(text) != "";
    }

    void Accept()
    {
        if (PlainName.Fit(field.Text) is not "" and var name) CloseWindow(new PopupCallbackParameters(PopupCallbackType.Accepted, name));
    }
}

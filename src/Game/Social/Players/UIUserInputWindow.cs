using Hopreel.Game.Net;

namespace Hopreel.Game.Social.Players;

/// <summary>Asks the player for a name. The result is a name that fits into every list, or none.</summary>
public sealed class UIUserInputWindow : UIPopupWindow
{
    public const int MaxNickLength = 17;

    const float TagWidth = 370,
        TagLineY = -26;

    readonly Caption question = PopupPanel.Paragraph();
    readonly KitField field = new(640, "UserInput.Hint") { Name = "Name", ValidateCharacter = NameRules.Check };
    readonly KitName written = new(TagWidth, Styles.Body with { Size = 60, Weight = FontWeight.Black }) { Align = Anchor.Centre, Y = TagLineY };
    readonly KitButton accept = new(ButtonColour.Green, "Button.OK");
    readonly KitButton later = new(ButtonColour.Blue, "UserInput.Later");

    static OwnProfile Own => OwnProfile.Instance;

    /// <summary>Lets the player choose the name that others see.</summary>
    public static void AskForNick() =>
        UIMainController
            .Window<UIUserInputWindow>()
            .OpenPopup(
                answer =>
                {
                    if (answer is { CallbackType: PopupCallbackType.Accepted, CustomData: string nick })
                        Own.Rename(nick);
                },
                new(Language.Get("UserInput.Nick"), MaxNickLength, Own.Profile.nick)
            );

    /// <summary>Asks players without a name for one before others first see them, and continues once they have given a name or postponed it.</summary>
    /// <param name="occasion">Where others will see the player. Each occasion has its own text, and asks only once unless the player cancels.</param>
    /// <param name="whenDone">Receives the request that sends the new name to the server, or null if the player has not given one now.</param>
    /// <param name="canCancel">
    /// If true, closing the question cancels what the player was about to do, and the next attempt asks again. If false, closing it counts as postponing.
    /// </param>
    public static void AskForNameBefore(string occasion, Action<GameServerRequest<UserProfileS>?> whenDone, bool canCancel = true)
    {
        if (Own.Profile.HasName || StorageController.Part<ProfileData>().askedForName.Contains(occasion))
        {
            whenDone(null);
            return;
        }
        UIMainController
            .Window<UIUserInputWindow>()
            .OpenPopup(
                answer =>
                {
                    if (answer.CallbackType == PopupCallbackType.Skip && canCancel)
                        return;
                    StorageController.Part<ProfileData>().askedForName.Add(occasion);
                    StorageController.Instance.SaveAll();
                    whenDone(answer.CustomData is string nick ? Own.Rename(nick) : null);
                },
                new(Language.Get($"UserInput.{occasion}"), MaxNickLength, CanPostpone: true)
            );
    }

    public void OpenPopup(Action<PopupCallbackParameters> callback, UserInputPopupParameters parameters)
    {
        question.Text = parameters.Text;
        field.MaxLength = parameters.CharacterLimit;
        field.Text = parameters.InitialValue;
        later.Active = parameters.CanPostpone;
        ShowTag(field.Text);
        OpenPopup(callback);
        field.Focus();
        // Selects the old name, so that typing replaces it.
        field.Select(0, field.Text.Length);
    }

    public override void TryCloseWindowByEscapeButton() => CloseWindow(PopupCallbackType.Skip);

    protected internal override void Layout()
    {
        Show(
            new PopupPanel("UserInput.Title")
            {
                Children = [new Image("social/name-tag") { Children = [written] }, question, field, new Row(36) { Children = [later, accept] }],
            }
        );
        field.Changed += ShowTag;
        field.Submitted += _ => Accept();
        accept.Clicked += Accept;
        later.Clicked += () => CloseWindow(PopupCallbackType.Denied);
    }

    protected override void OnCloseButtonClick() => CloseWindow(PopupCallbackType.Skip);

    // The window has only this one field, so a tap beside it must not take the focus away.
    protected override void OnUpdate()
    {
        base.OnUpdate();
        if (App.Keyboard.Focus == null && IsWindowCompletelyOpen())
            field.Focus();
    }

    void ShowTag(string text)
    {
        written.Show(NameRules.Correct(text));
        accept.Interactable = written.Text != "";
    }

    void Accept()
    {
        if (accept.Interactable)
            CloseWindow(new PopupCallbackParameters(PopupCallbackType.Accepted, NameRules.Correct(field.Text)));
    }
}
